import type { BookingRequest, BookingStatus } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import { isSameTime } from '@/model/sessions/sessionOrder';
import { updateEach } from '@/model/slices/listEdits';
import { mergeByStatus } from '@/model/slices/mergeByStatus';

/** How far a request has come. A status never gives way to a lower one. */
const BOOKING_STATUS_RANK: Readonly<Record<BookingStatus, number>> = {
  pending: 0,
  countered: 1,
  accepted: 2,
  confirmed: 3,
  declined: 3,
  withdrawn: 3,
};

type WithStatus = Pick<BookingRequest, 'status'>;
type When = Pick<Session, 'date' | 'time'>;

export function isBookingRequestOpen(request: WithStatus): boolean {
  return request.status === 'countered' || isBookingRequestAwaiting(request);
}

/** It is the coach's turn; a countered request waits for the client. */
export function isBookingRequestAwaiting({ status }: WithStatus): boolean {
  return status === 'pending' || status === 'accepted';
}

/** Once the client has agreed to the coach's time, the request is on its way into the schedule. */
export function canWithdrawBookingRequest({ status }: WithStatus): boolean {
  return status === 'pending' || status === 'countered';
}

/** The other time that the coach proposed. */
export function offeredRequestTime({ counterDate, counterTime }: BookingRequest): When | null {
  return counterDate && counterTime ? { date: counterDate, time: counterTime } : null;
}

/** The hour that he keeps for the client, who may still agree to it or has agreed. */
export function promisedTime(request: BookingRequest): When | null {
  return request.status === 'countered' || request.status === 'accepted' ? offeredRequestTime(request) : null;
}

/** The coach's offer once the client has agreed to it, else the time that was asked for. A cancellation has none. */
export function agreedRequestTime(request: BookingRequest): When | null {
  const { status, date, time } = request;
  const offer = status === 'accepted' || status === 'confirmed' ? offeredRequestTime(request) : null;
  return offer ?? (date && time ? { date, time } : null);
}

/** The last one that was named, by whichever of the two. A cancellation has none. */
export function lastNamedTime(request: BookingRequest): When | null {
  return promisedTime(request) ?? agreedRequestTime(request);
}

/** Whoever cancels or deletes these sessions grants their clients' wish to cancel them. The server does the same. */
export function withCancellationsGranted(
  requests: readonly BookingRequest[],
  sessionIds: ReadonlySet<string | null>,
): readonly BookingRequest[] {
  return updateEach(requests, (request) =>
    request.kind === 'cancel' && request.status === 'pending' && sessionIds.has(request.targetSessionId)
      ? { ...request, status: 'confirmed' }
      : request,
  );
}

/** Whoever moves a session to where its client has asked, or agreed to have it, grants that wish. So does the server. */
export function withMoveGranted(requests: readonly BookingRequest[], session: Session): readonly BookingRequest[] {
  return updateEach(requests, (request) => {
    const when = agreedRequestTime(request);
    const isGranted =
      request.kind === 'reschedule' &&
      isBookingRequestAwaiting(request) &&
      request.targetSessionId === session.id &&
      request.clientId === session.clientId;
    return isGranted && when && isSameTime(when, session) ? { ...request, status: 'confirmed' } : request;
  });
}

/** Whoever gets a session from the coach has not agreed that somebody joins it. The server does the same. */
export function withoutConsentTo(requests: readonly BookingRequest[], sessionId: string): readonly BookingRequest[] {
  return updateEach(requests, (request) =>
    request.sharedWithSessionId === sessionId ? { ...request, sharedWithSessionId: '' } : request,
  );
}

export function mergeBookingRequestLists(
  current: readonly BookingRequest[],
  incoming: readonly BookingRequest[],
): readonly BookingRequest[] {
  return mergeByStatus(current, incoming, BOOKING_STATUS_RANK);
}
