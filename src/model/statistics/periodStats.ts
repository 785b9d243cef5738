/*
 * Works out the figures of a range of dates for one input and keeps them, so that later calls get
 * the same object. The range is cut at today for what has happened, while planned work and awaited
 * money run to the end that was asked for. `statsOf` fixes the cut end and the day from which the
 * coach counts as working, and the helpers below it take these instead of finding them again. The
 * earnings are fetched once and used for the income, the price and the charges alike.
 */
import { roundTo, sumOf } from '@/core/arithmetic';
import { addDays } from '@/core/dates/localDate';
import { roundMoney, wholeRubles } from '@/model/money/amounts';
import { isPendingClaim } from '@/model/money/payments/paymentClaims';
import type { Contract } from '@/model/records/contract';
import type { LocalDate, Money } from '@/model/records/values';
import { memoized } from '@/model/slices/memoized';
import { firstHeldDates, firstWorkDate } from './activity';
import { type Attendance, attendanceStats } from './attendance';
import { workingCapacityHours } from './capacity';
import { sumPaymentsBetween } from './income';
import { daysOfRange, isDateInPeriod } from './periods';
import { isSale, renewalsBetween } from './renewals';
import type { SessionEarning } from './sessionEarnings';
import { groupSessionsBySlot, type SessionSlot } from './sessionSlots';
import { contractsCreatedBetween, earningsBetween, type StatsInput, sessionsBetween } from './statsInput';

interface ContractSales {
  readonly count: number;
  readonly sum: Money;
  readonly avg: Money | null;
  readonly contracts: readonly Contract[];
}

/** Every figure of one range of dates. A workout is one slot of the coach's time, a visit one client's session. */
export interface PeriodStats {
  readonly from: LocalDate;
  /** The end that was asked for, or today when that is earlier. */
  readonly to: LocalDate;
  /** Since the coach began; less than one counts as one. */
  readonly weeks: number;
  readonly workouts: number;
  readonly visits: number;
  readonly hours: number;
  /** From tomorrow to the end that was asked for. */
  readonly plannedWorkouts: number;
  readonly plannedHours: number;
  readonly received: Money;
  /** Payments and claims that wait for a confirmation. */
  readonly pending: Money;
  readonly claims: number;
  /** Whole roubles. */
  readonly earned: Money;
  readonly paidUnits: number;
  /**
   * Null without held workouts, even if cancellations earned something.
   */
  readonly pricePerWorkout: Money | null;
  readonly renewed: number;
  readonly notRenewed: number;
  readonly deciding: number;
  readonly sales: ContractSales;
  readonly activeClients: readonly string[];
  readonly newClients: readonly string[];
  readonly attendance: Attendance;
  readonly cancelled: number;
  readonly cancelledCharged: number;
  readonly noShow: number;
  /** What cancellations and no-shows earned. */
  readonly chargedSum: Money;
  /** Working hours since the coach began, up to the last planned workout. */
  readonly capacity: number;
  /**
   * In per cent, and it may pass 100. Null when there are no working hours to divide by.
   */
  readonly load: number | null;
  /** Visits of one client in a week. */
  readonly frequency: number | null;
}

/**
 * The cache hangs on the input, so a new input starts with an empty map and old figures cannot
 * leak into it.
 */
const statsCacheOf = memoized((_input: StatsInput) => new Map<string, PeriodStats>());

/** Computed once for one input: the tiles, the chart and the sections ask for the same periods. */
export function computePeriodStats(input: StatsInput, from: LocalDate, end: LocalDate, today: LocalDate): PeriodStats {
  const cache = statsCacheOf(input);
  // Today belongs in the key, because the same range has other figures once the day changes.
  const key = `${from} ${end} ${today}`;
  const stats = cache.get(key) ?? statsOf(input, from, end, today);
  cache.set(key, stats);
  return stats;
}

/**
 * Takes the contracts by the day of their creation, not by payment, and keeps only those that
 * count as a sale. The average is null for no sales, which avoids dividing by zero.
 */
function contractSales(all: readonly Contract[], from: LocalDate, to: LocalDate): ContractSales {
  const contracts = contractsCreatedBetween(all, from, to).filter(isSale);
  const sum = roundMoney(sumOf(contracts, (contract) => contract.priceSnapshot));
  return {
    count: contracts.length,
    sum,
    avg: contracts.length > 0 ? wholeRubles(sum / contracts.length) : null,
    contracts,
  };
}

export function heldSlotsBetween(input: StatsInput, from: LocalDate, to: LocalDate): readonly SessionSlot[] {
  return groupSessionsBySlot(sessionsBetween(input.sessions, from, to), from, to, 'done');
}

export function sumEarned(earnings: readonly SessionEarning[]): number {
  return sumOf(earnings, ({ amount }) => amount);
}

