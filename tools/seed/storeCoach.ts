import { randomUUID } from 'node:crypto';
import { toDbId } from '@/core/ids/dbIds';
import type { Row } from '@/core/rest/selectAll';
import type { Client } from '@/model/records/client';
import { byId } from '@/model/slices/sliceIndex';
import type { Queries } from '../../backend/local/database';
import { coachRows } from './coachRows';
import type { GeneratedCoach } from './generateCoach';

export const COACH_NAME = 'Алексей Воронцов';

/** So many linked clients get a login: a regular, a debtor, a pair, a payer and his ward. The others only an account. */
const LOGINS = 6;
const ROWS_AT_ONCE = 20_000;

export function linkedCards({ state, linkedClientIds }: GeneratedCoach): readonly Client[] {
  return linkedClientIds.flatMap((id) => byId(state.clients).get(id) ?? []);
}

export function cardsWithLogin(generated: GeneratedCoach): readonly Client[] {
  return linkedCards(generated).slice(0, LOGINS);
}

/** Gives a coach who has just signed up his profile and all his rows. `userIds` are the clients' users, by card. */
export async function storeCoach(
  tx: Queries,
  generated: GeneratedCoach,
  coachId: string,
  userIds: ReadonlyMap<string, string>,
  name = COACH_NAME,
): Promise<void> {
  // The journal tells what people changed; two years written in one second would be a false story.
  await tx.query(`select set_config('kestrova.no_log', 'on', true)`);
  await storeProfile(tx, coachId, name);
  for (const [table, rows] of coachRows(generated, coachId)) {
    // Checking each row's reference would take longer than writing it. A small seeding checks the same rows in full.
    const checks = rows.length > ROWS_AT_ONCE ? 'replica' : 'origin';
    await tx.query(`select set_config('session_replication_role', $1, true)`, [checks]);
    await insert(tx, `public.${table}`, rows);
  }
  await tx.query(`select set_config('session_replication_role', 'origin', true)`);

  const links = linkedCards(generated).map((card) => ({ card, userId: userIds.get(card.id) ?? randomUUID() }));
  const withoutLogin = links.filter(({ card }) => !userIds.has(card.id));
  await insert(
    tx,
    'auth.users',
    withoutLogin.map(({ userId }) => ({ id: userId, raw_user_meta_data: { role: 'client' } })),
  );
  await insert(
    tx,
    'public.client_accounts',
    links.map(({ card, userId }) => ({
      user_id: userId,
      coach_id: coachId,
      client_id: toDbId(card.id),
      self_name: card.name,
      linked_at: card.clientJoinedAt ?? card.joinedAt,
    })),
  );
}

/** With it no gate has anything left to ask. */
export async function storeProfile(tx: Queries, coachId: string, name: string): Promise<void> {
  await tx.query(
    `update public.coaches set display_name = $2, first_name = split_part($2, ' ', 1), last_name = split_part($2, ' ', 2),
       birth_year = 1989, birth_month = 4, birth_day = 17, gender = 'male', contact_phone = '70001002030',
       about_headline = 'Силовой тренинг и здоровая спина', about_motto = 'Сначала техника, потом вес',
       migration_status = 'started_fresh'
     where id = $1`,
    [coachId, name],
  );
}

/** All rows of a table have the same columns. Their names are the mappers' own, never input. */
export async function insert(tx: Queries, table: string, rows: readonly Row[]): Promise<void> {
  const columns = Object.keys(rows[0] ?? {}).map((name) => `"${name}"`);
  for (let start = 0; start < rows.length; start += ROWS_AT_ONCE) {
    const batch = JSON.stringify(rows.slice(start, start + ROWS_AT_ONCE));
    await tx.query(
      `insert into ${table} (${columns}) select ${columns} from json_populate_recordset(null::${table}, $1::text::json)`,
      [batch],
    );
  }
}
