/** A time of day is the text HH:MM; "24:00" is the end of a day. */
import { pad2 } from '@/core/text/numbers';
import { splitLocalDate } from './localDate';

export const MINUTE_MS = 60_000;
export const HOUR_MS = 3_600_000;
export const MINUTES_PER_DAY = 1440;

export function timeToMinutes(time: string): number {
  const [hours, minutes] = time.split(':');
  return Number(hours) * 60 + Number(minutes);
}

/** Does not wrap at midnight: 1500 is "25:00". */
export function minutesToTime(minutes: number): string {
  return `${pad2(Math.floor(minutes / 60))}:${pad2(minutes % 60)}`;
}

/** Wraps at midnight. */
export function addHoursToTime(time: string, hours: number): string {
  const minutes = (timeToMinutes(time) + Math.round(hours * 60)) % MINUTES_PER_DAY;
  return minutesToTime(minutes < 0 ? minutes + MINUTES_PER_DAY : minutes);
}

/** What the device's clock shows at that moment. */
export function toLocalTimeString(moment: Date): string {
  return minutesToTime(moment.getHours() * 60 + moment.getMinutes());
}

/** The moment at which the device's clock shows this date and time. */
export function localDateTime(date: string, time: string): Date {
  const { year, month, day } = splitLocalDate(date);
  return new Date(year, month - 1, day, 0, timeToMinutes(time));
}

/** Rounded; negative once the moment has passed. */
export function minutesUntil(date: string, time: string, now: Date = new Date()): number {
  return Math.round((localDateTime(date, time).getTime() - now.getTime()) / MINUTE_MS);
}

/** A fraction; negative once the start has passed. */
export function hoursUntilSessionStart(date: string, time: string, now: Date): number {
  return (localDateTime(date, time).getTime() - now.getTime()) / HOUR_MS;
}
