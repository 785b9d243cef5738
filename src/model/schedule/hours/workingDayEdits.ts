import { minutesToTime, timeToMinutes } from '@/core/dates/timeOfDay';
import {
  clampRange,
  DAY_END,
  DAY_START,
  earliestFirst,
  freeIntervalsOfDay,
  hourRange,
  rangeMinutes,
  type TimeRange,
  type WorkingDay,
} from './workingDay';

/** The shortest break, and the grid on which a suggested one stands. */
const QUARTER = 15;
const LUNCH_MINUTES = 60;
const NIGHT_END = '02:00';

/** The breaks cut to the day's span and put in order; one that is left shorter than a quarter of an hour goes. */
export function clampWorkingDayBreaks(day: WorkingDay): WorkingDay {
  const breaks = day.breaks.map((pause) => clampRange(pause, day)).filter((pause) => rangeMinutes(pause) >= QUARTER);
  return { ...day, breaks: earliestFirst(breaks) };
}

/** The day painted in 24 hour cells. What they can't show, an exact start or end or a part of an hour, survives. */
export function workingDayFromHourCells(
  cells: readonly boolean[],
  current: WorkingDay | null,
  slotDurationMinutes: number,
): WorkingDay | null {
  const firstHour = cells.indexOf(true);
  if (firstHour < 0) return null;
  const lastHour = cells.lastIndexOf(true);
  const first = hourRange(firstHour);
  const last = hourRange(lastHour);
  const start = current && current.start >= first.start && current.start < first.end ? current.start : first.start;
  const end = current && current.end > last.start && current.end <= last.end ? current.end : last.end;

  const breaks: TimeRange[] = [];
  for (let hour = firstHour; hour <= lastHour; hour++) {
    for (const pause of cells[hour] ? pausesInHour(current, hour, cells) : [hourRange(hour)]) {
      const previous = breaks.at(-1);
      if (previous?.end === pause.start) breaks[breaks.length - 1] = { start: previous.start, end: pause.end };
      else breaks.push(pause);
    }
  }
  return clampWorkingDayBreaks({ start, end, breaks, slotDurationMinutes });
}

/** The pauses within an hour that stays on. One that fills it goes, or its cell could never be painted on again. */
function pausesInHour(day: WorkingDay | null, hour: number, cells: readonly boolean[]): TimeRange[] {
  if (!day) return [];
  const pauses = [...day.breaks];
  // Before and after the day there is a pause, too, unless the painted hours go on there.
  if (!cells[hour - 1]) pauses.push({ start: DAY_START, end: day.start });
  if (!cells[hour + 1]) pauses.push({ start: day.end, end: DAY_END });
  const parts = pauses.map((pause) => clampRange(pause, hourRange(hour)));
  return earliestFirst(parts.filter((part) => rangeMinutes(part) > 0 && rangeMinutes(part) < 60));
}

/** A break in the middle of the longest stretch of work; the same day when no stretch has room for one. */
export function addSuggestedBreak(day: WorkingDay): WorkingDay {
  const [longest] = freeIntervalsOfDay(day).sort((a, b) => rangeMinutes(b) - rangeMinutes(a));
  if (!longest) return day;
  const stretch = rangeMinutes(longest);
  const length = Math.min(LUNCH_MINUTES, Math.floor((stretch - QUARTER) / QUARTER) * QUARTER);
  if (length < QUARTER) return day;
  const start = Math.round((timeToMinutes(longest.start) + (stretch - length) / 2) / QUARTER) * QUARTER;
  const pause = { start: minutesToTime(start), end: minutesToTime(start + length) };
  return clampWorkingDayBreaks({ ...day, breaks: [...day.breaks, pause] });
}

/** The day after one that ends at midnight, with the work going on until two at night. */
export function extendDayFromMidnight(next: WorkingDay | null, slotDurationMinutes: number): WorkingDay {
  if (!next) return { start: DAY_START, end: NIGHT_END, breaks: [], slotDurationMinutes };
  if (next.start === DAY_START) return next;
  const breaks = next.start > NIGHT_END ? [{ start: NIGHT_END, end: next.start }, ...next.breaks] : next.breaks;
  return clampWorkingDayBreaks({ ...next, start: DAY_START, breaks });
}
