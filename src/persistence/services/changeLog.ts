/*
 * Fetches a client's change history a page at a time and turns the server's rows into entries with
 * checked fields. Paging goes by entry id, so entries added meanwhile don't shift the next page.
 * The conversion of a row also serves the operator's log, which passes no device of its own.
 */
import { deviceIdFromClientInfo } from '@/core/config/clientInfo';
import { getDeviceId } from '@/core/config/deviceId';
import { toDbId } from '@/core/ids/dbIds';
import { isRecord, textOrNull } from '@/core/narrow';
import { callRpc, type RestSession } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { CHANGE_ACTORS, CHANGE_OPS, type ChangeLogEntry } from '@/model/records/changeLog';
import { asRows, asText, choiceIfAny, numberOrNull } from '@/persistence/rows/columns';

export const CHANGE_LOG_PAGE_SIZE = 50;

/** One page, newest first: the entries before `beforeId`, or the latest. */
export async function loadClientChangeLog(
  clientId: string,
  beforeId: string | null | undefined,
  session: RestSession,
): Promise<ChangeLogEntry[]> {
  const args = { p_client: toDbId(clientId), p_before: numberOrNull(beforeId), p_limit: CHANGE_LOG_PAGE_SIZE };
  const rows = asRows(await callRpc('client_change_log', args, session));
  const ownDeviceId = getDeviceId();
  return rows.map((row) => fromChangeLogRow(row, ownDeviceId));
}

/**
 * An operation or actor that this build doesn't know reads as 'update' or 'other', so one odd row
 * doesn't cost the whole page.
 */
export function fromChangeLogRow(row: Row, ownDeviceId: string | null): ChangeLogEntry {
  // `thisDevice` has three answers: true, false, and null when either id is missing. Unknown must
  // not read as "another device".
  const deviceId = deviceIdFromClientInfo(textOrNull(row['app']));
  return {
    id: String(row['id']),
    changedAt: asText(row['changed_at']),
    table: asText(row['table_name']),
    op: choiceIfAny(CHANGE_OPS, row['op']) ?? 'update',
    actor: choiceIfAny(CHANGE_ACTORS, row['actor']) ?? 'other',
    before: isRecord(row['row_before']) ? row['row_before'] : null,
    after: isRecord(row['row_after']) ? row['row_after'] : null,
    thisDevice: deviceId && ownDeviceId ? deviceId === ownDeviceId : null,
    userAgent: textOrNull(row['user_agent']),
  };
}
