import { useEffect, useLayoutEffect, useRef } from 'react';
import { MINUTES_PER_DAY, timeToMinutes } from '@/core/dates/timeOfDay';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import {
  type CalendarItem,
  firstEntryMinutes,
  firstScrollMinutes,
  gridStartMinutes,
  MARGIN_MINUTES,
} from '@/model/schedule/calendar/calendarItems';

/** Of a half hour that shows less nothing can be read. */
const SLIVER_MINUTES = 15;

/** For each day to which the coach has scrolled himself: the minute at the top. */
export type ScrolledDays = Map<LocalDate, number>;

interface ShownDay {
  readonly date: LocalDate;
  readonly today: LocalDate;
  readonly items: readonly CalendarItem[];
  readonly scrolledDays: ScrolledDays;
}

interface HoursInSight {
  readonly gridStart: number;
  readonly minuteHeight: number;
  readonly scrollTop: number;
  readonly clientHeight: number;
  readonly scrollHeight: number;
}

/** The minute at the top of a day that is opened. Null: whatever is there already. */
export function openingMinutes({ date, today, items, scrolledDays }: ShownDay): number | null {
  const gridStart = gridStartMinutes(items);
  const scrolled = scrolledDays.get(date);
  if (scrolled !== undefined) return Math.max(gridStart, scrolled);
  return date === today ? firstScrollMinutes(new Date(), gridStart) : firstEntryMinutes(items, gridStart);
}

/** Scrolls the grid to where a day opens, and to an hour that was picked with the button. */
export function useHoursInSight(day: ShownDay, pickedTime: TimeOfDay | undefined) {
  const { date, items, scrolledDays } = day;
  const grid = useRef<HTMLDivElement>(null);
  const shown = useRef({ date, pickedTime });
  const inSight = useRef<HoursInSight>(undefined);
  /** Where the grid was last put. Any other place was scrolled to by hand. */
  const putAt = useRef<number>(undefined);
  const gridStart = gridStartMinutes(items);

  // Measured while the page stands still: in the middle of a change it would have to be laid out once more for this.
  useEffect(() => {
    const element = grid.current;
    if (!element) return;
    const measure = () => {
      inSight.current = hoursInSight(element, gridStart);
      putAt.current ??= inSight.current?.scrollTop;
    };
    const onScroll = () => {
      measure();
      const hours = inSight.current;
      if (!hours || Math.abs(hours.scrollTop - (putAt.current ?? 0)) <= 1) return;
      putAt.current = hours.scrollTop;
      scrolledDays.set(shown.current.date, Math.round(topMinute(hours)));
    };
    const watcher = new ResizeObserver(measure);
    watcher.observe(element);
    // A scroll doesn't bubble.
    element.addEventListener('scroll', onScroll, { capture: true, passive: true });
    return () => {
      watcher.disconnect();
      element.removeEventListener('scroll', onScroll, { capture: true });
    };
  }, [gridStart, scrolledDays]);

  useLayoutEffect(() => {
    const before = shown.current;
    shown.current = { date, pickedTime };
    const isPicked = pickedTime !== undefined && pickedTime !== before.pickedTime;
    const opening = date === before.date ? null : openingMinutes(day);
    if (!grid.current || (!isPicked && opening === null)) return;
    const hours = inSight.current?.gridStart === gridStart ? inSight.current : hoursInSight(grid.current, gridStart);
    if (!hours) return;
    if (opening !== null) scrollTo(opening, hours);
    if (isPicked && !isReadable(timeToMinutes(pickedTime), inSight.current ?? hours)) {
      scrollTo(timeToMinutes(pickedTime) - MARGIN_MINUTES, hours);
    }

    function scrollTo(minute: number, hours: HoursInSight): void {
      const element = grid.current && hoursOf(grid.current);
      if (!element) return;
      const lowest = hours.scrollHeight - hours.clientHeight;
      const scrollTop = Math.min(lowest, Math.max(0, (minute - gridStart) * hours.minuteHeight));
      element.scrollTop = scrollTop;
      putAt.current = scrollTop;
      inSight.current = { ...hours, scrollTop };
    }
  });

  return grid;
}

function hoursInSight(grid: HTMLElement, gridStart: number): HoursInSight | undefined {
  const hours = hoursOf(grid);
  if (!hours) return;
  const { scrollTop, clientHeight, scrollHeight } = hours;
  return {
    gridStart,
    minuteHeight: scrollHeight / (MINUTES_PER_DAY - gridStart),
    scrollTop,
    clientHeight,
    scrollHeight,
  };
}

function topMinute({ gridStart, scrollTop, minuteHeight }: HoursInSight): number {
  return gridStart + scrollTop / minuteHeight;
}

function isReadable(start: number, hours: HoursInSight): boolean {
  const top = topMinute(hours);
  return start + SLIVER_MINUTES < top + hours.clientHeight / hours.minuteHeight && start + SLIVER_MINUTES > top;
}

function hoursOf(grid: HTMLElement): Element | null {
  return grid.querySelector('.fc-scroller');
}
