export const NETWORK_RETRY_DELAYS_MS: readonly number[] = [1000, 3000];

export class FetchTimeoutError extends Error {
  override readonly name = 'FetchTimeoutError';

  constructor(message = 'Превышено время ожидания ответа сервера') {
    super(message);
  }
}

/** One attempt. The limit covers the wait for the status and the headers, not the reading of the body. */
export async function fetchWithTimeout(url: string, init: RequestInit, timeoutMs: number): Promise<Response> {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), timeoutMs);
  try {
    return await fetch(url, { ...init, signal: limit.signal });
  } catch (error) {
    throw limit.signal.aborted ? new FetchTimeoutError() : error;
  } finally {
    clearTimeout(timer);
  }
}

/** Tries again after a network failure. Not after a time-out: the server may still be working on that request. */
export async function fetchWithRetry(
  url: string,
  init: RequestInit,
  timeoutMs: number,
  retryDelaysMs = NETWORK_RETRY_DELAYS_MS,
): Promise<{ res: Response; attempts: number }> {
  for (let attempts = 1; ; attempts++) {
    try {
      return { res: await fetchWithTimeout(url, init, timeoutMs), attempts };
    } catch (error) {
      const delay = retryDelaysMs[attempts - 1];
      if (error instanceof FetchTimeoutError || delay === undefined) throw error;
      await new Promise((resolve) => setTimeout(resolve, delay));
    }
  }
}

/** Null for an empty body or one that is not JSON. A connection that breaks inside the body is a failure. */
export async function readJsonBody(response: Response): Promise<unknown> {
  const text = await response.text();
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

export async function readTextReporting({ body }: Response, onProgress: (bytes: number) => void): Promise<string> {
  const reader = body?.getReader();
  const decoder = new TextDecoder();
  let text = '';
  for (let piece = await reader?.read(); piece && !piece.done; piece = await reader?.read()) {
    onProgress(piece.value.length);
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
