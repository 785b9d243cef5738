/*
 * Builds one scene around a coach and a client, and describes rows for the tables together with
 * what each person may do to them. sampleRows stores what the rows refer to and returns the rows
 * themselves unstored, so a caller can try each right on them or have fillEveryTable store them
 * all. storeRow writes as the owner of the database and skips rows that are already there.
 * tableNames and rowsNaming work from the database's own catalogue instead of the samples, so they
 * also cover a table that has no sample yet.
 */
import { randomUUID } from 'node:crypto';
import type { TestBackend, TestUser } from '../../local/testBackend';
import type { Row } from '../../local/testRequests';
import * as make from './people';
import { add, day, must, NOW, patch } from './steps';

/** Letters for what is allowed: i(nsert), r(ead), u(pdate), d(elete). */
type Rights = string;

/** A row about one client, and who may do what to it. Whoever is not named may do nothing. */
export interface Sample {
  /**
   * A table may occur in several samples, because the rights can depend on the row: a set recorded
   * by the client is his to change, one recorded by the coach is not.
   */
  readonly table: string;
  /**
   * Only the columns that matter. storeRow leaves the others to their defaults.
   */
  readonly row: Row;
  /**
   * A missing entry means no rights at all, not that the rights are unknown.
   */
  readonly coach?: Rights;
  readonly client?: Rights;
  readonly otherClient?: Rights;
  /** The row is part of the scene and stays; a key conflict counts as an insert that was allowed. */
  readonly standing?: true;
  /** What an update sends, where not every column may be written. */
  readonly change?: (byCoach: boolean) => Row;
}

/**
 * Shorter rights are written in the same order of letters, such as 'iru' or 'rd'.
 */
const ALL = 'irud';

