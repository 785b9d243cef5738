import type { CalendarOptions, EventInput } from '@fullcalendar/core';
import ruLocale from '@fullcalendar/core/locales/ru';
import interactionPlugin from '@fullcalendar/interaction';
import FullCalendar from '@fullcalendar/react';
import timeGridPlugin from '@fullcalendar/timegrid';
import { memo, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { addDays, toLocalDateString } from '@/core/dates/localDate';
import { MINUTES_PER_DAY, minutesToTime, timeToMinutes, toLocalTimeString } from '@/core/dates/timeOfDay';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import {
  type CalendarItem,
  calendarItemLabel,
  firstScrollMinutes,
  gridStartMinutes,
} from '@/model/schedule/calendar/calendarItems';
import type { Moment } from '@/model/sessions/sessionOrder';
import { classNames } from '@/ui/classNames';
import { calendarItemClasses, calendarItemContent } from './itemContent';
import { useDaySwipe } from './useDaySwipe';
import { useGridEvents } from './useGridEvents';
import { openingMinutes, type ScrolledDays, useHoursInSight } from './useHoursInSight';
import './DayGrid.css';

const SLOT_MINUTES = 30;

const FIXED_OPTIONS: CalendarOptions = {
  plugins: [timeGridPlugin, interactionPlugin],
  initialView: 'timeGrid',
  locale: ruLocale,
  firstDay: 1,
  headerToolbar: false,
  allDaySlot: false,
  dayHeaders: false,
  slotMaxTime: '24:00:00',
  slotDuration: { minutes: SLOT_MINUTES },
  snapDuration: { minutes: SLOT_MINUTES },
  slotEventOverlap: false,
  slotLabelInterval: { hours: 1 },
  // The grid formats its texts anew at every redraw, the unseen ones too, and its own formatter is slow.
  slotLabelFormat: ({ date }) => minutesToTime(date.hour * 60 + date.minute),
  titleFormat: () => '',
  displayEventTime: false,
  scrollTimeReset: false,
  nowIndicator: true,
  longPressDelay: 400,
  // The grid waits for the end of a flight back, which never comes where people want no motion.
  dragRevertDuration: 0,
  eventInteractive: true,
  eventDurationEditable: false,
  height: '100%',
  expandRows: true,
  viewDidMount: ({ el }) => openToKeyboard(el),
  dayCellDidMount: ({ el }) => el.setAttribute('role', 'presentation'),
  eventContent: ({ event, isMirror }) =>
    calendarItemContent(isMirror ? carriedItem(itemOf(event), event.start) : itemOf(event)),
  eventDidMount({ el, event }) {
    el.setAttribute('role', 'button');
    el.setAttribute('aria-label', calendarItemLabel(itemOf(event)));
  },
};

const Calendar = memo(FullCalendar);

interface DayGridProps {
  readonly date: LocalDate;
  readonly today: LocalDate;
  /** A second column, for the partner's items. */
  readonly twoColumns: boolean;
  readonly items: readonly CalendarItem[];
  readonly scrolledDays: ScrolledDays;
  /** The half hour for which a sheet is open. */
  readonly pickedTime: TimeOfDay | undefined;
  readonly onTapSlot: (time: TimeOfDay) => void;
  readonly onTapItem: (item: CalendarItem) => void;
  /** The item stays where it was dropped until the items change or `undo` is called. */
  readonly onDropItem: (item: CalendarItem, to: Moment, undo: () => void) => void;
  readonly onSwipe: (days: number) => void;
}

/**
 * The hours of one day. It is given that day's items only.
 * The grid shows no date, so it always stands on today and only its blocks change: that is much cheaper than a new range.
 */
export function DayGrid(props: DayGridProps) {
  const { date, today, twoColumns, pickedTime } = props;
  const swipe = useDaySwipe(props.onSwipe);
  const [scrollTime] = useState(() =>
    minutesToTime(openingMinutes(props) ?? firstScrollMinutes(new Date(), gridStartMinutes(props.items))),
  );
  // New options in the middle of a drag make the grid take its own item for a stranger's and refuse it.
  const [itemsAtDragStart, setItemsAtDragStart] = useState<readonly CalendarItem[] | null>(null);
  const items = itemsAtDragStart ?? props.items;
  const [undoCount, setUndoCount] = useState(0);

  // An undo makes the list anew, which puts the dropped item back.
  const events = useMemo(() => items.map((item) => toEvent(item, today)), [items, today, undoCount]);
  const { grid, eventSource } = useGridEvents(events);
  const hours = useHoursInSight({ ...props, items }, pickedTime);
  const gridStart = gridStartMinutes(items);
  const slotsUntil = (minutes: number) => (minutes - gridStart) / SLOT_MINUTES;
  const visibleRange = useMemo(() => ({ start: today, end: addDays(today, twoColumns ? 2 : 1) }), [today, twoColumns]);

  const latest = useRef({ ...props, swipe });
  useLayoutEffect(() => {
    latest.current = { ...props, swipe };
  });

  const callbacks = useMemo((): CalendarOptions => {
    const isOwnColumn = (start: Date) => toLocalDateString(start) === latest.current.today;
    const undo = () => setUndoCount((count) => count + 1);
    let isDropped = false;
    let carrying: ReturnType<typeof swipe.cancel> = null;
    /** The day may end while the item is held. */
    let carriedOn = latest.current.date;
    return {
      eventAllow: ({ start }) => isOwnColumn(start),
      dateClick({ date: start }) {
        // A sideways swipe ends in the slot where it began, which the grid reports as a tap.
        if (isOwnColumn(start) && !latest.current.swipe.hasTravelled())
          latest.current.onTapSlot(toLocalTimeString(start));
      },
      eventClick: ({ event }) => latest.current.onTapItem(itemOf(event)),
      eventDragStart() {
        carrying = latest.current.swipe.cancel();
        carriedOn = latest.current.date;
        setItemsAtDragStart(latest.current.items);
      },
      eventDragStop({ event, jsEvent }) {
        setItemsAtDragStart(null);
        if (jsEvent.type !== 'touchend') return;
        isDropped = false;
        // A drop is reported right after this. The next touch may have begun by now.
        queueMicrotask(() => {
          if (isDropped) return;
          // The grid still has the held item selected, and would take the next tap on it for a drag.
          undo();
          if (!carrying?.travelled) latest.current.onTapItem(itemOf(event));
        });
      },
      eventDrop({ event }) {
        isDropped = true;
        const { onDropItem } = latest.current;
        if (event.start) onDropItem(itemOf(event), { date: carriedOn, time: toLocalTimeString(event.start) }, undo);
        else undo();
      },
    };
  }, []);

  return (
    <div
      ref={hours}
      className={classNames(
        'day-grid',
        twoColumns && 'day-grid--two',
        date === today && 'day-grid--today',
        pickedTime && 'day-grid--picked',
      )}
      style={{
        '--slots': slotsUntil(MINUTES_PER_DAY),
        '--picked-slot': pickedTime && slotsUntil(timeToMinutes(pickedTime)),
      }}
      data-testid="cal2-grid"
      data-date={date}
      onPointerDown={swipe.onPointerDown}
      // The grid takes a second finger for the first one, and would carry an item that nobody lets go of.
      onTouchStartCapture={(event) => {
        const onGrid = Array.from(event.touches).filter(({ target }) => event.currentTarget.contains(target as Node));
        if (onGrid.length > 1) event.stopPropagation();
      }}
    >
      <Calendar
        ref={grid}
        {...FIXED_OPTIONS}
        {...callbacks}
        visibleRange={visibleRange}
        events={eventSource}
        slotMinTime={minutesToTime(gridStart)}
        scrollTime={scrollTime}
      />
    </div>
  );
}

/** A day without items must scroll by keys too; and its tables only lay the hours out, they are no grid of cells. */
function openToKeyboard(view: HTMLElement): void {
  view.querySelector('.fc-scroller')?.setAttribute('tabindex', '0');
  for (const part of view.querySelectorAll('[role="grid"], [role="rowgroup"], [role="row"]')) {
    part.setAttribute('role', 'presentation');
  }
}

function toEvent(item: CalendarItem, firstColumn: LocalDate): EventInput {
  const column = item.kind === 'partner' ? addDays(firstColumn, 1) : firstColumn;
  return {
    id: item.id,
    title: item.title,
    start: wallClock(column, item.start),
    end: wallClock(column, item.end),
    classNames: calendarItemClasses(item),
    startEditable: item.draggable,
    extendedProps: { item },
  };
}

function itemOf(event: { readonly extendedProps: Record<string, CalendarItem> }): CalendarItem {
  const { item } = event.extendedProps;
  if (!item) throw new Error('A block of the day grid has lost its item');
  return item;
}

/** While it is carried, the block tells the time at which it would land. */
function carriedItem(item: CalendarItem, start: Date | null): CalendarItem {
  return start ? { ...item, timeLabel: toLocalTimeString(start) } : item;
}

/** Without a zone the grid reads it as the clock on the wall shows it, on the day of a clock change too. */
function wallClock(date: LocalDate, minutes: number): string {
  return minutes < MINUTES_PER_DAY ? `${date}T${minutesToTime(minutes)}` : `${addDays(date, 1)}T00:00`;
}
