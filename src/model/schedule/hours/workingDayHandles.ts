import { clamp } from '@/core/arithmetic';
import { MINUTES_PER_DAY, minutesToTime, timeToMinutes } from '@/core/dates/timeOfDay';
import type { TimeRange, WorkingDay } from './workingDay';
import { clampWorkingDayBreaks } from './workingDayEdits';

/** The precision of the day's track, and the shortest break. */
export const TRACK_STEP_MINUTES = 15;
const SHORTEST_DAY_MINUTES = 60;
const HALF_BREAK_MINUTES = 30;

export type WorkingDayHandle =
  | { readonly role: 'start' | 'end' }
  | { readonly role: 'break-move' | 'break-start' | 'break-end'; readonly index: number };

/** The day while a handle that was pressed at one minute is held at another. Its breaks are not yet cut to it. */
export function moveWorkingDayHandle(
  day: WorkingDay,
  handle: WorkingDayHandle,
  minutes: number,
  pressedAt: number,
): WorkingDay {
  const [dayStart, dayEnd] = minutesOf(day);
  const within = (min: number, max: number) => minutesToTime(clamp(clamp(minutes, min, max), 0, MINUTES_PER_DAY));
  const withBreak = (index: number, change: (start: number, end: number) => Partial<TimeRange>) => ({
    ...day,
    breaks: day.breaks.map((pause, at) => (at === index ? { ...pause, ...change(...minutesOf(pause)) } : pause)),
  });

  switch (handle.role) {
    case 'start':
      return { ...day, start: within(0, dayEnd - SHORTEST_DAY_MINUTES) };
    case 'end':
      return { ...day, end: within(dayStart + SHORTEST_DAY_MINUTES, MINUTES_PER_DAY) };
    case 'break-start':
      return withBreak(handle.index, (_, end) => ({ start: within(dayStart, end - TRACK_STEP_MINUTES) }));
    case 'break-end':
      return withBreak(handle.index, (start) => ({ end: within(start + TRACK_STEP_MINUTES, dayEnd) }));
    case 'break-move':
      return withBreak(handle.index, (start, end) => {
        const moved = clamp(start + minutes - pressedAt, dayStart, dayEnd - (end - start));
        return { start: minutesToTime(moved), end: minutesToTime(moved + end - start) };
      });
  }
}

/** The day with an hour's break around the minute; null when the day has no room for it there. */
export function addBreakAround(day: WorkingDay, minutes: number): WorkingDay | null {
  const [dayStart, dayEnd] = minutesOf(day);
  const [start, end] = [minutes - HALF_BREAK_MINUTES, minutes + HALF_BREAK_MINUTES];
  if (start < dayStart || end > dayEnd) return null;
  const pause = { start: minutesToTime(start), end: minutesToTime(end) };
  return clampWorkingDayBreaks({ ...day, breaks: [...day.breaks, pause] });
}

function minutesOf({ start, end }: TimeRange): [number, number] {
  return [timeToMinutes(start), timeToMinutes(end)];
}
