import type { ServerResponse } from 'node:http';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import type { Call } from './call';

export interface Reply {
  readonly status: number;
  readonly headers?: Readonly<Record<string, string>>;
  readonly body?: string | Buffer;
}

export interface Service {
  answer(call: Call): Promise<Reply>;
  /** The answer, in the service's own form, when it has failed unexpectedly. */
  failure(): Reply;
}

/** Thrown from any depth of a service to end the request with this reply. */
export class Refusal extends Error {
  readonly reply: Reply;

  constructor(status: number, body: unknown) {
    super(`Refused with ${status}`);
    this.reply = json(body, status);
  }
}

export const JSON_TYPE = 'application/json; charset=utf-8';

export function json(value: unknown, status = 200): Reply {
  return jsonText(JSON.stringify(value), status);
}

export function jsonText(body: string, status = 200, headers: Reply['headers'] = {}): Reply {
  return { status, headers: { 'content-type': JSON_TYPE, ...headers }, body };
}

const compress = promisify(gzip);
const WORTH_COMPRESSING = 2048;

export async function sendReply(response: ServerResponse, call: Call, reply: Reply): Promise<void> {
  const headers: Record<string, string> = { 'x-content-type-options': 'nosniff', ...reply.headers };
  let body = reply.body ?? '';
  if (typeof body === 'string' && body.length > WORTH_COMPRESSING && acceptsGzip(call) && !isOnThisMachine(response)) {
    body = await compress(body, { level: 1 });
    headers['content-encoding'] = 'gzip';
  }
  if (reply.status !== 204 && reply.status !== 304) headers['content-length'] = String(Buffer.byteLength(body));
  response.writeHead(reply.status, headers).end(body);
}

export function acceptsGzip(call: Call): boolean {
  return /\bgzip\b/.test(call.header('accept-encoding'));
}

/** There, packing an answer takes longer than sending it. Behind a proxy the caller is elsewhere. */
function isOnThisMachine({ socket, req }: ServerResponse): boolean {
  return !req.headers['x-forwarded-for'] && socket?.remoteAddress === socket?.localAddress;
}
