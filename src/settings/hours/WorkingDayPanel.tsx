/*
 * Edits one selected weekday of the working week in detail: its edges and breaks on a track,
 * ready-made actions as buttons, and the slot length. It keeps no draft. Each action builds a
 * whole new WorkingDay, or null for a day off, and hands it to onSetDay; the result is seen when
 * the parent passes a new week.
 */
import { roundTo } from '@/core/arithmetic';
import { WEEKDAY_NAMES, WEEKDAY_SHORT_NAMES } from '@/core/dates/calendarNames';
import { formatDecimalComma } from '@/core/text/numbers';
import { countWithPlural } from '@/core/text/plural';
import {
  DAY_END,
  DAY_START,
  DEFAULT_SLOT_MINUTES,
  SLOT_DURATION_OPTIONS,
  slotCountOfDay,
  type WorkingDay,
  workingMinutesOfDay,
} from '@/model/schedule/hours/workingDay';
import { addSuggestedBreak, extendDayFromMidnight } from '@/model/schedule/hours/workingDayEdits';
import { Button } from '@/ui/controls/Button';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import type { DayColors } from './palettes';
import { WorkingDayTrack } from './WorkingDayTrack';
import type { SetDay, WorkingWeek } from './WorkingWeekGrid';
import './WorkingDayPanel.css';

/**
 * The week is indexed Sunday first, so Monday is 1 and not 0.
 */
const MONDAY = 1;

/**
 * Shared with the week editor, which fills Monday to Friday with it. The button texts that say
 * 09:00–21:00 are written by hand, so a change of these times must be repeated there.
 */
export const USUAL_DAY: WorkingDay = {
  start: '09:00',
  end: '21:00',
  breaks: [],
  slotDurationMinutes: DEFAULT_SLOT_MINUTES,
};

interface WorkingDayPanelProps {
  readonly week: WorkingWeek;
  readonly weekday: number;
  readonly colors: DayColors;
  readonly onSetDay: SetDay;
}

/** One weekday to the quarter of an hour. */
export function WorkingDayPanel({ week, weekday, colors, onSetDay }: WorkingDayPanelProps) {
  const day = week[weekday] ?? null;
  const monday = week[MONDAY];
  // Saturday wraps to Sunday: (6 + 1) % 7 = 0. The night button writes to this next day, not to
  // the day on show. It appears when the shown day runs up to DAY_END and the next does not start
  // at DAY_START; a next day that is off passes too, as its start is undefined.
  const nextWeekday = (weekday + 1) % 7;
  const next = week[nextWeekday] ?? null;
  // Outlives the null case, so "round the clock" keeps the slot length of a working day and gives
  // a day off the default one.
  const slotDurationMinutes = day?.slotDurationMinutes ?? DEFAULT_SLOT_MINUTES;
  const set = (changed: WorkingDay | null) => onSetDay(weekday, changed);

  // The track is keyed by weekday: choosing another day mounts a fresh one, so a half-done drag
  // cannot end up on the wrong day.
  return (
    <div className="stack working-day" style={{ ...colors }} data-testid="working-day" data-weekday={weekday}>
      <div className="working-day__head">
        <h3>{WEEKDAY_NAMES[weekday]}</h3>
        <span className="small muted" data-testid="working-day-total">
          {day ? dayTotal(day) : 'выходной'}
        </span>
      </div>
      <WorkingDayTrack key={weekday} day={day} onChange={set} />
      <div className="row row--wrap">
        {day && <QuickAction id="add-break" label="+ Перерыв" onClick={() => set(addSuggestedBreak(day))} />}
        <QuickAction
          id="allday"
          label="Круглосуточно"
          onClick={() => set({ start: DAY_START, end: DAY_END, breaks: [], slotDurationMinutes })}
        />
        {day?.end === DAY_END && next?.start !== DAY_START && (
          <QuickAction
            id="night"
            label={`Ночью до 02:00 (${WEEKDAY_SHORT_NAMES[nextWeekday]})`}
            onClick={() => onSetDay(nextWeekday, extendDayFromMidnight(next, slotDurationMinutes))}
          />
        )}
        {weekday !== MONDAY && monday && (
          <QuickAction id="copy" label="Как в понедельник" onClick={() => set(monday)} />
        )}
        {day ? (
          <QuickAction id="off" label="Выходной" onClick={() => set(null)} />
        ) : (
          <QuickAction id="on" label="Работаю 09:00–21:00" onClick={() => set(USUAL_DAY)} />
        )}
      </div>
      {day && (
        <FormField label="Длительность слота">
          <Select
            value={slotDurationMinutes}
            data-testid="working-day-slot"
            onChange={(event) => set({ ...day, slotDurationMinutes: Number(event.target.value) })}
          >
            {SLOT_DURATION_OPTIONS.map((minutes) => (
              <option key={minutes} value={minutes}>
                {minutes} минут
              </option>
            ))}
          </Select>
        </FormField>
      )}
    </div>
  );
}

function QuickAction({ id, label, onClick }: { readonly id: string; readonly label: string; onClick(): void }) {
  return (
    <Button variant="secondary" size="sm" data-testid={`working-day-${id}`} onClick={onClick}>
      {label}
    </Button>
  );
}

/** «11,5 ч · 11 слотов по 60 мин» */
function dayTotal(day: WorkingDay): string {
  // Minutes become hours before rounding: 690 / 60 = 11.5, shown as 11,5.
  const hours = formatDecimalComma(roundTo(workingMinutesOfDay(day) / 60, 2));
  const slots = countWithPlural(slotCountOfDay(day), 'слот', 'слота', 'слотов');
  return `${hours} ч · ${slots} по ${day.slotDurationMinutes} мин`;
}
