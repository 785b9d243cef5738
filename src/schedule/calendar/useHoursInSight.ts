import { useEffect, useLayoutEffect, useRef } from 'react';
import { MINUTES_PER_DAY, timeToMinutes } from '@/core/dates/timeOfDay';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { type CalendarItem, gridStartMinutes } from '@/model/schedule/calendar/calendarItems';
import type { Span } from '@/model/schedule/slots/busyIntervals';

const MARGIN_MINUTES = 30;
/** Of an item that shows less nothing can be read. */
const SLIVER_MINUTES = 15;

interface HoursInSight extends Span {
  readonly gridStart: number;
  readonly minuteHeight: number;
}

/**
 * Leafing through the days keeps the hour in sight. But a day whose items all lie elsewhere would look free, and so
 * would an hour that was picked with the button: then the grid scrolls there.
 */
export function useHoursInSight(date: LocalDate, pickedTime: TimeOfDay | undefined, items: readonly CalendarItem[]) {
  const grid = useRef<HTMLDivElement>(null);
  const shown = useRef({ date, pickedTime });
  const inSight = useRef<HoursInSight>(undefined);
  const gridStart = gridStartMinutes(items);

  // Measured while the page stands still: in the middle of a change it would have to be laid out once more for this.
  useEffect(() => {
    const element = grid.current;
    if (!element) return;
    const measure = () => {
      inSight.current = hoursInSight(element, gridStart);
    };
    const watcher = new ResizeObserver(measure);
    watcher.observe(element);
    // A scroll doesn't bubble.
    element.addEventListener('scroll', measure, { capture: true, passive: true });
    return () => {
      watcher.disconnect();
      element.removeEventListener('scroll', measure, { capture: true });
    };
  }, [gridStart]);

  useLayoutEffect(() => {
    const before = shown.current;
    shown.current = { date, pickedTime };
    const start = pickedTime ? timeToMinutes(pickedTime) : 0;
    const wanted = pickedTime ? [{ start, end: start + MARGIN_MINUTES }] : items;
    const isNews = pickedTime ? pickedTime !== before.pickedTime : date !== before.date;
    if (!isNews || wanted.length === 0) return;
    // After the blocks were redrawn, which waits for a microtask too.
    queueMicrotask(() => {
      if (!grid.current) return;
      const hours = inSight.current?.gridStart === gridStart ? inSight.current : hoursInSight(grid.current, gridStart);
      if (hours) bringIntoSight(grid.current, wanted, hours);
    });
  }, [date, pickedTime, items, gridStart]);

  return grid;
}

function hoursInSight(grid: HTMLElement, gridStart: number): HoursInSight | undefined {
  const hours = hoursOf(grid);
  if (!hours) return;
  const minuteHeight = hours.scrollHeight / (MINUTES_PER_DAY - gridStart);
  const start = gridStart + hours.scrollTop / minuteHeight;
  return { gridStart, minuteHeight, start, end: start + hours.clientHeight / minuteHeight };
}

function bringIntoSight(grid: HTMLElement, spans: readonly Span[], inSight: HoursInSight): void {
  const isReadable = ({ start, end }: Span) =>
    start + SLIVER_MINUTES < inSight.end && end - SLIVER_MINUTES > inSight.start;
  const hours = hoursOf(grid);
  if (!hours || spans.some(isReadable)) return;
  const first = Math.min(...spans.map(({ start }) => start));
  hours.scrollTop = (first - MARGIN_MINUTES - inSight.gridStart) * inSight.minuteHeight;
}

function hoursOf(grid: HTMLElement): Element | null {
  return grid.querySelector('.fc-scroller');
}
