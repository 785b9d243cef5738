/*
 * Looks up, for each granted answer, the record that it leads to in the same state: a session for
 * a booking, a payment for a claim, a contract for a package, a client for a friend. The ids of
 * the answers without one come back in a single set, whatever their kind.
 */
import { paymentIdForClaim } from '@/model/money/payments/paymentClaims';
import type { AppState } from '@/model/records/appState';
import type { BookingRequest } from '@/model/records/schedule';
import { sessionFromBookingRequest, sessionIdFromRequestId } from '@/model/schedule/booking/requestSession';
import { isSameTime } from '@/model/sessions/sessionOrder';
import { byId } from '@/model/slices/sliceIndex';

/**
 * The requests, claims and purchases that the coach has granted while the document lacks what came of it: another
 * device has answered them, or the coach has deleted or changed that since.
 */
export function missingOutcomes(state: AppState): ReadonlySet<string> {
  const { bookingRequests, paymentClaims, packagePurchases, friendRequests } = state;
  const [payments, contracts, clients] = [byId(state.payments), byId(state.activeContracts), byId(state.clients)];
  const missing = [
    ...bookingRequests.filter((it) => it.status === 'confirmed' && !isBooked(it, state)),
    ...paymentClaims.filter(({ id, status }) => status === 'confirmed' && !payments.has(paymentIdForClaim(id))),
    ...packagePurchases.filter(({ status, contractId }) => status === 'confirmed' && !contracts.has(contractId ?? '')),
    ...friendRequests.filter(({ status, clientId }) => status === 'accepted' && !clients.has(clientId ?? '')),
  ];
  return new Set(missing.map(({ id }) => id));
}

function isBooked(request: BookingRequest, state: AppState): boolean {
  const sessions = byId(state.sessions);
  // A new booking only needs its session to exist; a later change of its time or status does not
  // make it missing.
  if (request.kind === 'book') return sessions.has(request.sessionId ?? sessionIdFromRequestId(request.id));
  const due = sessionFromBookingRequest(request, state);
  const stored = due && sessions.get(due.id);
  // When no session can be worked out, or none is stored under its id, the request counts as
  // carried out. Otherwise both status and time must agree.
  return !stored || (stored.status === due.status && isSameTime(stored, due));
}
