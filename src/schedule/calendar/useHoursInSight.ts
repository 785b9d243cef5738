import { useLayoutEffect, useRef } from 'react';
import { MINUTES_PER_DAY, timeToMinutes } from '@/core/dates/timeOfDay';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { type CalendarItem, gridStartMinutes } from '@/model/schedule/calendar/calendarItems';
import type { Span } from '@/model/schedule/slots/busyIntervals';

const MARGIN_MINUTES = 30;
/** Of an item that shows less nothing can be read. */
const SLIVER_MINUTES = 15;

/**
 * Leafing through the days keeps the hour in sight. But a day whose items all lie elsewhere would look free, and so
 * would an hour that was picked with the button: then the grid scrolls there.
 */
export function useHoursInSight(date: LocalDate, pickedTime: TimeOfDay | undefined, items: readonly CalendarItem[]) {
  const grid = useRef<HTMLDivElement>(null);
  const shown = useRef({ date, pickedTime });

  useLayoutEffect(() => {
    const before = shown.current;
    shown.current = { date, pickedTime };
    const start = pickedTime ? timeToMinutes(pickedTime) : 0;
    const wanted = pickedTime ? [{ start, end: start + MARGIN_MINUTES }] : items;
    const isNews = pickedTime ? pickedTime !== before.pickedTime : date !== before.date;
    // After the blocks were redrawn, which waits for a microtask too: the page is then laid out only once.
    if (isNews) queueMicrotask(() => grid.current && bringIntoSight(grid.current, wanted, gridStartMinutes(items)));
  }, [date, pickedTime, items]);

  return grid;
}

function bringIntoSight(grid: HTMLElement, spans: readonly Span[], gridStart: number): void {
  const hours = grid.querySelector('.fc-scroller');
  if (!hours || spans.length === 0) return;
  const minuteHeight = hours.scrollHeight / (MINUTES_PER_DAY - gridStart);
  const top = gridStart + hours.scrollTop / minuteHeight;
  const bottom = top + hours.clientHeight / minuteHeight;
  if (spans.some(({ start, end }) => start + SLIVER_MINUTES < bottom && end - SLIVER_MINUTES > top)) return;
  const first = Math.min(...spans.map(({ start }) => start));
  hours.scrollTop = (first - MARGIN_MINUTES - gridStart) * minuteHeight;
}
