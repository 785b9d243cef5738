import { addDays, daysInMonth, makeLocalDate, splitLocalDate, toLocalDateString, weekdayOf } from './localDate';

function daysSinceMonday(date: string): number {
  return (weekdayOf(date) + 6) % 7;
}

/** The Monday of the date's week. */
export function weekStart(date: string): string {
  return addDays(date, -daysSinceMonday(date));
}

/** Monday to Sunday of the date's week. */
export function weekDates(date: string): string[] {
  return Array.from({ length: 7 }, (_, day) => addDays(weekStart(date), day));
}

export function monthStartOf(date: string): string {
  return `${date.slice(0, 7)}-01`;
}

/** The last day of the month, of a date or of a month written YYYY-MM. */
export function monthEndOf(date: string): string {
  const { year, month } = splitLocalDate(date);
  return makeLocalDate(year, month, daysInMonth(year, month));
}

/** The first day of the month that lies so many months after the date's month. */
export function shiftMonthStart(date: string, months: number): string {
  const { year, month } = splitLocalDate(date);
  return toLocalDateString(new Date(year, month - 1 + months, 1));
}

/** The same step for a month written YYYY-MM. */
export function shiftMonth(monthKey: string, months: number): string {
  return shiftMonthStart(monthKey, months).slice(0, 7);
}

/** A month is whole on the day of the month on which it began. */
export function wholeMonthsBetween(earlier: string, later: string): number {
  const from = splitLocalDate(earlier);
  const to = splitLocalDate(later);
  return (to.year - from.year) * 12 + to.month - from.month - (to.day < from.day ? 1 : 0);
}

/** The same day so many months on, or the last day of a month that is too short for it. */
export function sameDayMonthsLater(date: string, months: number): string {
  const { year, month } = splitLocalDate(shiftMonthStart(date, months));
  return makeLocalDate(year, month, Math.min(splitLocalDate(date).day, daysInMonth(year, month)));
}

/** The weeks of a month, Monday first; cells outside the month are null. */
export function monthGridMondayFirst(year: number, month: number): (string | null)[][] {
  const leading = daysSinceMonday(makeLocalDate(year, month, 1));
  const length = daysInMonth(year, month);
  return Array.from({ length: Math.ceil((leading + length) / 7) }, (_, week) =>
    Array.from({ length: 7 }, (_, column) => {
      const day = week * 7 + column - leading + 1;
      return day >= 1 && day <= length ? makeLocalDate(year, month, day) : null;
    }),
  );
}
