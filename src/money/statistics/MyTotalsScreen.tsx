/*
 * Switches between the coach's results by month and by week, under a back button and a title. The
 * screen itself keeps only the chosen kind; input and day are passed down, and each view works out
 * its own totals from them. The monthly view is a chart with a history, the weekly one a plain
 * list that also reads the goals from the store.
 */
import { useEffect, useRef, useState } from 'react';
import { formatClientCount, formatWorkoutCount } from '@/core/text/plural';
import { formatRubles } from '@/model/money/amounts';
import type { LocalDate } from '@/model/records/values';
import { periodTotalsList } from '@/model/statistics/periodSummaries';
import { formatPeriodTitle } from '@/model/statistics/periodTexts';
import type { StatsInput } from '@/model/statistics/statsInput';
import { Amount, Clauses } from '@/money/figures/Figures';
import { useAppSelector } from '@/state/store/storeHooks';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { BackButton } from '@/ui/dialogs/BackButton';
import { PageHeader } from '@/ui/layout/Page';
import { PeriodChange } from './DaySummaryCard';
import { MonthlyTotalsChart } from './MonthlyTotalsChart';
import './MyTotalsScreen.css';

/**
 * The values have to match the kinds that the state below accepts.
 */
const KINDS = [
  { value: 'week', label: 'Недели', testId: 'totals-kind-week' },
  { value: 'month', label: 'Месяцы', testId: 'totals-kind-month' },
] as const;

interface TotalsProps {
  readonly input: StatsInput;
  readonly today: LocalDate;
}

/** The coach's results month by month, or week by week. */
export function MyTotalsScreen({ input, today, onBack }: TotalsProps & { readonly onBack: () => void }) {
  // Only the chosen view is mounted, so going to weeks and back resets the metric, the picked
  // month and the opened history of the monthly chart.
  const [kind, setKind] = useState<'week' | 'month'>('month');
  const title = useRef<HTMLSpanElement>(null);
  // Moves the focus to the title once, on mount, so that keyboard and screen reader users start at
  // the new screen's heading. A span takes focus from code only because of its `tabIndex` of -1,
  // which also keeps it out of the tab order. `preventScroll` stops the browser from moving the
  // page.
  useEffect(() => title.current?.focus({ preventScroll: true }), []);
  return (
    <>
      <BackButton to="Статистика" data-testid="totals-back" onClick={onBack} />
      <PageHeader
        title={
          <span ref={title} className="my-totals__title" tabIndex={-1}>
            Мои итоги
          </span>
        }
      />
      <div className="my-totals stack" data-testid="totals-screen">
        <SegmentedControl label="Итоги" options={KINDS} value={kind} onChange={setKind} />
        {kind === 'month' ? (
          <MonthlyTotalsChart input={input} today={today} />
        ) : (
          <WeeklyTotals input={input} today={today} />
        )}
      </div>
    </>
  );
}

function WeeklyTotals({ input, today }: TotalsProps) {
  const goals = useAppSelector((state) => state.coachMonthGoals);
  // The rows keep the order in which the list comes. The start of the period is the row's key, so
  // no two weeks may begin on the same day.
  const weeks = periodTotalsList(input, goals, 'week', today);
  // Has to follow the selector hook above. Without it, a coach with no weeks to show would see an
  // empty card instead of the explanation.
  if (weeks.length === 0) {
    return (
      <Card className="muted" data-testid="totals-empty">
        Итоги появятся после первой рабочей недели.
      </Card>
    );
  }
  return (
    <Card variant="flat-list" data-testid="totals-list">
      {weeks.map((week) => (
        <ListRow
          key={week.period.start}
          data-testid="totals-row"
          trailing={<Amount>{formatRubles(week.earned)}</Amount>}
        >
          <RowText
            title={formatPeriodTitle(week.period, today)}
            note={<Clauses text={`${formatWorkoutCount(week.workouts)} · ${formatClientCount(week.clients)}`} />}
          />
          <PeriodChange summary={week} />
        </ListRow>
      ))}
    </Card>
  );
}
