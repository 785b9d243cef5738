import { type AriaAttributes, createContext, type ReactNode, useContext, useId, useState } from 'react';
import { classNames } from '@/ui/classNames';
import { phrase } from '@/ui/controls/Phrase';
import { validityText } from './validityText';
import './FormField.css';

interface FormFieldBinding {
  readonly inputId: string;
  readonly errorId: string;
  readonly helperId: string;
  readonly hasError: boolean;
  readonly isRequired: boolean;
}

export const FormFieldContext = createContext<FormFieldBinding | null>(null);

/** True inside a `Form` from a refused submit until one goes through. */
export const ProblemsShownContext = createContext(false);

export interface FormFieldProps {
  readonly label: ReactNode;
  readonly hideLabel?: boolean | undefined;
  readonly required?: boolean | undefined;
  /** What is wrong with the value now. It stops the `Form`, and is shown once a submit was tried. */
  readonly problem?: string | false | null | undefined;
  /** Shown at once. */
  readonly error?: string | null | undefined;
  readonly helperText?: ReactNode;
  readonly className?: string | undefined;
  readonly children: ReactNode;
}

export function FormField({
  label,
  hideLabel,
  required = false,
  problem,
  error: givenError,
  helperText,
  className,
  children,
}: FormFieldProps) {
  const id = useId();
  const [refusedByBrowser, setRefusedByBrowser] = useState<string | null>(null);
  const problemsShown = useContext(ProblemsShownContext);
  const error = givenError || (problemsShown && (problem || refusedByBrowser));
  const field: FormFieldBinding = {
    inputId: `${id}-input`,
    errorId: `${id}-error`,
    helperId: `${id}-helper`,
    hasError: Boolean(error),
    isRequired: required,
  };
  return (
    <div
      className={classNames('form-field', className)}
      data-problem={problem ? '' : undefined}
      onChange={() => setRefusedByBrowser(null)}
      onInvalid={({ target }) =>
        setRefusedByBrowser(target instanceof HTMLInputElement ? validityText(target) : 'Заполните это поле')
      }
    >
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
          {phrase(helperText)}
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

/** A `problem` of something that is no single field, such as a group of chips or a list that must not be empty. */
export function FormProblem({ problem, testId }: Pick<FormFieldProps, 'problem'> & { readonly testId?: string }) {
  const shown = useContext(ProblemsShownContext);
  if (!problem) return null;
  return (
    <p className="form-field__error" role="alert" hidden={!shown} data-problem="" data-testid={testId}>
      {problem}
    </p>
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
