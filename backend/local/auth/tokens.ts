import { createHmac, timingSafeEqual } from 'node:crypto';
import { isFiniteNumber, isText } from '@/core/narrow';
import { parseJsonObject } from '../http/call';
import type { Keys } from '../keys';

export interface Claims {
  readonly role: 'authenticated';
  readonly sub: string;
  readonly email: string;
  readonly aud: 'authenticated';
  readonly session_id: string;
  readonly iat: number;
  readonly exp: number;
}

const HEADER = Buffer.from('{"alg":"HS256","typ":"JWT"}').toString('base64url');

export function signToken(payload: { readonly aud: string; readonly exp: number }, keys: Keys): string {
  const content = `${HEADER}.${Buffer.from(JSON.stringify(payload)).toString('base64url')}`;
  return `${content}.${signature(content, keys)}`;
}

/** The payload of a token that this server has signed for that audience and that has not run out; else null. */
export function readToken(token: string, audience: string, keys: Keys): Record<string, unknown> | null {
  const [, payloadText = ''] = token.split('.');
  const content = `${HEADER}.${payloadText}`;
  if (!sameSecret(token, `${content}.${signature(content, keys)}`)) return null;
  const payload = parseJsonObject(Buffer.from(payloadText, 'base64url'));
  const expiry = payload?.['exp'];
  return payload?.['aud'] === audience && isFiniteNumber(expiry) && expiry > epochSeconds() ? payload : null;
}

export function readAccessToken(token: string, keys: Keys): Claims | null {
  const { sub, email, session_id, iat, exp } = readToken(token, 'authenticated', keys) ?? {};
  if (!isText(sub) || !isText(email) || !isText(session_id) || !isFiniteNumber(iat) || !isFiniteNumber(exp))
    return null;
  return { role: 'authenticated', aud: 'authenticated', sub, email, session_id, iat, exp };
}

/** Also the form in which refresh tokens and codes are stored: without the secret, not even a short code can be tried out. */
export function signature(content: string, keys: Keys): string {
  return createHmac('sha256', keys.signingSecret).update(content).digest('base64url');
}

/** Takes the same time wherever the two differ. */
export function sameSecret(given: string, expected: string): boolean {
  const [a, b] = [Buffer.from(given), Buffer.from(expected)];
  return a.length === b.length && timingSafeEqual(a, b);
}

export function epochSeconds(): number {
  return Math.floor(Date.now() / 1000);
}
