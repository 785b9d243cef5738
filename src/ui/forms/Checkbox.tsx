import type { ReactNode } from 'react';
import { Icon } from '@/ui/icons/Icon';
import './Checkbox.css';

interface CheckboxProps {
  readonly checked: boolean;
  readonly disabled?: boolean | undefined;
  readonly testId?: string | undefined;
  readonly onChange: (checked: boolean) => void;
  /** Its name for a screen reader, where the words beside it say too little. */
  readonly label?: string | undefined;
  readonly children?: ReactNode;
}

/** A statement to agree to. A setting that takes effect at once is a `SwitchRow`. */
export function Checkbox({ checked, disabled, testId, onChange, label, children }: CheckboxProps) {
  return (
    <label className="checkbox">
      <input
        type="checkbox"
        checked={checked}
        disabled={disabled}
        aria-label={label}
        data-testid={testId}
        onChange={(event) => onChange(event.target.checked)}
      />
      {checked && <Icon name="check" size={18} />}
      {children !== undefined && <span>{children}</span>}
    </label>
  );
}
