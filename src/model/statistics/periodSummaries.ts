/*
 * Sums up days, weeks and months for the coach, with the change against the period before. The
 * figures come from `computePeriodStats`, and what is decided here is which periods to show. A
 * period may close before its last date, once no work is left in it, so that a Friday can already
 * bring the totals of the week. Both the summary of a day and the list of finished periods depend
 * on that rule.
 */
import { MONTH_NAMES_DATIVE } from '@/core/dates/calendarNames';
import { addDays, splitLocalDate, weekdayOf } from '@/core/dates/localDate';
import { monthGoalFor } from '@/model/goals/monthGoals';
import type { CoachMonthGoal } from '@/model/records/goal';
import type { Session } from '@/model/records/session';
import type { LocalDate, Money } from '@/model/records/values';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { groupBy } from '@/model/slices/sliceIndex';
import { firstActivityDate } from './activity';
import { workingCapacityHours } from './capacity';
import { percentChange } from './percentChange';
import { periodSeries, type SeriesUnit } from './periodSeries';
import { computePeriodStats } from './periodStats';
import { type DateRange, datesOfRange, type Period, periodRangeOf, shiftPeriod } from './periods';
import { type StatsInput, sessionsBetween } from './statsInput';

/** By weekday number, Sunday first. */
export const LAST_WEEKDAY_PHRASES = [
  'к прошлому воскресенью',
  'к прошлому понедельнику',
  'к прошлому вторнику',
  'к прошлой среде',
  'к прошлому четвергу',
  'к прошлой пятнице',
  'к прошлой субботе',
] as const;

const MONDAY_TO_FRIDAY = [1, 2, 3, 4, 5];

export interface PeriodSummary {
  readonly kind: SeriesUnit;
  readonly period: Period<SeriesUnit>;
  readonly earned: Money;
  readonly received: Money;
  readonly workouts: number;
  readonly clients: number;
  /** Of the earned money against the whole period before, in per cent. */
  readonly change: number | null;
  /**
   * Set for a month only; a week has none.
   */
  readonly goal: Money | null;
}

interface DaySummary {
  readonly workouts: number;
  readonly earned: Money;
  readonly clients: number;
  readonly lastWeekEarned: Money;
  /** The week and the month that this day closes. */
  readonly periods: readonly PeriodSummary[];
}

export interface MonthlyTotal {
  readonly period: Period;
  readonly label: string;
  readonly workouts: number;
  readonly received: Money;
  readonly current: boolean;
  /** Before the coach's history. */
  readonly empty: boolean;
}

/**
 * The day is a range that starts and ends today, and it is held against the same weekday a week
 * ago. A period appears only if it is over for work, so on an ordinary day the list is empty.
 */
export function daySummary(input: StatsInput, goals: readonly CoachMonthGoal[], today: LocalDate): DaySummary {
  const { workouts, earned, activeClients } = computePeriodStats(input, today, today, today);
  const weekAgo = addDays(today, -7);
  return {
    workouts,
    earned,
    clients: activeClients.length,
    lastWeekEarned: computePeriodStats(input, weekAgo, weekAgo, today).earned,
    periods: [periodRangeOf('week', today), periodRangeOf('month', today)]
      .filter((period) => isPeriodOverForWork(input, period, today))
      .map((period) => periodSummary(input, goals, period, today)),
  };
}

function periodSummary(
  input: StatsInput,
  goals: readonly CoachMonthGoal[],
  period: Period<SeriesUnit>,
  today: LocalDate,
): PeriodSummary {
  const { earned, received, workouts, activeClients } = computePeriodStats(input, period.start, period.end, today);
  // The earlier period is taken whole. That is fair because the callers pass only periods in which
  // no more work is expected.
  const before = shiftPeriod(period, -1);
  return {
    kind: period.kind,
    period,
    earned,
    received,
    workouts,
    clients: activeClients.length,
    change: percentChange(earned, computePeriodStats(input, before.start, before.end, today).earned),
    goal: period.kind === 'month' ? monthGoalFor(goals, period.start) : null,
  };
}

