/*
 * Shows the week as rows of hour cells and lets a pointer paint working time across them. A press
 * starts a stroke and settles whether it fills or erases, moves add cells to it, and the release
 * turns the changed rows into working days for onSetDay. During the stroke the painted rows are a
 * local preview laid over the stored week; a cancelled stroke is thrown away. The handlers sit on
 * the whole grid, so one stroke can cross several days.
 */
import { type PointerEvent, useRef, useState } from 'react';
import { WEEKDAY_SHORT_NAMES } from '@/core/dates/calendarNames';
import { sameValue } from '@/core/fields';
import {
  DEFAULT_SLOT_MINUTES,
  type WorkingDay,
  workedMinutesInHour,
  workingDaySummary,
} from '@/model/schedule/hours/workingDay';
import { workingDayFromHourCells } from '@/model/schedule/hours/workingDayEdits';
import { WEEKDAY_CHOICES } from '@/model/schedule/recurrence';
import { HourScale } from './HourScale';
import type { WorkingHoursPalette } from './palettes';
import './WorkingWeekGrid.css';

const HOURS = Array.from({ length: 24 }, (_, hour) => hour);

/** By weekday, Sunday first; null is a day off. */
export type WorkingWeek = readonly (WorkingDay | null)[];
export type SetDay = (weekday: number, day: WorkingDay | null) => void;

interface WorkingWeekGridProps {
  readonly week: WorkingWeek;
  readonly selected: number;
  readonly palette: WorkingHoursPalette;
  readonly onSelect: (weekday: number) => void;
  readonly onSetDay: SetDay;
}

/** Seven rows of 24 hours, which a finger paints and erases. */
export function WorkingWeekGrid({ week, selected, palette, onSelect, onSetDay }: WorkingWeekGridProps) {
  const { painted, handlers } = usePainting(week, onSetDay);
  return (
    <div className="working-week" data-testid="working-week" {...handlers}>
      <div className="working-week__scale">
        <HourScale step={6} />
      </div>
      {WEEKDAY_CHOICES.map(({ value: weekday, label }) => {
        // The choices set the order of the rows, while the week is indexed by weekday number, so
        // the row position must not be used here.
        const day = week[weekday] ?? null;
        // Sunday follows Saturday: (6 + 1) % 7 = 0. The summary under the row is given this next
        // day as well.
        const next = (weekday + 1) % 7;
        const preview = painted?.get(weekday);
        return (
          <div key={weekday} className="working-week__day" style={{ ...palette.colorsOf(weekday) }}>
            <button
              type="button"
              className="working-week__name"
              aria-pressed={weekday === selected}
              data-testid="working-day-row"
              data-weekday={weekday}
              onClick={() => onSelect(weekday)}
            >
              {label}
            </button>
            <div
              className="working-week__cells"
              data-testid="working-day-cells"
              data-weekday={weekday}
              data-selected={weekday === selected || undefined}
            >
              {HOURS.map((hour) => {
                // A previewed cell is a boolean and counts as 60 or 0 minutes, so a row being
                // painted has no partly filled hours. A stored row does: 09:30 to 10:00 is 30
                // minutes and marks hour 9 as part.
                const minutes = preview ? Number(preview[hour]) * 60 : workedMinutesInHour(day, hour);
                return (
                  <span
                    key={hour}
                    style={{ '--hour': hour }}
                    data-weekday={weekday}
                    data-hour={hour}
                    data-work={minutes === 0 ? undefined : minutes < 60 ? 'part' : 'full'}
                  />
                );
              })}
            </div>
            <p className="working-week__label" data-testid="working-day-label" data-weekday={weekday}>
              {workingDaySummary(day, week[next] ?? null, WEEKDAY_SHORT_NAMES[next] ?? '')}
            </p>
          </div>
        );
      })}
    </div>
  );
}

interface Cell {
  readonly weekday: number;
  readonly hour: number;
}

interface Stroke {
  readonly pointerId: number;
  /** Whether it fills or erases: the first cell decides. */
  readonly on: boolean;
  /**
   * Holds just the rows the stroke has touched, each as 24 booleans by hour; the release goes
   * through these and no others.
   */
  readonly rows: Map<number, readonly boolean[]>;
  last: Cell;
}

