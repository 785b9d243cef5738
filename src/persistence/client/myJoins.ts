/** Training together: the client's own requests to join somebody, and the requests of others to join him. */
import { isKeyOf, isOneOf, textOrNull } from '@/core/narrow';
import { callRpc, callRpcVoid, type RestSession } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import {
  JOIN_STATUS_LABELS,
  type JoinableSlot,
  type JoinInvite,
  type JoinRequest,
} from '@/model/schedule/booking/joinRequests';
import { asNumber, asText } from '@/persistence/rows/columns';
import { procedureRows } from './procedureRows';

/** `closed`: somebody else has answered first, or the session has changed. */
export type JoinInviteOutcome = 'agreed' | 'declined' | 'closed';

/** Both dates are included. */
export async function listJoinableSlots(from: LocalDate, to: LocalDate, session: RestSession): Promise<JoinableSlot[]> {
  return (await procedureRows('list_joinable_slots', session, { p_from: from, p_to: to })).map(fromSlotRow);
}

export async function listMyJoinRequests(session: RestSession): Promise<JoinRequest[]> {
  // A status without a label in `JOIN_STATUS_LABELS` is shown as `failed`, so a new status on the
  // server needs a label here first. An empty agreed time becomes null, like an absent one.
  return (await procedureRows('my_join_requests', session)).map(({ status, ...row }) => ({
    id: asText(row['id']),
    date: asText(row['slot_date']),
    from: asText(row['window_start']),
    to: asText(row['window_end']),
    status: isKeyOf(JOIN_STATUS_LABELS, status) ? status : 'failed',
    agreedTime: textOrNull(row['agreed_time']) || null,
  }));
}

/** Gives the id of the new request. */
export async function createJoinRequest(
  date: LocalDate,
  from: TimeOfDay,
  to: TimeOfDay,
  session: RestSession,
): Promise<string> {
  // The id is kept as the server's own text, and `withdrawJoinRequest` sends it back unchanged.
  // The ids in this module therefore do not go through `toDbId`, as those of booking requests do.
  return asText(await callRpc('join_request_create', { p_date: date, p_start: from, p_end: to }, session));
}

export function withdrawJoinRequest(id: string, session: RestSession): Promise<void> {
  return callRpcVoid('join_request_withdraw', { p_request: id }, session);
}

export async function listMyJoinInvites(session: RestSession): Promise<JoinInvite[]> {
  return (await procedureRows('my_join_invites', session)).map(fromInviteRow);
}

/** The questions that were taken back after he had seen them. */
export async function listMyJoinWithdrawn(session: RestSession): Promise<JoinInvite[]> {
  return (await procedureRows('my_join_withdrawn', session)).map(fromInviteRow);
}

/**
 * A call that fails rejects; it is not reported as `closed`.
 */
export async function answerJoinInvite(id: string, yes: boolean, session: RestSession): Promise<JoinInviteOutcome> {
  const outcome = await callRpc('join_invite_answer', { p_invite: id, p_yes: yes }, session);
  // Only the two expected words pass. Null or any other answer counts as `closed`, so the caller
  // always gets one of the three outcomes.
  return isOneOf(['agreed', 'declined'], outcome) ? outcome : 'closed';
}

/**
 * Takes the invite's id, as `fromInviteRow` has read it, without conversion.
 */
export function markJoinWithdrawnSeen(id: string, session: RestSession): Promise<void> {
  return callRpcVoid('join_withdrawn_seen', { p_invite: id }, session);
}

/**
 * Also supplies the date and time of an invite, so the two kinds of row must keep the same column
 * names for them.
 */
function fromSlotRow(row: Row): JoinableSlot {
  return { date: asText(row['slot_date']), time: asText(row['start_time']) };
}

/**
 * A name that is blank after trimming becomes null, so the screen can tell that there is none. A
 * duration that reads as 0 becomes one hour, while 1.5 stays 1.5.
 */
function fromInviteRow(row: Row): JoinInvite {
  return {
    ...fromSlotRow(row),
    id: asText(row['id']),
    requesterName: textOrNull(row['requester_name'])?.trim() || null,
    hours: asNumber(row['duration_hours']) || 1,
  };
}
