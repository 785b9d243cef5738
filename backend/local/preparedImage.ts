import { existsSync } from 'node:fs';
import { cp, mkdir, readdir, readFile, rename, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { openDatabase } from './database';
import { tryLockFolder } from './folderLock';
import { type SchemaFile, schemaHash } from './schemaFiles';

const IMAGES = fileURLToPath(new URL('../../.cache/database-images', import.meta.url));
const ENGINE_MANIFEST = new URL('../../node_modules/@electric-sql/pglite/package.json', import.meta.url);
const KEPT_FOR_MS = 10 * 60_000;

/** The folder of a database that has this schema and no rows. Copying it is many times quicker than making one. */
export async function preparedImage(schema: readonly SchemaFile[]): Promise<string> {
  const engine: SchemaFile = { name: 'engine', sql: await readFile(ENGINE_MANIFEST, 'utf8') };
  const blank = join(IMAGES, `blank-${schemaHash([engine])}`);
  const image = join(IMAGES, `schema-${schemaHash([engine, ...schema])}`);
  await mkdir(IMAGES, { recursive: true });
  // Of the test processes that start together, one makes the image and the others wait for it.
  while (!existsSync(image)) {
    const lock = await tryLockFolder(IMAGES);
    if (!lock) {
      await sleep(50);
      continue;
    }
    try {
      if (!existsSync(blank)) await makeImage(blank, null, []);
      if (!existsSync(image)) await makeImage(image, blank, schema);
      await dropOldImages([blank, image]);
    } finally {
      await lock.release();
    }
  }
  return image;
}

async function makeImage(image: string, base: string | null, schema: readonly SchemaFile[]): Promise<void> {
  const draft = join(IMAGES, 'draft');
  await rm(draft, { recursive: true, force: true });
  if (base) await cp(base, draft, { recursive: true });
  await (await openDatabase(draft, schema)).close();
  await rename(draft, image);
}

/** Recent ones stay: another process may be copying from one. */
async function dropOldImages(inUse: readonly string[]): Promise<void> {
  for (const name of await readdir(IMAGES)) {
    const image = join(IMAGES, name);
    const isOld = !inUse.includes(image) && (await stat(image)).mtimeMs < Date.now() - KEPT_FOR_MS;
    if (isOld) await rm(image, { recursive: true, force: true });
  }
}
