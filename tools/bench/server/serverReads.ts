/*
 * Fills an embedded backend with seeded data, sends it a list of reads and prints the time, rows
 * returned, rows visited and big tables read whole for each. A read is at fault when its median
 * passes the limit, or when it still reads a big table whole after sequential scans are
 * discouraged. The faults go back as lines of text, so an empty list means success. Data must be
 * in place and analysed before measuring starts.
 */
import { toDbId } from '@/core/ids/dbIds';
import { heldSessionsNewestFirst } from '@/model/sessions/heldSessions';
import { startTestBackend, type TestBackend, type TestUser } from '../../../backend/local/testBackend';
import { call, must } from '../../../backend/tests/support/steps';
import { cachedSeed } from '../../seed/cachedSeed';
import { seedTestBackend } from '../../seed/seedTestBackend';
import { USUAL_SIZE } from '../../seed/sizes';
import { found } from '../document/benchStore';
import type { Section } from '../section';
import { elapsedUntilDone, timingOf } from '../timing';
import { type BusyCoach, type RepeatedRead, repeatedReads } from './repeatedReads';

const LIMIT_MS = 150;
/** Reading a table of this size whole is cheaper than any index, and the planner knows it. */
const SMALL_TABLE = 1000;

export const serverReads: Section = {
  name: 'server-reads',
  title: `what screens ask the embedded backend again and again; each needs an index and under ${LIMIT_MS} ms`,
  async run({ today }) {
    const seed = cachedSeed({ today });
    const backend = await startTestBackend({ openData: seed.openData });
    try {
      const { coach, clients, state } = await seed.signIn(backend);
      // His work partner, whose rows are the ones that the reads must pass by.
      await partnerUp(coach, (await seedTestBackend(backend, { today, ...USUAL_SIZE })).coach);
      // Refreshes the planner's statistics after the bulk load, and with them `reltuples`, which
      // `measure` compares with SMALL_TABLE.
      await backend.exec('vacuum analyze');
      const client = found(clients[0]);
      const session = found(heldSessionsNewestFirst(state.sessions, client.card.id)[0]);
      const ids = { cardId: toDbId(client.card.id), sessionId: toDbId(session.id) };
      return await measureRepeatedReads(backend, { coach, client, ...ids });
    } finally {
      await backend.close();
    }
  },
};

async function partnerUp(coach: TestUser, other: TestUser): Promise<void> {
  // The order matters: the invitation needs the other's code, and the other can accept only once
  // `partner_status` shows the row it made.
  await call(coach, 'partner_invite', { p_code: await call(other, 'partner_my_code') });
  await call(other, 'partner_respond', { p_id: (await other.rpc('partner_status')).rows[0]?.['id'], p_accept: true });
}

async function measureRepeatedReads(backend: TestBackend, busy: BusyCoach): Promise<string[]> {
  console.log('   ms   rows  visited  read');
  const faults: string[] = [];
  for (const read of await repeatedReads(busy)) {
    const { ms, rows, visited, scanned } = await measure(backend, busy[read.who], read);
    // Drops ordering, column lists and filter values of 36 characters or more, the length of a
    // UUID: `sessions?coach_id=eq.<uuid>&order=date.asc` prints as `sessions?coach_id`. Shorter
    // filters stay readable.
    const name = `${read.who} ${read.path.replace(/=(eq|in)\.[^&]{36,}|&?(order|select)=[^&]*/g, '')}`;
    const figures = `${ms.toFixed(0).padStart(5)}${String(rows).padStart(7)}${String(visited).padStart(9)}`;
    console.log(`${figures}  ${name}${scanned.length > 0 ? `  [whole: ${scanned.join(', ')}]` : ''}`);
    if (ms > LIMIT_MS) faults.push(`${name} takes ${ms.toFixed(0)} ms`);
    // The planner may rightly scan a table that is all his. With scans forbidden it must find an index.
    await backend.exec('set enable_seqscan = off; discard plans');
    // The setting only makes sequential scans look costly, so one that remains means that no index
    // could serve. The second measurement is skipped when the first read no big table whole.
    if (scanned.length > 0 && (await measure(backend, busy[read.who], read)).scanned.length > 0)
      faults.push(`${name} has no index`);
    // Restored before the next read, whose time must come from the planner's usual choice.
    await backend.exec('reset enable_seqscan; discard plans');
  }
  return faults;
}

/** The median of five runs, the rows that the database visited for one, and the big tables that it read whole. */
async function measure(backend: TestBackend, user: TestUser, { path, args }: RepeatedRead) {
  const send = () => must(user.rest(args ? 'POST' : 'GET', path, args, { prefer: 'count=exact' }));
  const times: number[] = [];
  while (times.length < 5) times.push(await elapsedUntilDone(send));
  // Flushes the counts of the five timed runs before the reset, so that they don't leak into the
  // single run counted next.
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
  // Without this check, dead counters would pass for reads that scan nothing.
  if (visited === 0 && rows.length > 0) throw new Error('The database’s statistics are not being kept');
  const scanned = tables.filter(({ whole }) => whole).map(({ name }) => name);
  return { ms: timingOf(times).median, rows: rows.length, visited, scanned };
}
