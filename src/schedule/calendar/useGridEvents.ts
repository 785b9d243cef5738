import type { EventInput, EventSourceFunc } from '@fullcalendar/core';
import type FullCalendar from '@fullcalendar/react';
import { useCallback, useLayoutEffect, useRef } from 'react';
import { flushSync } from 'react-dom';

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
    // The blocks' content is drawn by React, which can't be made to draw from an effect; this is still before the paint.
    queueMicrotask(() => flushSync(() => grid.current?.getApi().refetchEvents()));
  }, [events]);

  return { grid, eventSource };
}
