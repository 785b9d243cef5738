/*
 * Joins the sign-in screens to their requests. The hook is called here, above the changing steps,
 * so its recovery session outlives each of them.
 */
import type { SessionKeeper } from '@/core/auth/sessionKeeper';
import { AuthScreen } from './AuthScreen';
import { useAuthRequests } from './useAuthRequests';

interface SignedOutProps {
  readonly keeper: SessionKeeper;
  /** The address that waits for its confirmation. */
  readonly pendingEmail: string | null;
}

export function SignedOut({ keeper, pendingEmail }: SignedOutProps) {
  return <AuthScreen {...useAuthRequests(keeper)} pendingEmail={pendingEmail} />;
}
