/** Deleting the rows that the application no longer keeps. */
import { isUuid } from '@/core/ids/uuid';
import { inFilter, inGroupsOf, joinQuery, MAX_LIST_LENGTH, notInFilter } from './filters';
import { isForeignKeyViolation } from './restErrors';
import type { RestSession } from './restRequest';
import { selectAll } from './selectAll';
import { deleteWhere } from './writeRows';

/** Deletes only rows that this device has seen, so that what another device added meanwhile survives. */
export interface KnownDeleteMode {
  readonly kind: 'known';
  keys(table: string): ReadonlySet<string>;
  remember(table: string, keys: Iterable<string>): void;
  forgetAll(): void;
}

export type DeleteMode = KnownDeleteMode | typeof REPLACE_ALL_DELETE_MODE;

/** Deletes every row of the filter that is not kept. */
export const REPLACE_ALL_DELETE_MODE = { kind: 'replace-all' } as const;

export function createKnownDeleteMode(): KnownDeleteMode {
  const keysByTable = new Map<string, ReadonlySet<string>>();
  return {
    kind: 'known',
    keys: (table) => keysByTable.get(table) ?? new Set(),
    remember: (table, keys) => void keysByTable.set(table, new Set(keys)),
    forgetAll: () => keysByTable.clear(),
  };
}

export async function syncDeleteMissing(
  table: string,
  filter: string,
  keptKeys: readonly string[],
  session: RestSession,
  mode: DeleteMode,
  keyColumn = 'id',
): Promise<void> {
  if (mode.kind === 'replace-all') return deleteAllExcept(table, filter, keptKeys, session, keyColumn);

  const kept = new Set(keptKeys);
  const gone = [...mode.keys(table)].filter((key) => !kept.has(key));
  const remove = (keys: readonly string[]) => deleteWhere(table, joinQuery(filter, inFilter(keyColumn, keys)), session);
  for (const group of inGroupsOf(MAX_LIST_LENGTH, gone)) {
    if (await unlessReferenced(remove(group))) continue;
    // A row that others still point at (a client with payments) stays on the server and is not tried again.
    for (const key of group) await unlessReferenced(remove([key]));
  }
  mode.remember(table, kept);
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

async function deleteAllExcept(
  table: string,
  filter: string,
  keptKeys: readonly string[],
  session: RestSession,
  keyColumn: string,
) {
  if (keptKeys.length <= MAX_LIST_LENGTH) {
    return deleteWhere(table, joinQuery(filter, keptKeys.length > 0 ? notInFilter(keyColumn, keptKeys) : ''), session);
  }
  // "Not in" can't go in groups: each would delete the rows of all the others. So ask what is there.
  const kept = new Set(keptKeys.map((key) => (isUuid(key) ? key.toLowerCase() : key)));
  const stored = await selectAll(table, joinQuery(filter, `select=${keyColumn}`), session);
  const gone = stored.map((row) => String(row[keyColumn])).filter((key) => !kept.has(key));
  if (gone.length > 0) await deleteWhere(table, joinQuery(filter, inFilter(keyColumn, gone)), session);
}
