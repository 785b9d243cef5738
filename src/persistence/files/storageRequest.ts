import { BACKEND_PUBLISHABLE_KEY } from '@/core/config/backendSettings';
import { type RestSession, sendAuthorized } from '@/core/rest/restRequest';
import { fetchWithTimeout, readRefusal } from '@/core/rest/transport';

const STORAGE_TIMEOUT_MS = 30_000;
/** Receipts and analyses go up as they are, up to 10 MB. */
export const DOCUMENT_TIMEOUT_MS = 60_000;

/** Read at the moment of each request, so that a long job goes on with a refreshed token. */
export interface StorageAuth {
  readonly current: RestSession;
}

interface StorageRequest {
  readonly method: 'GET' | 'POST' | 'DELETE';
  readonly headers?: Readonly<Record<string, string>>;
  readonly body?: Blob | string;
}

/** A failure of the network is never followed by a second attempt. Of a refusal only the status is given. */
export function storageRequest(
  session: RestSession,
  url: string,
  request: StorageRequest,
  timeoutMs = STORAGE_TIMEOUT_MS,
): Promise<Response> {
  return sendAuthorized(session, async (token) => {
    const headers = { apikey: BACKEND_PUBLISHABLE_KEY, Authorization: `Bearer ${token}`, ...request.headers };
    const response = await fetchWithTimeout(url, { ...request, headers }, timeoutMs);
    return response.ok ? response : new Response(null, { status: await realStatusOf(response) });
  });
}

/** The storage refuses with 400, whatever the reason, and tells the real status in the body. */
async function realStatusOf(refusal: Response): Promise<number> {
  const { statusCode, message = '' } = await readRefusal(refusal);
  const status = Number(statusCode) || refusal.status;
  // A dead token is refused with 403 as well: only the words tell it from a row rule.
  return status === 403 && !message.includes('row-level security') ? 401 : status;
}

export function withJsonBody(method: StorageRequest['method'], body: object): StorageRequest {
  return { method, headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) };
}

/** The storage answered, and the answer was no. The message is meant for the person. */
export class StorageRefusal extends Error {
  override readonly name = 'StorageRefusal';
  readonly status: number;

  constructor(failureText: string, status: number) {
    super(`${failureText} (${status})`);
    this.status = status;
  }
}
