/*
 * Issues six-digit recovery codes and spends them. The database holds just a signature of the
 * code, so a typed code is signed the same way and compared there, while the code itself goes out
 * in the letter. A user has one code at most: a new one overwrites the old and resets its attempts
 * and age.
 */
import { randomInt } from 'node:crypto';
import type { Backend } from '../backend';
import { putInOutbox } from '../outbox';
import { signature } from './tokens';
import type { User } from './users';

const CODE_MINUTES = 10;
const CODE_ATTEMPTS = 5;

export async function mailRecoveryCode(backend: Backend, user: User): Promise<void> {
  // randomInt may give 42, which is padded to "000042".
  const code = String(randomInt(1_000_000)).padStart(6, '0');
  await backend.db.query(
    `insert into auth.recovery_codes (user_id, code_hash) values ($1, $2)
     on conflict (user_id) do update set code_hash = excluded.code_hash, attempts = 0, created_at = now()`,
    [user.id, signature(code, backend.keys)],
  );
  const text = `Код для восстановления пароля в Kestrova: ${code}\nОн действует ${CODE_MINUTES} минут.`;
  await putInOutbox(backend, { kind: 'email', userId: user.id, payload: { to: user.email, code, text } });
}

/** True once for the right code; a wrong one costs an attempt. */
export function spendRecoveryCode(backend: Backend, user: User, code: string): Promise<boolean> {
  return backend.db.transaction(async (tx) => {
    // Checking and deleting in one statement lets a code succeed just once, even when it is sent
    // twice together.
    const spent = await tx.query(
      `delete from auth.recovery_codes
       where user_id = $1 and code_hash = $2 and attempts < $3 and created_at > now() - make_interval(mins => $4)`,
      [user.id, signature(code, backend.keys), CODE_ATTEMPTS, CODE_MINUTES],
    );
    // After a successful delete this finds no row; otherwise it counts the miss, and after five
    // even the right code fails.
    await tx.query('update auth.recovery_codes set attempts = attempts + 1 where user_id = $1', [user.id]);
    return spent.affectedRows === 1;
  });
}
