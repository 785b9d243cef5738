import type { Queries } from '../database';
import { hashPassword } from './passwords';

export interface User {
  readonly id: string;
  readonly email: string;
  /**
   * Null is allowed here, so check for it before comparing a password.
   */
  readonly encrypted_password: string | null;
  readonly raw_user_meta_data: Readonly<Record<string, unknown>>;
  readonly created_at: Date;
  readonly last_sign_in_at: Date | null;
}

export interface NewUser {
  readonly email: string;
  readonly password: string;
  /** With `role: 'coach'` the database gives the user his row in `coaches`. */
  readonly metadata: Readonly<Record<string, unknown>>;
}

/** Null when the address is taken. */
export async function createUser(db: Queries, { email, password, metadata }: NewUser): Promise<User | null> {
  // The insert itself finds out whether the address is free, so two simultaneous sign-ups cannot
  // both get it. On a conflict `returning` yields no row.
  const { rows } = await db.query<User>(
    `insert into auth.users (email, encrypted_password, raw_user_meta_data) values (lower($1), $2, $3)
     on conflict (email) do nothing returning *`,
    [email, await hashPassword(password), metadata],
  );
  return rows[0] ?? null;
}

export async function findUser(db: Queries, email: string): Promise<User | null> {
  const { rows } = await db.query<User>('select * from auth.users where email = lower($1)', [email]);
  return rows[0] ?? null;
}

/** The user as he is shown to himself. */
export function describeUser({ id, email, raw_user_meta_data, created_at, last_sign_in_at }: User) {
  const role = 'authenticated';
  // Fields are picked by name, which keeps `encrypted_password` out of the result.
  return { id, aud: role, role, email, user_metadata: raw_user_meta_data, created_at, last_sign_in_at };
}
