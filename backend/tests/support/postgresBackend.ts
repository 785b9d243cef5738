import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { messages } from '@electric-sql/pglite';
import pg from 'pg';
import type { Database, Queries } from '../../local/database';
import { readKeys } from '../../local/keys';
import { readSchemaFiles } from '../../local/schemaFiles';
import { startTestBackend, type TestBackend } from '../../local/testBackend';
import type { Answer } from '../../local/testRequests';
import { startPostgresServer } from './postgresServer';

type Request = () => Promise<Answer>;

export interface PostgresBackend extends TestBackend {
  /**
   * The worst moment of a race, every time: the second request starts when the first has done all
   * but commit, and the first commits only when the second has either ended or waits for a lock.
   */
  race(first: Request, second: Request): Promise<[Answer, Answer]>;
}

/** The local server in front of a real PostgreSQL, where requests do run side by side. */
export async function startPostgresBackend(): Promise<PostgresBackend> {
  const { pool, stop } = await startPostgresServer();
  let beforeNextCommit: (() => Promise<void>) | null = null;

  const db: Database = {
    ...queriesOf(pool),
    serializers: {},
    exec: (script) => pool.query(script),
    close: stop,
    async transaction(work) {
      const connection = await pool.connect();
      try {
        await connection.query('begin');
        const result = await work(queriesOf(connection));
        const pause = beforeNextCommit;
        beforeNextCommit = null;
        await pause?.();
        await connection.query('commit');
        return result;
      } catch (error) {
        await connection.query('rollback');
        throw error;
      } finally {
        connection.release();
      }
    },
  };

  async function race(first: Request, second: Request): Promise<[Answer, Answer]> {
    const started: Promise<Answer>[] = [];
    beforeNextCommit = async () => {
      const answer = second();
      started.push(answer);
      const ended = answer.then(() => true);
      while (!(await Promise.race([ended, sleep(5, false)]))) {
        if ((await pool.query('select from pg_locks where not granted')).rowCount) return;
      }
    };
    const firstAnswer = await first();
    beforeNextCommit = null;
    if (!started[0]) throw new Error(`The first request never came to its commit: ${firstAnswer.text}`);
    return [firstAnswer, await started[0]];
  }

  try {
    for (const file of readSchemaFiles()) await db.exec(file.sql);
  } catch (error) {
    await stop();
    throw error;
  }
  const backend = await startTestBackend({
    async openData(folder) {
      const [filesFolder, outboxFolder] = [join(folder, 'files'), join(folder, 'outbox')];
      for (const path of [filesFolder, outboxFolder]) mkdirSync(path);
      return { db, keys: readKeys(folder), filesFolder, outboxFolder, close: stop };
    },
  });
  return { ...backend, race };
}

/** Answers and errors in the forms of the embedded database, which are the ones that the services know. */
function queriesOf(connection: pg.Pool | pg.PoolClient): Queries {
  return {
    async query(sql, values) {
      try {
        const { rows, fields, rowCount } = await connection.query(sql, values);
        return { rows, fields, affectedRows: rowCount ?? 0 };
      } catch (error) {
        if (!(error instanceof pg.DatabaseError)) throw error;
        throw Object.assign(new messages.DatabaseError(error.message, error.length, 'error'), error);
      }
    },
  };
}
