/*
 * Shows the signed-in email with a button to sign out. Both come from the auth context, so it has
 * to be rendered inside AuthProvider's authenticated branch.
 */
import { useAuthActions, useAuthSession } from '@/core/auth/authContext';
import { Logo } from '@/ui/brand/Logo';
import { Button } from '@/ui/controls/Button';
import './BootScreen.css';

/** What stands behind the sign-in. */
export function SignedIn() {
  const { email } = useAuthSession();
  const { signOut } = useAuthActions();
  return (
    <main className="app-boot-screen" data-testid="signed-in">
      <Logo />
      <h1>Вы вошли</h1>
      <p className="muted">{email}</p>
      <Button variant="secondary" data-testid="sign-out" onClick={signOut}>
        Выйти
      </Button>
    </main>
  );
}
