/*
 * Wraps the shared inputs into the email and password fields of the auth forms. The owner keeps
 * the value and the error; a field hands back plain text instead of the change event.
 */
import { FormField } from '@/ui/forms/FormField';
import { PasswordInput } from '@/ui/forms/PasswordInput';
import { TextInput } from '@/ui/forms/TextInput';

interface FieldProps {
  readonly testId: string;
  readonly value: string;
  /**
   * Undefined is allowed because an error record may lack the field's key, as it does before the
   * first submit.
   */
  readonly error: string | null | undefined;
  readonly onChange: (value: string) => void;
}

export function EmailField({ testId, value, error, onChange }: FieldProps) {
  return (
    <FormField label="Email" hideLabel error={error}>
      <TextInput
        size="lg"
        type="email"
        name="email"
        placeholder="Email"
        autoComplete="email"
        autoCapitalize="none"
        spellCheck={false}
        data-testid={testId}
        value={value}
        onChange={(event) => onChange(event.target.value)}
      />
    </FormField>
  );
}

interface PasswordFieldProps extends FieldProps {
  readonly label: string;
  readonly autoComplete: 'current-password' | 'new-password';
  readonly hint?: string | undefined;
  readonly autoFocus?: boolean;
}

/**
 * The rest holds value, name-free input settings such as autoComplete, and autoFocus. The label is
 * hidden, so it is repeated as the placeholder; 'auth-password' gives the toggle the id
 * 'auth-password-toggle'.
 */
export function PasswordField({ label, hint, testId, error, onChange, ...input }: PasswordFieldProps) {
  return (
    <FormField label={label} hideLabel error={error} helperText={hint}>
      <PasswordInput
        {...input}
        size="lg"
        placeholder={label}
        data-testid={testId}
        toggleTestId={`${testId}-toggle`}
        onChange={(event) => onChange(event.target.value)}
      />
    </FormField>
  );
}
