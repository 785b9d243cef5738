import type { AuthActions } from '@/core/auth/authContext';

export const UNAUTHORIZED = 401;

/** A 401 gets one forced refresh of the token; another before anything has succeeded ends the session. */
export interface UnauthorizedGuard {
  /** Whether the refresh worked; null when the coach has been signed out. */
  recover(): Promise<boolean> | null;
  clear(): void;
}

export function createUnauthorizedGuard({ refreshAfterUnauthorized, signOut }: AuthActions): UnauthorizedGuard {
  let spent = false;
  let refreshing: Promise<boolean> | null = null;
  return {
    recover() {
      // A request refused while the refresh is still under way carried the old token: it proves nothing.
      if (refreshing) return refreshing;
      if (spent) {
        signOut();
        return null;
      }
      spent = true;
      refreshing = refreshAfterUnauthorized()
        // Without a new token the next 401 proves nothing. A refresh that is refused ends the session by itself.
        .then((refreshed) => {
          spent &&= refreshed;
          return refreshed;
        })
        .finally(() => {
          refreshing = null;
        });
      return refreshing;
    },
    clear() {
      spent = false;
    },
  };
}
