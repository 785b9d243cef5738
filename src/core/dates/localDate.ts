/**
 * A local date is the text YYYY-MM-DD: that day on the device's own calendar, never converted between zones.
 * Such texts compare and sort in the order of time.
 */
import { pad2 } from '@/core/text/numbers';

export const DAY_MS = 86_400_000;

export function makeLocalDate(year: number, month: number, day: number): string {
  return `${year}-${pad2(month)}-${pad2(day)}`;
}

/** Month from 1 to 12. A missing part is NaN. */
export function splitLocalDate(date: string): { year: number; month: number; day: number } {
  const [year, month, day] = date.split('-');
  return { year: Number(year), month: Number(month), day: Number(day) };
}

/** Local midnight of that day. */
function parseLocalDate(date: string): Date {
  const { year, month, day } = splitLocalDate(date);
  return new Date(year, month - 1, day);
}

export function toLocalDateString(moment: Date): string {
  return makeLocalDate(moment.getFullYear(), moment.getMonth() + 1, moment.getDate());
}

export function todayLocalDate(): string {
  return toLocalDateString(new Date());
}

/** The local date of a timestamp; a plain date stays as it is. */
export function toLocalDateFromIso(text: string): string {
  return text.includes('T') ? toLocalDateString(new Date(text)) : text;
}

/** The same on every device, but for the coach it may have been another day. */
export function dayInLondon(instant: string): string {
  return instant.slice(0, 10);
}

export function isValidLocalDate(text: string): boolean {
  if (!/^\d{4}-\d{2}-\d{2}$/.test(text)) return false;
  const { year, month, day } = splitLocalDate(text);
  return month >= 1 && month <= 12 && day >= 1 && day <= daysInMonth(year, month);
}

/** Today is not past, and neither is a missing date. */
export function isPastDate(date: string | null | undefined, now: Date = new Date()): boolean {
  return !!date && parseLocalDate(date) < localMidnight(now);
}

function localMidnight(moment: Date): Date {
  return new Date(moment.getFullYear(), moment.getMonth(), moment.getDate());
}

/** 0 is Sunday, 6 is Saturday. */
export function weekdayOf(date: string): number {
  return parseLocalDate(date).getDay();
}

export function daysInMonth(year: number, month: number): number {
  return new Date(year, month, 0).getDate();
}

export function addDays(date: string, days: number): string {
  const { year, month, day } = splitLocalDate(date);
  return toLocalDateString(new Date(year, month - 1, day + days));
}

/** Between two local midnights. Rounded, so that a day with a clock change still counts as one. */
function wholeDaysBetween(from: Date, to: Date): number {
  return Math.round((to.getTime() - from.getTime()) / DAY_MS);
}

/** Negative when `to` is the earlier date. */
export function daysBetween(from: string, to: string): number {
  return wholeDaysBetween(parseLocalDate(from), parseLocalDate(to));
}
