/*
 * Talks to the backend's auth endpoints: sign-up, sign-in, password recovery, session refresh,
 * user data and sign-out. Each call goes through `send`, which builds the request; most then pass
 * the response to `answerOf`, which throws an `AuthError` on a refusal, or to `sessionOf`, which
 * also insists on a session. Calls that read or change the user's metadata take their token from
 * `sendAuthorized`. Nothing is stored here: callers pass sessions in and keep those they get back.
 */
import { BACKEND_PUBLISHABLE_KEY, BACKEND_URL } from '@/core/config/backendSettings';
import { isRecord } from '@/core/narrow';
import { sendAuthorized } from '@/core/rest/restRequest';
import { fetchWithRetry, fetchWithTimeout, readJsonBody, readRefusal } from '@/core/rest/transport';
import { TELEGRAM_BOT_LINK } from '@/core/telegram/telegramLinks';
import { AuthError, AuthRefreshRejectedError, authErrorMessage } from './authErrors';
import { type AuthSession, parseAuthSession } from './authSession';

export type SignUpRole = 'coach' | 'client';

/** The date of the consent text in `public/consent.html`. A newer date asks every user again. */
export const PD_CONSENT_VERSION = '2026-10-29';
/**
 * Passed to both transports below.
 */
const AUTH_REQUEST_TIMEOUT_MS = 15_000;
/** Where the link in the confirmation e-mail leads. */
const SIGNUP_REDIRECT_LINK = TELEGRAM_BOT_LINK;

/** No session means that the account waits for the confirmation of its e-mail. */
export async function signUpWithPassword(
  email: string,
  password: string,
  role: SignUpRole = 'coach',
): Promise<{ session: AuthSession | null }> {
  // The link is an address itself, so it is encoded to remain one query value.
  const path = `signup?redirect_to=${encodeURIComponent(SIGNUP_REDIRECT_LINK)}`;
  // Stores the consent under the same key that `recordPdConsent` writes later.
  const body = { email, password, data: { role, pd_consent: PD_CONSENT_VERSION } };
  return { session: parseAuthSession(await answerOf(await send('POST', path, { body }))) };
}

/**
 * Unlike at sign-up, a successful answer without a session is an error here.
 */
export async function signInWithPassword(email: string, password: string): Promise<AuthSession> {
  const response = await send('POST', 'token?grant_type=password', { body: { email, password } });
  return sessionOf(response, 'Не удалось войти — сервер не вернул сессию');
}

/**
 * Resolves with nothing; a refusal throws.
 */
export async function requestPasswordRecovery(email: string): Promise<void> {
  await answerOf(await send('POST', 'recover', { body: { email } }));
}

/**
 * The right code signs the user in, and the session returned can go to `updatePassword`.
 */
export async function verifyRecoveryCode(email: string, code: string): Promise<AuthSession> {
  const response = await send('POST', 'verify', { body: { type: 'recovery', email, token: code } });
  return sessionOf(response, 'Не удалось проверить код — сервер не вернул сессию');
}

export async function refreshAuthSession(refreshToken: string): Promise<AuthSession> {
  const body = { refresh_token: refreshToken };
  const response = await send('POST', 'token?grant_type=refresh_token', { body, transport: withRetries });
  // Has to come before `sessionOf`, which would turn these answers into a plain `AuthError`. The
  // separate class lets a caller tell a refused refresh token from a passing failure: a 401 throws
  // `AuthRefreshRejectedError`, while a 503 that gets this far throws `AuthError`.
  if ([400, 401, 403].includes(response.status)) {
    throw new AuthRefreshRejectedError(authErrorMessage(await readRefusal(response)));
  }
  return sessionOf(response, 'Не удалось обновить сессию — сервер не вернул данные');
}

/**
 * Skips `callUser` and sends the token of the given session as it stands, so a 403 keeps its own
 * status and text.
 */
export async function updatePassword(session: AuthSession, password: string): Promise<void> {
  await answerOf(await send('PUT', 'user', { token: session.accessToken, body: { password } }));
}

/**
 * Null means that the answer held no metadata object. A refused request throws instead.
 */
export async function fetchUserMetadata(session: AuthSession): Promise<Record<string, unknown> | null> {
  const user = await answerOf(await callUser('GET', session, {}));
  return isRecord(user) && isRecord(user['user_metadata']) ? user['user_metadata'] : null;
}

/**
 * Repeating this is harmless, as each attempt writes the same value, so it can use the transport
 * with retries.
 */
export async function recordPdConsent(session: AuthSession): Promise<void> {
  const body = { data: { pd_consent: PD_CONSENT_VERSION } };
  await answerOf(await callUser('PUT', session, { body, transport: withRetries }));
}

/**
 * The status isn't looked at, so a refused sign-out passes quietly. A failure of the transport
 * itself still rejects.
 */
export async function signOutRequest(session: AuthSession): Promise<void> {
  await send('POST', 'logout', { token: session.accessToken });
}

type Transport = (url: string, init: RequestInit) => Promise<Response>;

const withTimeLimit: Transport = (url, init) => fetchWithTimeout(url, init, AUTH_REQUEST_TIMEOUT_MS);
/**
 * Unwraps the response, so that both transports have one shape and `send` needn't know which it
 * was given.
 */
const withRetries: Transport = async (url, init) => (await fetchWithRetry(url, init, AUTH_REQUEST_TIMEOUT_MS)).res;

interface Call {
  readonly body?: object;
  readonly token?: string;
  readonly transport?: Transport;
}

/**
 * The token from `sendAuthorized` is spread last and so replaces any in `call`. The rebuilt
 * response takes over the unread body, so the refusal text can still be read afterwards; the
 * original headers are dropped.
 */
function callUser(method: string, session: AuthSession, call: Call): Promise<Response> {
  return sendAuthorized(session, async (token) => {
    const response = await send(method, 'user', { ...call, token });
    // Here that is the answer to a dead token.
    return response.status === 403 ? new Response(response.body, { status: 401 }) : response;
  });
}

/**
 * Spreading undefined adds nothing, so a call without a body sends neither `Content-Type` nor an
 * empty payload, and one without a token sends no `Authorization`.
 */
function send(method: string, path: string, { body, token, transport = withTimeLimit }: Call): Promise<Response> {
  return transport(`${BACKEND_URL}/auth/v1/${path}`, {
    method,
    headers: {
      apikey: BACKEND_PUBLISHABLE_KEY,
      ...(body && { 'Content-Type': 'application/json' }),
      ...(token && { Authorization: `Bearer ${token}` }),
    },
    ...(body && { body: JSON.stringify(body) }),
  });
}

/**
 * Reads the body on just one of the two paths, because a response body can be consumed only once.
 */
async function answerOf(response: Response): Promise<unknown> {
  if (!response.ok) throw new AuthError(authErrorMessage(await readRefusal(response)));
  return readJsonBody(response);
}

/**
 * `missingText` is for an answer that succeeded but held no session. A refusal has already thrown
 * with its own message.
 */
async function sessionOf(response: Response, missingText: string): Promise<AuthSession> {
  const session = parseAuthSession(await answerOf(response));
  if (!session) throw new AuthError(missingText);
  return session;
}
