import { randomUUID } from 'node:crypto';
import pg from 'pg';
import { readSchemaFiles } from '../../../backend/local/schemaFiles';
import { POSTGRES_SKIPPED, POSTGRES_TITLE, startPostgresServer } from '../../../backend/tests/support/postgresServer';
import { limitTable } from '../limitTable';
import type { Section } from '../section';
import { elapsedUntilDone, timingOf } from '../timing';

const COACHES = 60;
const LIMITS_MS = { 1: 150, 8: 150, 700: 1000 };

/** What a coach adds: the server compares it with what all others have, or have deleted. */
const NEW_ROWS = {
  exercises: `insert into exercise_executions (id, coach_id, session_id, exercise_id)
    select gen_random_uuid(), auth.uid(), auth.uid(), auth.uid() from generate_series(1, $1::int)`,
  packages: `insert into active_contracts (id, coach_id, client_id)
    select gen_random_uuid(), auth.uid(), auth.uid() from generate_series(1, $1::int)`,
};

export const serverNeighbours: Section = {
  name: 'server-neighbours',
  title: `new rows beside 30 000 deleted sessions and 120 000 payments of ${COACHES} coaches, on fresh connections`,
  async run() {
    if (POSTGRES_SKIPPED) {
      console.log(POSTGRES_TITLE);
      return [];
    }
    const { pool, stop } = await startPostgresServer();
    try {
      for (const { sql } of readSchemaFiles()) await pool.query(sql);
      return await measure(pool);
    } finally {
      await stop();
    }
  },
};

async function measure(owner: pg.Pool): Promise<string[]> {
  const { row, misses } = limitTable();
  const coach = randomUUID();
  await owner.query(
    `insert into auth.users (id, raw_user_meta_data)
     select case n when 1 then $1 else gen_random_uuid() end, '{"role": "coach"}' from generate_series(1, ${COACHES}) n`,
    [coach],
  );
  // Each coach has one client and one session, under his own id. The statistics are to change here alone.
  await owner.query(`
    insert into clients (id, coach_id, name) select id, id, 'Клиент' from coaches;
    insert into sessions (id, coach_id, client_id, date, time) select id, id, id, '2026-01-01', '10:00' from coaches;
    alter table deleted_sessions set (autovacuum_enabled = off);
    alter table payments set (autovacuum_enabled = off)`);

  async function measureWith(statistics: string): Promise<void> {
    for (const [name, statement] of Object.entries(NEW_ROWS)) {
      for (const [count, limit] of Object.entries(LIMITS_MS)) {
        const times: number[] = [];
        while (times.length < 3) times.push(await timeOnFreshConnection(owner, coach, statement, count));
        row(`${count.padStart(3)} ${name}, ${statistics}`, timingOf(times).median, limit);
      }
    }
  }

  await fill(owner);
  await measureWith('no statistics');
  await owner.query('truncate deleted_sessions, payments');
  await owner.query('analyze');
  await fill(owner);
  await measureWith('statistics of empty tables');
  await owner.query('analyze');
  await measureWith('new statistics');
  return misses;
}

async function fill(owner: pg.Pool): Promise<void> {
  await owner.query(`
    insert into deleted_sessions (id, coach_id, client_id, session, executions)
    select gen_random_uuid(), s.coach_id, s.client_id, to_jsonb(s), (
      select jsonb_agg(to_jsonb(e) || jsonb_build_object('id', gen_random_uuid(), 'exercise_id', gen_random_uuid(), 'exercise_index', n))
      from generate_series(1, 8), jsonb_populate_record(null::exercise_executions, to_jsonb(s)) e)
    from sessions s, generate_series(1, 500) n;
    alter table payments disable trigger user;
    insert into payments (id, coach_id, client_id, amount, paid_at)
    select gen_random_uuid(), id, id, 1000, '2026-01-01' from coaches, generate_series(1, 2000);
    alter table payments enable trigger user`);
}

async function timeOnFreshConnection(owner: pg.Pool, coach: string, statement: string, count: string): Promise<number> {
  const { host, user, database } = owner.options;
  const connection = new pg.Client({ host, user, database });
  await connection.connect();
  try {
    await connection.query(`begin; set local role authenticated; set local request.jwt.claims = '{"sub": "${coach}"}'`);
    return await elapsedUntilDone(() => connection.query(statement, [count]));
  } finally {
    await connection.end();
  }
}
