export const NETWORK_RETRY_DELAYS_MS: readonly number[] = [1000, 3000];

export class FetchTimeoutError extends Error {
  override readonly name = 'FetchTimeoutError';

  constructor(message = 'Превышено время ожидания ответа сервера') {
    super(message);
  }
}

/** A connection can die inside an answer without a word. */
const SILENCE_LIMIT_MS = 15_000;
/** No refusal of ours is a web page, but the log-in page of a Wi-Fi or the barrier of a proxy is. */
const FOREIGN_PAGE_STATUSES: readonly number[] = [401, 403];

/** One attempt. `timeoutMs` is for the status and the headers; after them the body may only never fall silent. */
export async function fetchWithTimeout(url: string, init: RequestInit, timeoutMs: number): Promise<Response> {
  const request = new AbortController();

  async function within<T>(limitMs: number, work: Promise<T>): Promise<T> {
    const timer = setTimeout(() => request.abort(), limitMs);
    try {
      return await work;
    } catch (error) {
      throw request.signal.aborted ? new FetchTimeoutError() : error;
    } finally {
      clearTimeout(timer);
    }
  }

  const response = await within(timeoutMs, fetch(url, { ...init, signal: request.signal }));
  if (isForeignPage(response)) {
    request.abort();
    throw new TypeError('Сервер вернул неожиданный ответ');
  }
  return withBodyRead(response, (piece) => within(SILENCE_LIMIT_MS, piece));
}

/** The server was not reached, whatever the status says: somebody else has answered in its place. */
export function isForeignPage({ ok, status, headers }: Response): boolean {
  const isPage = headers.get('Content-Type')?.startsWith('text/html') ?? false;
  return isPage && (ok || FOREIGN_PAGE_STATUSES.includes(status));
}

type Piece = ReadableStreamReadResult<Uint8Array<ArrayBuffer>>;

/** The same answer, each piece of whose body is waited for in this way. */
function withBodyRead(response: Response, wait: (piece: Promise<Piece>) => Promise<Piece>): Response {
  const { status, statusText, headers } = response;
  // An answer of this status may not be made with a body, not even with an empty one.
  const reader = status === 204 ? undefined : response.body?.getReader();
  if (!reader) return response;
  const body = new ReadableStream<Uint8Array<ArrayBuffer>>({
    async pull(controller) {
      const { done, value } = await wait(reader.read());
      if (done) controller.close();
      else controller.enqueue(value);
    },
    cancel: (reason) => reader.cancel(reason),
  });
  return new Response(body, { status, statusText, headers });
}

/** Tries again after a network failure. Not after a time-out: the server may still be working on that request. */
export async function fetchWithRetry(
  url: string,
  init: RequestInit,
  timeoutMs: number,
  retryDelaysMs = NETWORK_RETRY_DELAYS_MS,
  retryForMs = Infinity,
): Promise<{ res: Response; attempts: number }> {
  const startedAt = Date.now();
  for (let attempts = 1; ; attempts++) {
    try {
      return { res: await fetchWithTimeout(url, init, timeoutMs), attempts };
    } catch (error) {
      const delay = retryDelaysMs[attempts - 1];
      const isLate = Date.now() - startedAt > retryForMs;
      if (error instanceof FetchTimeoutError || delay === undefined || isLate) throw error;
      await new Promise((resolve) => setTimeout(resolve, delay));
    }
  }
}

/** Null for an empty body or one that is not JSON. A connection that breaks inside the body is a failure. */
export async function readJsonBody(response: Response): Promise<unknown> {
  const text = await readTextReporting(response);
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

/** Unlike the platform's own reading it fails with the error that the body has failed with. */
export async function readTextReporting({ body }: Response, onProgress?: (bytes: number) => void): Promise<string> {
  const reader = body?.getReader();
  const decoder = new TextDecoder();
  let text = '';
  for (let piece = await reader?.read(); piece && !piece.done; piece = await reader?.read()) {
    onProgress?.(piece.value.length);
    text += decoder.decode(piece.value, { stream: true });
  }
  return text + decoder.decode();
}

/** For an answer whose status says it all. A browser keeps a request open until its body has been read. */
export function discardBody(response: Response): void {
  response.arrayBuffer().catch(() => {});
}

/** The text fields of a refusal's body; whatever goes wrong while reading it, the status still tells the story. */
export async function readRefusal(response: Response): Promise<Partial<Record<string, string>>> {
  const body = await readJsonBody(response).catch(() => null);
  return Object.fromEntries(Object.entries(body ?? {}).filter(([, value]) => typeof value === 'string'));
}
