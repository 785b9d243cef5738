/*
 * Puts a time together from two selects, hours and minutes, and reports it as one text. The
 * caller's `value` is shown whenever it can be split into parts; otherwise the half chosen so far
 * is shown from local state. Either select passes both halves to `choose`, which decides whether
 * there is a whole time to report.
 */
import { useContext, useState } from 'react';
import { classNames } from '@/ui/classNames';
import { FormFieldContext } from './FormField';
import { Select } from './Select';
import type { FieldSize } from './TextInput';
import { HOUR_CHOICES, minuteChoices, NO_TIME, timePartsOf } from './timeChoice';
import './TimeSelect.css';

interface TimeSelectProps {
  /** HH:MM, or empty. */
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly size?: FieldSize | undefined;
  readonly inline?: boolean | undefined;
  readonly testId?: string | undefined;
  readonly ariaLabel?: string | undefined;
  readonly disabled?: boolean | undefined;
}

export function TimeSelect({ value, onChange, size = 'md', inline, testId, ariaLabel, disabled }: TimeSelectProps) {
  // Inside a field its label names the hours, which take the field's id through `Select`. The
  // minutes get an id of their own, as both would otherwise share that one.
  const field = useContext(FormFieldContext);
  // Half a time can't be reported, so it waits here for its other half.
  const [pending, setPending] = useState(NO_TIME);
  const shown = timePartsOf(value) ?? pending;

  // From an empty value, picking hour 09 brings minute 00 along and reports 09:00 at once. Picking
  // minute 30 first reports nothing; hour 09 then completes 09:30.
  function choose(hour: string, minute: string) {
    const complete = hour !== '' && minute !== '';
    setPending(complete ? NO_TIME : { hour, minute });
    // An incomplete choice empties a value that was there but couldn't be split, so the caller
    // doesn't keep a time that isn't shown.
    if (complete) onChange(`${hour}:${minute}`);
    else if (value !== '') onChange('');
  }

  return (
    <fieldset
      className={classNames('time-select', inline && 'time-select--inline')}
      aria-label={field ? undefined : ariaLabel}
      data-testid={testId}
    >
      <Select
        size={size}
        disabled={disabled}
        aria-label={field ? undefined : 'Часы'}
        data-testid={testId && `${testId}-hour`}
        value={shown.hour}
        onChange={({ target }) => choose(target.value, shown.minute || (target.value && '00'))}
      >
        <Options choices={HOUR_CHOICES} chosen={shown.hour} />
      </Select>
      <span className="time-select__colon" aria-hidden="true">
        :
      </span>
      <Select
        id={field ? `${field.inputId}-minute` : undefined}
        size={size}
        disabled={disabled}
        aria-label="Минуты"
        data-testid={testId && `${testId}-minute`}
        value={shown.minute}
        onChange={({ target }) => choose(shown.hour, target.value)}
      >
        <Options choices={minuteChoices(shown.minute)} chosen={shown.minute} />
      </Select>
    </fieldset>
  );
}

/**
 * The blank choice is offered only while nothing is chosen, so a chosen half can be changed but
 * not taken back here.
 */
function Options({ choices, chosen }: { readonly choices: readonly string[]; readonly chosen: string }) {
  return (
    <>
      {chosen === '' && <option value="">--</option>}
      {choices.map((choice) => (
        <option key={choice} value={choice}>
          {choice}
        </option>
      ))}
    </>
  );
}
