/*
 * Turns inserts, upserts, patches and deletes into REST requests that are awaited one after
 * another. The shortcuts by column or id build an equality filter and end in `patchWhere` or
 * `deleteWhere`, which send one request per group of a long list. No transaction spans several
 * requests: when one fails, the earlier ones stay written and the later ones are not sent.
 */
import { isRecord } from '@/core/narrow';
import { eqFilter, inGroupsOf, joinQuery, splitLongLists } from './filters';
import { UpdateNotConfirmedError } from './restErrors';
import { type RestSession, requestJson, requestVoid } from './restRequest';
import type { Row } from './selectAll';

/** A restored backup holds a quarter of a million sets; one request must fit the time limit on a poor connection. */
const MAX_UPSERT_ROWS = 1000;

/**
 * One request for all rows, and none for an empty list. Without a `resolution=` preference
 * `restRequest` treats it as a plain insert, so a unique violation after a network retry counts as
 * success.
 */
export async function insertRows(path: string, rows: readonly object[], session: RestSession): Promise<void> {
  if (rows.length > 0) await requestVoid(path, session, { method: 'POST', body: JSON.stringify(rows) });
}

export function upsertRows(path: string, rows: readonly object[], session: RestSession): Promise<void> {
  return sendInBatches(path, rows, session, 'resolution=merge-duplicates');
}

export function insertRowsIgnoreDuplicates(path: string, rows: readonly object[], session: RestSession): Promise<void> {
  return sendInBatches(path, rows, session, 'resolution=ignore-duplicates');
}

export async function patchWhere(table: string, filter: string, body: object, session: RestSession): Promise<void> {
  for (const group of splitLongLists(filter)) {
    await requestVoid(`${table}?${group}`, session, { method: 'PATCH', body: JSON.stringify(body) });
  }
}

export function patchByColumn(
  table: string,
  column: string,
  value: string,
  body: object,
  session: RestSession,
): Promise<void> {
  return patchWhere(table, eqFilter(column, value), body, session);
}

export function patchById(table: string, id: string, body: object, session: RestSession): Promise<void> {
  return patchByColumn(table, 'id', id, body, session);
}

/**
 * A plain patch also succeeds when a row rule hides the row; this one fails unless exactly that row changed.
 * The `condition` is a further filter. Gives the row as it is stored now.
 */
export async function patchByIdConfirmed(
  table: string,
  id: string,
  body: object,
  session: RestSession,
  condition = '',
): Promise<Row> {
  const changed = await requestJson(`${table}?${joinQuery(eqFilter('id', id), condition)}`, session, {
    method: 'PATCH',
    headers: { Prefer: 'return=representation' },
    body: JSON.stringify(body),
  });
  // An empty or non-JSON body arrives here as null: the row may have changed, so `noRows` stays
  // false.
  if (!Array.isArray(changed)) throw new UpdateNotConfirmedError(false);
  const [row]: unknown[] = changed;
  // An empty list means that no row met both the id and the `condition`, and gives `noRows` true.
  // The check comes after the write, so throwing undoes nothing.
  if (changed.length !== 1 || !isRecord(row) || row['id'] !== id)
    throw new UpdateNotConfirmedError(changed.length === 0);
  return row;
}

export async function deleteWhere(table: string, filter: string, session: RestSession): Promise<void> {
  for (const group of splitLongLists(filter)) await requestVoid(`${table}?${group}`, session, { method: 'DELETE' });
}

export function deleteByColumn(table: string, column: string, value: string, session: RestSession): Promise<void> {
  return deleteWhere(table, eqFilter(column, value), session);
}

export function deleteById(table: string, id: string, session: RestSession): Promise<void> {
  return deleteByColumn(table, 'id', id, session);
}

async function sendInBatches(path: string, rows: readonly object[], session: RestSession, prefer: string) {
  // 2500 rows take three requests. After a failure the whole list can be sent again, since rows
  // already stored are merged or ignored.
  for (const batch of inGroupsOf(MAX_UPSERT_ROWS, rows)) {
    await requestVoid(path, session, { method: 'POST', headers: { Prefer: prefer }, body: JSON.stringify(batch) });
  }
}
