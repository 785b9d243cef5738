/** The lines of the coach's profile that sum up his work. */
import { sumOf } from '@/core/arithmetic';
import { WEEKDAY_SHORT_NAMES_MON_FIRST } from '@/core/dates/calendarNames';
import { timeToMinutes } from '@/core/dates/timeOfDay';
import { countWithPlural } from '@/core/text/plural';
import { roundMoney } from '@/model/money/amounts';
import type { Client } from '@/model/records/client';
import type { Payment } from '@/model/records/payment';
import type { Regulation } from '@/model/records/regulation';
import type { AvailabilityRule } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate, Money } from '@/model/records/values';
import { memoizedByKey } from '@/model/slices/memoizedByKey';
import { confirmedPaymentAmount } from '@/model/statistics/income';
import { workoutKeyOf } from '@/model/statistics/sessionSlots';
import { type StatsInput, statsInputOf } from '@/model/statistics/statsInput';

/** «Пн–Пт · 09:00–18:00», or the hours of a week when the days differ. */
export function workingHoursSummary(rules: readonly AvailabilityRule[]): string | null {
  // The first rule is the measure for the others, and without one there is nothing to say.
  const [first] = rules;
  if (!first) return null;
  // Moves the week's start from Sunday to Monday: 1 becomes 0, and Sunday's 0 becomes 6.
  const worked = new Set(rules.map(({ weekday }) => (weekday + 6) % 7));
  const alike = rules.every(({ startTime, endTime }) => startTime === first.startTime && endTime === first.endTime);
  // Fewer days than rules means that some day has two of them. One pair of times would then hide
  // the second, so the hours are added up even when the times are alike.
  if (alike && worked.size === rules.length) return `${dayRunsText(worked)} · ${first.startTime}–${first.endTime}`;
  const minutes = sumOf(rules, ({ startTime, endTime }) => timeToMinutes(endTime) - timeToMinutes(startTime));
  return `${dayRunsText(worked)} · ${Math.round(minutes / 60)} ч в неделю`;
}

/** The days are counted from Monday. */
function dayRunsText(days: ReadonlySet<number>): string {
  const runs: string[][] = [];
  WEEKDAY_SHORT_NAMES_MON_FIRST.forEach((name, day) => {
    if (!days.has(day)) return;
    // A day whose eve isn't worked opens a new run. Monday looks for -1, which is never there, so
    // a run doesn't reach back from Monday to Sunday: 0, 4, 5, 6 give «Пн, Пт–Вс».
    if (!days.has(day - 1)) runs.push([]);
    runs.at(-1)?.push(name);
  });
  // A dash needs at least three days; two neighbours are listed with a comma, «Пн, Вт».
  return runs.map((run) => (run.length >= 3 ? `${run[0]}–${run.at(-1)}` : run.join(', '))).join(', ');
}

/**
 * Null until the rules have been configured, so that default values aren't shown as the coach's
 * choice. Zero hours has wording of its own, and the count of clauses is left out when there are
 * none.
 */
export function regulationSummary({
  configuredAt,
  cancellationWindowHours: hours,
  enabledClauses,
}: Regulation): string | null {
  if (!configuredAt) return null;
  const cancellation = hours === 0 ? 'Отмена в любое время' : `Отмена за ${hours} ч`;
  if (enabledClauses.length === 0) return cancellation;
  return `${cancellation} · ${countWithPlural(enabledClauses.length, 'условие', 'условия', 'условий')}`;
}

interface ProfileStats {
  /** A pair that trained at one time is one workout. */
  readonly done: number;
  /**
   * The active and the paused ones.
   */
  readonly clients: number;
  /**
   * Refunds are taken off, and payments dated after today are left out.
   */
  readonly received: Money;
}

export function coachProfileStats(state: StatsInput, today: LocalDate): ProfileStats {
  const { clients, sessions, payments } = statsInputOf(state);
  return profileStatsOf(today, clients, sessions, payments);
}

/**
 * Today is an argument and isn't read from the clock, so a remembered result can't hide a change
 * of day. The Set merges sessions with one workout key: two clients done at the same time give 1.
 * Only the first ten characters of paidAt are compared, so a time after the date doesn't push
 * today's payment out.
 */
const profileStatsOf = memoizedByKey(
  (
    today: LocalDate,
    clients: readonly Client[],
    sessions: readonly Session[],
    payments: readonly Payment[],
  ): ProfileStats => ({
    done: new Set(sessions.filter(({ status }) => status === 'done').map(workoutKeyOf)).size,
    clients: clients.filter(({ status }) => status === 'active' || status === 'paused').length,
    received: roundMoney(
      sumOf(
        payments.filter(({ paidAt }) => paidAt.slice(0, 10) <= today),
        confirmedPaymentAmount,
      ),
    ),
  }),
);
