/*
 * Replaces the people of an earlier seeding by a generated coach and his clients, and hands back
 * their new passwords. A mark in the users' metadata tells the next run whom to remove. Inside the
 * transaction the order counts: the old users go first, which frees their fixed addresses, then
 * the logins are made, because storing the coach needs their ids, and the optional addition comes
 * last, when the coach is there to refer to.
 */
import { randomBytes } from 'node:crypto';
import { PD_CONSENT_VERSION } from '@/core/auth/authEndpoints';
import { createUser } from '../../backend/local/auth/users';
import type { Database, Queries } from '../../backend/local/database';
import type { TestBackend } from '../../backend/local/testBackend';
import type { GeneratedCoach } from './generateCoach';
import { COACH_NAME, cardsWithLogin, storeCoach } from './storeCoach';

export const COACH_ADDRESS = 'coach@seed.example';
export const clientAddress = (index: number) => `client${index + 1}@seed.example`;

/** In a user's metadata: the seed has made him. */
const SEEDED = { seeded: true };

export interface Login {
  readonly id: string;
  readonly role: 'coach' | 'client';
  readonly name: string;
  readonly email: string;
  readonly password: string;
  /** What there is to see under this login. */
  readonly about?: string;
}

export interface Seeding {
  /** The only place where the passwords can be read. */
  readonly logins: readonly Login[];
  readonly replacedEarlier: boolean;
}

/** Stores further rows and people beside the coach, and gives their logins. */
export type Addition = (tx: Queries, coachId: string) => Promise<readonly Login[]>;

/** Puts the coach in the place of an earlier seeded one, all or nothing. People who signed up by hand stay. */
export async function seedDatabase(
  db: Pick<TestBackend, 'exec' | 'transaction'> | Database,
  generated: GeneratedCoach,
  addition?: Addition,
): Promise<Seeding> {
  const seeding = await db.transaction(async (tx) => {
    const replacedEarlier = await removeSeededPeople(tx);
    const coach = await createLogin(tx, 'coach', COACH_NAME, COACH_ADDRESS);
    const logins: Login[] = [coach];
    const userIds = new Map<string, string>();
    for (const card of cardsWithLogin(generated)) {
      // The size of the map is the number of clients made so far, so it serves as the index: 0 for
      // the first card, 1 for the second.
      const client = await createLogin(tx, 'client', card.name, clientAddress(userIds.size));
      logins.push(client);
      userIds.set(card.id, client.id);
    }
    await storeCoach(tx, generated, coach.id, userIds);
    logins.push(...((await addition?.(tx, coach.id)) ?? []));
    return { logins, replacedEarlier };
  });
  // Vacuum cannot run inside a transaction block, so it waits for the commit. If it fails, the
  // call rejects although the new coach is already stored.
  await db.exec('vacuum analyze');
  return seeding;
}

async function removeSeededPeople(tx: Queries): Promise<boolean> {
  // Shared by the statements below. The operator @> asks whether the metadata contain the mark,
  // whatever other keys they hold.
  const seeded = 'auth.users where raw_user_meta_data @> $1';
  // This and the next two statements find their rows through the marked users, so they must run
  // before those users are deleted.
  await tx.query(`select app.erase_coach_data(id) from public.coaches where id in (select id from ${seeded})`, [
    SEEDED,
  ]);
  // Users without an email are found through the account that ties them to a seeded coach, not
  // through a mark of their own.
  await tx.query(
    `delete from auth.users where email is null
     and id in (select user_id from public.client_accounts where coach_id in (select id from ${seeded}))`,
    [SEEDED],
  );
  // Stored objects keep their rows and only lose the owner who is about to go.
  await tx.query(`update storage.objects set owner = null where owner in (select id from ${seeded})`, [SEEDED]);
  // The returned ids serve only to tell whether anybody was removed: on a first seeding there are
  // none, and the answer is false.
  return (await tx.query(`delete from ${seeded} returning id`, [SEEDED])).rows.length > 0;
}

export async function createLogin(tx: Queries, role: Login['role'], name: string, email: string): Promise<Login> {
  const password = randomBytes(6).toString('hex');
  // The mark is spread in last, so nothing before it can override it. A login made without it
  // would survive the next seeding and keep its address taken.
  const user = await createUser(tx, { email, password, metadata: { role, pd_consent: PD_CONSENT_VERSION, ...SEEDED } });
  // Throwing here, inside the caller's transaction, also undoes the removal of the earlier people.
  if (!user)
    throw new Error(`Somebody has signed up as ${email}. Seed another folder: npm run seed -- --data <folder>`);
  return { id: user.id, role, name, email, password };
}
