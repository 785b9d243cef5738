/*
 * Turns an attendance summary into two number tiles and a line on the last session. It does no
 * counting itself, and with no sessions done it draws nothing.
 */
import { formatDaysAgo } from '@/core/dates/dateTexts';
import type { AttendanceSummary } from '@/model/client-app/workoutLists';
import { StatTile } from '@/ui/layout/StatTile';
import './AttendanceTotals.css';

interface AttendanceTotalsProps {
  readonly summary: AttendanceSummary;
  /**
   * Example: the prefix home gives home-totals, home-total-done, home-total-30 and home-last.
   */
  readonly testIdPrefix: string;
  /**
   * Both tiles share this one handler, so it can't tell which was pressed.
   */
  readonly onClick?: () => void;
}

/** Nothing before the first held session. */
export function AttendanceTotals({ summary, testIdPrefix, onClick }: AttendanceTotalsProps) {
  // Zero days ago is a real value and gets its line. Just null leaves the line out.
  const { totalDone, last30Days, lastSessionDaysAgo } = summary;
  if (totalDone === 0) return null;
  return (
    <>
      <div className="stat-tiles attendance-totals" data-testid={`${testIdPrefix}-totals`}>
        <StatTile
          icon="check"
          tone="success"
          label="Проведено тренировок"
          value={totalDone}
          testId={`${testIdPrefix}-total-done`}
          onClick={onClick}
        />
        <StatTile
          icon="flame"
          tone="warning"
          label="За 30 дней"
          value={last30Days}
          testId={`${testIdPrefix}-total-30`}
          onClick={onClick}
        />
      </div>
      {lastSessionDaysAgo !== null && (
        <p className="section-note" data-testid={`${testIdPrefix}-last`}>
          Последняя тренировка — {formatDaysAgo(lastSessionDaysAgo)}.
        </p>
      )}
    </>
  );
}
