import { randomBytes, randomUUID } from 'node:crypto';
import type { Backend } from '../backend';
import { callerOf } from '../caller';
import type { Queries } from '../database';
import type { Call } from '../http/call';
import { type Claims, epochSeconds, signature, signToken } from './tokens';
import { describeUser, type User } from './users';

export type SignedInUser = User & { readonly session_id: string };

export interface Session {
  readonly access_token: string;
  readonly refresh_token: string;
  readonly token_type: 'bearer';
  readonly expires_in: number;
  readonly expires_at: number;
  readonly user: ReturnType<typeof describeUser>;
}

const TOKEN_SECONDS = 3600;
/** Two tabs may wake up together and both send the same refresh token. */
const REUSE_INTERVAL = '10 seconds';

export function startSession(backend: Backend, user: User): Promise<Session> {
  return backend.db.transaction(async (tx) => {
    const session_id = randomUUID();
    await tx.query('insert into auth.sessions (id, user_id) values ($1, $2)', [session_id, user.id]);
    await tx.query('update auth.users set last_sign_in_at = now() where id = $1', [user.id]);
    return issueTokens(backend, tx, { ...user, session_id }, randomBytes(24).toString('base64url'));
  });
}

/**
 * Null for a token that is unknown or spent. Only the use of its successor proves that the answer has arrived, so
 * until then a token may be sent again. It always gives the same successor: a repeat opens no second line of tokens.
 */
export function refreshSession(backend: Backend, refreshToken: string): Promise<Session | null> {
  return backend.db.transaction(async (tx) => {
    await tx.query(
      `delete from auth.refresh_tokens t where used_at < now() - $1::interval
         and exists (select from auth.refresh_tokens later where later.session_id = t.session_id and later.used_at > t.used_at)`,
      [REUSE_INTERVAL],
    );
    const { rows } = await tx.query<SignedInUser>(
      `update auth.refresh_tokens t set used_at = coalesce(t.used_at, now())
       from auth.sessions s join auth.users u on u.id = s.user_id
       where t.token_hash = $1 and s.id = t.session_id
       returning u.*, t.session_id`,
      [signature(refreshToken, backend.keys)],
    );
    return rows[0] ? issueTokens(backend, tx, rows[0], signature(`after ${refreshToken}`, backend.keys)) : null;
  });
}

/** The owner of the call's token, unless he has signed out or deleted his account since. */
export async function signedInUser(backend: Backend, call: Call): Promise<SignedInUser | null> {
  const caller = callerOf(backend, call);
  if (caller?.role !== 'authenticated') return null;
  const { rows } = await backend.db.query<SignedInUser>(
    'select u.*, s.id as session_id from auth.sessions s join auth.users u on u.id = s.user_id where s.id = $1',
    [caller.session_id],
  );
  return rows[0] ?? null;
}

async function issueTokens(backend: Backend, tx: Queries, user: SignedInUser, refreshToken: string): Promise<Session> {
  const { id: sub, email, session_id } = user;
  await tx.query('insert into auth.refresh_tokens (token_hash, session_id) values ($1, $2) on conflict do nothing', [
    signature(refreshToken, backend.keys),
    session_id,
  ]);
  const lifetime = backend.settings.tokenSeconds ?? TOKEN_SECONDS;
  const iat = epochSeconds();
  const claims: Claims = {
    role: 'authenticated',
    aud: 'authenticated',
    sub,
    email,
    session_id,
    iat,
    exp: iat + lifetime,
  };
  return {
    access_token: signToken(claims, backend.keys),
    refresh_token: refreshToken,
    token_type: 'bearer',
    expires_in: lifetime,
    expires_at: claims.exp,
    user: describeUser(user),
  };
}
