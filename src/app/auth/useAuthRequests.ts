/*
 * Runs the requests of the sign-in screens and hands their outcome to the SessionKeeper, whose
 * state decides what AuthProvider shows next. The requests share one pending flag and one error. A
 * password reset spans two of them: verifying the code stores a recovery session, and saving the
 * password uses it up.
 */
import { useRef } from 'react';
import {
  refreshAuthSession,
  requestPasswordRecovery,
  type SignUpRole,
  signInWithPassword,
  signUpWithPassword,
  updatePassword,
  verifyRecoveryCode,
} from '@/core/auth/authEndpoints';
import { AuthError } from '@/core/auth/authErrors';
import { type AuthSession, nowInSeconds } from '@/core/auth/authSession';
import type { SessionKeeper } from '@/core/auth/sessionKeeper';
import { useSaving } from '@/ui/forms/useSaving';

/** The network work of the sign-in screens. A request gives true on success; on failure `error` says why. */
export interface AuthRequests {
  readonly pending: boolean;
  readonly error: string | null;
  onSignUp(email: string, password: string, role: SignUpRole): Promise<boolean>;
  onSignIn(email: string, password: string): Promise<boolean>;
  onRequestResetCode(email: string): Promise<boolean>;
  onVerifyResetCode(email: string, code: string): Promise<boolean>;
  onSetNewPassword(password: string): Promise<boolean>;
  onBackToSignIn(): void;
  onClearError(): void;
}

export function useAuthRequests(keeper: SessionKeeper): AuthRequests {
  const { saving, error, setError, save } = useSaving();
  // A verified code signs nobody in: its session waits in memory until the new password is saved.
  const recoverySession = useRef<AuthSession | null>(null);

  // An AuthError brings its own message. Another failure, such as a lost connection while signing
  // in, reads 'Не удалось войти. Проверьте связь и попробуйте ещё раз.'
  const attempt = (failureText: string, request: () => Promise<void>) =>
    save(request, (failure) =>
      failure instanceof AuthError ? failure.message : `${failureText}. Проверьте связь и попробуйте ещё раз.`,
    );

  return {
    pending: saving,
    error,
    onSignUp: (email, password, role) =>
      attempt('Не удалось зарегистрироваться', async () => {
        // No session means that the address must be confirmed first, so the keeper is told to wait
        // for it.
        const { session } = await signUpWithPassword(email, password, role);
        if (session) keeper.signInWith(session);
        else keeper.awaitConfirmation(email);
      }),
    onSignIn: (email, password) =>
      attempt('Не удалось войти', async () => keeper.signInWith(await signInWithPassword(email, password))),
    onRequestResetCode: (email) => attempt('Не удалось отправить код', () => requestPasswordRecovery(email)),
    onVerifyResetCode: (email, code) =>
      attempt('Не удалось проверить код', async () => {
        // Kept away from the keeper: signing in now would replace the reset form before a new
        // password is typed.
        recoverySession.current = await verifyRecoveryCode(email, code);
      }),
    onSetNewPassword: (password) =>
      attempt('Не удалось сохранить пароль', async () => {
        let session = recoverySession.current;
        // Reached when no code has been verified since this hook was mounted, or when the session
        // was already used up.
        if (!session) throw new AuthError('Код устарел — запросите новый');
        // The code may have been accepted long ago.
        if (session.expiresAt <= nowInSeconds()) session = await refreshAuthSession(session.refreshToken);
        // Stored before the update: if saving fails, the next try starts from the refreshed
        // session and not from the spent one.
        recoverySession.current = session;
        await updatePassword(session, password);
        // Dropped only after the password is saved, so a failed save can be repeated without a new
        // code.
        recoverySession.current = null;
        keeper.signInWith(session);
      }),
    // Clears the error as well, so that the sign-in form opens without the message of an earlier
    // request.
    onBackToSignIn() {
      setError(null);
      keeper.stopAwaitingConfirmation();
    },
    onClearError: () => setError(null),
  };
}
