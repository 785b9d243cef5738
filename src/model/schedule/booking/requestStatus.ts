import type { BookingRequest, BookingStatus } from '@/model/records/schedule';
import { mergeByStatus } from '@/model/slices/mergeByStatus';

/** How far a request has come. A status never gives way to a lower one. */
export const BOOKING_STATUS_RANK: Readonly<Record<BookingStatus, number>> = {
  pending: 0,
  countered: 1,
  accepted: 2,
  confirmed: 3,
  declined: 3,
  withdrawn: 3,
};

type WithStatus = Pick<BookingRequest, 'status'>;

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

export function mergeBookingRequestLists(
  current: readonly BookingRequest[],
  incoming: readonly BookingRequest[],
): readonly BookingRequest[] {
  return mergeByStatus(current, incoming, BOOKING_STATUS_RANK);
}
