import { BACKEND_PUBLISHABLE_KEY, BACKEND_URL } from '@/core/config/backendSettings';
import { clientInfoHeader } from '@/core/config/clientInfo';
import { RestRequestError, UNIQUE_VIOLATION } from './restErrors';
import { discardBody, fetchWithRetry, NETWORK_RETRY_DELAYS_MS, readJsonBody, readRefusal } from './transport';

export const REST_TIMEOUT_MS = 15_000;
/** All attempts together take less, unless the device has slept. */
const LONGEST_WRITE_MS = 60_000;

/** What a request needs of the signed-in session. */
export interface RestSession {
  readonly accessToken: string;
  /** Seconds since the epoch. */
  readonly expiresAt?: number;
  /** Is told of every piece of a list that arrives. */
  readonly onProgress?: ((bytes: number) => void) | undefined;
  /** Of the coach's application: by this the server knows what it has saved itself. */
  readonly page?: string;
}

interface RestOptions {
  readonly method?: 'GET' | 'POST' | 'PATCH' | 'DELETE';
  readonly headers?: Readonly<Record<string, string>>;
  /** JSON text. As a getter it is asked for at each attempt: the device may have slept since the last one. */
  readonly body?: string;
  /** Of a procedure: that it runs twice does no harm. */
  readonly repeatable?: true;
}

/** Gives a token that is valid now; with `force`, one newer than `staleToken` if there is any to be had. */
type AccessTokenProvider = (force?: boolean, staleToken?: string) => Promise<string | null>;

let tokenProvider: AccessTokenProvider | null = null;

export function setAccessTokenProvider(provider: AccessTokenProvider | null): void {
  tokenProvider = provider;
}

/** One request to `<backend>/rest/v1/<path>`. Gives a successful answer or fails. */
export async function restRequest(path: string, session: RestSession, options: RestOptions = {}): Promise<Response> {
  const method = options.method ?? 'GET';
  const isUpsert = options.headers?.['Prefer']?.startsWith('resolution=') ?? false;

  let repeated = false;
  const response = await sendAuthorized(session, async (token) => {
    const { res, attempts } = await send(path, token, options, session.page);
    repeated ||= attempts > 1;
    return res;
  });
  if (response.ok) return response;

  const { message, code, details, hint } = await readRefusal(response);
  // The first attempt had inserted the rows; only its answer was lost.
  if (code === UNIQUE_VIOLATION && method === 'POST' && !isUpsert && repeated)
    return new Response(null, { status: 201 });
  throw new RestRequestError(message ?? `Supabase REST: ${response.status}`, response.status, code, details, hint);
}

/** Null when the body is empty or not JSON. */
export async function requestJson(path: string, session: RestSession, options: RestOptions = {}): Promise<unknown> {
  return readJsonBody(await restRequest(path, session, options));
}

export async function requestVoid(path: string, session: RestSession, options: RestOptions): Promise<void> {
  discardBody(await restRequest(path, session, options));
}

export function callRpc(name: string, args: object, session: RestSession, query = ''): Promise<unknown> {
  return requestJson(`rpc/${name}${query && `?${query}`}`, session, { method: 'POST', body: JSON.stringify(args) });
}

export async function callRpcVoid(name: string, args: object, session: RestSession): Promise<void> {
  await requestVoid(`rpc/${name}`, session, { method: 'POST', body: JSON.stringify(args) });
}

/**
 * Sends any request of the signed-in user. An expired token is renewed first. After a 401 the server has done
 * nothing, so the request is safely sent once more when a newer token can be had.
 */
export async function sendAuthorized(
  session: RestSession,
  sendWith: (accessToken: string) => Promise<Response>,
): Promise<Response> {
  const expired = session.expiresAt !== undefined && session.expiresAt <= Date.now() / 1000;
  const token = (expired && (await tokenProvider?.())) || session.accessToken;
  const first = await sendWith(token);

  const newer = first.status === 401 && (await tokenProvider?.(true, token));
  return newer && newer !== token ? sendWith(newer) : first;
}

function send(path: string, token: string, options: RestOptions, page?: string) {
  const headers = {
    apikey: BACKEND_PUBLISHABLE_KEY,
    Authorization: `Bearer ${token}`,
    'Content-Type': 'application/json',
    'x-client-info': clientInfoHeader(page),
    ...options.headers,
  };
  // A procedure may have run although its answer was lost: only the user may ask for it again.
  const retryDelays = path.startsWith('rpc/') && !options.repeatable ? [] : NETWORK_RETRY_DELAYS_MS;
  const method = options.method ?? 'GET';
  // A coach's device that has slept since the first attempt would write over what others have done meanwhile. His next
  // save sends what is missing. A client's mark would be lost.
  const retryForMs = method === 'GET' || !page ? Infinity : LONGEST_WRITE_MS;
  const request = {
    method,
    headers,
    get body() {
      return storable(options.body ?? '') || null;
    },
  };
  return fetchWithRetry(`${BACKEND_URL}/rest/v1/${path}`, request, REST_TIMEOUT_MS, retryDelays, retryForMs);
}

/**
 * Drops null characters and halves of emoji, which come with pasted and imported texts: the database would refuse
 * the row at every save. `JSON.stringify` writes both as escapes, and whole emoji as they are.
 */
function storable(json: string): string {
  return json.replace(/(\\\\)|\\u(?:0000|d[89a-f][0-9a-f]{2})/g, '$1');
}
