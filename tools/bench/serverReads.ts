// Measures the embedded backend over HTTP under a busy coach's data: `npx tsx tools/bench/serverReads.ts`.
import { randomUUID } from 'node:crypto';
import { startTestBackend, type TestUser } from '../../backend/local/testBackend';
import type { Row } from '../../backend/local/testRequests';
import { call, day, must, NOW, upsert } from '../../backend/tests/support/steps';
import { type BusyCoach, fillBusyCoach } from './busyCoachRows';
import { type RepeatedRead, repeatedReads } from './repeatedReads';

const LIMIT_MS = 150;
/** Reading a table of this size whole is cheaper than any index, and the planner knows it. */
const SMALL_TABLE = 1000;

const backend = await startTestBackend();
try {
  // First, while the planner knows nothing of any table. This coach's rows then are the ones that reads must pass by.
  const neighbour = await backend.signUp('coach');
  await measureSaving(neighbour);
  const busy = await fillBusyCoach(backend);
  await partnerUp(busy.coach, neighbour);
  await backend.exec('vacuum analyze');
  await measureRepeatedReads(busy);
  await measureLoading(busy.coach);
  await timed('Deleting all his data', () => call(busy.coach, 'reset_coach_data'));
} finally {
  await backend.close();
}

/** A backup file saved into an empty account, under all row rules and triggers. */
async function measureSaving(coach: TestUser): Promise<void> {
  const rows = (count: number, row: (index: number) => Row): Row[] =>
    Array.from({ length: count }, (_, index) => ({ id: randomUUID(), coach_id: coach.id, ...row(index) }));
  const save = (title: string, table: string, list: readonly Row[]) =>
    timed(`${title}: ${list.length} ${table}`, () => must(upsert(coach, table, list)));
  const cards = rows(60, () => ({ name: 'Клиент' }));
  const sessions = rows(12_000, (n) => ({
    client_id: cards[n % 60]?.['id'],
    date: day(30 - Math.floor(n / 16)),
    time: '10:00',
  }));
  const sets = rows(250_000, (n) => ({
    session_id: sessions[Math.floor(n / 21)]?.['id'],
    exercise_id: coach.id,
    set_index: n % 4,
    reps: 10,
    completed_at: NOW,
  }));
  await save('Saving new', 'clients', cards);
  await save('Saving new', 'sessions', sessions);
  await save('Saving unchanged', 'sessions', sessions);
  await save('Saving new', 'workout_sets', sets);
  await save(
    'Saving changed',
    'workout_sets',
    sets.slice(0, 10_000).map((set) => ({ ...set, reps: 12 })),
  );
  await save('Saving changed', 'workout_sets', sets.slice(0, 1));
}

async function partnerUp(coach: TestUser, other: TestUser): Promise<void> {
  await call(coach, 'partner_invite', { p_code: await call(other, 'partner_my_code') });
  await call(other, 'partner_respond', { p_id: (await other.rpc('partner_status')).rows[0]?.['id'], p_accept: true });
}

async function measureRepeatedReads(busy: BusyCoach): Promise<void> {
  console.log('\n   ms   rows  visited  read');
  const faults: string[] = [];
  for (const read of await repeatedReads(busy)) {
    const { ms, rows, visited, scanned } = await measure(busy[read.who], read);
    const name = `${read.who} ${read.path.replace(/=(eq|in)\.[^&]{36,}|&?(order|select)=[^&]*/g, '')}`;
    const figures = `${ms.toFixed(0).padStart(5)}${String(rows).padStart(7)}${String(visited).padStart(9)}`;
    console.log(`${figures}  ${name}${scanned.length > 0 ? `  [whole: ${scanned.join(', ')}]` : ''}`);
    if (ms > LIMIT_MS) faults.push(`${name} takes ${ms.toFixed(0)} ms`);
    // The planner may rightly scan a table that is all his. With scans forbidden it must find an index.
    await backend.exec('set enable_seqscan = off; discard plans');
    if (scanned.length > 0 && (await measure(busy[read.who], read)).scanned.length > 0)
      faults.push(`${name} has no index`);
    await backend.exec('reset enable_seqscan; discard plans');
  }
  console.log(
    faults.length > 0 ? `\n${faults.join('\n')}\n` : `\nEvery read has an index and takes under ${LIMIT_MS} ms.\n`,
  );
  if (faults.length > 0) process.exitCode = 1;
}

/** The median of five runs, the rows that the database visited for one, and the big tables that it read whole. */
async function measure(user: TestUser, { path, args }: RepeatedRead) {
  const send = () => must(user.rest(args ? 'POST' : 'GET', path, args, { prefer: 'count=exact' }));
  const times: number[] = [];
  while (times.length < 5) times.push(await elapsed(send));
  await backend.exec('select pg_stat_force_next_flush()');
  await backend.exec('select pg_stat_reset()');
  const { rows } = await send();
  await backend.exec('select pg_stat_force_next_flush()');
  const tables = await backend.sql<{ name: string; whole: boolean; visited: number }>(
    `select s.relname as name, s.seq_scan > 0 and c.reltuples > $1 as whole, (s.seq_tup_read + s.idx_tup_fetch)::int as visited
     from pg_stat_user_tables s join pg_class c on c.oid = s.relid`,
    [SMALL_TABLE],
  );
  const visited = tables.reduce((sum, table) => sum + table.visited, 0);
  if (visited === 0 && rows.length > 0) throw new Error('The database’s statistics are not being kept');
  const scanned = tables.filter(({ whole }) => whole).map(({ name }) => name);
  return { ms: times.sort((a, b) => a - b)[2] ?? 0, rows: rows.length, visited, scanned };
}

/** In one answer, as the local server gives them, and in the pages of a hosted project set up as it should be. */
async function measureLoading(coach: TestUser): Promise<void> {
  const path = `workout_sets?coach_id=eq.${coach.id}&order=set_index.asc,id.asc`;
  await timed('Loading all sets at once', () => must(coach.rest('GET', path, undefined, { prefer: 'count=exact' })));
  await timed('Loading all sets in pages of 100 000', async () => {
    for (const offset of [0, 100_000, 200_000]) await must(coach.rest('GET', `${path}&limit=100000&offset=${offset}`));
  });
}

async function timed(title: string, work: () => Promise<unknown>): Promise<void> {
  console.log(`${(await elapsed(work)).toFixed(0).padStart(7)} ms  ${title}`);
}

async function elapsed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}
