/*
 * Draws a set of options as toggle buttons in a named group. It holds no state: the pressed option
 * is the one equal to `value`, and a press passes that option's value to `onChange`, even if it is
 * already chosen.
 */
import type { ReactNode } from 'react';
import { classNames } from '@/ui/classNames';
import './SegmentedControl.css';

interface Segment<Value> {
  /**
   * Also serves as the React key, so it must differ between options.
   */
  readonly value: Value;
  readonly label: ReactNode;
  readonly testId?: string | undefined;
  readonly usage?: string | undefined;
  readonly disabled?: boolean | undefined;
}

interface SegmentedControlProps<Value> {
  /** Read aloud as the name of the group. */
  readonly label: string;
  readonly options: readonly Segment<Value>[];
  /**
   * `NoInfer` leaves `options` to decide the type, so a value that is not among them is a type
   * error. Null presses none.
   */
  readonly value: NoInfer<Value> | null;
  readonly onChange: (value: NoInfer<Value>) => void;
  readonly className?: string | undefined;
  readonly testId?: string | undefined;
}

/** One choice of two to four, all of them in sight. */
export function SegmentedControl<const Value extends string | number>({
  label,
  options,
  value,
  onChange,
  className,
  testId,
}: SegmentedControlProps<Value>) {
  return (
    <fieldset className={classNames('segment', className)} aria-label={label} data-testid={testId}>
      {options.map((option) => (
        <button
          key={option.value}
          type="button"
          className="segment__option"
          aria-pressed={option.value === value}
          disabled={option.disabled}
          data-testid={option.testId}
          data-usage={option.usage}
          onClick={() => onChange(option.value)}
        >
          {option.label}
        </button>
      ))}
    </fieldset>
  );
}
