/*
 * Renders the sign-in or sign-up form over values owned by the parent, while the consent tick and
 * the field errors live here. Submitting runs authFormErrors over the whole form and calls the
 * parent only when nothing was found. The error of a request is separate from the field errors and
 * is shown by AuthSubmit.
 */
import { type SubmitEvent, useState } from 'react';
import type { SignUpRole } from '@/core/auth/authEndpoints';
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import { AuthHeading } from './AuthLayout';
import { AuthSubmit } from './AuthSubmit';
import {
  type AuthFormErrors,
  type AuthFormMode,
  type AuthFormValues,
  authFormErrors,
  PASSWORD_RULE_TEXT,
} from './authFormRules';
import { EmailField, PasswordField } from './CredentialFields';
import { PdConsentCheckbox } from './PdConsentCheckbox';
import type { Invitation } from './useInvitation';

interface CredentialsFormProps {
  readonly mode: AuthFormMode;
  /**
   * Null while signing in, where it is not used; AuthScreen asks for the role before it shows the
   * sign-up form.
   */
  readonly role: SignUpRole | null;
  readonly invitation: Invitation | null;
  readonly values: AuthFormValues;
  readonly pending: boolean;
  readonly error: string | null;
  readonly onChange: (values: AuthFormValues) => void;
  /** Called only with valid values. */
  readonly onSubmit: () => void;
  readonly onToggleMode: () => void;
  readonly onForgotPassword: () => void;
}

/** The one form for signing in and signing up. */
export function CredentialsForm({ mode, role, invitation, values, pending, error, ...on }: CredentialsFormProps) {
  // Starts unticked on each mount, so consent given before a switch of mode has to be given again.
  const [consent, setConsent] = useState(false);
  const [errors, setErrors] = useState<AuthFormErrors>({});
  const isSignUp = mode === 'signup';
  const signUpLine = role === 'client' ? 'Регистрация клиента' : 'Регистрация тренера';

  function submit(event: SubmitEvent) {
    // Without this the browser would send the form itself and reload the page.
    event.preventDefault();
    const found = authFormErrors(mode, values, consent);
    setErrors(found);
    // A passed check is stored as null, and consent is absent when signing in; both count as no
    // error. One message, such as a short password, is enough to hold the request back.
    if (!Object.values(found).some(Boolean)) on.onSubmit();
  }

  // Gives one field its value, its error and its change handler, to be spread into the field
  // component. The field name is the key in both records, so 'email' reads values.email and
  // errors.email.
  function bind(field: keyof AuthFormValues) {
    return {
      value: values[field],
      error: errors[field],
      onChange(value: string) {
        on.onChange({ ...values, [field]: value });
        // Editing clears the message of this field alone. Nothing is checked again before the next
        // submit, so a person is not corrected in the middle of typing.
        setErrors({ ...errors, [field]: null });
      },
    };
  }

  // Unticking also clears the message; the missing consent is reported at the next submit.
  function changeConsent(given: boolean) {
    setConsent(given);
    setErrors({ ...errors, consent: null });
  }

  return (
    <form className="auth-step stack" data-testid="auth-form" noValidate onSubmit={submit}>
      <AuthHeading title="Kestrova" subtitle={isSignUp ? signUpLine : 'Войдите в свою учётную запись'} />
      {invitation?.text && (
        <p className="auth-note" data-testid={`auth-${invitation.kind}-invite`}>
          <Icon name="userPlus" size={20} />
          {invitation.text}
        </p>
      )}
      <EmailField testId="auth-email" {...bind('email')} />
      <PasswordField
        label="Пароль"
        testId="auth-password"
        autoComplete={isSignUp ? 'new-password' : 'current-password'}
        hint={isSignUp ? PASSWORD_RULE_TEXT : undefined}
        {...bind('password')}
      />
      {isSignUp ? (
        <>
          <PasswordField
            label="Повторите пароль"
            testId="auth-password-confirm"
            autoComplete="new-password"
            {...bind('confirmPassword')}
          />
          <PdConsentCheckbox checked={consent} disabled={pending} onChange={changeConsent} />
        </>
      ) : (
        <Button
          variant="link"
          className="auth-step__aside"
          disabled={pending}
          data-testid="auth-forgot-password"
          onClick={on.onForgotPassword}
        >
          Забыли пароль?
        </Button>
      )}
      {errors.consent && (
        <p className="error-text" role="alert" data-testid="auth-consent-error">
          {errors.consent}
        </p>
      )}
      <AuthSubmit
        label={isSignUp ? 'Зарегистрироваться' : 'Войти'}
        testId="auth-submit"
        pending={pending}
        error={error}
      />
      <div className="auth-step__links">
        <Button variant="link" disabled={pending} data-testid="auth-toggle-mode" onClick={on.onToggleMode}>
          {isSignUp ? 'Уже есть аккаунт? Войти' : 'Нет аккаунта? Зарегистрироваться'}
        </Button>
      </div>
    </form>
  );
}
