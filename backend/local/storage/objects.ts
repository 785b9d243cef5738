/*
 * Keeps a stored file in two halves: a row in `storage.objects` with its bucket, path, type and
 * size, and a disk file named by the row's id. Reading and writing go through the row first, so a
 * refusal by the database comes before the disk is touched. Deletion is split into two functions,
 * because the caller has to commit between them.
 */
import { randomUUID } from 'node:crypto';
import { readFile, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Queries } from '../database';

/*
 * The rows are read and written in the caller's transaction, so the row rules of `storage.objects` decide.
 * The bytes lie under the row's id: no path from a request ever reaches the disk.
 */

export interface Place {
  readonly bucket: string;
  readonly path: string;
}

export interface Content {
  readonly type: string;
  readonly bytes: Buffer;
}

export interface Upload extends Place, Content {
  readonly replaces: boolean;
}

export async function putObject(tx: Queries, folder: string, upload: Upload): Promise<string> {
  const insert =
    'insert into storage.objects (id, bucket_id, name, owner, metadata) values ($1, $2, $3, auth.uid(), $4)';
  // Only the metadata and the time are set on a conflict, so the existing row keeps its id, and
  // `returning id` yields that old id instead of `$1`.
  const replace = `on conflict (bucket_id, name) do update set metadata = excluded.metadata, updated_at = now() returning id`;
  const newId = randomUUID();
  const { rows } = await tx.query<{ id: string }>(upload.replaces ? `${insert} ${replace}` : insert, [
    newId,
    upload.bucket,
    upload.path,
    { mimetype: upload.type, size: upload.bytes.length },
  ]);
  // The plain insert returns no rows and leaves the new id in force. A replaced path gives the old
  // id, so the new bytes land on the former ones and leave no orphan.
  const id = rows[0]?.id ?? newId;
  // The rename puts the complete file in place in one step, so a reader of a replaced object does
  // not meet half-written bytes.
  await writeFile(join(folder, `${id}.new`), upload.bytes);
  await rename(join(folder, `${id}.new`), join(folder, id));
  return id;
}

export async function findObject(tx: Queries, { bucket, path }: Place): Promise<{ id: string; type: string } | null> {
  const { rows } = await tx.query<{ id: string; type: string }>(
    `select id, coalesce(metadata ->> 'mimetype', 'application/octet-stream') as type
     from storage.objects where bucket_id = $1 and name = $2`,
    [bucket, path],
  );
  return rows[0] ?? null;
}

export async function readObject(tx: Queries, folder: string, place: Place): Promise<Content | null> {
  const object = await findObject(tx, place);
  // No row gives null; a row whose file is gone makes `readFile` reject instead.
  return object && { type: object.type, bytes: await readFile(join(folder, object.id)) };
}

/** One level of a folder, by name; sub-folders have no id. */
export async function listObjects(
  tx: Queries,
  folder: Place,
  limit: number,
  offset: number,
): Promise<readonly unknown[]> {
  // With the prefix `u/a_/`, the name `u/a_/sub/1.jpg` leaves `sub/1.jpg` and is shown as `sub`;
  // `union` folds `sub/2.jpg` into the same line. `starts_with` takes the underscore literally,
  // where `like` would also match `u/ab/`.
  const { rows } = await tx.query(
    `with below as (
       select id, metadata, created_at, updated_at, substr(name, length($2) + 1) as rest
       from storage.objects where bucket_id = $1 and starts_with(name, $2))
     select rest as name, id, metadata, created_at, updated_at from below where strpos(rest, '/') = 0
     union
     select split_part(rest, '/', 1), null, null, null, null from below where strpos(rest, '/') > 0
     order by name limit $3 offset $4`,
    [folder.bucket, folder.path, limit, offset],
  );
  return rows;
}

/**
 * Paths that matched no deletable row are absent from the result, so the caller learns from it
 * what was really removed.
 */
export async function deleteObjectRows(tx: Queries, bucket: string, paths: readonly string[]) {
  const { rows } = await tx.query<{ id: string; name: string }>(
    'delete from storage.objects where bucket_id = $1 and name = any ($2) returning id, name',
    [bucket, paths],
  );
  return rows;
}

/** Only after the rows' deletion is committed: a row must never outlive its bytes. */
export async function deleteObjectBytes(folder: string, objects: readonly { readonly id: string }[]): Promise<void> {
  // `force` lets a file that is already gone pass without an error.
  await Promise.all(objects.map(({ id }) => rm(join(folder, id), { force: true })));
}
