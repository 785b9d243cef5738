/*
 * Shows the operator the user counts, a growth chart and the entry to the change log. Counts and
 * growth load separately, so a failure in one leaves the other usable and offers its own retry.
 * The growth rows are loaded once, and changing the series or the step recomputes the bars from
 * them without a new request.
 */
import { useCallback, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { useToday } from '@/core/dates/useClock';
import { useLoaded } from '@/core/loading/useLoaded';
import { formatNumberRu } from '@/core/text/numbers';
import { formatUserCounts } from '@/model/admin/userAnswers';
import { ADMIN_GROWTH_PERIODS, type GrowthSeries, userGrowth } from '@/model/admin/userGrowth';
import type { CalendarKind } from '@/model/statistics/periods';
import { StatsBarChart } from '@/money/statistics/StatsBarChart';
import { fetchUserCounts, fetchUserGrowth } from '@/persistence/services/adminCalls';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow } from '@/ui/controls/ListRow';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { AdminChangeLog } from './AdminChangeLog';

/**
 * `as const` keeps the values as literals, so they fit `GrowthSeries` in the control instead of
 * widening to string.
 */
const SERIES = [
  { value: 'coaches', label: 'Тренеры', testId: 'admin-growth-coaches' },
  { value: 'clients', label: 'Клиенты', testId: 'admin-growth-clients' },
] as const;

const STEPS = (['week', 'month', 'year'] as const).map((value) => ({
  value,
  label: ADMIN_GROWTH_PERIODS[value].label,
  testId: `admin-growth-${value}`,
}));

/**
 * Up to this many bars each get a label, beyond it every second one: 6 bars give a `tickEvery` of
 * 1, and 7 give 2.
 */
const MOST_LABELLED_BARS = 6;

/** For the operator of the service. */
export function AdminTools() {
  return (
    <>
      <Card variant="flat-list">
        <AdminUserCounts />
        <AdminUserGrowth />
      </Card>
      <AdminChangeLog />
    </>
  );
}

function AdminUserCounts() {
  const auth = useAuthSessionRef();
  const { value: counts, failed, reload } = useLoaded(useCallback(() => fetchUserCounts(auth.current), [auth]));
  // Null is an answer without data and is treated as a failure. Undefined means still loading and
  // is caught further down, so the two checks can't be merged into one test for a falsy value.
  if (failed || counts === null) {
    return (
      <FailedRow label="Пользователи" text="Не удалось загрузить." testId="admin-user-counts-error" onRetry={reload} />
    );
  }
  if (!counts) return null;
  return (
    <>
      <ListRow data-testid="admin-user-counts-active">
        <span className="small muted">Активны за 30 дней</span>
        <b>{formatUserCounts(counts.coachesActive, counts.clientsActive)}</b>
      </ListRow>
      <ListRow data-testid="admin-user-counts-total">
        <span className="small muted">Всего аккаунтов</span>
        <b>{formatUserCounts(counts.coachesTotal, counts.clientsTotal)}</b>
      </ListRow>
    </>
  );
}

function AdminUserGrowth() {
  const auth = useAuthSessionRef();
  const today = useToday();
  const { value: rows, failed, reload } = useLoaded(useCallback(() => fetchUserGrowth(auth.current), [auth]));
  const [series, setSeries] = useState<GrowthSeries>('coaches');
  const [step, setStep] = useState<CalendarKind>('month');
  if (failed || rows === null) {
    return <FailedRow label="Рост" text="График не загрузился." testId="admin-user-growth-error" onRetry={reload} />;
  }
  // Nothing is drawn while loading or when there are no rows, so the code below can rely on at
  // least one row.
  if (!rows?.length) return null;

  // The last bar is the selected one, and its value fills the tip, with 0 if there are no bars. It
  // is found by identity in `bars`, so the comparison uses the original object and not its spread
  // copy. The chart's key changes with series and step, which mounts a new chart and drops
  // whatever state the former one held. Axis values that aren't whole, such as 2.5, get no label
  // because people are counted.
  const { bars, summary } = userGrowth(rows, step, series, today);
  return (
    <ListRow data-testid="admin-user-growth">
      <div className="stack stack--tight">
        <span className="small muted">Рост</span>
        <SegmentedControl label="Кого показать" options={SERIES} value={series} onChange={setSeries} />
        <SegmentedControl label="Шаг графика" options={STEPS} value={step} onChange={setStep} />
        <b data-testid="admin-growth-summary">{summary}</b>
        <StatsBarChart
          key={series + step}
          data={bars.map((bar) => ({ ...bar, empty: false, selected: bar === bars.at(-1) }))}
          tip={formatNumberRu(bars.at(-1)?.value ?? 0)}
          axis={(value) => (Number.isInteger(value) ? formatNumberRu(value) : '')}
          tickEvery={bars.length <= MOST_LABELLED_BARS ? 1 : 2}
          pickTip={({ label, value }) => `${label} · ${formatNumberRu(value)}`}
          testId="admin-growth-chart"
        />
      </div>
    </ListRow>
  );
}

interface FailedRowProps {
  readonly label: string;
  readonly text: string;
  readonly testId: string;
  readonly onRetry: () => void;
}

/**
 * The button calls `onRetry` through an arrow function, so the click event isn't passed on as an
 * argument.
 */
function FailedRow({ label, text, testId, onRetry }: FailedRowProps) {
  return (
    <ListRow
      data-testid={testId}
      trailing={
        <Button variant="ghost" size="sm" onClick={() => onRetry()}>
          Повторить
        </Button>
      }
    >
      <span className="small muted">{label}</span>
      {text}
    </ListRow>
  );
}