/** At least one row for every table, all about this client and his coach. The rows they refer to are stored. */
export async function sampleRows(backend: TestBackend, coach: TestUser, client: make.Client): Promise<Sample[]> {
  // The card holds coach_id and client_id together, so spreading it into a row ties the row to
  // both.
  const { card } = client;
  const { coach_id, client_id } = card;
  await must(patch(coach, 'clients', client_id, { shop_enabled: true, self_workouts: true }));
  // The steps from here on depend on each other: the session needs the program, the day needs it
  // too, and the contract needs the package. Each id has to exist before it is used.
  const program_id = await make.newProgramOnSale(coach, 100);
  const session_id = await make.newSession(coach, card, { program_id });
  const day_id = await add(coach, 'program_days', { program_id });
  const variant_id = await make.newPackage(coach);
  const service_id = await add(coach, 'services', { coach_id, status: 'active' });
  await add(coach, 'service_variants', { service_id, client_id, status: 'active', price: 1 });
  const contract_id = await make.newContract(coach, card, { service_variant_id: variant_id });
  await make.newPayment(coach, card, 50_000);
  // A window of a single moment, 10:00 to 10:00. It serves both the join request stored here and
  // the one among the samples.
  const window = { slot_date: day(3), window_start: '10:00', window_end: '10:00' };
  const request_id = randomUUID();
  // Stored past the rules, since not even the coach may insert into this table. The join_invites
  // sample needs a request to point to.
  await storeRow(backend, 'join_requests', { id: request_id, ...card, ...window });
  // A partnership needs two coaches; this one is only the invited side of the partner_links
  // sample.
  const otherCoach = await backend.signUp('coach');

  // A function and not a constant, so that each row gets a fresh id. With a shared one, a second
  // row in the same table would meet a key conflict, and storeRow would drop it without a word.
  const id = () => ({ id: randomUUID() });
  const own = () => ({ ...id(), coach_id });
  const his = () => ({ ...id(), ...card });
  // Carries the coach but not the client, who is reached only through the session.
  const inSession = () => ({ ...own(), session_id });
  const exercise_id = randomUUID();
  const user_id = client.id;
  const message = { session_id, created_at: NOW };
  // Serves as the change for messages, where each side may update only what the other wrote: the
  // client marks the coach's message as read, and the coach marks the client's.
  const readMark = () => ({ read_at: NOW });
  // These four helpers all give the coach full rights and differ in what clients get. Rows where
  // the coach has less are written out in full below.
  const coachOnly = (table: string, row: Row): Sample => ({ table, row, coach: ALL });
  const clientReads = (table: string, row: Row): Sample => ({ table, row, coach: ALL, client: 'r' });
  // Builds on clientReads and adds the other client, for things that are not personal, such as
  // exercises, working hours and the coach's rules.
  const clientsRead = (table: string, row: Row): Sample => ({ ...clientReads(table, row), otherClient: 'r' });
  // Here client is the string of rights and hides the outer client, so the person can't be reached
  // inside this helper.
  const shared = (table: string, row: Row, client: Rights): Sample => ({ table, row, coach: ALL, client });

  return [
    { table: 'coaches', row: { id: coach_id }, coach: 'ru', standing: true, change: () => ({ about_motto: 'Вперёд' }) },
    { table: 'client_accounts', row: { user_id, ...card }, coach: 'r', client: 'r', standing: true },
    { table: 'client_past_links', row: { user_id, ...card, reason: 'lost' }, coach: 'r' },
    {
      table: 'coach_invites',
      row: { code: make.newCode(), ...card },
      coach: 'iru',
      // An invite can be revoked but not deleted, which is why the coach's rights end at 'u' and
      // the update sends only this column.
      change: () => ({ revoked_at: NOW }),
    },
    { table: 'friend_requests', row: { ...his(), referrer_client_id: client_id, name: 'Друг' }, coach: 'r' },
    { table: 'client_telegram', row: { user_id, chat_id: 1 }, client: 'rd' },
    { table: 'partner_links', row: { inviter_id: coach_id, invitee_id: otherCoach.id, expires_at: NOW } },

    coachOnly('clients', { ...own(), name: 'Сын', payer_client_id: client_id }),
    coachOnly('notes', his()),
    coachOnly('client_exercise_setups', { ...card, exercise_id }),
    coachOnly('attention_snooze', { coach_id, item_id: `debt:c-${client_id}`, snoozed_until: NOW, updated_at: NOW }),
    { table: 'client_workouts', row: { ...his(), date: day(0) }, coach: 'ru', client: ALL },
    {
      table: 'client_slot_watches',
      row: { ...his(), slot_date: day(3), start_time: '10:00', end_time: '11:00' },
      client: 'ird',
    },

    clientsRead('exercises', own()),
    clientReads('programs', his()),
    coachOnly('programs', { ...own(), on_sale: true, sale_price: 1 }),
    clientReads('program_days', { ...id(), program_id }),
    clientReads('program_day_exercises', { ...id(), day_id }),
    clientReads('client_program_assignments', { ...his(), program_id }),
    coachOnly('sessions', { ...his(), date: day(1), time: '10:00' }),
    coachOnly('exercise_executions', { ...inSession(), exercise_id }),
    shared('exercise_executions', { ...inSession(), exercise_id, recorded_by: 'client' }, ALL),
    coachOnly('workout_sets', { ...inSession(), exercise_id, set_index: 0 }),
    shared('workout_sets', { ...inSession(), exercise_id, set_index: 0, recorded_by: 'client' }, ALL),
    coachOnly('session_exercise_orders', inSession()),
    { table: 'client_exercise_orders', row: { session_id, ...card } },
    coachOnly('session_exercise_overrides', inSession()),
    coachOnly('training_reminders', inSession()),
    coachOnly('coach_workouts', { ...own(), date: day(1), time: '08:00', content: {} }),
    coachOnly('coach_workout_settings', { coach_id, content: {} }),

    clientsRead('coach_availability', own()),
    coachOnly('coach_leave_periods', own()),
    coachOnly('coach_events', own()),
    {
      table: 'booking_requests',
      row: { ...his(), kind: 'cancel', target_session_id: session_id, created_at: NOW },
      coach: 'ru',
      client: 'iru',
      // Each side has its own way to end a request: true gives 'declined' for the coach, false
      // gives 'withdrawn' for the client. Swapped, both updates would be refused.
      change: (byCoach) => ({ status: byCoach ? 'declined' : 'withdrawn' }),
    },
    { table: 'join_requests', row: { ...his(), ...window }, coach: 'r' },
    { table: 'join_invites', row: { request_id, client_id, session_id, slot_date: day(3), start_time: '10:00' } },

    coachOnly('services', { ...own(), status: 'active', visible_to_clients: true }),
    coachOnly('service_variants', { ...id(), service_id, status: 'active', price: 1 }),
    clientReads('service_variants', { ...id(), service_id, client_id, status: 'active', price: 1 }),
    clientReads('active_contracts', his()),
    {
      table: 'contract_events',
      row: { ...inSession(), contract_id, type: 'paused', created_at: NOW },
      coach: 'ir',
      client: 'r',
    },
    { table: 'deleted_sessions', row: his() },
    { table: 'deleted_exercises', row: { ...own(), exercise: {} } },
    { table: 'deleted_programs', row: { ...own(), program: {} } },
    {
      table: 'lost_session_links',
      row: { coach_id, session_id, table_name: 'contract_events', column_name: 'session_id', row_id: randomUUID() },
    },
    coachOnly('payments', { ...his(), amount: 1, paid_at: day(0) }),
    { table: 'payment_claims', row: { ...his(), amount: 1, paid_on: day(0) }, coach: 'r', client: 'ird' },
    { table: 'package_purchases', row: { ...his(), variant_id }, coach: 'r', client: 'ird' },
    { table: 'program_purchases', row: { ...his(), program_id }, coach: 'r', client: 'ir' },
    coachOnly('reward_rules', own()),
    coachOnly('reward_grants', his()),
    coachOnly('coach_month_goals', { coach_id, month: '2026-03' }),

    clientsRead('trainer_regulation', { coach_id }),
    coachOnly('client_policy_overrides', card),
    clientReads('client_regulation_versions', { ...card, version: 1, effective_policy: {} }),
    { table: 'client_regulation_consents', row: { ...card, version: 1, source: 'auto' }, coach: 'ir', client: 'r' },
    { table: 'client_regulation_consents', row: { ...card, version: 2, source: 'client' }, coach: 'r', client: 'ir' },

    clientReads('body_composition_analyses', { ...his(), measured_on: day(0) }),
    shared('body_composition_analyses', { ...his(), measured_on: day(0), added_by: 'client' }, 'ird'),
    clientReads('body_measurements', { ...his(), measured_on: day(0) }),
    shared('body_measurements', { ...his(), measured_on: day(0), added_by: 'client' }, 'ird'),
    shared('body_composition_goals', { key: `${client_id}:bmi`, ...card, metric: 'bmi', value: 22 }, ALL),
    shared(
      'exercise_goals',
      { key: `${client_id}:${exercise_id}`, ...card, exercise_id, metric: 'reps', value: 9 },
      ALL,
    ),

    {
      table: 'workout_messages',
      row: { ...his(), ...message, author: 'coach' },
      coach: 'ir',
      client: 'ru',
      change: readMark,
    },
    {
      table: 'workout_messages',
      row: { ...his(), ...message, author: 'client' },
      coach: 'ru',
      client: 'ir',
      change: readMark,
    },
    { table: 'client_announcements', row: his(), coach: 'ir', client: 'r' },
    { table: 'client_polls', row: { ...his(), poll_id: randomUUID() }, coach: 'ir', client: 'r' },

    { table: 'change_log', row: { ...card, table_name: 'sample', op: 'insert', actor: 'coach' } },
    { table: 'withdrawn_ids', row: own() },
    { table: 'page_saves', row: { coach_id, page: 'sample', saves: 1 }, coach: 'r' },
    coachOnly('typing_times', { coach_id, table_name: 'sample', row_key: 'sample', times: {} }),
    {
      table: 'merged_rows',
      row: {
        coach_id,
        client_id: randomUUID(),
        table_name: 'notes',
        column_name: 'client_id',
        key_sql: 'id',
        row_key: '',
      },
    },
    {
      table: 'merged_cards',
      row: { coach_id, client_id: randomUUID(), kept_id: randomUUID(), before: {}, digests: {} },
    },
    { table: 'lent_folders', row: { coach_id, client_id: randomUUID(), folder: 'sample', since: NOW } },
    { table: 'erased_rows', row: { coach_id, digest: 'sample' } },
    { table: 'usage_counts', row: { coach_id, day: day(0), key: 'tap:x', count: 1 } },
    { table: 'api_usage', row: { user_id, fn: 'assistant', day: day(0) } },
    { table: 'api_outbox', row: { kind: 'sample', user_id, payload: {} } },
  ];
}