function usePainting(week: WorkingWeek, onSetDay: SetDay) {
  const stroke = useRef<Stroke | null>(null);
  const [painted, setPainted] = useState<ReadonlyMap<number, readonly boolean[]> | null>(null);
  // An hour with any work in it counts as filled, even if it is worked in part.
  const storedCells = (weekday: number) => HOURS.map((hour) => workedMinutesInHour(week[weekday] ?? null, hour) > 0);

  // Adds a cell to the stroke and fills the gap since the last one. From hour 9 to hour 13 in the
  // same row, hours 9 to 13 all take the value of the stroke; on entering another row there is no
  // gap to fill, so just the new cell is set.
  function paint(current: Stroke, cell: Cell) {
    // A quick finger is reported only every few cells.
    const from = current.last.weekday === cell.weekday ? current.last.hour : cell.hour;
    const isPassed = (hour: number) => hour >= Math.min(from, cell.hour) && hour <= Math.max(from, cell.hour);
    // A row touched for the first time starts from its stored hours; after that it builds on what
    // this stroke has painted.
    const row = current.rows.get(cell.weekday) ?? storedCells(cell.weekday);
    current.rows.set(
      cell.weekday,
      row.map((on, hour) => (isPassed(hour) ? current.on : on)),
    );
    current.last = cell;
  }
  // The stroke changes its own map in place, so React needs a new one to notice a difference and
  // render.
  const show = (current: Stroke) => setPainted(new Map(current.rows));

  function drop() {
    stroke.current = null;
    setPainted(null);
  }

  function finish({ pointerId }: PointerEvent) {
    if (stroke.current?.pointerId !== pointerId) return;
    for (const [weekday, cells] of stroke.current.rows) {
      // An unchanged row is left alone, so it keeps its exact minutes and breaks: going over a
      // 09:30 start while filling does not rewrite the day.
      if (sameValue(cells, storedCells(weekday))) continue;
      const day = week[weekday] ?? null;
      // The old day is passed along with the cells, and its slot length is kept; a former day off
      // gets the default.
      onSetDay(weekday, workingDayFromHourCells(cells, day, day?.slotDurationMinutes ?? DEFAULT_SLOT_MINUTES));
    }
    drop();
  }

  const handlers = {
    onPointerDown(event: PointerEvent) {
      const cell = cellUnder(event);
      // Off the hour cells nothing is captured, so a weekday name stays an ordinary button. A
      // second pointer cannot start a stroke while one is going on.
      if (!cell || stroke.current || event.button !== 0) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      // An hour not worked in full gets filled, and a full one starts an eraser: 0 or 30 minutes
      // give true, 60 gives false.
      const on = workedMinutesInHour(week[cell.weekday] ?? null, cell.hour) < 60;
      stroke.current = { pointerId: event.pointerId, on, rows: new Map(), last: cell };
      // Painted even when not shown, so that a tap without a move has a row to commit on release.
      paint(stroke.current, cell);
      // A finger may be about to scroll: its first cell is coloured only once it moves sideways or lets go.
      if (event.pointerType !== 'touch') show(stroke.current);
    },
    onPointerMove(event: PointerEvent) {
      if (stroke.current?.pointerId !== event.pointerId) return;
      const cell = cellUnder(event);
      // Moves within the same cell would change nothing, so they cause no render.
      if (!cell || sameValue(cell, stroke.current.last)) return;
      paint(stroke.current, cell);
      show(stroke.current);
    },
    onPointerUp: finish,
    // The browser scrolls the page with this finger.
    onPointerCancel({ pointerId }: PointerEvent) {
      if (stroke.current?.pointerId === pointerId) drop();
    },
  };
  return { painted, handlers };
}

/**
 * Looks the cell up by coordinates, because a captured pointer reports the grid as its target
 * wherever it is. The data attributes are text and become numbers here; between cells or outside
 * them the result is null.
 */
function cellUnder({ clientX, clientY }: PointerEvent): Cell | null {
  const cell = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>('[data-hour]');
  return cell ? { weekday: Number(cell.dataset['weekday']), hour: Number(cell.dataset['hour']) } : null;
}
