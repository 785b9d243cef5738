import { toDbId } from '@/core/ids/dbIds';
import { RestRequestError } from '@/core/rest/restErrors';
import type { RestSession } from '@/core/rest/restRequest';
import { deleteById } from '@/core/rest/writeRows';
import { selectRowById } from '@/persistence/coach/tableReads';

const DECIDED = 'Заявка уже решена';

/** A row that the coach has decided is hidden from the deletion, which then succeeds without deleting anything. */
export async function deleteUndecidedRow(table: string, id: string, session: RestSession): Promise<void> {
  await deleteById(table, toDbId(id), session);
  if (await selectRowById(table, id, session)) throw new RestRequestError(DECIDED, 400);
}

export function isAlreadyDecided(error: unknown): boolean {
  return error instanceof RestRequestError && error.message === DECIDED;
}
