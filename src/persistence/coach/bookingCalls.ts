/** Booking requests: the lists, and the coach's three answers. */

import { toDbId } from '@/core/ids/dbIds';
import { isRefusal, RestRequestError } from '@/core/rest/restErrors';
import type { RestSession } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { deleteById, patchById, upsertRows } from '@/core/rest/writeRows';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { Instant, LocalDate, TimeOfDay } from '@/model/records/values';
import { isRequestDecidedOtherwise } from '@/model/schedule/booking/requestStatus';
import { idIfAny } from '@/persistence/rows/columns';
import { fromBookingRequestRow } from '@/persistence/rows/scheduleRows';
import { toSessionRow } from '@/persistence/rows/sessionRows';
import { clientLoader, coachLoader, selectCoachRows, selectRowById } from './tableReads';

const REQUESTS = ['booking_requests', 'order=created_at.desc', fromBookingRequestRow] as const;

export const listClientBookingRequests = clientLoader(...REQUESTS);

export async function listCoachBookingRequests(coachId: string, session: RestSession): Promise<BookingRequest[]> {
  const [requests, joins] = await Promise.all([
    coachLoader(...REQUESTS)(coachId, session),
    selectCoachRows('join_requests', coachId, 'select=booking_request_id,partner_session_id,status', session),
  ]);
  return mergeAgreedJoins(
    requests,
    joins.filter((join) => join['status'] === 'agreed'),
  );
}

/**
 * Writes the session that the request makes or changes, then marks the request. The coach decides from a list that
 * may be half a minute old: a request that was settled meanwhile fails, and the schedule stays as it was.
 */
export async function confirmBookingRequest(
  requestId: string,
  booked: Session,
  resolvedAt: Instant,
  coachId: string,
  session: RestSession,
): Promise<void> {
  const [request, before] = await Promise.all([
    findRequest(requestId, session),
    selectRowById('sessions', booked.id, session),
  ]);
  if (!request || !isConfirmable(request, booked.id)) throw new RestRequestError('Заявка уже решена', 400);

  await upsertRows('sessions', [toSessionRow(booked, coachId)], session);
  try {
    await markBookingRequestConfirmed(requestId, booked.id, resolvedAt, session);
  } catch (error) {
    // Perhaps only the answer was lost. While that can't be told, the session stays: confirming again is harmless.
    const now = await findRequest(requestId, session).catch(() => null);
    if (now?.status === 'confirmed' && now.sessionId === booked.id) return;
    if (isRefusal(error) || (now && !isConfirmable(now, booked.id))) await putSessionBack(booked.id, before, session);
    throw error;
  }
}

export function markBookingRequestDeclined(
  requestId: string,
  resolvedAt: Instant,
  session: RestSession,
): Promise<void> {
  return patchById('booking_requests', toDbId(requestId), { status: 'declined', resolved_at: resolvedAt }, session);
}

export function markBookingRequestCountered(
  requestId: string,
  date: LocalDate,
  time: TimeOfDay,
  session: RestSession,
): Promise<void> {
  const offer = { status: 'countered', counter_date: date, counter_time: time };
  return patchById('booking_requests', toDbId(requestId), offer, session);
}

function markBookingRequestConfirmed(requestId: string, sessionId: string, resolvedAt: Instant, session: RestSession) {
  const answer = { status: 'confirmed', resolved_at: resolvedAt, session_id: toDbId(sessionId) };
  return patchById('booking_requests', toDbId(requestId), answer, session);
}

async function findRequest(requestId: string, session: RestSession): Promise<BookingRequest | null> {
  const row = await selectRowById('booking_requests', requestId, session);
  return row && fromBookingRequestRow(row);
}

/** A counter-offer, made on the coach's other device, waits for the client. */
function isConfirmable(request: BookingRequest, sessionId: string): boolean {
  return request.status !== 'countered' && !isRequestDecidedOtherwise(request, sessionId);
}

function putSessionBack(sessionId: string, before: Row | null, session: RestSession): Promise<void> {
  const id = toDbId(sessionId);
  return before ? patchById('sessions', id, before, session) : deleteById('sessions', id, session);
}

/** A request that came of two clients agreeing to train together names the session that it joins. */
function mergeAgreedJoins(requests: readonly BookingRequest[], joins: readonly Row[]): BookingRequest[] {
  const joined = new Map(
    joins.map((join) => [idIfAny('br', join['booking_request_id']), idIfAny('se', join['partner_session_id'])]),
  );
  return requests.map((request) => {
    const sharedWithSessionId = joined.get(request.id);
    return sharedWithSessionId ? { ...request, sharedWithSessionId } : request;
  });
}
