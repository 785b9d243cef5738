/** What only the operator may ask: the server refuses anybody else. */
import { parseClientInfo } from '@/core/config/clientInfo';
import { textOrNull } from '@/core/narrow';
import { callRpc, type RestSession } from '@/core/rest/restRequest';
import type { AdminClient, AdminCoach, AdminLogEntry } from '@/model/admin/adminJournal';
import { parseUserCounts, parseUserGrowthRows, type UserCounts, type UserGrowthRow } from '@/model/admin/userAnswers';
import { asRows, asText, numberOrNull } from '@/persistence/rows/columns';
import { CHANGE_LOG_PAGE_SIZE, fromChangeLogRow } from './changeLog';

/** Null for an answer that makes no sense. */
export async function fetchUserCounts(session: RestSession): Promise<UserCounts | null> {
  return parseUserCounts(await callRpc('admin_user_counts', {}, session));
}

/**
 * The raw answer goes straight to the parser, which also decides about null; the lists below go
 * through `asRows` instead.
 */
export async function fetchUserGrowth(session: RestSession): Promise<readonly UserGrowthRow[] | null> {
  return parseUserGrowthRows(await callRpc('admin_user_growth', {}, session));
}

export async function listAdminCoaches(session: RestSession): Promise<AdminCoach[]> {
  // A blank e-mail, name or date becomes null, so the screen has one "nothing" to test for. A
  // missing row count reads as 0.
  return asRows(await callRpc('admin_coaches', {}, session)).map((row) => ({
    id: asText(row['coach_id']),
    email: filledText(row['coach_email']),
    name: filledText(row['coach_name']),
    logRows: numberOrNull(row['log_rows']) ?? 0,
    lastChange: filledText(row['last_change']),
  }));
}

export async function listAdminCoachClients(coachId: string, session: RestSession): Promise<AdminClient[]> {
  // A card without a name or status still gets a row: it shows under a placeholder name and counts
  // as active.
  return asRows(await callRpc('admin_coach_clients', { p_coach: coachId }, session)).map((row) => ({
    id: asText(row['client_id']),
    name: filledText(row['client_name']) ?? 'Без имени',
    status: filledText(row['client_status']) ?? 'active',
  }));
}

/** One page, newest first; without a client, of all the coach's clients. */
export async function listAdminChangeLog(
  coachId: string,
  clientId: string | null,
  beforeId: string | null,
  session: RestSession,
): Promise<AdminLogEntry[]> {
  // A null `p_client` stands for all clients of the coach, a null `p_before` for the latest page.
  const args = {
    p_coach: coachId,
    p_client: clientId,
    p_before: numberOrNull(beforeId),
    p_limit: CHANGE_LOG_PAGE_SIZE,
  };
  // With null for the own device, `thisDevice` is null in each entry: the operator's device has no
  // part in a coach's log. The raw `app` text is parsed a second time here, for the operator to
  // see the application itself.
  return asRows(await callRpc('admin_change_log', args, session)).map((row) => ({
    ...fromChangeLogRow(row, null),
    clientId: filledText(row['client_id']),
    clientName: filledText(row['client_name']),
    app: parseClientInfo(textOrNull(row['app'])),
  }));
}

/**
 * Trims, and gives null for what is then empty: '  Анна ' gives 'Анна', '   ' gives null. It takes
 * `||`, since `??` would let the empty string through.
 */
function filledText(value: unknown): string | null {
  return textOrNull(value)?.trim() || null;
}
