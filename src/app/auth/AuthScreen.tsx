/*
 * Decides which step a signed-out person sees and keeps what the steps share: mode, role and typed
 * values. The steps report back through callbacks, and the requests themselves come in as props
 * from useAuthRequests. The keeper's waiting address arrives as pendingEmail and brings up the
 * confirmation notice by itself, without a change of mode.
 */
import { useState } from 'react';
import type { SignUpRole } from '@/core/auth/authEndpoints';
import { AuthLayout } from './AuthLayout';
import { type AuthFormMode, EMPTY_AUTH_FORM } from './authFormRules';
import { readResetEmail } from './awaitedResetCode';
import { ConfirmEmailNotice } from './ConfirmEmailNotice';
import { CredentialsForm } from './CredentialsForm';
import { ResetPasswordForm } from './ResetPasswordForm';
import { RoleChoice } from './RoleChoice';
import type { AuthRequests } from './useAuthRequests';
import { useInvitation } from './useInvitation';

interface AuthScreenProps extends AuthRequests {
  /** The address that waits for its confirmation. */
  readonly pendingEmail: string | null;
}

/** Everything a person sees while nobody is signed in. One who came by an invitation starts at the client's sign-up. */
export function AuthScreen({ pendingEmail, pending, error, ...requests }: AuthScreenProps) {
  const invitation = useInvitation();
  // Null without an invitation, otherwise 'client'. It seeds the state below and is put back by
  // toggleMode, so an invited person skips the role choice.
  const presetRole = invitation && 'client';
  // Read once, on the first render: a reset that was waiting for its code reopens at the reset
  // form. An invitation outranks it, in the mode as well as in the prefilled email.
  const [resetEmail] = useState(readResetEmail);
  const startMode = resetEmail === null ? 'signin' : 'reset';
  const [mode, setMode] = useState<AuthFormMode | 'reset'>(presetRole ? 'signup' : startMode);
  const [role, setRole] = useState<SignUpRole | null>(presetRole);
  const [values, setValues] = useState({ ...EMPTY_AUTH_FORM, email: (!presetRole && resetEmail) || '' });
  const email = values.email.trim();

  // The request error is shared by the forms, so it is cleared here; otherwise a failed sign-in
  // would still be shown on the reset form.
  function goTo(next: typeof mode) {
    setMode(next);
    requests.onClearError();
  }

  function toggleMode() {
    setRole(presetRole);
    // The email survives the switch between signing in and signing up, the passwords do not.
    setValues({ ...EMPTY_AUTH_FORM, email: values.email });
    goTo(mode === 'signup' ? 'signin' : 'signup');
  }

  function leaveConfirmation() {
    setMode('signin');
    setRole(null);
    setValues(EMPTY_AUTH_FORM);
    requests.onBackToSignIn();
  }

  function submit() {
    // The role is already chosen here, since currentStep shows RoleChoice while it is null; the
    // fallback satisfies the type.
    if (mode === 'signup') void requests.onSignUp(email, values.password, role ?? 'coach');
    else void requests.onSignIn(email, values.password);
  }

  function currentStep() {
    // Checked first: an open reset form wins over a waiting confirmation.
    if (mode === 'reset') {
      return (
        <ResetPasswordForm
          pending={pending}
          error={error}
          initialEmail={email}
          onRequestCode={requests.onRequestResetCode}
          onVerifyCode={requests.onVerifyResetCode}
          onSetPassword={requests.onSetNewPassword}
          onBack={() => goTo('signin')}
        />
      );
    }
    if (pendingEmail !== null) return <ConfirmEmailNotice email={pendingEmail} onBack={leaveConfirmation} />;
    if (mode === 'signup' && !role) return <RoleChoice onChoose={setRole} onSignIn={toggleMode} />;
    // The key remounts the form when the mode changes, which drops its field errors and the
    // consent tick.
    return (
      <CredentialsForm
        key={mode}
        mode={mode}
        role={role}
        invitation={invitation}
        values={values}
        pending={pending}
        error={error}
        onChange={setValues}
        onSubmit={submit}
        onToggleMode={toggleMode}
        onForgotPassword={() => goTo('reset')}
      />
    );
  }

  // True just for the sign-up form itself, not for the role choice or the confirmation notice that
  // share its mode.
  const isLongForm = mode === 'signup' && role !== null && pendingEmail === null;
  return <AuthLayout compact={isLongForm}>{currentStep()}</AuthLayout>;
}
