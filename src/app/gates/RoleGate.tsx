/*
 * Decides between the coach's screens and the client application from two account lookups, and
 * remembers a coach for the next start. A remembered coach sees the children at once, while
 * useGateCheck still asks the server behind them. The answer then replaces both the state and the
 * stored flag, so a remembered role that no longer holds gives way.
 */
import { type ReactNode, useState } from 'react';
import { useAuthActions, useAuthSessionRef } from '@/core/auth/authContext';
import { readBootAnswers, writeBootAnswers } from '@/core/auth/bootAnswers';
import { lazyPart } from '@/core/loading/lazyPart';
import { type ResolvedRole, resolveRole } from '@/model/profile/role';
import { fetchClientAccount } from '@/persistence/account/clientAccount';
import { coachRowExists } from '@/persistence/account/coachRow';
import { FailurePage } from '@/ui/layout/FailurePage';
import { LoadingPage } from '@/ui/layout/LoadingPage';
import { OnDemand } from '@/ui/layout/OnDemand';
import { useGateCheck } from './useGateCheck';

const CLIENT_APP = lazyPart(() => import('@/app/ClientApp'));

/** Shows its children to a coach, and the client's application to everybody else. */
export function RoleGate({ children }: { readonly children: ReactNode }) {
  const sessionRef = useAuthSessionRef();
  const { signOut, refreshAfterUnauthorized } = useAuthActions();
  const { userId } = sessionRef.current;
  const isRemembered = () => readBootAnswers(userId).coachRole === true;
  const [state, setState] = useState<ResolvedRole | 'checking' | 'error'>(() =>
    isRemembered() ? { role: 'coach' } : 'checking',
  );

  const checkAgain = useGateCheck({
    isRemembered,
    async ask() {
      // Both lookups run at once, and a failure of either fails the whole check. Their order has
      // to match the parameters of resolveRole.
      const found = await Promise.all([fetchClientAccount(sessionRef, userId), coachRowExists(sessionRef, userId)]);
      const resolved = resolveRole(...found);
      // The token of an account that was deleted on another device still works. It isn't renewed, which ends the session.
      if (resolved.role === 'unlinked') await refreshAfterUnauthorized();
      return resolved;
    },
    onAnswer(resolved) {
      // For any other role undefined is written instead of false; isRemembered accepts nothing but
      // true.
      writeBootAnswers(userId, { coachRole: resolved.role === 'coach' || undefined });
      setState(resolved);
    },
    // A failure matters only while no role is known: a coach let in from memory stays in.
    onFailure: () => setState((now) => (now === 'checking' ? 'error' : now)),
  });

  function onLinked() {
    // This has to go back to checking, because onFailure turns only that state into the error
    // page. Otherwise a failed check would leave the old role on screen.
    setState('checking');
    checkAgain();
  }

  if (state === 'checking') return <LoadingPage />;
  if (state === 'error') {
    return (
      <FailurePage testId="role-error" onRetry={checkAgain} wayOut={{ label: 'Выйти', onClick: signOut }}>
        Не удалось определить, чей это аккаунт. Проверьте связь и попробуйте снова.
      </FailurePage>
    );
  }
  if (state.role === 'coach') return children;
  return (
    <OnDemand part={CLIENT_APP}>
      {({ ClientApp }) => <ClientApp role={state} onSignOut={signOut} onLinked={onLinked} />}
    </OnDemand>
  );
}
