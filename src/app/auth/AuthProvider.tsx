import { type ReactNode, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { AuthContext, signedInUser } from '@/core/auth/authContext';
import type { AuthSession } from '@/core/auth/authSession';
import { SessionKeeper } from '@/core/auth/sessionKeeper';
import { lazyPart } from '@/core/loading/lazyPart';
import { LoadingPage } from '@/ui/layout/LoadingPage';
import { OnDemand } from '@/ui/layout/OnDemand';

/** Most people are signed in, and need none of it. */
const signedOutPart = lazyPart(() => import('./SignedOut'));

/** Shows its children to a signed-in user, and the sign-in screens to everybody else. */
export function AuthProvider({ children }: { readonly children: ReactNode }) {
  const [keeper] = useState(() => new SessionKeeper());
  const state = useSyncExternalStore(keeper.subscribe, keeper.getState);
  // Before the children's effects: their first requests may already need a fresh token.
  useLayoutEffect(() => keeper.start(), [keeper]);

  switch (state.status) {
    case 'refreshing':
      return <LoadingPage text="Обновление сессии…" />;
    case 'authenticated':
      return (
        <SessionScope key={state.session.userId} keeper={keeper} session={state.session}>
          {children}
        </SessionScope>
      );
    case 'unauthenticated':
    case 'pendingConfirmation':
      return (
        <OnDemand part={signedOutPart}>
          {({ SignedOut }) => <SignedOut keeper={keeper} pendingEmail={'email' in state ? state.email : null} />}
        </OnDemand>
      );
  }
}

interface SessionScopeProps {
  readonly keeper: SessionKeeper;
  readonly session: AuthSession;
  readonly children: ReactNode;
}

function SessionScope({ keeper, session, children }: SessionScopeProps) {
  const [user] = useState(() => signedInUser(keeper, session));
  return <AuthContext value={user}>{children}</AuthContext>;
}
