/*
 * Draws the card that sums up a day, and the results of any periods that `daySummary` returns with
 * it. The figures come from the store through one memoized summary; the components below only
 * choose what to show and how to word it. `PeriodResult` shows one period in full and ends with
 * `PeriodChange`, which is exported because the list of weekly totals shows the same line.
 */
import { useMemo } from 'react';
import { progressPercent } from '@/core/arithmetic';
import { formatMonthName } from '@/core/dates/dateTexts';
import { weekdayOf } from '@/core/dates/localDate';
import { formatNumberRu } from '@/core/text/numbers';
import { formatClientCount, formatWorkoutCount, pickPluralRu } from '@/core/text/plural';
import { formatRubles, formatSignedRubles } from '@/model/money/amounts';
import type { LocalDate } from '@/model/records/values';
import {
  daySummary,
  LAST_WEEKDAY_PHRASES,
  type PeriodSummary,
  periodChangeText,
} from '@/model/statistics/periodSummaries';
import { statsInputOf } from '@/model/statistics/statsInput';
import { BigFigure, Change } from '@/money/figures/Figures';
import { useAppSelector } from '@/state/store/storeHooks';
import { ProgressBar } from '@/ui/controls/ProgressBar';
import { SectionCard } from '@/ui/layout/SectionCard';

/** What the day earned, and the week or the month when this day closes it. Absent on a day without a held workout. */
export function DaySummaryCard({ today }: { readonly today: LocalDate }) {
  const input = useAppSelector(statsInputOf);
  const goals = useAppSelector((state) => state.coachMonthGoals);
  // Worked out again only when the input, the goals or the day changes by identity, so a selector
  // that built a new object each time would defeat the memo.
  const summary = useMemo(() => daySummary(input, goals, today), [input, goals, today]);
  const { workouts, clients, earned, lastWeekEarned, periods } = summary;
  // Has to stay below the hooks, since React needs them to run in the same order on each render.
  if (workouts === 0) return null;
  // With 5000 earned today and 4000 a week ago this is 1000: an upward arrow in the good tone.
  // With the two swapped it is -1000, downward and bad. The line is left out when the difference
  // is zero or when last week earned nothing, as there is then nothing to compare with.
  const difference = earned - lastWeekEarned;

  return (
    <SectionCard icon="wallet" title="Итог дня" testId="pws-day-summary">
      <div className="stack">
        <div>
          <BigFigure testId="pws-day-earned">{formatRubles(earned)}</BigFigure>
          <p className="small muted">заработано сегодня</p>
        </div>
        <div>
          <p>
            <b>{formatNumberRu(workouts)}</b> {pickPluralRu(workouts, 'тренировка', 'тренировки', 'тренировок')} ·{' '}
            <b>{clients}</b> {pickPluralRu(clients, 'клиент', 'клиента', 'клиентов')}
          </p>
          {lastWeekEarned > 0 && difference !== 0 && (
            <Change tone={difference > 0 ? 'good' : 'bad'} testId="pws-day-vs-last-week">
              {difference > 0 ? '▲' : '▼'} {formatSignedRubles(difference)} {LAST_WEEKDAY_PHRASES[weekdayOf(today)]}
            </Change>
          )}
        </div>
        {periods.map((period) => (
          <PeriodResult key={period.kind} summary={period} />
        ))}
      </div>
    </SectionCard>
  );
}

function PeriodResult({ summary }: { readonly summary: PeriodSummary }) {
  // `earned` is the big figure, but progress toward the goal is measured by `received`, so the two
  // can differ. Without a goal both the received amount and the bar are left out.
  const { kind, period, earned, received, goal, workouts, clients } = summary;
  return (
    <div className="stack stack--tight" data-testid={`pws-period-${kind}`}>
      <hr />
      <h3>{kind === 'week' ? 'Итог недели' : `Итог месяца · ${formatMonthName(period.start)}`}</h3>
      <div>
        <BigFigure>{formatRubles(earned)}</BigFigure>
        <p className="small muted">{kind === 'week' ? 'заработано за неделю' : 'заработано за месяц'}</p>
      </div>
      <p>{`${formatWorkoutCount(workouts)} · ${formatClientCount(clients)}`}</p>
      {goal !== null && (
        <>
          <p className="small muted">{`Получено ${formatRubles(received)} из ${formatRubles(goal)}`}</p>
          <ProgressBar tone="success" percent={Math.round(progressPercent(received, goal))} />
        </>
      )}
      <PeriodChange summary={summary} />
    </div>
  );
}

export function PeriodChange({ summary }: { readonly summary: PeriodSummary }) {
  // Null means there is nothing to compare with, and no line is drawn. Zero is a real result: it
  // gets a line, in the good tone.
  if (summary.change === null) return null;
  return <Change tone={summary.change >= 0 ? 'good' : 'bad'}>{periodChangeText(summary)}</Change>;
}
