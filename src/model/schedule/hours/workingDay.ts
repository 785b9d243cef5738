import { weekdayOf } from '@/core/dates/localDate';
import { minutesToTime, timeToMinutes } from '@/core/dates/timeOfDay';
import { compareText } from '@/core/text/compareText';
import type { AvailabilityRule } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { Instant, TimeOfDay } from '@/model/records/values';

export const SLOT_DURATION_OPTIONS = [30, 45, 60, 90, 120] as const;
export const DEFAULT_SLOT_MINUTES = 60;
export const DAY_START = '00:00';
export const DAY_END = '24:00';

export interface TimeRange {
  readonly start: TimeOfDay;
  readonly end: TimeOfDay;
}

/** A weekday as the coach edits it; null is a day off. Breaks are never stored: they are the gaps between rules. */
export interface WorkingDay extends TimeRange {
  readonly breaks: readonly TimeRange[];
  readonly slotDurationMinutes: number;
}

/** By start, then by slot length. Equal ones stand in one order on every device. */
export function rulesOfWeekday(rules: readonly AvailabilityRule[], weekday: number): AvailabilityRule[] {
  return rules
    .filter((rule) => rule.weekday === weekday)
    .sort(
      (a, b) =>
        compareText(a.startTime, b.startTime) ||
        a.slotDurationMinutes - b.slotDurationMinutes ||
        compareText(a.id, b.id),
    );
}

/**
 * How long a client's session keeps the coach. One of the usual length takes an hour, and less only among slots of 45
 * minutes, which clients book back to back. A longer slot doesn't count whole: he may enter hours between by hand.
 */
export function hoursTaken(
  { date, time, durationHours }: Pick<Session, 'date' | 'time' | 'durationHours'>,
  rules: readonly AvailabilityRule[],
): number {
  if (durationHours) return durationHours;
  const rule = rulesOfWeekday(rules, weekdayOf(date)).find(
    ({ startTime, endTime }) => startTime <= time && time < endTime,
  );
  return rule?.slotDurationMinutes === 45 ? 0.75 : 1;
}

export function workingDayFromRules(rules: readonly AvailabilityRule[], weekday: number): WorkingDay | null {
  const [first, ...later] = rulesOfWeekday(rules, weekday);
  if (!first) return null;
  const breaks: TimeRange[] = [];
  let end = first.endTime;
  for (const rule of later) {
    if (rule.startTime > end) breaks.push({ start: end, end: rule.startTime });
    if (rule.endTime > end) end = rule.endTime;
  }
  return { start: first.startTime, end, breaks, slotDurationMinutes: first.slotDurationMinutes };
}

/** The weekday's new rules, one per free interval. They take over the ids of its old ones, earliest first. */
export function rulesFromWorkingDay(
  rules: readonly AvailabilityRule[],
  weekday: number,
  day: WorkingDay | null,
  newId: () => string,
  createdAt: Instant,
): AvailabilityRule[] {
  if (!day) return [];
  const old = rulesOfWeekday(rules, weekday);
  return freeIntervalsOfDay(day).map(({ start, end }, index) => ({
    id: old[index]?.id ?? newId(),
    weekday,
    startTime: start,
    endTime: end,
    slotDurationMinutes: day.slotDurationMinutes,
    createdAt,
  }));
}

/** The day without its breaks, which may overlap or lie outside it. */
export function freeIntervalsOfDay(day: WorkingDay): TimeRange[] {
  const intervals: TimeRange[] = [];
  let start = day.start;
  for (const pause of earliestFirst(day.breaks)) {
    intervals.push({ start, end: clampRange(pause, day).start });
    if (pause.end > start) start = pause.end;
  }
  intervals.push({ start, end: day.end });
  return intervals.filter((interval) => interval.start < interval.end);
}

export function workingMinutesOfDay(day: WorkingDay | null): number {
  return sumOverFreeIntervals(day, rangeMinutes);
}

/** A slot never spans a break. */
export function slotCountOfDay(day: WorkingDay | null): number {
  return sumOverFreeIntervals(day, (interval, slot) => Math.floor(rangeMinutes(interval) / slot));
}

export function workedMinutesInHour(day: WorkingDay | null, hour: number): number {
  return sumOverFreeIntervals(day, (interval) => rangeMinutes(clampRange(interval, hourRange(hour))));
}

function sumOverFreeIntervals(day: WorkingDay | null, measure: (interval: TimeRange, slot: number) => number): number {
  if (!day) return 0;
  return freeIntervalsOfDay(day).reduce((sum, interval) => sum + measure(interval, day.slotDurationMinutes), 0);
}

/** «09:00–21:00 · перерыв 13:00–14:00», «20:00–24:00 → до 02:00 (Вт)» */
export function workingDaySummary(day: WorkingDay | null, next: WorkingDay | null, nextName: string): string {
  if (!day) return 'Выходной';
  const { breaks } = day;
  if (day.start === DAY_START && day.end === DAY_END && breaks.length === 0) return 'Круглосуточно';

  const runsIntoNight = day.end === DAY_END && next?.start === DAY_START && next.end !== DAY_END;
  const night = runsIntoNight ? freeIntervalsOfDay(next)[0] : undefined;
  const hours = rangeText(day) + (night ? ` → до ${night.end} (${nextName})` : '');
  if (breaks.length === 0) return hours;
  return `${hours} · ${breaks.length === 1 ? 'перерыв' : 'перерывы'} ${breaks.map(rangeText).join(', ')}`;
}

function rangeText({ start, end }: TimeRange): string {
  return `${start}–${end}`;
}

export function rangeMinutes({ start, end }: TimeRange): number {
  return timeToMinutes(end) - timeToMinutes(start);
}

export function hourRange(hour: number): TimeRange {
  return { start: minutesToTime(hour * 60), end: minutesToTime((hour + 1) * 60) };
}

/** A range that lies outside the bounds shrinks to nothing at their edge. */
export function clampRange(range: TimeRange, bounds: TimeRange): TimeRange {
  const clamp = (time: TimeOfDay) => (time < bounds.start ? bounds.start : time > bounds.end ? bounds.end : time);
  return { start: clamp(range.start), end: clamp(range.end) };
}

export function earliestFirst(ranges: readonly TimeRange[]): TimeRange[] {
  return ranges.toSorted((a, b) => compareText(a.start, b.start));
}
