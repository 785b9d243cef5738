import { AuthRefreshRejectedError } from './authErrors';
import { type AuthSession, nowInSeconds } from './authSession';

/** A token is renewed this long before it expires. */
export const REFRESH_MARGIN_SEC = 300;
/** On a device whose clock runs an hour ahead every new token looks expired: refreshes must not chase each other. */
export const MIN_REFRESH_GAP_MS = 60_000;

interface TokenRefresherOptions {
  refresh(refreshToken: string): Promise<AuthSession>;
  /** The session that the tabs of this browser share. */
  readStored(): AuthSession | null;
  onSuccess(session: AuthSession): void;
  /** The server refused: the session is over. */
  onFailure(): void;
  onTransientFailure?(): void;
}

export interface TokenRefresher {
  /** A newer session, or null when none is due or none could be had. Never fails; callers share one request. */
  ensureFresh(session: AuthSession, force?: boolean): Promise<AuthSession | null>;
  /** From now on nothing is started and nothing reported. */
  dispose(): void;
}

/** A refresh token works once, so the session with another one that expires no earlier has replaced this one. */
export function isSuccessorOf(session: AuthSession, candidate: AuthSession): boolean {
  return (
    candidate.userId === session.userId &&
    candidate.refreshToken !== session.refreshToken &&
    candidate.expiresAt >= session.expiresAt
  );
}

export function createTokenRefresher(options: TokenRefresherOptions): TokenRefresher {
  let disposed = false;
  let inFlight: Promise<AuthSession | null> | null = null;
  let lastBrought: { readonly accessToken: string; readonly at: number } | null = null;

  function isDue(session: AuthSession): boolean {
    if (
      lastBrought?.accessToken === session.accessToken &&
      Math.abs(Date.now() - lastBrought.at) < MIN_REFRESH_GAP_MS
    ) {
      return false;
    }
    return session.expiresAt - REFRESH_MARGIN_SEC <= nowInSeconds();
  }

  function storedByAnotherTab(session: AuthSession): AuthSession | null {
    const stored = options.readStored();
    return stored && isSuccessorOf(session, stored) ? stored : null;
  }

  async function request(session: AuthSession): Promise<AuthSession> {
    const fresh = await options.refresh(session.refreshToken);
    lastBrought = { accessToken: fresh.accessToken, at: Date.now() };
    return fresh;
  }

  /** Another tab may have used up the refresh token: before this one is sent, or while it is on its way. */
  async function renew(session: AuthSession): Promise<AuthSession> {
    const successor = storedByAnotherTab(session);
    if (successor && !isDue(successor)) return successor;
    const newest = successor ?? session;
    try {
      return await request(newest);
    } catch (error) {
      const winner = error instanceof AuthRefreshRejectedError && !disposed && storedByAnotherTab(newest);
      if (!winner) throw error;
      return isDue(winner) ? request(winner) : winner;
    }
  }

  function succeed(session: AuthSession): AuthSession | null {
    inFlight = null;
    if (disposed) return null;
    options.onSuccess(session);
    return session;
  }

  function fail(error: unknown): null {
    inFlight = null;
    if (disposed) return null;
    if (error instanceof AuthRefreshRejectedError) options.onFailure();
    else options.onTransientFailure?.();
    return null;
  }

  return {
    ensureFresh(session, force = false) {
      if (disposed || !(force || isDue(session))) return Promise.resolve(null);
      inFlight ??= renew(session).then(succeed, fail);
      return inFlight;
    },
    dispose() {
      disposed = true;
    },
  };
}
