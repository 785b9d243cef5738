import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { type Database, openDatabase } from './database';
import { tryLockFolder } from './folderLock';
import { type Keys, readKeys } from './keys';
import type { SchemaFile } from './schemaFiles';

/** All that the local backend keeps, open for this process alone. */
export interface DataFolder {
  /** Queries made here run as the owner of the database: no row rule applies. */
  readonly db: Database;
  readonly keys: Keys;
  /** The bytes of stored files, each under the id of its row. */
  readonly filesFolder: string;
  /** What would have been sent by e-mail or Telegram, as text for a person. */
  readonly outboxFolder: string;
  close(): Promise<void>;
}

export class DataFolderBusyError extends Error {
  constructor(folder: string) {
    super(`The data folder ${folder} is in use by another process (npm start, dev or seed). Stop that one first.`);
  }
}

export async function openDataFolder(folder: string, schema?: readonly SchemaFile[]): Promise<DataFolder> {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  // The embedded database has no lock of its own, and two processes in one folder would ruin it.
  const lock = await tryLockFolder(folder);
  if (!lock) throw new DataFolderBusyError(folder);
  try {
    const keys = readKeys(folder);
    const filesFolder = join(folder, 'files');
    const outboxFolder = join(folder, 'outbox');
    for (const path of [filesFolder, outboxFolder]) mkdirSync(path, { recursive: true });
    const db = await openDatabase(join(folder, 'database'), schema);
    const close = () => db.close().finally(lock.release);
    return { db, keys, filesFolder, outboxFolder, close };
  } catch (error) {
    await lock.release();
    throw error;
  }
}
