/** What the coach changes on a card outside his save: health notes, the marks that the client leaves, and a merge. */

import type { AuthSessionRef } from '@/core/auth/authSession';
import type { Patch } from '@/core/fields';
import { toDbId } from '@/core/ids/dbIds';
import { eqFilter } from '@/core/rest/filters';
import type { RestSession } from '@/core/rest/restRequest';
import { callRpcVoid } from '@/core/rest/restRequest';
import { patchWhere } from '@/core/rest/writeRows';
import type { ClientSwitches } from '@/model/records/client';
import type { Instant, LocalDate } from '@/model/records/values';
import { fromClientRow } from '@/persistence/rows/clientRows';
import { toSwitchColumns } from '@/persistence/rows/clientSwitches';
import { asId, asText } from '@/persistence/rows/columns';
import { writeHealthNotes } from './healthNotesWrite';
import { coachLoader, selectCoachRows, selectRowById } from './tableReads';

export function saveClientHealthNotes(
  clientId: string,
  text: string | null,
  seen: string | null,
  session: RestSession,
): Promise<void> {
  const args = { p_client: toDbId(clientId), p_text: text ?? '', p_seen: seen };
  return writeHealthNotes('set_client_health_notes', args, session, () => selectRowById('clients', clientId, session));
}

export function clearHealthNotesChangedMark(clientId: string, seen: Instant, session: RestSession): Promise<void> {
  return clearMark(clientId, 'health_notes_client_changed_at', seen, session);
}

/** Asked as a load asks for the cards: a poll then fetches nothing while no card has changed. */
export const listCards = coachLoader('clients', 'order=id.asc', fromClientRow);

export function clearClientJoinedMark(clientId: string, seen: Instant, session: RestSession): Promise<void> {
  return clearMark(clientId, 'client_joined_at', seen, session);
}

export function clearClientLeftMark(clientId: string, seen: Instant, session: RestSession): Promise<void> {
  return clearMark(clientId, 'client_left_at', seen, session);
}

export function rpcMergeClients(
  keepId: string,
  mergeId: string,
  session: RestSession,
  switches: Patch<ClientSwitches> = {},
): Promise<void> {
  const args = { p_keep: toDbId(keepId), p_merge: toDbId(mergeId), p_switches: toSwitchColumns(switches) };
  return callRpcVoid('merge_clients', args, session);
}

/** The user id of every client who has an account, by the id of his card. */
export async function loadClientUserIds(auth: AuthSessionRef, coachId: string): Promise<Map<string, string>> {
  const rows = await selectCoachRows(
    'client_accounts',
    coachId,
    'status=eq.active&select=client_id,user_id',
    auth.current,
  );
  return new Map(rows.map((row) => [asId('c', row['client_id']), asText(row['user_id'])]));
}

/** The day on which the client moved to another coach, when he did. */
export async function loadClientLeftDate(auth: AuthSessionRef, clientId: string): Promise<LocalDate | null> {
  const query = `${eqFilter('client_id', toDbId(clientId))}&reason=eq.switched&select=client_id,ended_at`;
  const [row] = await selectCoachRows('client_past_links', auth.current.userId, query, auth.current);
  return row ? asText(row['ended_at']).slice(0, 10) : null;
}

/**
 * A mark set after the coach looked stays. The instant goes back as the very text that was read: through a date
 * object it would lose its microseconds and match nothing, and an unencoded "+" would arrive as a blank.
 */
function clearMark(clientId: string, column: string, seen: Instant, session: RestSession) {
  const filter = `${eqFilter('id', toDbId(clientId))}&${column}=lte.${encodeURIComponent(seen)}`;
  return patchWhere('clients', filter, { [column]: null }, session);
}
