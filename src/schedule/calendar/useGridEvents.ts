import type { EventInput, EventSourceFunc } from '@fullcalendar/core';
import type FullCalendar from '@fullcalendar/react';
import { useCallback, useLayoutEffect, useRef } from 'react';

/**
 * A new value of any option, `events` too, makes the grid redraw all its hours. So it is given one source for good,
 * and is told to read it again: then only the blocks are redrawn.
 */
export function useGridEvents(events: EventInput[]) {
  const grid = useRef<FullCalendar>(null);
  const shown = useRef(events);
  const eventSource = useCallback<EventSourceFunc>((_range, give) => give(shown.current), []);

  useLayoutEffect(() => {
    if (shown.current === events) return;
    shown.current = events;
    grid.current?.getApi().refetchEvents();
  }, [events]);

  return { grid, eventSource };
}
