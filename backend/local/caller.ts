import { type Claims, readAccessToken } from './auth/tokens';
import type { Backend } from './backend';
import type { Queries } from './database';
import type { Call } from './http/call';

/** Nobody, or a signed-in user. */
export type Caller = { readonly role: 'anon' } | Claims;

export function hasPublishableKey(backend: Backend, call: Call): boolean {
  return call.header('apikey') === backend.keys.publishableKey;
}

/** Who calls; null for a token that is false or too old. */
export function callerOf(backend: Backend, call: Call): Caller | null {
  const authorization = call.header('authorization');
  if (!authorization) return { role: 'anon' };
  const token = /^Bearer (\S+)$/i.exec(authorization)?.[1];
  if (!token) return null;
  return token === backend.keys.publishableKey ? { role: 'anon' } : readAccessToken(token, backend.keys);
}

/** One transaction under the caller's role, so that PostgreSQL's own grants and row rules decide. */
export function asCaller<T>(
  backend: Backend,
  caller: Caller,
  call: Call,
  work: (tx: Queries) => Promise<T>,
): Promise<T> {
  return backend.db.transaction(async (tx) => {
    await tx.query(
      `select set_config('role', $1, true), set_config('request.jwt.claims', $2, true),
              set_config('request.headers', $3, true), set_config('request.method', $4, true),
              set_config('request.path', $5, true)`,
      [caller.role, JSON.stringify(caller), JSON.stringify(call.headers), call.method, call.path],
    );
    return work(tx);
  });
}
