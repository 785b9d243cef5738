/*
 * Edits the values of one calendar event and, for a new one, a rule for repeating it. Nothing is
 * stored here: the fields change a local copy, from which errors, the dates of the series and the
 * overlap warning are worked out on every render, and a submit hands the result to the parent.
 * Whether the event is new or stored is told by onDelete, which decides the button's label, the
 * repeat switch and when an overlap is worth a warning. Sharing and repeating are kept apart from
 * the values until the submit.
 */
import { useState } from 'react';
import { addDays } from '@/core/dates/localDate';
import { type Patch, patched } from '@/core/fields';
import { createId } from '@/core/ids/createId';
import type { LocalDate } from '@/model/records/values';
import {
  type CoachEventValues,
  coachEventErrors,
  eventDurationChoices,
  eventSeriesDates,
  eventSeriesError,
} from '@/model/schedule/calendar/coachEvents';
import { eventOverlapWarning } from '@/model/schedule/overlaps/overlapWarning';
import { RepeatCountField, RepeatFields } from '@/schedule/repeat/RepeatFields';
import { useRepeat } from '@/schedule/repeat/useRepeat';
import { useAppSlices } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { Form } from '@/ui/forms/Form';
import { FormField, FormProblem } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import { TextInput } from '@/ui/forms/TextInput';
import { TimeSelect } from '@/ui/forms/TimeSelect';
import { Callout } from '@/ui/notices/Callout';

/**
 * The count field is cut to this: typing 250 gives 100. A change that carries no count is taken as
 * 1.
 */
const MOST_REPEATS = 100;
/**
 * How far after the event's date a series ends by default: one that starts on 1 March is offered
 * 30 May as its last day.
 */
const USUAL_SERIES_DAYS = 90;
/**
 * Shown while the values hold no reminder time. It enters the values only when a time is picked.
 */
const USUAL_REMIND_TIME = '09:00';

/**
 * The parts of the state that the overlap check reads. Kept outside the component, so the list is
 * the same object on each render.
 */
const BOOKED_SLICES = ['clients', 'sessions'] as const;
/**
 * A change to one of these makes an overlap worth checking again. Booking is among them although
 * it is no time, so switching it on a stored event brings the check back; the title and the
 * reminder don't.
 */
const TIME_FIELDS = ['date', 'time', 'durationMin', 'allowBooking'] as const;

interface CoachEventFormProps {
  /**
   * Also the mark for unsaved changes: the form counts as changed once its values are another
   * object than this one.
   */
  readonly initial: CoachEventValues;
  /** Given while there is a work partner. */
  readonly partnerName: string | undefined;
  /** The dates are those of the repeat rule; none without one. */
  readonly onSubmit: (values: CoachEventValues, dates: readonly LocalDate[]) => void;
  readonly onCancel: () => void;
  /** Given for a stored event. */
  readonly onDelete: (() => void) | undefined;
  readonly onDeleteSeries: (() => void) | undefined;
}

/**
 * The initial values go into state on mount only, so each opening needs a key of its own.
 */
