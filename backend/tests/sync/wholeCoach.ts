/*
 * Starts from the seeded coach and adds rows until the sets that the seed leaves empty are filled
 * too. Household records are converted to a cloud document and stored table by table under his id.
 * Purchases, friend requests and a join request follow, partly as direct rows and partly through
 * calls made as the users themselves. The last updates change rows that must already exist, so
 * they come after the seeding.
 */
import { randomUUID } from 'node:crypto';
import { toDbId } from '@/core/ids/dbIds';
import { toCloudDocument } from '@/persistence/save/cloudState';
import type { CloudTable } from '@/persistence/save/cloudTable';
import { TABLES } from '@/persistence/save/cloudTables';
import { seedTestBackend } from '../../../tools/seed/seedTestBackend';
import type { TestBackend } from '../../local/testBackend';
import { storeRow } from '../support/everyTable';
import { application } from '../support/people';
import { call, firstId, read } from '../support/steps';
import { AT, household } from './everySlice';

/** What the seed has none of, and the rows that these hang on. */
const HOUSEHOLD_TABLES: readonly CloudTable[] = [
  TABLES.exercises,
  TABLES.clients,
  TABLES.programs,
  TABLES.sessions,
  TABLES.policyOverrides,
  TABLES.overrides,
  TABLES.rewardRules,
  TABLES.rewardGrants,
  TABLES.attentionSnooze,
  TABLES.coachWorkoutMemory,
];

/** The seeded coach with something in every slice that the server holds, his clients' own records among them. */
export async function wholeCoach(backend: TestBackend) {
  const seeded = await seedTestBackend(backend);
  const { coach, clients, state } = seeded;
  const more = household()(1);
  // The two lists are emptied after the conversion, so whatever a table selects from this
  // document, it finds no executions or sets there.
  const cloud = { ...toCloudDocument(more), executions: [], sets: [] };
  // Tables are filled in the order of the list and each insert is awaited, so a row that refers to
  // another finds it stored.
  for (const table of HOUSEHOLD_TABLES) {
    // A table without a select yields no records and is passed over.
    for (const record of table.select?.(cloud) ?? [])
      await storeRow(backend, table.name, table.toRow(record, coach.id, more));
  }

  const [regular] = clients;
  if (!regular) throw new Error('The seed has no client with a login');
  const card = { coach_id: coach.id, client_id: toDbId(regular.card.id) };
  const program = { program_id: await firstId(read(coach, 'programs')), program_name: 'Сила', price: '900.50' };
  // Two purchases of the same program by the same client: the first pass adds nothing to the row,
  // the second marks it as refunded.
  for (const refund of [{}, { status: 'refunded', refunded_at: AT }]) {
    await storeRow(backend, 'program_purchases', { id: randomUUID(), ...card, ...program, ...refund });
  }

  const code = await call(regular, 'friend_code');
  // Each request comes from a newly signed-up client and is answered before the next is sent. The
  // null comes last because a request left pending earlier could be the one that the query hands
  // to the next answer.
  for (const answer of ['accept_friend_request', 'decline_friend_request', null]) {
    await call(await backend.signUp('client'), 'friend_request', application(code));
    if (answer) await call(coach, answer, { p_id: await firstId(read(coach, 'friend_requests?status=eq.pending')) });
  }

  // The row is copied from a confirmed booking, with one time as both ends of the window. Without
  // such a booking the select is empty and nothing is inserted, with no error.
  await backend.sql(
    `insert into join_requests (coach_id, client_id, slot_date, window_start, window_end, status, booking_request_id, partner_session_id)
     select coach_id, client_id, requested_date, requested_time, requested_time, 'agreed', id, $2
     from booking_requests where coach_id = $1 and status = 'confirmed' limit 1`,
    [coach.id, toDbId(state.sessions[0]?.id ?? '')],
  );
  // Each fragment must end inside its where clause, since the loop appends one more condition that
  // keeps the change to this coach.
  for (const change of [
    `booking_requests set prior_date = '2026-03-01', prior_time = '09:00' where kind = 'reschedule'`,
    `workout_sets set recorded_by = 'client' where set_index = 2`,
    `body_measurements set added_by = 'client' where client_id = '${card.client_id}'`,
  ]) {
    await backend.sql(`update ${change} and coach_id = $1`, [coach.id]);
  }
  return { ...seeded, regular };
}
