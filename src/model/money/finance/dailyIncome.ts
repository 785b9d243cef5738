/*
 * Turns sessions, charges and payments into the money of a month, day by day, and of a single day,
 * client by client. Earnings come from charges, so a cancelled session that was charged brings
 * money without being a workout. The month is built as unrounded day rows, to which the worth of
 * booked sessions is added from today on, and rounding waits until the running sums. The functions
 * keep no state and read what they need from the input.
 */
import { sumOf } from '@/core/arithmetic';
import { splitLocalDate } from '@/core/dates/localDate';
import { monthEndOf, monthStartOf } from '@/core/dates/weeksAndMonths';
import { wholeRubles } from '@/model/money/amounts';
import { paidSessionPrice } from '@/model/money/balance/contractFinance';
import { packageThatPaidForSlot } from '@/model/money/charges/sessionDeduction';
import { packageOfSession } from '@/model/money/charges/sessionPackage';
import { findContract } from '@/model/money/contracts/contractIndex';
import { sessionUnits } from '@/model/money/sessionUnits';
import { pairSlotPartnerSessions } from '@/model/money/sharing/pairSessions';
import { contractIncludesClient } from '@/model/money/sharing/usableContracts';
import type { Session } from '@/model/records/session';
import type { LocalDate, Money, Month } from '@/model/records/values';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { groupBy } from '@/model/slices/sliceIndex';
import { type ClientAmount, receivedByClient } from '@/model/statistics/clientValue';
import { cumulativeDailyIncome } from '@/model/statistics/income';
import { sumEarned } from '@/model/statistics/periodStats';
import { datesOfRange } from '@/model/statistics/periods';
import { groupSessionsBySlot } from '@/model/statistics/sessionSlots';
import { earningsBetween, type StatsInput } from '@/model/statistics/statsInput';

/** Running totals from the 1st: `earned` and `received` up to today, `plan` to the end of the month. */
interface MonthIncomeSeries {
  /**
   * Day of the month of today, from 1; also the length of `earned`.
   */
  readonly day: number;
  readonly daysInMonth: number;
  readonly earned: readonly Money[];
  readonly received: readonly Money[];
  /** The money earned, and what the booked sessions will earn. */
  readonly plan: readonly Money[];
}

export interface MonthDayRow {
  readonly date: LocalDate;
  /**
   * Counts slots with a session that was held, not sessions.
   */
  readonly workouts: number;
  /** Not rounded, so that the days add up to the month. */
  readonly earned: number;
}

interface ClientDay {
  readonly clientId: string;
  readonly workouts: number;
  /**
   * Rounded to whole roubles for each client, so these need not add up to the exact sum of the
   * day.
   */
  readonly earned: Money;
  /** What his workouts were charged to; a pair's package is charged once for both. */
  readonly charge: 'own' | 'partner' | 'none';
}

/**
 * The two lists are independent: a client may train without paying that day, or pay without
 * training.
 */
interface DayBreakdown {
  /** Who trained or was charged; the one who brought most first. */
  readonly clients: readonly ClientDay[];
  readonly payments: readonly ClientAmount[];
}

export function monthIncomeSeries(input: StatsInput, today: LocalDate): MonthIncomeSeries {
  const month = today.slice(0, 7);
  const { day } = splitLocalDate(today);
  const days = monthDailyEarnings(input, month, today);
  return {
    day,
    daysInMonth: days.length,
    earned: cumulativeRounded(days.slice(0, day).map(({ earned }) => earned)),
    received: cumulativeDailyIncome(input.payments, month, day),
    plan: cumulativeRounded(days.map(({ date, earned }) => earned + (date >= today ? bookedValue(input, date) : 0))),
  };
}

