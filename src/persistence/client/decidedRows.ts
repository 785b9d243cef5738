/** Rows on which the coach decides: whatever the connection does, the client is told the truth. */

import { toDbId } from '@/core/ids/dbIds';
import { RestRequestError } from '@/core/rest/restErrors';
import type { RestSession } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { deleteById, insertRows } from '@/core/rest/writeRows';
import { selectRowById } from '@/persistence/coach/tableReads';

/**
 * An insert that fails may have been stored all the same, with only the answer lost: rows of which the first is found
 * under its id count as sent. Gives that one; null after a plain success.
 */
export async function insertOrFind(
  table: string,
  rows: readonly { readonly id: string }[],
  session: RestSession,
): Promise<Row | null> {
  try {
    await insertRows(table, rows, session);
    return null;
  } catch (error) {
    const [first] = rows;
    const stored = first ? await selectRowById(table, first.id, session).catch(() => null) : null;
    if (!stored) throw error;
    return stored;
  }
}

/** A row that the coach has decided is hidden from the deletion, which then succeeds without deleting anything. */
export async function deleteUndecidedRow(table: string, id: string, session: RestSession): Promise<void> {
  await deleteById(table, toDbId(id), session);
  if (await selectRowById(table, id, session)) throw new RestRequestError('Заявка уже решена', 400);
}
