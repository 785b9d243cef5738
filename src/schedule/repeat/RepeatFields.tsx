/*
 * Form controls for a repeat rule that is held by the parent. Each control reports just the fields
 * it changes, and the new rule comes back through `repeat`. `RepeatFields` draws the frequency,
 * the weekdays where the frequency uses them, and the choice of end; the parent passes the field
 * for that end as children, for which `RepeatCountField` serves when the series ends by count.
 */
import { type ReactNode, useState } from 'react';
import { isOneOf } from '@/core/narrow';
import { toggleInList } from '@/model/regulation/clauseEditing';
import { RECURRENCE_FREQUENCIES, RECURRENCE_LABELS, WEEKDAY_CHOICES } from '@/model/schedule/recurrence';
import { type RepeatSettings, usesWeekdays } from '@/model/schedule/repeatSettings';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import { FormField } from '@/ui/forms/FormField';
import { NumberField } from '@/ui/forms/NumberField';
import { Select } from '@/ui/forms/Select';
import './RepeatFields.css';

interface RepeatProps {
  readonly repeat: RepeatSettings;
  /**
   * Gets a partial change, so the receiver must merge it into the rest of the rule and not put it
   * in its place.
   */
  readonly onChange: (change: Partial<RepeatSettings>) => void;
}

interface RepeatFieldsProps extends RepeatProps {
  /** The test ids begin with it. */
  readonly testId: string;
  readonly byCountLabel: string;
  /** The field of the chosen end. */
  readonly children: ReactNode;
}

/** How often a session or an event repeats, and how the series ends. */
export function RepeatFields({ repeat, onChange, testId, byCountLabel, children }: RepeatFieldsProps) {
  // `as const` keeps the two modes as literal types; widened to string they would not fit the
  // `endMode` of the settings.
  const ends = [
    { endMode: 'count', label: byCountLabel },
    { endMode: 'until', label: 'До даты' },
  ] as const;
  return (
    <>
      <FormField label="Частота">
        <Select
          value={repeat.freq}
          data-testid={`${testId}-freq`}
          onChange={({ target: { value } }) => isOneOf(RECURRENCE_FREQUENCIES, value) && onChange({ freq: value })}
        >
          {RECURRENCE_FREQUENCIES.map((freq) => (
            <option key={freq} value={freq}>
              {RECURRENCE_LABELS[freq]}
            </option>
          ))}
        </Select>
      </FormField>
      {usesWeekdays(repeat) && (
        <fieldset>
          <legend className="form-field__label">Дни недели</legend>
          <div className="repeat-weekdays" data-quick-taps>
            {WEEKDAY_CHOICES.map(({ label, value }) => {
              // The rule itself is the source of what is selected, and a tap asks for the
              // opposite: a day already in the list is passed with false, a missing one with true.
              const chosen = repeat.weekdays.includes(value);
              return (
                <ToggleOption
                  key={value}
                  selected={chosen}
                  onClick={() => onChange({ weekdays: toggleInList(repeat.weekdays, value, !chosen) })}
                >
                  {label}
                </ToggleOption>
              );
            })}
          </div>
        </fieldset>
      )}
      <fieldset>
        <legend className="form-field__label">Завершить</legend>
        <div className="form-row">
          {ends.map(({ endMode, label }) => (
            <ToggleOption
              key={endMode}
              selected={repeat.endMode === endMode}
              data-testid={`${testId}-by-${endMode}`}
              onClick={() => onChange({ endMode })}
            >
              {label}
            </ToggleOption>
          ))}
        </div>
      </fieldset>
      {children}
    </>
  );
}

interface RepeatCountFieldProps extends RepeatProps {
  readonly label: string;
  readonly max: number;
  readonly testId: string;
}

/** What is no number, or less than one, counts as one; the field says so once it is left. */
export function RepeatCountField({ repeat, onChange, ...field }: RepeatCountFieldProps) {
  // Null while nobody is typing, and then the field shows the count of the rule. During an edit
  // the raw text wins, so an emptied field stays empty and does not jump to 1 under the cursor.
  const [typed, setTyped] = useState<string | null>(null);
  return (
    <NumberField
      {...field}
      kind="count"
      min={1}
      value={typed ?? String(repeat.count)}
      onChange={(text) => {
        setTyped(text);
        // The parent gets a usable count with every key: an empty text gives 0 and letters give
        // NaN, both of which become 1 through `||`; "-3" is raised to 1 by `Math.max`; "12" passes
        // as 12.
        onChange({ count: Math.max(1, Number(text) || 1) });
      }}
      onBlur={() => setTyped(null)}
    />
  );
}
