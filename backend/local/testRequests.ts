import { isRecord, listOf } from '@/core/narrow';
import { parseJson } from './http/call';

export type Row = Readonly<Record<string, unknown>>;
type Headers = Readonly<Record<string, string>>;

export interface Answer {
  readonly status: number;
  readonly headers: globalThis.Headers;
  readonly text: string;
  /** The parsed JSON; undefined when the answer is none. */
  readonly body: unknown;
  /** The body when it is a list of objects, else empty. */
  readonly rows: readonly Row[];
  /** The body when it is an object (an error's `code`, `message`, `hint`), else empty. */
  readonly fields: Row;
}

/** Requests over real HTTP as one caller. A refusal is an answer like any other: nothing throws. */
export interface Requester {
  /** Any address of the server. Bytes and forms go as they are, every other body as JSON. */
  request(method: string, path: string, body?: unknown, headers?: Headers): Promise<Answer>;
  /** `rest('PATCH', 'clients?id=eq.…', { name }, { prefer: 'return=representation' })` */
  rest(method: string, path: string, body?: unknown, headers?: Headers): Promise<Answer>;
  /** The name may carry a query: `rpc('list_my_workout_sets?session_id=eq.…')`. */
  rpc(name: string, args?: Row): Promise<Answer>;
}

export function requester(url: string, publishableKey: string, accessToken: string | null): Requester {
  const request: Requester['request'] = async (method, path, body, headers) => {
    const response = await fetch(url + path, {
      method,
      headers: {
        apikey: publishableKey,
        ...(accessToken && { authorization: `Bearer ${accessToken}` }),
        ...(!(body instanceof FormData) && { 'content-type': 'application/json' }),
        ...Object.fromEntries(new globalThis.Headers(headers)),
      },
      body: encode(body),
    });
    const text = await response.text();
    const parsed = parseJson(text);
    const rows = listOf(parsed).filter(isRecord);
    const { status } = response;
    return { status, headers: response.headers, text, body: parsed, rows, fields: isRecord(parsed) ? parsed : {} };
  };
  return {
    request,
    rest: (method, path, body, headers) => request(method, `/rest/v1/${path}`, body, headers),
    rpc: (name, args = {}) => request('POST', `/rest/v1/rpc/${name}`, args),
  };
}

function encode(body: unknown): BodyInit | null {
  if (body === undefined) return null;
  if (body instanceof FormData) return body;
  return body instanceof Uint8Array ? new Uint8Array(body) : JSON.stringify(body);
}
