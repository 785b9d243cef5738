/** The busy times of which a client wants to hear when they become free. The bot tells him, once. */
import { toDbId } from '@/core/ids/dbIds';
import type { RestSession } from '@/core/rest/restRequest';
import { selectAll } from '@/core/rest/selectAll';
import { deleteById, insertRows } from '@/core/rest/writeRows';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { asText } from '@/persistence/rows/columns';

const TABLE = 'client_slot_watches';

interface SlotWatch {
  /** A bare uuid. */
  readonly id: string;
  readonly date: LocalDate;
  readonly startTime: TimeOfDay;
}

/** Without those of which he has been told. */
export async function listSlotWatches(session: RestSession): Promise<readonly SlotWatch[]> {
  const rows = await selectAll(TABLE, 'select=id,slot_date,start_time&notified_at=is.null', session);
  return rows.map((row) => ({
    id: asText(row['id']),
    date: asText(row['slot_date']),
    startTime: asText(row['start_time']),
  }));
}

export function insertSlotWatch(
  { id, date, startTime, endTime }: SlotWatch & { readonly endTime: TimeOfDay },
  { coachId, clientId }: { readonly coachId: string; readonly clientId: string },
  session: RestSession,
): Promise<void> {
  const owner = { coach_id: coachId, client_id: toDbId(clientId) };
  return insertRows(TABLE, [{ id, ...owner, slot_date: date, start_time: startTime, end_time: endTime }], session);
}

export function deleteSlotWatch(id: string, session: RestSession): Promise<void> {
  return deleteById(TABLE, id, session);
}
