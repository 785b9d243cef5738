import { useState } from 'react';
import { thousandsProblem } from '@/model/money/payments/paymentAmount';
import { FormField, type FormFieldProps } from './FormField';
import { NUMBER_KINDS, type NumberLimits, numberProblem, plainNumberText } from './numberText';
import { TextInput, type TextInputProps } from './TextInput';

interface NumberInputProps extends Omit<TextInputProps, 'type' | 'value' | 'onChange' | 'inputMode'> {
  /** The number as text, with a point and without blanks, so that `Number` reads it; empty for none. */
  readonly value: string;
  readonly onChange: (text: string) => void;
  /** Offers the pad without a comma. */
  readonly whole?: boolean | undefined;
}

/** The bare control, for a table cell or a stepper. It shows what was typed and drops no character of it. */
export function NumberInput({ value, onChange, whole, onFocus, ...rest }: NumberInputProps) {
  const [typed, setTyped] = useState('');
  return (
    <TextInput
      autoComplete="off"
      maxLength={16}
      {...rest}
      inputMode={whole ? 'numeric' : 'decimal'}
      value={plainNumberText(typed) === value ? typed : value.replace('.', ',')}
      onChange={({ target }) => {
        setTyped(target.value);
        onChange(plainNumberText(target.value));
      }}
      onFocus={(event) => {
        // The number that stands in the field is typed over, not added to.
        event.target.select();
        onFocus?.(event);
      }}
    />
  );
}

interface NumberFieldProps
  extends Omit<FormFieldProps, 'children'>,
    Partial<NumberLimits>,
    Pick<NumberInputProps, 'value' | 'onChange' | 'placeholder' | 'disabled' | 'autoFocus' | 'size' | 'onBlur'> {
  /** Gives the usual limits; `min`, `max` and `decimals` replace them. */
  readonly kind: keyof typeof NUMBER_KINDS;
  readonly testId?: string | undefined;
}

/** An amount, a count or a weight. What is outside its limits stops the `Form`; the caller's `problem` is said first. */
export function NumberField(props: NumberFieldProps) {
  const { kind, min, max, decimals, label, hideLabel, required, error, problem, helperText, className, ...rest } =
    props;
  const { testId, ...input } = rest;
  const usual = NUMBER_KINDS[kind];
  const limits = { min: min ?? usual.min, max: max ?? usual.max, decimals: decimals ?? usual.decimals };
  const groupedThousands = kind === 'amount' ? thousandsProblem(input.value) : null;
  return (
    <FormField
      {...{ label, hideLabel, required, helperText, className }}
      error={groupedThousands ?? error}
      problem={groupedThousands || problem || numberProblem(input.value, limits)}
    >
      <NumberInput {...input} whole={limits.decimals === 0} data-testid={testId} />
    </FormField>
  );
}
