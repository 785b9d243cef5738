/*
 * Lets the coach pick a cancellation window from preset hours or type a number of their own. The
 * hours themselves belong to the parent; this component keeps just the state of the custom field,
 * which is null while that field is closed. Presets are reported at once. Typed text is reported
 * on each change in the wizard, and on blur or Enter in the editor.
 */
import { useState } from 'react';
import { parseWholeNumberInput } from '@/model/regulation/clauseEditing';
import { formatHoursLimit } from '@/model/regulation/lateCancellation';
import { tooLargeText } from '@/schedule/rules/ClauseNumberFields';
import { FormField } from '@/ui/forms/FormField';
import { NumberInput } from '@/ui/forms/NumberField';
import { PolicyChoice } from './PolicyCard';

/** In hours; 0 is no limit. */
const CANCEL_WINDOW_OPTIONS: readonly number[] = [6, 12, 24, 0];
const CUSTOM = 'custom';

interface CancelWindowChoiceProps {
  /** The editor stores what it reports, so its field waits until it is left: "4" must not count on the way to "48". */
  readonly variant: 'wizard' | 'editor';
  readonly value: number;
  readonly onChange: (hours: number) => void;
}

export function CancelWindowChoice({ variant, value, onChange }: CancelWindowChoiceProps) {
  const isPreset = CANCEL_WINDOW_OPTIONS.includes(value);
  // A value such as 48 is no preset, so the field starts open with "48" and without taking the
  // focus. While it is open the custom option stays selected, even if the coach types 12.
  const [custom, setCustom] = useState(isPreset ? null : opened(String(value), false));
  const isEditor = variant === 'editor';

  function choose(choice: number | typeof CUSTOM) {
    // Choosing the custom option reports nothing yet, and choosing it again keeps the text already
    // typed.
    if (choice === CUSTOM) return setCustom(custom ?? opened(isPreset ? '' : String(value), true));
    setCustom(null);
    onChange(choice);
  }

  /** A field that was only looked at must not take the rule away. */
  function reportTyped() {
    // From a preset of 24 the field opens with both texts empty, so leaving it untouched reports
    // nothing and 24 stays. It also stops Enter followed by blur from reporting twice.
    if (!custom || custom.text === custom.reported) return;
    setCustom({ ...custom, reported: custom.text });
    report(custom.text);
  }

  function report(text: string) {
    // In the editor, clearing a reported number means 0, no limit. Text that is not a whole number
    // or is too large is not passed on.
    const hours = isEditor && text === '' ? 0 : parseWholeNumberInput(text);
    if (hours !== null && !tooLargeText(text)) onChange(hours);
  }

  return (
    <div className="stack stack--tight">
      <PolicyChoice<number | typeof CUSTOM>
        label="Окно бесплатной отмены"
        size={isEditor ? 'sm' : 'md'}
        value={custom ? CUSTOM : value}
        options={[
          ...CANCEL_WINDOW_OPTIONS.map((hours) => ({ value: hours, label: formatHoursLimit(hours) })),
          { value: CUSTOM, label: 'Свой вариант' },
        ]}
        onChange={choose}
      />
      {custom && (
        <FormField label="Количество часов" hideLabel error={customHoursError(custom.text)}>
          <NumberInput
            whole
            autoFocus={custom.focused}
            size={isEditor ? 'sm' : 'md'}
            placeholder={isEditor ? 'Часы' : 'Количество часов'}
            value={custom.text}
            data-testid={isEditor ? 'policy-custom-hours-input' : undefined}
            onChange={(text) => {
              setCustom({ ...custom, text });
              if (!isEditor) report(text);
            }}
            onBlur={reportTyped}
            onKeyDown={({ key }) => key === 'Enter' && reportTyped()}
          />
        </FormField>
      )}
    </div>
  );
}

/**
 * Counts the opening text as already reported, which is what lets reportTyped recognise an
 * untouched field.
 */
function opened(text: string, focused: boolean) {
  return { text, focused, reported: text };
}

function customHoursError(text: string): string | null {
  // An empty field is not treated as a wrong number.
  return text !== '' && parseWholeNumberInput(text) === null ? 'Введите число часов' : tooLargeText(text);
}
