/*
 * Finds the days and months in which the coach held enough workouts to reach a fixed target, and
 * words the result for display. Held workouts are counted per day, days are summed into months,
 * and both tallies go through the same builder. Results are memoized.
 */
import { formatMonthName, formatPastDate } from '@/core/dates/dateTexts';
import { compareText } from '@/core/text/compareText';
import { countWithPlural } from '@/core/text/plural';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { sessionsByDate } from '@/model/sessions/sessionIndex';
import { memoized } from '@/model/slices/memoized';
import { memoizedByKey } from '@/model/slices/memoizedByKey';
import { workoutKeyOf } from './sessionSlots';

const MILESTONE_TARGETS = { day: 10, month: 100 } as const;

export const MILESTONE_SPANS = { day: 'день', month: 'месяц' } as const;

interface Milestone {
  readonly key: keyof typeof MILESTONE_TARGETS;
  readonly target: number;
  /** The days or months that reached the target, the earliest first. */
  readonly hits: readonly string[];
  /** Of equal ones the latest; null before the first workout. */
  readonly best: { readonly key: string; readonly count: number } | null;
}

export function milestones(sessions: readonly Session[], today: LocalDate): readonly Milestone[] {
  // The arguments swap places because the memoized function takes the date as its key first.
  return milestonesOf(today, sessions);
}

export function milestoneText({ key, hits, best }: Milestone, today: LocalDate): string {
  const label = (when: string) =>
    key === 'day' ? formatPastDate(when, today) : `${formatMonthName(when)} ${when.slice(0, 4)}`;
  const last = hits.at(-1);
  // With no hits yet the best result so far stands in; with no workouts at all the text is empty.
  if (!last) return best ? `лучший ${MILESTONE_SPANS[key]} — ${best.count} · ${label(best.key)}` : '';
  return hits.length === 1
    ? label(last)
    : `${countWithPlural(hits.length, 'раз', 'раза', 'раз')} · последний — ${label(last)}`;
}

const milestonesOf = memoizedByKey((today, sessions: readonly Session[]) => {
  const days = new Map<string, number>();
  const months = new Map<string, number>();
  for (const [date, ofDay] of sessionsByDate(sessions)) {
    // Days after today count as 0 and are skipped, so the maps hold only dates with held workouts.
    const count = date <= today ? workoutsOfDay(ofDay) : 0;
    if (count === 0) continue;
    const month = date.slice(0, 7);
    days.set(date, count);
    // A month is the sum of its daily counts: days with 6, 10 and 4 workouts make 20.
    months.set(month, (months.get(month) ?? 0) + count);
  }
  return [milestoneOf('day', days), milestoneOf('month', months)];
});

/**
 * Sessions with the same workout key count once, so a set is used and not the number of sessions.
 */
const workoutsOfDay = memoized(
  (ofDay: readonly Session[]) => new Set(ofDay.filter(({ status }) => status === 'done').map(workoutKeyOf)).size,
);

function milestoneOf(key: Milestone['key'], counts: ReadonlyMap<string, number>): Milestone {
  const target = MILESTONE_TARGETS[key];
  // Keys are year-first dates or months, so text order is time order; the latest hit and the
  // latest best both depend on it.
  const inOrder = Array.from(counts, ([when, count]) => ({ key: when, count })).sort((a, b) =>
    compareText(a.key, b.key),
  );
  // The 0 keeps an empty map from giving -Infinity; no entry matches it then, and the best is
  // null.
  const most = Math.max(0, ...counts.values());
  return {
    key,
    target,
    hits: inOrder.filter(({ count }) => count >= target).map((hit) => hit.key),
    best: inOrder.findLast(({ count }) => count === most) ?? null,
  };
}
