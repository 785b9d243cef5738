/** How screens and stores below `AuthProvider` reach the signed-in session. */
import { createContext, useContext, useSyncExternalStore } from 'react';
import type { AuthSession, AuthSessionRef } from './authSession';
import { currentAuthSession, type SessionKeeper } from './sessionKeeper';

export type AuthActions = Pick<SessionKeeper, 'signOut' | 'refreshAfterUnauthorized'>;

/** Stays the same object while one user is signed in, so a refreshed token redraws only those who show the session. */
interface SignedInUser {
  readonly keeper: SessionKeeper;
  readonly sessionRef: AuthSessionRef;
}

export const AuthContext = createContext<SignedInUser | null>(null);

/** A save that outlives a sign-out keeps its own user's last session, never the next user's. */
export function signedInUser(keeper: SessionKeeper, first: AuthSession): SignedInUser {
  let latest = first;
  const sessionRef = {
    get current() {
      const session = currentAuthSession(keeper.getState());
      if (session?.userId === first.userId) latest = session;
      return latest;
    },
  };
  return { keeper, sessionRef };
}

export function useAuthSession(): AuthSession {
  const { keeper, sessionRef } = useSignedInUser('useAuthSession');
  return useSyncExternalStore(keeper.subscribe, () => sessionRef.current);
}

export function useAuthSessionRef(): AuthSessionRef {
  return useSignedInUser('useAuthSessionRef').sessionRef;
}

export function useAuthActions(): AuthActions & Pick<SessionKeeper, 'signOutLocally'> {
  return useSignedInUser('useAuthActions').keeper;
}

function useSignedInUser(hook: string): SignedInUser {
  const user = useContext(AuthContext);
  if (!user) throw new Error(`${hook} must be used inside AuthProvider`);
  return user;
}
