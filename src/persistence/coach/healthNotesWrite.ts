import { isRefusal } from '@/core/rest/restErrors';
import { callRpcVoid, type RestSession } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { HealthNotesChangedError } from '@/model/clients/healthNotes';
import { asText } from '@/persistence/rows/columns';

/** When the server refuses to replace a text that the writer has not seen, the error brings that text. */
export async function writeHealthNotes(
  procedure: 'set_my_health_notes' | 'set_client_health_notes',
  args: object,
  session: RestSession,
  readCard: () => Promise<Row | null | undefined>,
): Promise<void> {
  try {
    await callRpcVoid(procedure, args, session);
  } catch (error) {
    if (!isRefusal(error) || !String(error).includes('notes_changed')) throw error;
    throw new HealthNotesChangedError(asText((await readCard())?.['health_notes']));
  }
}
