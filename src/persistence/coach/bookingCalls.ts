/** Booking requests: the lists, and the coach's three answers. */

import { toDbId, toDbIds } from '@/core/ids/dbIds';
import { inFilter } from '@/core/rest/filters';
import { isRefusal } from '@/core/rest/restErrors';
import { callRpcVoid, type RestSession } from '@/core/rest/restRequest';
import { type Row, selectAll } from '@/core/rest/selectAll';
import { patchById, patchWhere } from '@/core/rest/writeRows';
import type { BookingRequest } from '@/model/records/schedule';
import type { Instant, LocalDate, TimeOfDay } from '@/model/records/values';
import { idIfAny } from '@/persistence/rows/columns';
import { fromBookingRequestRow } from '@/persistence/rows/scheduleRows';
import { toSessionRow } from '@/persistence/rows/sessionRows';
import type { ConfirmedBooking } from '@/state/dataStore';
import { clientLoader, coachLoader, selectCoachRows } from './tableReads';

/**
 * Kept as a constant tuple so that it can be spread into both loaders: client and coach then read
 * the same table, in the same order, through the same converter.
 */
const REQUESTS = ['booking_requests', 'order=created_at.desc', fromBookingRequestRow] as const;

export const listClientBookingRequests = clientLoader(...REQUESTS);

/**
 * Requests and joins are read side by side and matched in memory. If either read fails the whole
 * list fails, so a request is never shown without the session it shares merely because the joins
 * could not be read.
 */
export async function listCoachBookingRequests(coachId: string, session: RestSession): Promise<BookingRequest[]> {
  const [requests, joins] = await Promise.all([
    coachLoader(...REQUESTS)(coachId, session),
    selectCoachRows('join_requests', coachId, 'select=booking_request_id,partner_session_id,status', session),
  ]);
  // The query brings joins of every status; only the agreed ones may tie a request to a session.
  return mergeAgreedJoins(
    requests,
    joins.filter((join) => join['status'] === 'agreed'),
  );
}

/** All or none, the sessions together with the answers. The coach may have decided from a list half a minute old. */
export async function confirmBookingRequests(
  bookings: readonly ConfirmedBooking[],
  resolvedAt: Instant,
  coachId: string,
  session: RestSession,
): Promise<void> {
  // Each request travels with its own session, whose id is already chosen here. That id is what
  // lets a lost answer be checked afterwards.
  const rows = bookings.map((one) => ({ request: toDbId(one.requestId), session: toSessionRow(one.session, coachId) }));
  try {
    await callRpcVoid('confirm_bookings', { p_bookings: rows, p_at: resolvedAt }, session);
  } catch (error) {
    // A refusal is passed on at once. After any other error the stored rows decide: if they show
    // this very confirmation the call ends as a success, otherwise the first error is thrown.
    if (isRefusal(error) || !(await areConfirmed(bookings, session))) throw error;
  }
}

/** Perhaps only the answer was lost. One of them alone proves nothing: another device may have confirmed it before. */
async function areConfirmed(bookings: readonly ConfirmedBooking[], session: RestSession): Promise<boolean> {
  const ids = toDbIds(bookings.map(({ requestId }) => requestId));
  const query = `${inFilter('id', ids)}&status=eq.confirmed&select=id,session_id`;
  // A lookup that fails counts as finding nothing, so the caller gets the error of the
  // confirmation and not that of the check.
  const confirmed = await selectAll('booking_requests', query, session).catch(() => []);
  const sessionIds = new Map(confirmed.map((row) => [row['id'], row['session_id']]));
  // The session id is compared as well as the status, because another device would have confirmed
  // with a session of its own. If two requests were sent and only the first is found, the second
  // looks up undefined, which differs from its session id, and the result is false.
  return bookings.every(({ requestId, session: { id } }) => sessionIds.get(toDbId(requestId)) === toDbId(id));
}

/**
 * One patch covers the whole list, so all the requests named get the same status and the same
 * instant.
 */
export function markBookingRequestsDeclined(
  requestIds: readonly string[],
  resolvedAt: Instant,
  session: RestSession,
): Promise<void> {
  const answer = { status: 'declined', resolved_at: resolvedAt };
  return patchWhere('booking_requests', inFilter('id', toDbIds(requestIds)), answer, session);
}

export function markBookingRequestCountered(
  requestId: string,
  date: LocalDate,
  time: TimeOfDay,
  session: RestSession,
): Promise<void> {
  // The offered day and time go into columns of their own, and the patch leaves the date and time
  // that the client asked for as they were.
  const offer = { status: 'countered', counter_date: date, counter_time: time };
  return patchById('booking_requests', toDbId(requestId), offer, session);
}

/** A request that came of two clients agreeing to train together names the session that it joins. */
function mergeAgreedJoins(requests: readonly BookingRequest[], joins: readonly Row[]): BookingRequest[] {
  // Keyed by request id, so each request needs one lookup instead of a search through the joins.
  // If two agreed joins name the same request, the later one in the list wins.
  const joined = new Map(
    joins.map((join) => [idIfAny('br', join['booking_request_id']), idIfAny('se', join['partner_session_id']) ?? '']),
  );
  return requests.map((request) => {
    const sharedWithSessionId = joined.get(request.id);
    // A request without a join is returned as the same object; one with a join is copied, so the
    // list passed in stays unchanged.
    return sharedWithSessionId === undefined ? request : { ...request, sharedWithSessionId };
  });
}
