/*
 * Draws one day as a line of 24 hours whose edges and breaks can be dragged, stepped with the
 * arrow keys, or, for a new break, double-clicked. A press on a grip starts a drag, moves update a
 * local preview, and letting go sends the result to onChange. The grips only start the drag; move
 * and release sit on the line around them and get the events by bubbling. Until release the parent
 * knows nothing of the change.
 */
import { type KeyboardEvent, type MouseEvent, type PointerEvent, useRef, useState } from 'react';
import { clamp } from '@/core/arithmetic';
import { MINUTES_PER_DAY, timeToMinutes } from '@/core/dates/timeOfDay';
import { sameValue } from '@/core/fields';
import { DAY_END, DAY_START, type WorkingDay } from '@/model/schedule/hours/workingDay';
import { clampWorkingDayBreaks } from '@/model/schedule/hours/workingDayEdits';
import {
  addBreakAround,
  moveWorkingDayHandle,
  TRACK_STEP_MINUTES,
  type WorkingDayHandle,
} from '@/model/schedule/hours/workingDayHandles';
import { HourScale } from './HourScale';
import './WorkingDayTrack.css';

const EDGES = [
  { role: 'start', label: 'Начало приёма' },
  { role: 'end', label: 'Конец приёма' },
] as const;

/**
 * Any other key finds nothing here and is left to the browser.
 */
const KEY_STEPS: Readonly<Record<string, number>> = { ArrowLeft: -TRACK_STEP_MINUTES, ArrowRight: TRACK_STEP_MINUTES };

interface Drag {
  readonly pointerId: number;
  readonly handle: WorkingDayHandle;
  /**
   * Minutes under the pointer at the press, passed on with the current minutes so that a move can
   * be measured from where the grip was taken.
   */
  readonly pressedAt: number;
  /** The day as the finger has it; none until the finger has moved a step. */
  moved?: WorkingDay;
}

interface WorkingDayTrackProps {
  readonly day: WorkingDay | null;
  readonly onChange: (day: WorkingDay) => void;
}

export function WorkingDayTrack({ day, onChange }: WorkingDayTrackProps) {
  const track = useRef<HTMLDivElement>(null);
  // A ref, because the handlers must see the drag at once, without waiting for a render. What has
  // to be drawn goes into the preview state instead.
  const drag = useRef<Drag | null>(null);
  const [preview, setPreview] = useState<WorkingDay | null>(null);
  const shown = preview ?? day;

  function minutesUnder({ clientX }: MouseEvent): number {
    const box = track.current?.getBoundingClientRect();
    const fraction = box ? clamp((clientX - box.left) / box.width, 0, 1) : 0;
    return Math.round((fraction * MINUTES_PER_DAY) / TRACK_STEP_MINUTES) * TRACK_STEP_MINUTES;
  }

  // Drops an empty result and one equal to the stored day, so a press without a move or a drag
  // back to the start writes nothing. Breaks are clamped last, just before the day leaves.
  function commit(changed: WorkingDay | null | undefined) {
    if (changed && !sameValue(changed, day)) onChange(clampWorkingDayBreaks(changed));
  }

  const grip = (handle: WorkingDayHandle) => ({
    onPointerDown(event: PointerEvent) {
      // The edge grips of a break lie inside the break, which has a grip of its own. The inner
      // handler runs first and fills drag.current; when the event bubbles to the break, this check
      // keeps it from taking over. It also ignores a second finger and the other mouse buttons.
      if (drag.current || event.button !== 0) return;
      // With capture the moves keep coming when the pointer leaves the grip or the line.
      event.currentTarget.setPointerCapture(event.pointerId);
      drag.current = { pointerId: event.pointerId, handle, pressedAt: minutesUnder(event) };
    },
  });

  function move(event: PointerEvent) {
    const held = drag.current;
    const minutes = minutesUnder(event);
    // Before the first step a tremble within the same step is no move. Once the day has moved, a
    // return to the starting minute must still be drawn, hence the check of held.moved.
    if (!day || held?.pointerId !== event.pointerId || (!held.moved && minutes === held.pressedAt)) return;
    // Computed from the stored day and not from the preview, so successive moves do not add up.
    held.moved = moveWorkingDayHandle(day, held.handle, minutes, held.pressedAt);
    setPreview(held.moved);
  }

  function release({ pointerId, type }: PointerEvent) {
    if (drag.current?.pointerId !== pointerId) return;
    // A cancelled pointer: the browser scrolls the page with this finger.
    if (type === 'pointerup') commit(drag.current.moved);
    drag.current = null;
    setPreview(null);
  }

  function stepByKey(event: KeyboardEvent, role: 'start' | 'end') {
    const step = KEY_STEPS[event.key];
    if (!day || !step) return;
    // Keeps the arrow key from also scrolling the page.
    event.preventDefault();
    const minutes = timeToMinutes(day[role]);
    // Plays a drag from the present time to one step away: with a step of 15, 09:00 and the right
    // arrow give 540 and 555.
    commit(moveWorkingDayHandle(day, { role }, minutes + step, minutes));
  }

  return (
    <div className="day-track">
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the double click is a short cut; «+ Перерыв» does the same. */}
      <div
        ref={track}
        className="day-track__line"
        data-testid="working-day-track"
        onPointerMove={move}
        onPointerUp={release}
        onPointerCancel={release}
        onDoubleClick={(event) => commit(day && addBreakAround(day, minutesUnder(event)))}
      >
        <div className="day-track__sky">
          <span style={stretch(DAY_START, shown?.start ?? DAY_END)} />
          {shown && <span style={stretch(shown.end, DAY_END)} />}
        </div>
        {shown?.breaks.map((pause, index) => (
          <div
            key={index}
            className="day-track__break"
            style={stretch(pause.start, pause.end)}
            title={`${pause.start}–${pause.end}`}
            data-testid="working-day-break"
            {...grip({ role: 'break-move', index })}
          >
            <span className="day-track__grip day-track__grip--start" {...grip({ role: 'break-start', index })} />
            <span className="day-track__grip day-track__grip--end" {...grip({ role: 'break-end', index })} />
          </div>
        ))}
        {shown &&
          EDGES.map(({ role, label }) => (
            <div
              key={role}
              className={`day-track__handle day-track__handle--${role}`}
              style={{ '--at': fractionOfDay(shown[role]) }}
              role="slider"
              tabIndex={0}
              aria-label={label}
              aria-valuemin={0}
              aria-valuemax={MINUTES_PER_DAY}
              aria-valuenow={timeToMinutes(shown[role])}
              aria-valuetext={shown[role]}
              data-testid={`working-day-${role}`}
              onKeyDown={(event) => stepByKey(event, role)}
              {...grip({ role })}
            >
              <span aria-hidden="true">{shown[role]}</span>
            </div>
          ))}
      </div>
      <HourScale step={3} />
    </div>
  );
}

/**
 * Insets from both sides, in per cent: 09:00 to 21:00 gives left 37.5% and right 12.5%.
 */
function stretch(start: string, end: string) {
  return { left: `${fractionOfDay(start) * 100}%`, right: `${100 - fractionOfDay(end) * 100}%` };
}

function fractionOfDay(time: string): number {
  return timeToMinutes(time) / MINUTES_PER_DAY;
}