/** Each running sum is rounded, but what is carried on is not. */
function cumulativeRounded(values: readonly number[]): readonly number[] {
  // For two sessions at 10,000 / 3 the sums are 3333.33 and 6666.67, shown as 3333 and 6667.
  // Carrying on the rounded 3333 would give 6666 and lose a rouble.
  let sum = 0;
  return values.map((value) => {
    sum += value;
    return wholeRubles(sum);
  });
}

/** Days after today are zeros. */
export function monthDailyEarnings(input: StatsInput, month: Month, today: LocalDate): readonly MonthDayRow[] {
  const [first, last] = [monthStartOf(month), monthEndOf(month)];
  // Charges are fetched once for the month and grouped, so that a day is a lookup in the loop
  // below.
  const earnings = groupBy(earningsBetween(input, first, last), ({ date }) => date);
  return datesOfRange(first, last).map((date) => {
    // Cuts off sessions dated ahead even if they are already marked or charged, so that `plan`
    // starts from zero there.
    if (date > today) return { date, workouts: 0, earned: 0 };
    const workouts = groupSessionsBySlot(sessionsOnDate(input.sessions, date), date, date, 'done').length;
    return { date, workouts, earned: sumEarned(earnings.get(date) ?? []) };
  });
}

/**
 * A session gets in if it was held or if it was charged, so a charged cancellation shows its
 * client with 0 workouts and the money.
 */
export function dayBreakdown(input: StatsInput, date: LocalDate): DayBreakdown {
  const earnings = groupBy(earningsBetween(input, date, date), ({ sessionId }) => sessionId);
  const sessions = sessionsOnDate(input.sessions, date).filter(
    ({ id, status }) => status === 'done' || earnings.has(id),
  );
  const isCharged = ({ id }: Session) => earnings.has(id);
  // Looks for a charge on the other half of the pair in the same slot. Just the sessions kept
  // above are searched, which is enough, since a charged one is among them.
  const isPartnerCharged = (session: Session) => {
    const contract = findContract(input.activeContracts, session.contractId);
    return !!contract && pairSlotPartnerSessions(session, contract, sessions, input).some(isCharged);
  };
  // An own charge outweighs the partner's: with one session of each sort the client counts as
  // 'own'. The partner's money is not added to his `earned`.
  const clients = Array.from(
    groupBy(sessions, ({ clientId }) => clientId),
    ([clientId, own]): ClientDay => ({
      clientId,
      workouts: own.filter(({ status }) => status === 'done').length,
      earned: wholeRubles(sumEarned(own.flatMap(({ id }) => earnings.get(id) ?? []))),
      charge: own.some(isCharged) ? 'own' : own.some(isPartnerCharged) ? 'partner' : 'none',
    }),
  );
  // Sorting in place is fine, as the array was built just above; clients with equal money keep the
  // order of their sessions.
  return {
    clients: clients.sort((a, b) => b.earned - a.earned),
    payments: receivedByClient(input.payments, date, date),
  };
}

/** An hour of a pair will be charged once. */
function bookedValue(input: StatsInput, date: LocalDate): number {
  const planned = sessionsOnDate(input.sessions, date).filter(({ status }) => status === 'planned');
  const charges = new Map<string, number>();
  for (const session of planned) {
    const contract = packageOfSession(session, input);
    // Nothing is to come from a session without a package, or from an hour that a package has
    // already paid for.
    if (!contract || packageThatPaidForSlot(session, contract, input)) continue;
    const ofPair = contract.pairClientId && contractIncludesClient(contract, session.clientId);
    // Both halves of a pair share the key of package and time, while another session has its own
    // id. The date is not needed, since one day is handled per call.
    const key = ofPair ? `${contract.id} ${session.time}` : session.id;
    // If the two halves differ in length, the dearer one counts instead of their sum. At 10,000
    // for 10 sessions, an hour of one unit gives 1000 for the pair, not 2000.
    charges.set(key, Math.max(charges.get(key) ?? 0, sessionUnits(session) * paidSessionPrice(contract)));
  }
  return sumOf([...charges.values()], (value) => value);
}
