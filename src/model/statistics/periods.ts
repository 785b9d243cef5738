import { addDays, daysBetween, makeLocalDate, splitLocalDate } from '@/core/dates/localDate';
import { monthEndOf, monthStartOf, shiftMonthStart, weekStart } from '@/core/dates/weeksAndMonths';
import type { LocalDate } from '@/model/records/values';

/** Both days belong to it. */
export interface DateRange {
  readonly start: LocalDate;
  readonly end: LocalDate;
}

export type CalendarKind = 'week' | 'month' | 'year';
export type PeriodKind = CalendarKind | 'custom';

export interface Period<Kind extends PeriodKind = PeriodKind> extends DateRange {
  readonly kind: Kind;
}

export type CalendarPeriod = Period<CalendarKind>;

export interface RangePreset {
  readonly key: string;
  readonly label: string;
  readonly from: LocalDate;
  readonly to: LocalDate;
}

/** Before every date that a record can have. */
export const BEGINNING_OF_TIME = '0000-01-01';

/** A week runs from Monday to Sunday. */
export function periodRangeOf<Kind extends CalendarKind>(kind: Kind, date: LocalDate): Period<Kind> {
  if (kind === 'week') return { kind, start: weekStart(date), end: addDays(weekStart(date), 6) };
  if (kind === 'month') return { kind, start: monthStartOf(date), end: monthEndOf(date) };
  return { kind, start: yearStartOf(date), end: `${date.slice(0, 4)}-12-31` };
}

export function yearStartOf(date: LocalDate): LocalDate {
  return `${date.slice(0, 4)}-01-01`;
}

export function shiftPeriod<Kind extends CalendarKind>({ kind, start }: Period<Kind>, n: number): Period<Kind> {
  if (kind === 'week') return periodRangeOf(kind, addDays(start, 7 * n));
  return periodRangeOf(kind, shiftMonthStart(start, kind === 'year' ? 12 * n : n));
}

export function isDateInPeriod({ start, end }: DateRange, date: LocalDate): boolean {
  return start <= date && date <= end;
}

/** Both ends counted. */
export function daysOfRange(from: LocalDate, to: LocalDate): number {
  return daysBetween(from, to) + 1;
}

export function datesOfRange(from: LocalDate, to: LocalDate): readonly LocalDate[] {
  return Array.from({ length: Math.max(0, daysOfRange(from, to)) }, (_, day) => addDays(from, day));
}

/** A week goes back by whole weeks, so that Monday is compared with Monday. */
function yearAgoPeriod(period: CalendarPeriod): CalendarPeriod {
  return shiftPeriod(period, { week: -52, month: -12, year: -1 }[period.kind]);
}

/** A period that is still running is compared with only as much of the earlier one as has passed of itself. */
export function comparisonRange(period: CalendarPeriod, today: LocalDate, mode: 'prev' | 'year'): DateRange {
  const { start, end } = mode === 'prev' ? shiftPeriod(period, -1) : yearAgoPeriod(period);
  if (!isDateInPeriod(period, today)) return { start, end };
  if (period.kind === 'week') return { start, end: addDays(start, daysBetween(period.start, today)) };
  return { start, end: sameDayMonthsAway(today, period.kind === 'month' && mode === 'prev' ? -1 : -12) };
}

interface ComparisonRanges {
  readonly prev: DateRange;
  /** Null for a range of more than a year: the one a year earlier is largely the same days. */
  readonly year: DateRange | null;
}

export function customComparisonRanges(from: LocalDate, to: LocalDate): ComparisonRanges {
  const yearAgo = { start: sameDayMonthsAway(from, -12), end: sameDayMonthsAway(to, -12) };
  return {
    prev: { start: addDays(from, -daysOfRange(from, to)), end: addDays(from, -1) },
    year: yearAgo.end < from ? yearAgo : null,
  };
}

/**
 * There is nothing to compare with before the coach began. The month after his first one is held against the days that
 * he had in it; a year or a free range needs an earlier one in which he was there for half the time at least.
 */
export function isComparable({ start, end }: DateRange, firstActivity: LocalDate | null, kind: PeriodKind): boolean {
  const daysThere = firstActivity ? daysOfRange(firstActivity, end) : 0;
  const isLong = kind === 'year' || kind === 'custom';
  return daysThere > 0 && (!isLong || daysThere * 2 >= daysOfRange(start, end));
}

export function customRangePresets(today: LocalDate, firstActivity: LocalDate | null): readonly RangePreset[] {
  return [
    { key: 'month', label: 'Этот месяц', from: monthStartOf(today) },
    { key: '30d', label: '30 дней', from: addDays(today, -29) },
    { key: '3m', label: '3 месяца', from: lastThreeMonths(today).start },
    { key: 'year', label: 'С начала года', from: yearStartOf(today) },
    { key: 'all', label: 'Всё время', from: firstActivity && firstActivity < today ? firstActivity : today },
  ].map((preset) => ({ ...preset, to: today }));
}

export function lastThreeMonths(today: LocalDate): DateRange {
  return { start: addDays(sameDayMonthsAway(today, -3), 1), end: today };
}

/** Stops at the last day of a shorter month: a month before 31 March is the end of February. */
function sameDayMonthsAway(date: LocalDate, months: number): LocalDate {
  const { year, month, day: lastDay } = splitLocalDate(monthEndOf(shiftMonthStart(date, months)));
  return makeLocalDate(year, month, Math.min(lastDay, splitLocalDate(date).day));
}
