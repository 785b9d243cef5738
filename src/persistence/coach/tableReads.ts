/** The few ways in which a table is asked. Which rows the caller gets is up to the backend's row rules. */

import { toDbId } from '@/core/ids/dbIds';
import { eqFilter, inFilter, joinQuery } from '@/core/rest/filters';
import type { RestSession } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { selectAll } from '@/core/rest/selectAll';

/** Gives null for a row that is to be left out. */
type RowReader<T> = (row: Row) => T | null;

/** The id is the coach's user id or a local client id, as the maker of the loader says. */
export type Loader<T> = (id: string, session: RestSession) => Promise<T[]>;

/**
 * The coach's rows of a table, with fewer bytes than reading them all. Null when it has no way to get them. `select` asks
 * the server for those of a table that names no coach.
 */
export type RowSource = <T>(
  table: string,
  query: string,
  convert: (row: Row) => T,
  select?: () => Promise<Row[]>,
) => Promise<T[] | null>;

/** The session of a load or a poll. */
export interface ReadSession extends RestSession {
  readonly rowSource?: RowSource;
}

/** A client may call such a loader too, with his coach's id: he gets the rows about himself. */
export function coachLoader<T>(table: string, query: string, read: RowReader<T>): Loader<T> {
  return async (coachId, session) => readRows(await selectCoachRows(table, coachId, query, session), read);
}

export function clientLoader<T>(table: string, query: string, read: RowReader<T>): Loader<T> {
  return async (clientId, session) =>
    readRows(await selectAll(table, joinQuery(eqFilter('client_id', toDbId(clientId)), query), session), read);
}

export async function selectCoachRows(
  table: string,
  coachId: string,
  query: string,
  session: ReadSession,
): Promise<Row[]> {
  const isWholeList = /^((select|order)=[^&(]*&?)*$/.test(query);
  const rows = isWholeList ? await session.rowSource?.(table, query, (row) => row) : null;
  return rows ?? selectAll(table, joinQuery(eqFilter('coach_id', coachId), query), session);
}

/** The rows of a table that names no coach, below these parents: all that he has. */
export async function selectRowsBelow(
  parentIds: readonly string[],
  table: string,
  parentColumn: string,
  order: string,
  session: ReadSession,
): Promise<Row[]> {
  if (parentIds.length === 0) return [];
  const select = () => selectAll(table, joinQuery(inFilter(parentColumn, parentIds), order), session);
  return (await session.rowSource?.(table, order, (row) => row, select)) ?? select();
}

export async function selectRowById(table: string, id: string, session: RestSession): Promise<Row | null> {
  const [row] = await selectAll(table, eqFilter('id', toDbId(id)), session);
  return row ?? null;
}

export function readRows<T>(rows: readonly Row[], read: RowReader<T>): T[] {
  const records: T[] = [];
  for (const row of rows) {
    const record = read(row);
    if (record !== null) records.push(record);
  }
  return records;
}