function statsOf(input: StatsInput, from: LocalDate, end: LocalDate, today: LocalDate): PeriodStats {
  // Dates are ISO strings, so comparing them as text puts them in order. For a range that lies
  // ahead `to` falls before `from`.
  const to = end < today ? end : today;
  const earnings = earningsBetween(input, from, to);
  const earned = wholeRubles(sumEarned(earnings));
  const began = firstWorkDate(input);
  // The start moves only if the coach began inside the range. If he began earlier, or after `to`,
  // the range is taken from its own start.
  const workedFrom = began && began > from && began <= to ? began : from;
  // The floor of one week keeps a single day from multiplying the frequency by seven, and also
  // catches the zero or negative length of a range that lies ahead.
  const weeks = Math.max(1, daysOfRange(workedFrom, to) / 7);
  const time = workingTime(input, from, to, end, today, workedFrom);
  const renewals = renewalsBetween(input, from, to, today);
  return {
    from,
    to,
    weeks,
    ...time,
    ...visitFigures(input, from, to, earnings, weeks),
    ...awaitedMoney(input, from, end),
    received: sumPaymentsBetween(input.payments, from, to),
    earned,
    paidUnits: sumOf(earnings, ({ free, units }) => (free ? 0 : units)),
    pricePerWorkout: time.workouts > 0 ? wholeRubles(earned / time.workouts) : null,
    renewed: renewals.filter(({ renewedBy }) => renewedBy).length,
    notRenewed: renewals.filter(({ renewedBy, waiting }) => !renewedBy && !waiting).length,
    deciding: renewals.filter(({ waiting }) => waiting).length,
    sales: contractSales(input.activeContracts, from, to),
  };
}

function workingTime(
  input: StatsInput,
  from: LocalDate,
  to: LocalDate,
  end: LocalDate,
  today: LocalDate,
  workedFrom: LocalDate,
) {
  const held = heldSlotsBetween(input, from, to);
  // Today's planned sessions are in neither group: they are not held yet, and the planned ones
  // start tomorrow. For a past range the start lies after the end, so nothing is planned.
  const firstAhead = from > today ? from : addDays(today, 1);
  const planned = groupSessionsBySlot(sessionsBetween(input.sessions, firstAhead, end), firstAhead, end, 'planned');
  const hours = sumOf(held, (slot) => slot.hours);
  const plannedHours = sumOf(planned, (slot) => slot.hours);
  // The load adds planned hours to held ones, so the capacity must reach as far as the plans do.
  // Taking the last slot as the latest requires slots in order of date. Without plans the capacity
  // stops at `to`.
  const capacity = workingCapacityHours(input, workedFrom, planned.at(-1)?.date ?? to);
  return {
    workouts: held.length,
    hours,
    plannedWorkouts: planned.length,
    plannedHours,
    capacity,
    load: capacity > 0 ? Math.round(((hours + plannedHours) / capacity) * 100) : null,
  };
}

function visitFigures(
  input: StatsInput,
  from: LocalDate,
  to: LocalDate,
  earnings: readonly SessionEarning[],
  weeks: number,
) {
  const sessions = sessionsBetween(input.sessions, from, to);
  const visits = sessions.filter(({ status }) => status === 'done');
  // A set keeps the order of first appearance, so the clients come in the order of their visits.
  const activeClients = [...new Set(visits.map(({ clientId }) => clientId))];
  const attendance = attendanceStats(sessions);
  // Earnings carry only the id of a session. This map tells which of them belong to missed
  // sessions, and whether such a session was cancelled or a no-show.
  const missed = new Map(
    sessions
      .filter(({ status }) => status === 'cancelled' || status === 'no_show')
      .map(({ id, status }) => [id, status]),
  );
  const charges = earnings.filter(({ sessionId }) => missed.has(sessionId));
  // One session may stand in several earnings. It counts once here, while `chargedSum` adds up all
  // its amounts.
  const chargedIds = [...new Set(charges.map(({ sessionId }) => sessionId))];
  const perClient = activeClients.length > 0 ? visits.length / activeClients.length : null;
  // New clients are sought in the whole history, not in the sessions of the range, where everybody
  // would have a first visit. A client is new if his first held session falls between `from` and
  // `to`.
  return {
    visits: visits.length,
    activeClients,
    newClients: [...firstHeldDates(input.sessions)].flatMap(([id, date]) => (date >= from && date <= to ? id : [])),
    attendance,
    cancelled: attendance.cancelled,
    cancelledCharged: chargedIds.filter((id) => missed.get(id) === 'cancelled').length,
    noShow: attendance.noShow,
    chargedSum: wholeRubles(sumEarned(charges)),
    frequency: perClient === null ? null : roundTo(perClient / weeks, 1),
  };
}

/**
 * Uses the end that was asked for, not today: a payment of 20 March that waits for confirmation
 * counts on the 12th already. Only the first ten characters of a date are compared, since a time
 * after them would push the last day out of the range.
 */
function awaitedMoney(input: StatsInput, start: LocalDate, end: LocalDate) {
  const isInRange = (date: string) => isDateInPeriod({ start, end }, date.slice(0, 10));
  const payments = input.payments.filter(({ status, paidAt }) => status === 'pending' && isInRange(paidAt));
  const claims = input.paymentClaims.filter((claim) => isPendingClaim(claim) && isInRange(claim.paidOn));
  return { pending: roundMoney(sumOf([...payments, ...claims], ({ amount }) => amount)), claims: claims.length };
}
