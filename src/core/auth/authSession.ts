import { isFiniteNumber, isRecord, isText } from '@/core/narrow';
import { createBrowserStorage, type KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readJson, removeStorageKey, storeJson } from '@/core/storage/storedValues';

export interface AuthSession {
  readonly accessToken: string;
  readonly refreshToken: string;
  /** Seconds since the epoch. */
  readonly expiresAt: number;
  /** For a coach also the id of his row in `coaches`. */
  readonly userId: string;
  readonly email: string;
}

/** Request code reads `current` at the moment it sends, and so never holds on to an old token. */
export interface AuthSessionRef {
  readonly current: AuthSession;
}

export const AUTH_SESSION_KEY = 'kestrova:auth-session:v1';
const DEFAULT_LIFETIME_SEC = 3600;

export function nowInSeconds(): number {
  return Math.floor(Date.now() / 1000);
}

/** The longest that a token of the authentication service may be valid. */
const LONGEST_LIFETIME_SEC = 7 * 24 * 3600;

/**
 * Whether this device's clock agrees with the server's, as far as a token tells that the server has just accepted: by
 * the server's clock it has not expired yet.
 */
export function isClockRight({ expiresAt }: Pick<AuthSession, 'expiresAt'>): boolean {
  const left = expiresAt - nowInSeconds();
  return left > 0 && left <= LONGEST_LIFETIME_SEC;
}

/** The session in an answer of the authentication service, if it holds one. */
export function parseAuthSession(answer: unknown): AuthSession | null {
  if (!isRecord(answer)) return null;
  const { access_token, refresh_token, expires_at, expires_in, user } = answer;
  if (!isText(access_token) || !isRecord(user) || !isText(user['id'])) return null;
  const lifetime = isFiniteNumber(expires_in) ? expires_in : DEFAULT_LIFETIME_SEC;
  return {
    accessToken: access_token,
    refreshToken: isText(refresh_token) ? refresh_token : '',
    expiresAt: isFiniteNumber(expires_at) ? expires_at : nowInSeconds() + lifetime,
    userId: user['id'],
    email: isText(user['email']) ? user['email'] : '',
  };
}

function isStoredAuthSession(value: unknown): value is AuthSession {
  return (
    isRecord(value) &&
    ['accessToken', 'refreshToken', 'userId', 'email'].every((field) => isText(value[field])) &&
    isFiniteNumber(value['expiresAt'])
  );
}

/** All tabs share it. Never fails: without storage the session lives as long as the page. */
export interface AuthSessionStore {
  load(): AuthSession | null;
  save(session: AuthSession): void;
  clear(): void;
  /** Calls back when another tab has changed it. Gives the function that stops that. */
  watch(onChange: () => void): () => void;
}

export function createAuthSessionStore(storage: KeyValueStorage = createBrowserStorage()): AuthSessionStore {
  return {
    load: () => readJson(storage, AUTH_SESSION_KEY, isStoredAuthSession),
    save: (session) => void storeJson(storage, AUTH_SESSION_KEY, session),
    clear: () => removeStorageKey(storage, AUTH_SESSION_KEY),
    watch(onChange) {
      // No key: the whole storage has been cleared.
      const listener = ({ key }: StorageEvent) => (key === AUTH_SESSION_KEY || key === null) && onChange();
      globalThis.window?.addEventListener('storage', listener);
      return () => globalThis.window?.removeEventListener('storage', listener);
    },
  };
}

export const authSessionStore = createAuthSessionStore();
