import { existsSync } from 'node:fs';
import { rename, rm } from 'node:fs/promises';
import { messages, PGlite, type Transaction } from '@electric-sql/pglite';
import { readSchemaFiles, type SchemaFile, schemaHash } from './schemaFiles';

/** No more than the services use, so that the schema's tests can put a PostgreSQL server in its place. */
export interface Database extends Pick<PGlite, 'query' | 'serializers' | 'close'> {
  exec(script: string): Promise<unknown>;
  transaction<T>(work: (tx: Queries) => Promise<T>): Promise<T>;
}

/** The database itself or a transaction in it. */
export type Queries = Pick<Transaction, 'query'>;

/** Opens the embedded PostgreSQL in a folder, makes it when it is not there, and brings its schema up to date. */
export async function openDatabase(folder: string, schema = readSchemaFiles()): Promise<Database> {
  if (!existsSync(folder)) await createEmptyDatabase(folder);
  const db = await PGlite.create(folder);
  try {
    await db.exec(`set timezone = 'UTC'; set work_mem = '64MB'`);
    await applySchema(db, schema);
    return db;
  } catch (error) {
    await db.close();
    throw error;
  }
}

export function isDatabaseError(error: unknown): error is messages.DatabaseError {
  return error instanceof messages.DatabaseError;
}

/** Made beside its place and moved there when whole: a first start that is interrupted leaves no half of a database. */
async function createEmptyDatabase(folder: string): Promise<void> {
  const draft = `${folder}.new`;
  await rm(draft, { recursive: true, force: true });
  await (await PGlite.create(draft)).close();
  await rename(draft, folder);
}

/** Every file can run twice, so a change in any of them simply runs them all again; all or nothing. */
async function applySchema(db: PGlite, files: readonly SchemaFile[]): Promise<void> {
  await db.exec('create schema if not exists embedded; create table if not exists embedded.schema (hash text)');
  const hash = schemaHash(files);
  const applied = await db.query('select from embedded.schema where hash = $1', [hash]);
  if (applied.rows.length > 0) return;
  await db.transaction(async (tx) => {
    for (const file of files) {
      await tx.exec(file.sql).catch((error: unknown) => {
        throw isDatabaseError(error) ? new Error(describeFailure(file, error)) : error;
      });
    }
    await tx.exec('delete from embedded.schema');
    await tx.query('insert into embedded.schema values ($1)', [hash]);
  });
}

function describeFailure(file: SchemaFile, error: messages.DatabaseError): string {
  const line = error.position ? `:${file.sql.slice(0, Number(error.position)).split('\n').length}` : '';
  return [`backend/schema/${file.name}${line}: ${error.message}`, error.detail, error.where].filter(Boolean).join('\n');
}
