import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { type Database, openDatabase } from './database';
import { tryLockFolder } from './folderLock';
import { type Keys, readKeys } from './keys';
import type { SchemaFile } from './schemaFiles';
import { keepTidy } from './upkeep';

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

/** A data folder that is taken but whose database, which needs time, is not open yet. */
export interface DataFolderClaim {
  readonly keys: Keys;
  open(schema?: readonly SchemaFile[]): Promise<DataFolder>;
}

export async function openDataFolder(folder: string, schema?: readonly SchemaFile[]): Promise<DataFolder> {
  return (await claimDataFolder(folder)).open(schema);
}

export async function claimDataFolder(folder: string): Promise<DataFolderClaim> {
  const keys = readKeys(folder);
  const filesFolder = join(folder, 'files');
  const outboxFolder = join(folder, 'outbox');
  for (const path of [filesFolder, outboxFolder]) mkdirSync(path, { recursive: true });
  // The embedded database has no lock of its own, and two processes in one folder would ruin it.
  const lock = await tryLockFolder(folder);
  if (!lock) {
    throw new Error(
      `The data folder ${folder} is in use by another process (npm start, dev or seed). Stop that one first.`,
    );
  }
  return {
    keys,
    async open(schema) {
      const db = await openDatabase(join(folder, 'database'), schema).catch(async (error: unknown) => {
        await lock.release();
        throw error;
      });
      const stopTidying = keepTidy(db);
      const close = () =>
        stopTidying()
          .then(() => db.close())
          .finally(lock.release);
      return { db, keys, filesFolder, outboxFolder, close };
    },
  };
}
