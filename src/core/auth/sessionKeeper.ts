import type { VisibilitySource } from '@/core/polling/liveRefresh';
import { setAccessTokenProvider } from '@/core/rest/restRequest';
import { refreshAuthSession, signOutRequest } from './authEndpoints';
import { type AuthSession, type AuthSessionStore, authSessionStore, nowInSeconds } from './authSession';
import { clearAvatarCache } from './avatarCache';
import {
  createTokenRefresher,
  isSuccessorOf,
  MIN_REFRESH_GAP_MS,
  REFRESH_MARGIN_SEC,
  type TokenRefresher,
} from './tokenRefresher';

type AuthState =
  | { readonly status: 'unauthenticated' }
  | { readonly status: 'pendingConfirmation'; readonly email: string }
  | { readonly status: 'authenticated'; readonly session: AuthSession }
  /** The stored session had expired when the page opened. */
  | { readonly status: 'refreshing'; readonly session: AuthSession };

const SIGNED_OUT: AuthState = { status: 'unauthenticated' };
/** A line may neither answer nor refuse. The application need not wait for it: the coach's data is on the device. */
const REFRESH_PATIENCE_MS = 4000;
/** A longer delay overflows the platform's timer, which then fires at once. */
const MAX_TIMER_MS = 2 ** 31 - 1;

export function currentAuthSession(state: AuthState): AuthSession | null {
  return 'session' in state ? state.session : null;
}

/** Knows who is signed in and keeps his token fresh. Its functions may be passed around on their own. */
export class SessionKeeper {
  private state: AuthState;
  private refresher: TokenRefresher | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** False on a full storage, which then tells nothing about the other tabs. */
  private isStored: boolean;
  private readonly listeners = new Set<() => void>();
  private readonly store: AuthSessionStore;
  private readonly refresh: typeof refreshAuthSession;

  constructor(store = authSessionStore, refresh = refreshAuthSession) {
    this.store = store;
    this.refresh = refresh;
    const session = store.load();
    this.isStored = session !== null;
    this.state = session
      ? { status: session.expiresAt <= nowInSeconds() ? 'refreshing' : 'authenticated', session }
      : SIGNED_OUT;
  }

  readonly getState = (): AuthState => this.state;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Starts the refreshes and serves the REST client with tokens. Gives the function that stops both. */
  readonly start = (page: VisibilitySource | undefined = globalThis.document): (() => void) => {
    // A phone's timers sleep while the page is hidden.
    const onVisibilityChange = () => {
      if (page?.visibilityState !== 'visible') return;
      this.endWithOtherTabs();
      void this.ensureFresh();
    };
    page?.addEventListener('visibilitychange', onVisibilityChange);
    const stopWatching = this.store.watch(() => this.endWithOtherTabs());
    const patience = setTimeout(() => this.openUnrefreshed(), REFRESH_PATIENCE_MS);
    setAccessTokenProvider(this.provideToken);
    this.scheduleRefresh(0);
    return () => {
      page?.removeEventListener('visibilitychange', onVisibilityChange);
      stopWatching();
      clearTimeout(patience);
      setAccessTokenProvider(null);
      this.stopRefreshing();
    };
  };

  readonly signInWith = (session: AuthSession): void => {
    this.store.save(session);
    this.isStored = this.store.load()?.userId === session.userId;
    this.setState({ status: 'authenticated', session });
    this.scheduleRefresh(0);
  };

  readonly awaitConfirmation = (email: string): void => this.setState({ status: 'pendingConfirmation', email });

  readonly stopAwaitingConfirmation = (): void => {
    if (this.state.status === 'pendingConfirmation') this.setState(SIGNED_OUT);
  };

  /** Works offline, and leaves the user's other local data where it is. */
  readonly signOut = (): void => {
    const session = currentAuthSession(this.state);
    // Without a network the server's record of the session runs out by itself.
    if (session) signOutRequest(session).catch(() => {});
    this.signOutLocally();
  };

  /** For a session that has been ended elsewhere: by the server, with the account, or in another tab. */
  readonly signOutLocally = (): void => {
    void clearAvatarCache();
    this.endSession();
  };

  /** True when there is a newer session to try again with. */
  readonly refreshAfterUnauthorized = async (): Promise<boolean> => (await this.ensureFresh(true)) !== null;

  private readonly provideToken = async (force = false, staleToken?: string): Promise<string | null> => {
    const held = currentAuthSession(this.state);
    const stored = this.store.load();
    // Another tab has signed out, or in as somebody else, whose token must never carry this tab's data.
    if (!held || stored?.userId !== held.userId) return null;
    const session = isSuccessorOf(held, stored) ? stored : held;
    if (session !== held) this.takeRefreshed(session);
    if (staleToken !== undefined && session.accessToken !== staleToken) return session.accessToken;
    return ((await this.ensureFresh(force)) ?? session).accessToken;
  };

  private async ensureFresh(force = false): Promise<AuthSession | null> {
    const session = currentAuthSession(this.state);
    if (!session) return null;
    this.refresher ??= createTokenRefresher({
      refresh: this.refresh,
      readStored: () => this.store.load(),
      onSuccess: (fresh) => this.takeRefreshed(fresh),
      onFailure: () => this.endSession(),
      onTransientFailure: () => this.carryOnUnrefreshed(),
    });
    return this.refresher.ensureFresh(session, force);
  }

  private takeRefreshed(session: AuthSession): void {
    if (!this.storeHoldsAnotherUser()) this.store.save(session);
    this.setState({ status: 'authenticated', session });
    this.scheduleRefresh(MIN_REFRESH_GAP_MS);
  }

  private carryOnUnrefreshed(): void {
    this.openUnrefreshed();
    this.scheduleRefresh(MIN_REFRESH_GAP_MS);
  }

  /** With the old session the application opens on its local copy. Its requests join a refresh that is under way. */
  private openUnrefreshed(): void {
    if (this.state.status === 'refreshing') this.setState({ status: 'authenticated', session: this.state.session });
  }

  /** On a shared computer nobody may find this tab still open after the coach has signed out in another. */
  private endWithOtherTabs(): void {
    const session = currentAuthSession(this.state);
    if (session && this.isStored && this.store.load()?.userId !== session.userId) this.signOutLocally();
  }

  private endSession(): void {
    this.stopRefreshing();
    if (!this.storeHoldsAnotherUser()) this.store.clear();
    this.setState(SIGNED_OUT);
  }

  private storeHoldsAnotherUser(): boolean {
    const stored = this.store.load();
    return stored !== null && stored.userId !== currentAuthSession(this.state)?.userId;
  }

  private scheduleRefresh(minDelayMs: number): void {
    clearTimeout(this.timer);
    const session = currentAuthSession(this.state);
    if (!session) return;
    const delayMs = Math.max(minDelayMs, (session.expiresAt - REFRESH_MARGIN_SEC - nowInSeconds()) * 1000);
    const fire = () => {
      // The clock may have been set back meanwhile, and then nothing is due yet: look again later.
      this.scheduleRefresh(MIN_REFRESH_GAP_MS);
      void this.ensureFresh();
    };
    if (delayMs === 0) fire();
    else this.timer = setTimeout(fire, Math.min(delayMs, MAX_TIMER_MS));
  }

  private stopRefreshing(): void {
    clearTimeout(this.timer);
    this.refresher?.dispose();
    this.refresher = null;
  }

  private setState(state: AuthState): void {
    this.state = state;
    for (const listener of this.listeners) listener();
  }
}
