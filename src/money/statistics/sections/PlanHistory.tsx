/*
 * Compares the money received with the goals set for a past month or for the months of a year. The
 * series of the view is cut down to the months in question, the model joins them with the stored
 * goals, and each resulting row becomes a progress bar. A month names itself in the card title, a
 * year in a heading on each row.
 */
import { formatMonthName } from '@/core/dates/dateTexts';
import { monthGoalProgress } from '@/model/goals/monthGoals';
import { formatRubles } from '@/model/money/amounts';
import type { LocalDate } from '@/model/records/values';
import { periodRangeOf } from '@/model/statistics/periods';
import { formatPeriodTitle } from '@/model/statistics/periodTexts';
import type { StatsView } from '@/model/statistics/statsView';
import { useAppSelector } from '@/state/store/storeHooks';
import { GoalProgress } from './GoalProgress';
import { StatsSection } from './StatsSection';

/** How the goal of a past month, or the goals of a year, were met. Absent when none was set. */
export function PlanHistory({
  view: { kind, period, series },
  today,
}: {
  readonly view: StatsView;
  readonly today: LocalDate;
}) {
  const goals = useAppSelector((state) => state.coachMonthGoals);
  const isYear = kind === 'year';
  // A year keeps the whole series and a month keeps just the entry that starts on the same day.
  // Any other kind keeps nothing, so the card stays away for it.
  const months = series
    .filter((entry) => isYear || (kind === 'month' && entry.period.start === period.start))
    .map(({ period: { start }, stats, future }) => ({ month: start.slice(0, 7), received: stats.received, future }));
  // `month` must stay in the year-and-month form, since it is matched as a prefix of today:
  // '2031-05' fits '2031-05-17', and that row says the month is still running instead of reporting
  // a shortfall.
  const rows = monthGoalProgress(goals, months);
  if (rows.length === 0) return null;
  return (
    <StatsSection
      title={isYear ? 'Планы по месяцам' : `План на ${formatMonthName(period.start)}`}
      testId="stats-plan-history"
    >
      {rows.map(({ month, received, goal, short }) => (
        <div key={month} data-testid={`stats-plan-past-${month}`}>
          {isYear && <b>{formatPeriodTitle(periodRangeOf('month', month), today)}</b>}
          <GoalProgress
            received={received}
            goal={goal}
            shortText={
              today.startsWith(month)
                ? `Осталось ${formatRubles(short)} · идёт месяц`
                : `Не хватило ${formatRubles(short)}`
            }
          />
        </div>
      ))}
    </StatsSection>
  );
}