/** The finished periods with held workouts, the newest first. */
export function periodTotalsList(
  input: StatsInput,
  goals: readonly CoachMonthGoal[],
  kind: SeriesUnit,
  today: LocalDate,
  count = 12,
): readonly PeriodSummary[] {
  const first = firstActivityDate(input);
  if (!first) return [];
  let period = periodRangeOf(kind, today);
  // `isPeriodOverForWork` looks only at the days after today, so sessions still planned for today
  // need their own check. Without it a week could enter the list before its last workout was held.
  const worksToday = sessionsOnDate(input.sessions, today).some(({ status }) => status === 'planned');
  if (worksToday || !isPeriodOverForWork(input, period, today)) period = shiftPeriod(period, -1);

  const rows: PeriodSummary[] = [];
  // Goes back until there are enough rows or the period ends before the first activity. Periods
  // without workouts are skipped and do not use up `count`, so the twelve rows may reach further
  // back than twelve periods.
  for (; rows.length < count && period.end >= first; period = shiftPeriod(period, -1)) {
    const summary = periodSummary(input, goals, period, today);
    if (summary.workouts > 0) rows.push(summary);
  }
  return rows;
}

/** The twelve months up to this one. */
export function monthlyTotals(input: StatsInput, today: LocalDate): readonly MonthlyTotal[] {
  // Without any activity every month is marked empty. Otherwise the month in which it began is
  // not, even if nothing was held in it.
  const first = firstActivityDate(input);
  return periodSeries(input, 'month', today).map(({ period, label, current, stats: { workouts, received } }) => ({
    period,
    label,
    workouts,
    received,
    current,
    empty: !first || period.end < first,
  }));
}

/** Nothing is booked in the rest of the period, and no working day is left in it. */
function isPeriodOverForWork(input: StatsInput, { start, end }: DateRange, today: LocalDate): boolean {
  // The last day itself closes the period, whatever is still planned for that day.
  if (end <= today) return true;
  // A booking outweighs the usual days: a planned Saturday keeps the week open for a coach who
  // works Monday to Friday.
  if (computePeriodStats(input, start, end, today).plannedWorkouts > 0) return false;
  const tomorrow = addDays(today, 1);
  // Entered working hours decide alone, and the habits below are not consulted. If Thursday is the
  // only working day, the week closes on Thursday evening's date already, with Friday to Sunday at
  // zero hours.
  if (input.availabilityRules.length > 0) return workingCapacityHours(input, tomorrow, end) === 0;
  const workdays = typicalWorkWeekdays(input.sessions, today);
  return !datesOfRange(tomorrow, end).some((date) => workdays.includes(weekdayOf(date)));
}

/** For a coach without working hours: the weekdays on which he worked at least twice in the last four weeks. */
function typicalWorkWeekdays(sessions: readonly Session[], today: LocalDate): readonly number[] {
  // Today is left out, so the 28 days before it hold each weekday exactly four times and none has
  // a better chance.
  const held = sessionsBetween(sessions, addDays(today, -28), addDays(today, -1)).filter((it) => it.status === 'done');
  // Dates are made unique first, or two sessions on one Sunday would pass for two Sundays.
  const datesByWeekday = groupBy([...new Set(held.map(({ date }) => date))], weekdayOf);
  const usual = [...datesByWeekday].flatMap(([weekday, dates]) => (dates.length >= 2 ? weekday : []));
  // Too little history gives no usual days. An empty list would close every period without
  // bookings at once, so Monday to Friday stand in.
  return usual.length > 0 ? usual : MONDAY_TO_FRIDAY;
}

/** «▲ +12% к прошлой неделе», «▼ -5% к февралю» */
export function periodChangeText({ change, period }: PeriodSummary): string | null {
  // Null means that there was nothing to measure against, and the caller shows no line.
  if (change === null) return null;
  // Shifting the period rather than subtracting one from the month takes January back to December.
  const { month } = splitLocalDate(shiftPeriod(period, -1).start);
  const against = period.kind === 'week' ? 'прошлой неделе' : MONTH_NAMES_DATIVE[month - 1];
  // A negative number brings its own minus, so only the rise gets a sign. No change counts as a
  // rise: «▲ +0%».
  return `${change >= 0 ? '▲ +' : '▼ '}${change}% к ${against}`;
}
