/*
 * Runs a temporary PostgreSQL for tests and hands out a pool of connections to it. The cluster is
 * initialised in a new temporary folder, the server is spawned on it, and a superuser connection
 * creates the roles and the database before the pool is given to the caller. The caller must call
 * `stop`, which ends the pool, the process and the folder in that order.
 */
import { execFile, execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { chownSync, existsSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { promisify } from 'node:util';
import pg from 'pg';

const PROGRAMS = '/usr/lib/postgresql/15/bin';

/** In CI a missing server fails the tests instead of skipping them. */
export const POSTGRES_SKIPPED = !existsSync(join(PROGRAMS, 'initdb')) && !process.env['CI'];

export const POSTGRES_TITLE = POSTGRES_SKIPPED
  ? 'PostgreSQL 15 (skipped: the package postgresql-15 is not installed)'
  : 'PostgreSQL 15';

export interface PostgresServer {
  /** Connections of the database's owner, who as on a hosted project is no superuser. */
  readonly pool: pg.Pool;
  stop(): Promise<void>;
}

/** A throw-away cluster that listens only on a socket in its own folder. */
export async function startPostgresServer(): Promise<PostgresServer> {
  const folder = mkdtempSync(join(tmpdir(), 'kestrova-postgres-'));
  const account = serverAccount();
  // The folder was made for the current user alone, so under root it must change hands before
  // `initdb` runs as the other account.
  if (account) chownSync(folder, account.uid, account.gid);
  const options = { ...account, cwd: folder };
  const cluster = ['-D', join(folder, 'data')];
  const initial = ['--no-sync', '--auth=trust', '--username=postgres', '--encoding=UTF8', '--locale=C.UTF-8'];
  await promisify(execFile)(join(PROGRAMS, 'initdb'), [...cluster, ...initial], options);

  // An empty `listen_addresses` turns TCP off, and `-k` puts the socket into the folder, which the
  // clients then use as their host. Without fsync a crash could lose data, which does not matter
  // here.
  const settings = ['--listen_addresses=', '--fsync=off', '--timezone=UTC', '--jit=off', '-k', folder];
  const server = spawn(join(PROGRAMS, 'postgres'), [...cluster, ...settings], { ...options, stdio: 'ignore' });
  // Listening starts right after the spawn, so `stop` also resolves if the server has exited long
  // before.
  const exited = once(server, 'exit');
  const pool = new pg.Pool({ host: folder, user: 'owner', database: 'kestrova' });
  async function stop(): Promise<void> {
    // On SIGTERM PostgreSQL waits for open sessions to end, so the pool has to close first.
    await pool.end();
    server.kill('SIGTERM');
    await exited;
    rmSync(folder, { recursive: true, force: true });
  }
  await createDatabase(folder).catch(async (error: unknown) => {
    await stop();
    throw error;
  });
  return { pool, stop };
}

/** PostgreSQL refuses to run as root. */
function serverAccount(): { uid: number; gid: number } | null {
  if (process.getuid?.() !== 0) return null;
  const id = (flag: string) => Number(execFileSync('id', [flag, 'postgres'], { encoding: 'utf8' }));
  return { uid: id('-u'), gid: id('-g') };
}

async function createDatabase(host: string): Promise<void> {
  const superuser = await connectWhenUp(host, Date.now() + 30_000);
  try {
    await superuser.query(`
      create role anon; create role authenticated; create role service_role bypassrls;
      create role owner login in role anon, authenticated, service_role`);
    // `create database` cannot run inside a transaction, and several statements in one query share
    // one, so it is sent separately.
    await superuser.query('create database kestrova owner owner');
  } finally {
    await superuser.end();
  }
}

async function connectWhenUp(host: string, deadline: number): Promise<pg.Client> {
  // A `pg` client cannot connect twice, so each attempt makes its own. The deadline is passed on
  // unchanged, which bounds all the attempts together.
  const client = new pg.Client({ host, user: 'postgres', database: 'postgres' });
  try {
    await client.connect();
    return client;
  } catch (error) {
    if (Date.now() > deadline) throw error;
    await sleep(50);
    return connectWhenUp(host, deadline);
  }
}
