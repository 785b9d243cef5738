import { type AriaAttributes, createContext, type ReactNode, useId } from 'react';
import { classNames } from '@/ui/classNames';
import './FormField.css';

export interface FormFieldBinding {
  readonly inputId: string;
  readonly errorId: string;
  readonly helperId: string;
  readonly hasError: boolean;
  readonly isRequired: boolean;
}

export const FormFieldContext = createContext<FormFieldBinding | null>(null);

interface FormFieldProps {
  readonly label: ReactNode;
  readonly hideLabel?: boolean | undefined;
  readonly required?: boolean | undefined;
  readonly error?: string | null | undefined;
  readonly helperText?: ReactNode;
  readonly className?: string | undefined;
  readonly children: ReactNode;
}

export function FormField({
  label,
  hideLabel,
  required = false,
  error,
  helperText,
  className,
  children,
}: FormFieldProps) {
  const id = useId();
  const field: FormFieldBinding = {
    inputId: `${id}-input`,
    errorId: `${id}-error`,
    helperId: `${id}-helper`,
    hasError: Boolean(error),
    isRequired: required,
  };
  return (
    <div className={classNames('form-field', className)}>
      <label htmlFor={field.inputId} className={classNames('form-field__label', hideLabel && 'visually-hidden')}>
        {label}
        {required && (
          <span className="form-field__required" aria-hidden="true">
            {' *'}
          </span>
        )}
      </label>
      <FormFieldContext value={field}>{children}</FormFieldContext>
      {helperText && !error && (
        <p id={field.helperId} className="form-field__helper">
          {helperText}
        </p>
      )}
      {error && (
        <p id={field.errorId} className="form-field__error" role="alert">
          {error}
        </p>
      )}
    </div>
  );
}

interface BoundAttributes extends Pick<AriaAttributes, 'aria-invalid' | 'aria-describedby'> {
  readonly id?: string | undefined;
  readonly required?: boolean | undefined;
}

/** The attributes that tie a control to the field around it; the control's own values win. */
export function bindToFormField(field: FormFieldBinding | null, own: BoundAttributes): BoundAttributes {
  return {
    id: own.id ?? field?.inputId,
    'aria-invalid': own['aria-invalid'] ?? (field?.hasError || undefined),
    'aria-describedby': own['aria-describedby'] ?? (field?.hasError ? field.errorId : undefined),
    required: own.required ?? field?.isRequired,
  };
}
