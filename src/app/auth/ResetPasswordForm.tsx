/*
 * Leads a person through a password reset: request a code, verify it, save a new password. One
 * submit handler serves the three steps and moves on only when the step's request gives true.
 * While the code is awaited, the address is kept in browser storage, so that a reloaded page can
 * come back to the code step. The verified session is not held here but behind the callbacks, in
 * useAuthRequests.
 */
import { type SubmitEvent, useEffect, useState } from 'react';
import { Button } from '@/ui/controls/Button';
import { FormField } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';
import { AuthHeading } from './AuthLayout';
import { AuthSubmit } from './AuthSubmit';
import { cleanResetCode, emailError, PASSWORD_RULE_TEXT, passwordRuleError, resetCodeError } from './authFormRules';
import { clearResetEmail, readResetEmail, storeResetEmail } from './awaitedResetCode';
import { EmailField, PasswordField } from './CredentialFields';

type ResetStep = 'email' | 'code' | 'password';

const RESET_SUBMIT_LABELS: Record<ResetStep, string> = {
  email: 'Получить код',
  code: 'Дальше',
  password: 'Сохранить и войти',
};
/**
 * Keyed by step, as the typed values are, so submit can pair a rule with its value by the step's
 * name alone.
 */
const STEP_RULES = { email: emailError, code: resetCodeError, password: passwordRuleError };

interface ResetPasswordFormProps {
  readonly pending: boolean;
  readonly error: string | null;
  readonly initialEmail: string;
  readonly onRequestCode: (email: string) => Promise<boolean>;
  readonly onVerifyCode: (email: string, code: string) => Promise<boolean>;
  readonly onSetPassword: (password: string) => Promise<boolean>;
  readonly onBack: () => void;
}

/** Three steps of one field each: the address, the code from the letter, the new password. */
export function ResetPasswordForm({ pending, error, initialEmail, ...on }: ResetPasswordFormProps) {
  // Resumes at the code step only if the stored address is the one the form was opened with. An
  // expired or missing entry reads as null, which never equals a string, so the form then starts
  // at the address.
  const [step, setStep] = useState<ResetStep>(() => (readResetEmail() === initialEmail ? 'code' : 'email'));
  const [typed, setTyped] = useState({ email: initialEmail, code: '', password: '' });
  const [fieldError, setFieldError] = useState<string | null>(null);
  const [resent, setResent] = useState(false);
  // Requests and storage get the trimmed address, while the field keeps the text as typed.
  const email = typed.email.trim();

  useEffect(() => {
    if (step !== 'code') return;
    // Runs on entering the code step, a resumed one included, and so starts the ten minutes anew.
    storeResetEmail(email);
    // Leaving the step or the form forgets the address. A page dropped by the browser runs no
    // cleanup, and that is why the entry is still there afterwards.
    return clearResetEmail;
  }, [step, email]);

  async function submit(event: SubmitEvent) {
    event.preventDefault();
    // Checked before a request goes out; the code rule ignores blanks, so '123 456' passes as six
    // digits.
    const found = STEP_RULES[step](typed[step]);
    setFieldError(found);
    if (found) return;
    // step is fixed for this call: setStep takes effect in the next render, so the checks below do
    // not run on into the next step. A false result leaves the person on the same step with the
    // request error.
    if (step === 'email' && (await on.onRequestCode(email))) setStep('code');
    if (step === 'code' && (await on.onVerifyCode(email, cleanResetCode(typed.code)))) setStep('password');
    // There is no next step: success signs the person in, and AuthProvider then replaces these
    // screens.
    if (step === 'password') await on.onSetPassword(typed.password);
  }

  async function resend() {
    // Takes the earlier confirmation away first, so that a failed resend does not keep claiming a
    // new code.
    setResent(false);
    const sent = await on.onRequestCode(email);
    // The effect does not run again, as neither step nor email has changed; the new code's ten
    // minutes must be started here.
    if (sent) storeResetEmail(email);
    setResent(sent);
  }

  function change(value: string) {
    // step names the key to change, so the address is still there when the code is verified.
    setTyped({ ...typed, [step]: value });
    setFieldError(null);
  }

  const field = { value: typed[step], error: fieldError, onChange: change };
  return (
    <form className="auth-step stack" data-testid="reset-form" noValidate onSubmit={submit}>
      <AuthHeading title="Восстановление пароля" />
      {step === 'email' && (
        <>
          <p className="auth-step__text">Пришлём на почту код для нового пароля</p>
          <EmailField testId="reset-email" {...field} />
        </>
      )}
      {step === 'code' && (
        <>
          <p className="auth-step__text" role="status" data-testid="reset-code-hint">
            {resent ? (
              'Новый код запрошен. Подходит только код из последнего письма.'
            ) : (
              <>
                Если аккаунт с адресом <b>{email}</b> есть, мы отправили на него код. Письма нет — проверьте «Спам».
              </>
            )}
          </p>
          <FormField label="Код из письма" hideLabel error={fieldError}>
            <TextInput
              size="lg"
              placeholder="Код из письма"
              inputMode="numeric"
              autoComplete="one-time-code"
              autoFocus
              data-testid="reset-code"
              value={typed.code}
              onChange={(event) => change(event.target.value)}
            />
          </FormField>
          <Button
            variant="link"
            className="auth-step__aside"
            disabled={pending}
            data-testid="reset-resend"
            onClick={resend}
          >
            Отправить код ещё раз
          </Button>
        </>
      )}
      {step === 'password' && (
        <>
          <p className="auth-step__text">Код подошёл — придумайте новый пароль</p>
          <PasswordField
            label="Новый пароль"
            testId="reset-password"
            autoComplete="new-password"
            autoFocus
            hint={PASSWORD_RULE_TEXT}
            {...field}
          />
        </>
      )}
      <AuthSubmit label={RESET_SUBMIT_LABELS[step]} testId="reset-submit" pending={pending} error={error} />
      <div className="auth-step__links">
        <Button variant="link" disabled={pending} data-testid="reset-back" onClick={on.onBack}>
          Назад ко входу
        </Button>
      </div>
    </form>
  );
}
