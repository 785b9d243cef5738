/*
 * Decides which explanatory blocks follow the tiles, judging by the selected metric and the view
 * of the period. The load and cancellation blocks belong to one metric each, while others depend
 * on whether this is the running month, whether there were workouts or active clients, and whether
 * a previous period exists. It keeps no state and passes on the figures it was given.
 */
import type { LocalDate } from '@/model/records/values';
import type { MetricKey } from '@/model/statistics/statMetrics';
import type { StatsInput } from '@/model/statistics/statsInput';
import type { StatsView } from '@/model/statistics/statsView';
import { CancelsSection } from './sections/CancelsSection';
import { ClientsSection } from './sections/ClientsSection';
import { FormulaSection } from './sections/FormulaSection';
import { GrowthPointsSection } from './sections/GrowthPointsSection';
import { LoadSection } from './sections/LoadSection';
import { MilestonesSection } from './sections/MilestonesSection';
import { MonthPlanSection } from './sections/MonthPlanSection';
import { PlanHistory } from './sections/PlanHistory';
import { ServicesSection } from './sections/ServicesSection';
import './StatsSections.css';

interface StatsSectionsProps {
  readonly metric: MetricKey;
  /**
   * Its previous period can be missing: CancelsSection accepts null, but FormulaSection does not
   * and is rendered only when there is one.
   */
  readonly view: StatsView;
  readonly input: StatsInput;
  readonly today: LocalDate;
  readonly onShowClaims: () => void;
}

/** What explains the figures of a period, under its tiles. */
export function StatsSections({ metric, view, input, today, onShowClaims }: StatsSectionsProps) {
  const { kind, current, first, stats, prev } = view;
  // Settles two choices below. The running month gets its plan and, unless it is flagged as first,
  // the growth points; a past month, a year or a custom range gets the plan history instead.
  const isThisMonth = kind === 'month' && current;
  return (
    <div className="stats-sections">
      {metric === 'load' && <LoadSection input={input} today={today} />}
      {metric === 'attendance' && <CancelsSection stats={stats} previous={prev} />}
      {isThisMonth && !first && <GrowthPointsSection input={input} today={today} month={stats} />}
      {isThisMonth ? (
        <MonthPlanSection input={input} today={today} onShowClaims={onShowClaims} />
      ) : (
        <PlanHistory view={view} today={today} />
      )}
      <MilestonesSection sessions={input.sessions} today={today} />
      {stats.workouts > 0 && <ServicesSection input={input} stats={stats} today={today} />}
      {stats.activeClients.length > 0 && (
        <ClientsSection input={input} stats={stats} today={today} current={current} full={metric === 'clients'} />
      )}
      {(kind === 'month' || kind === 'year') && prev && stats.workouts > 0 && (
        <FormulaSection stats={stats} previous={prev} today={today} />
      )}
    </div>
  );
}
