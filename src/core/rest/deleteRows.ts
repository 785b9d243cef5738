/** Deleting the rows that the application no longer keeps. */
import { isUuid } from '@/core/ids/uuid';
import { inFilter, inGroupsOf, joinQuery, MAX_LIST_LENGTH, notInFilter } from './filters';
import { isForeignKeyViolation } from './restErrors';
import type { RestSession } from './restRequest';
import { selectAll } from './selectAll';
import { deleteWhere } from './writeRows';

/** A row that others still point at (a client with payments) stays on the server. */
export async function deleteUnlessReferenced(
  table: string,
  filter: string,
  keys: readonly string[],
  session: RestSession,
  keyColumn = 'id',
): Promise<void> {
  const remove = (some: readonly string[]) => deleteWhere(table, joinQuery(filter, inFilter(keyColumn, some)), session);
  for (const group of inGroupsOf(MAX_LIST_LENGTH, keys)) {
    if (await unlessReferenced(remove(group))) continue;
    for (const key of group) await unlessReferenced(remove([key]));
  }
}

/** Deletes every row of the filter that is not kept. */
export async function deleteAllExcept(
  table: string,
  filter: string,
  keptKeys: readonly string[],
  session: RestSession,
  keyColumn = 'id',
): Promise<void> {
  if (keptKeys.length <= MAX_LIST_LENGTH) {
    return deleteWhere(table, joinQuery(filter, keptKeys.length > 0 ? notInFilter(keyColumn, keptKeys) : ''), session);
  }
  // "Not in" can't go in groups: each would delete the rows of all the others. So ask what is there.
  const kept = new Set(keptKeys.map((key) => (isUuid(key) ? key.toLowerCase() : key)));
  const stored = await selectAll(table, joinQuery(filter, `select=${keyColumn}`), session);
  const gone = stored.map((row) => String(row[keyColumn])).filter((key) => !kept.has(key));
  if (gone.length > 0) await deleteWhere(table, joinQuery(filter, inFilter(keyColumn, gone)), session);
}

/** False when a foreign key refused the deletion. */
async function unlessReferenced(deletion: Promise<void>): Promise<boolean> {
  try {
    await deletion;
    return true;
  } catch (error) {
    if (isForeignKeyViolation(error)) return false;
    throw error;
  }
}
