import { randomUUID } from 'node:crypto';
import { cpSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { isRecord, isText } from '@/core/narrow';
import type { Queries } from './database';
import { type DataFolder, openDataFolder } from './dataFolder';
import { preparedImage } from './preparedImage';
import { readSchemaFiles } from './schemaFiles';
import { type LocalServer, type ServerOptions, startServer } from './server';
import { type Answer, type Requester, type Row, requester } from './testRequests';

export interface TestBackendOptions extends ServerOptions {
  /** SQL that runs after the schema, for tables and procedures that only a test needs. */
  readonly extraSql?: string;
  /** Stands in for the embedded database. */
  readonly openData?: (folder: string) => Promise<DataFolder>;
}

export interface TestUser extends Requester {
  readonly id: string;
  readonly email: string;
  readonly password: string;
  readonly accessToken: string;
  readonly refreshToken: string;
  readonly expiresAt: number;
}

export interface SignUpOptions {
  readonly email?: string;
  readonly password?: string;
  /** Laid over the role and the consent that the application sends. */
  readonly metadata?: Row;
}

export interface OutboxEntry {
  readonly kind: string;
  readonly user_id: string | null;
  readonly payload: Row;
}

export interface TestBackend {
  readonly url: string;
  readonly publishableKey: string;
  readonly dataFolder: string;
  /** Requests without a user. */
  readonly anon: Requester;
  signUp(role: 'coach' | 'client', options?: SignUpOptions): Promise<TestUser>;
  signIn(email: string, password: string): Promise<TestUser>;
  withToken(accessToken: string): Requester;
  /** One statement as the owner of the database, past all row rules. */
  sql<T = Row>(text: string, values?: readonly unknown[]): Promise<T[]>;
  /** Several statements as the owner. */
  exec(script: string): Promise<void>;
  /** One transaction as the owner. */
  transaction<T>(work: (tx: Queries) => Promise<T>): Promise<T>;
  /** What would have been sent, oldest first. An e-mail's payload has `to` and `code`. */
  outbox(): Promise<OutboxEntry[]>;
  /** Goes off the air, cutting the requests under way. */
  stop(): Promise<void>;
  /** Comes back, or stops and comes back, on the same port with the same data. */
  restart(changes?: ServerOptions): Promise<void>;
  /** Stops for good and removes the data. */
  close(): Promise<void>;
}

/** The real local backend on a free port, with a fresh database of its own. */
export async function startTestBackend(options: TestBackendOptions = {}): Promise<TestBackend> {
  const schema = readSchemaFiles();
  const { openData = (folder) => openDataFolder(folder, schema) } = options;
  const dataFolder = await mkdtemp(join(tmpdir(), 'kestrova-test-'));
  if (!options.openData) cpSync(await preparedImage(schema), join(dataFolder, 'database'), { recursive: true });

  let data: DataFolder = await openData(dataFolder);
  if (options.extraSql) await data.db.exec(options.extraSql);
  let server: LocalServer | null = await startServer(data, options);
  const { url, port } = server;
  const publishableKey = options.publishableKey ?? data.keys.publishableKey;
  const anon = requester(url, publishableKey, null);
  const withToken = (accessToken: string) => requester(url, publishableKey, accessToken);
  const sql = async <T>(text: string, values: readonly unknown[] = []) =>
    (await data.db.query<T>(text, [...values])).rows;

  async function stop(): Promise<void> {
    await server?.close();
    server = null;
  }

  return {
    url,
    publishableKey,
    dataFolder,
    anon,
    withToken,
    sql,
    stop,
    signUp: (role, signUpOptions = {}) => signUp(anon, withToken, role, signUpOptions),
    async signIn(email, password) {
      const answer = await anon.request('POST', '/auth/v1/token?grant_type=password', { email, password });
      return userFrom(answer, withToken, email, password);
    },
    exec: async (script) => void (await data.db.exec(script)),
    transaction: (work) => data.db.transaction(work),
    outbox: () => sql<OutboxEntry>('select kind, user_id, payload from public.api_outbox order by id'),
    async restart(changes = {}) {
      await stop();
      await data.close();
      data = await openData(dataFolder);
      server = await startServer(data, { ...options, ...changes, port });
    },
    async close() {
      await stop();
      await data.close();
      await rm(dataFolder, { recursive: true, force: true });
    },
  };
}

async function signUp(
  anon: Requester,
  withToken: (accessToken: string) => Requester,
  role: string,
  { email = `${role}-${randomUUID().slice(0, 8)}@example.com`, password = randomUUID(), metadata }: SignUpOptions,
): Promise<TestUser> {
  const data = { role, pd_consent: '2026-10-29', ...metadata };
  return userFrom(await anon.request('POST', '/auth/v1/signup', { email, password, data }), withToken, email, password);
}

function userFrom(
  answer: Answer,
  withToken: (accessToken: string) => Requester,
  email: string,
  password: string,
): TestUser {
  const { access_token: accessToken, refresh_token: refreshToken, expires_at, user } = answer.fields;
  if (!isText(accessToken) || !isText(refreshToken) || !isRecord(user)) {
    throw new Error(`${email} got no session, but ${answer.status}: ${answer.text}`);
  }
  const session = { accessToken, refreshToken, expiresAt: Number(expires_at) };
  return { ...withToken(accessToken), ...session, id: String(user['id']), email, password };
}
