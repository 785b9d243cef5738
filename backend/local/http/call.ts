import type { IncomingHttpHeaders, IncomingMessage } from 'node:http';
import { isRecord } from '@/core/narrow';

/** A request as a service sees it. */
export interface Call {
  readonly method: string;
  /** Below the service's own address, with a leading slash, still percent-encoded. */
  readonly path: string;
  readonly query: URLSearchParams;
  readonly headers: IncomingHttpHeaders;
  /** Empty when the header is not there. */
  header(name: string): string;
  /** Null when the body is longer than the limit. */
  body(limit: number): Promise<Buffer | null>;
  /** Nobody waits for the answer any more. */
  isAbandoned(): boolean;
}

export const MEGABYTE = 1024 * 1024;
/** On JSON nested some thousand times the embedded database runs out of stack, and answers nobody until a restart. */
export const DEEPEST_JSON = 100;

export function toCall(request: IncomingMessage, servicePath: string): Call {
  // Not through URL, which would quietly resolve ".." before a service could refuse it.
  const [, path = '', query = ''] = /^([^?]*)\??(.*)$/s.exec(request.url ?? '') ?? [];
  return {
    method: request.method ?? 'GET',
    path: path.slice(servicePath.length),
    query: new URLSearchParams(query),
    headers: request.headers,
    header: (name) => String(request.headers[name] ?? ''),
    body: (limit) => readBody(request, limit),
    isAbandoned: () => request.socket.destroyed,
  };
}

/** Undefined for what is not JSON, or is nested too deeply. */
export function parseJson(text: string): unknown {
  if (isNestedTooDeeply(text)) return undefined;
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

export function parseJsonObject(body: Buffer): Record<string, unknown> | null {
  const value = parseJson(body.toString());
  return isRecord(value) && isStorable(value) ? value : null;
}

/** The database takes no null character and no half of a surrogate pair, both of which `JSON.stringify` escapes. */
export function isStorable(value: unknown): boolean {
  return !/\\u(0000|d[89a-f])/.test(JSON.stringify(value).replaceAll('\\\\', ''));
}

/** Null for broken percent-encoding. */
export function decodePath(path: string): string | null {
  try {
    return decodeURIComponent(path);
  } catch {
    return null;
  }
}

/** Looks at the text, which is what the database gets: parsing drops all but the last value of a repeated key. */
function isNestedTooDeeply(text: string): boolean {
  let depth = 0;
  let inString = false;
  for (let at = 0; at < text.length && depth <= DEEPEST_JSON; at++) {
    const sign = text[at];
    if (sign === '"') inString = !inString;
    else if (sign === '\\') at++;
    else if (inString) continue;
    else if (sign === '[' || sign === '{') depth++;
    else if (sign === ']' || sign === '}') depth--;
  }
  return depth > DEEPEST_JSON;
}

/** What is over the limit is read and dropped: a browser that is cut off while it sends never sees the refusal. */
async function readBody(request: IncomingMessage, limit: number): Promise<Buffer | null> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size <= limit) chunks.push(chunk);
  }
  return size <= limit ? Buffer.concat(chunks) : null;
}
