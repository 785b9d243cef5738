import type { RestSession } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { insertRows } from '@/core/rest/writeRows';
import { selectRowById } from './tableReads';

/**
 * An insert that fails may have been stored all the same, with only the answer lost: rows of which the first is found
 * under its id count as sent. Gives that one; null after a plain success.
 * Told of a failure, the sender would send the same once more, under a new id.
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