export function CoachEventForm({
  initial,
  partnerName,
  onSubmit,
  onCancel,
  onDelete,
  onDeleteSeries,
}: CoachEventFormProps) {
  const [values, setValues] = useState(initial);
  // A wish, not yet an id: the shared id is created on submit, so turning the switch on and off
  // leaves no trace in the values.
  const [shares, setShares] = useState(false);
  const [repeats, setRepeats] = useState(false);
  // The date is passed on each render, and the function gives the default last day for a start
  // date.
  const { repeat, changeRepeat } = useRepeat(values.date, (start) => addDays(start, USUAL_SERIES_DAYS));
  // Patches the values of the current render. Fields that change together must go in one call, as
  // a second call in the same handler would undo the first.
  const set = (change: Patch<CoachEventValues>) => setValues(patched(values, change));
  const errors = coachEventErrors(values);
  const books = useAppSlices(BOOKED_SLICES);
  // Keeps quiet about an overlap that the coach has already accepted. Renaming a stored event at
  // 10:00 gives no warning, moving it to 11:00 starts the check, and setting 10:00 again ends it.
  // A new event has no onDelete, so it is checked from the start.
  const staysInPlace = onDelete && TIME_FIELDS.every((field) => values[field] === initial[field]);
  // For the overlap check alone: a series is checked on all its dates, a single event on its own
  // day.
  const dates = repeats ? eventSeriesDates(values.date, repeat) : [values.date];
  // With a bad date or time there is nothing to compare, so the field's error shows alone.
  const overlap = errors.date || errors.time || staysInPlace ? null : eventOverlapWarning(values, dates, books);

  function submit() {
    // The title is trimmed only now, so that spaces can be typed freely. The sharing switch is
    // hidden for an event that has a shared id, so an existing one isn't replaced here.
    const event = { ...values, title: values.title.trim(), ...(shares && { sharedId: createId('cev') }) };
    // Unlike the list for the overlap check, this one is empty for a single event, whose day
    // travels in its values.
    onSubmit(event, repeats ? eventSeriesDates(values.date, repeat) : []);
  }

  return (
    <Form
      testId="coach-event-form"
      submitTestId="coach-event-submit"
      submitLabel={onDelete ? 'Сохранить' : 'Добавить'}
      changed={values !== initial || shares || repeats}
      onSubmit={submit}
      onCancel={onCancel}
    >
      <FormField
        label="Название"
        problem={errors.title}
        helperText={
          values.allowBooking
            ? 'Клиенты могут записаться на это время, если оно в ваших рабочих часах. Название они не видят.'
            : 'Клиенты увидят это время как «недоступно», без названия.'
        }
      >
        <TextInput
          placeholder="Например, собрание"
          maxLength={200}
          value={values.title}
          data-testid="coach-event-title"
          onChange={({ target }) => set({ title: target.value })}
        />
      </FormField>
      <div className="form-row">
        <FormField label="Дата" problem={errors.date}>
          <TextInput type="date" value={values.date} onChange={({ target }) => set({ date: target.value })} />
        </FormField>
        <FormField label="Начало" problem={errors.time}>
          <TimeSelect value={values.time} testId="coach-event-time" onChange={(time) => set({ time })} />
        </FormField>
      </div>
      <FormField label="Длительность">
        <Select
          value={values.durationMin}
          data-testid="coach-event-duration"
          onChange={({ target }) => set({ durationMin: Number(target.value) })}
        >
          {eventDurationChoices(initial.durationMin).map(({ minutes, label }) => (
            <option key={minutes} value={minutes}>
              {label}
            </option>
          ))}
        </Select>
      </FormField>
      {overlap && (
        <Callout tone="warning" testId="coach-event-overlap">
          {overlap}
        </Callout>
      )}
      <div data-quick-taps>
        <SwitchRow
          title="Клиенты могут записаться"
          note="Например, дежурство в зале: тренировки на это время возможны"
          words="yesNo"
          on={values.allowBooking === true}
          data-testid="coach-event-allow-booking"
          onChange={(on) => set({ allowBooking: on || undefined })}
        />
        <SwitchRow
          title="Напомнить мне в Telegram"
          note="В день мероприятия, время по Москве. Уведомления от бота включаются в «Настройках»"
          on={values.remindCoach === true}
          data-testid="coach-event-remind"
          onChange={(on) => set({ remindCoach: on || undefined })}
        />
        {values.remindCoach && (
          <FormField label="Во сколько напомнить">
            <TimeSelect
              value={values.remindTime ?? USUAL_REMIND_TIME}
              testId="coach-event-remind-time"
              onChange={(remindTime) => set({ remindTime })}
            />
          </FormField>
        )}
        {values.sharedId && (
          <ListRow data-testid="coach-event-shared-info">
            <RowText title="Общее с партнёром" note="Правка и удаление меняют его и в календаре партнёра" />
          </ListRow>
        )}
        {!values.sharedId && partnerName && (
          <SwitchRow
            title="И в календаре партнёра"
            note={`${partnerName} увидит его у себя в «Мы», запись клиентам обоих закроется`}
            words="yesNo"
            on={shares}
            data-testid="coach-event-shared"
            onChange={setShares}
          />
        )}
        {!onDelete && (
          <SwitchRow
            title="Повторять"
            note="Например, дежурство каждую среду"
            words="yesNo"
            on={repeats}
            data-testid="coach-event-repeat"
            onChange={setRepeats}
          />
        )}
      </div>
      {repeats && (
        <RepeatFields repeat={repeat} testId="coach-event-repeat" byCountLabel="Через N раз" onChange={changeRepeat}>
          <FormProblem problem={!errors.date && eventSeriesError(values.date, repeat)} />
          {repeat.endMode === 'count' ? (
            <RepeatCountField
              label="Сколько раз"
              max={MOST_REPEATS}
              testId="coach-event-repeat-count"
              repeat={repeat}
              onChange={({ count = 1 }) => changeRepeat({ count: Math.min(count, MOST_REPEATS) })}
            />
          ) : (
            <FormField label="Последний день" helperText="Первый — дата мероприятия выше">
              <TextInput
                type="date"
                min={values.date}
                value={repeat.until}
                data-testid="coach-event-repeat-until"
                onChange={({ target }) => changeRepeat({ until: target.value })}
              />
            </FormField>
          )}
        </RepeatFields>
      )}
      {onDeleteSeries && (
        <Button variant="danger" data-testid="coach-event-delete-series" onClick={() => onDeleteSeries()}>
          Удалить это и следующие
        </Button>
      )}
      {onDelete && (
        <Button variant="danger" data-testid="coach-event-delete" onClick={() => onDelete()}>
          Удалить
        </Button>
      )}
    </Form>
  );
}