/** As the owner of the database, past all rules. A row that is there already stays. */
export async function storeRow(backend: TestBackend, table: string, row: Row): Promise<void> {
  // The quotes let a column have a name that SQL reserves. Inside the template the array joins
  // itself with commas, so coach_id and day become "coach_id","day".
  const columns = Object.keys(row).map((name) => `"${name}"`);
  // json_populate_record turns each value into the type of its column, so callers can pass plain
  // strings, numbers and objects. Naming the columns matters: without the list, every column
  // missing from the row would be written as null instead of taking its default.
  await backend.sql(
    `insert into public.${table} (${columns})
     select ${columns} from json_populate_record(null::public.${table}, $1::text::json) on conflict do nothing`,
    [JSON.stringify(row)],
  );
}

/**
 * Calls sampleRows, which creates a new scene each time, and then stores the samples one after
 * another in their listed order. Standing rows exist by then and are passed over by the conflict
 * rule.
 */
export async function fillEveryTable(backend: TestBackend, coach: TestUser, client: make.Client): Promise<void> {
  for (const { table, row } of await sampleRows(backend, coach, client)) await storeRow(backend, table, row);
}

export async function tableNames(backend: TestBackend): Promise<string[]> {
  const tables = await backend.sql<{ name: string }>(
    `select tablename as name from pg_tables where schemaname = 'public'`,
  );
  // Sorted here and not in the query, so the order doesn't depend on the collation of the
  // database.
  return tables.map(({ name }) => name).sort();
}

/** For each table, how many of its rows name this id anywhere. Tables without any are left out. */
export async function rowsNaming(backend: TestBackend, id: string): Promise<Record<string, number>> {
  // Each row is turned into text as a whole, so an id is also found inside JSON or a composed key,
  // such as a goal's key of client id and ':bmi'. The search is case-sensitive, so pass the id in
  // lower case, as PostgreSQL prints a uuid. The cast to int makes the count arrive as a plain
  // number.
  const counts = (await tableNames(backend)).map(
    (table) => `select '${table}' as name, count(*)::int as count from public.${table} t where strpos(t::text, $1) > 0`,
  );
  // All tables are counted in one statement, which therefore sees a single state of the database,
  // and every part uses the same $1.
  const rows = await backend.sql<{ name: string; count: number }>(counts.join(' union all '), [id]);
  // Counts of 2 for notes and 0 for payments come out as { notes: 2 }, so an id that is named
  // nowhere gives an empty object.
  return Object.fromEntries(rows.filter(({ count }) => count > 0).map(({ name, count }) => [name, count]));
}
