import { nowInstant } from '@/core/dates/instant';
import { patched } from '@/core/fields';
import { isRefusal } from '@/core/rest/restErrors';
import type { AppState } from '@/model/records/appState';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import { answerToRequests } from '@/model/schedule/booking/requestAnswer';
import { sessionIdFromRequestId } from '@/model/schedule/booking/requestSession';
import { timeTakenBy } from '@/model/schedule/overlaps/takenTime';
import { findById } from '@/model/slices/listEdits';
import type { AppAction } from '@/state/appReducer';
import type { ActionContext, Booking } from './actionContext';
import { decideOnce } from './decideOnce';
import { addPairMirror, updatePairPartner } from './sessionActions';

/**
 * Leaves out those that can't be granted: their session is gone, or the client has another one then. Gives the ids of
 * the latter.
 */
export async function confirmBookings(
  context: ActionContext,
  requests: readonly BookingRequest[],
): Promise<readonly string[]> {
  const { getState, dataStore, confirmationsInFlight, unansweredBookings } = context;
  const resolvedAt = nowInstant();
  const { booked, standing, impossible } = answerToRequests(requests, getState());
  const leftOut = impossible.map(({ request }) => request.id);
  const granted = [...booked, ...standing];
  if (granted.length === 0) return leftOut;
  const bookings = granted.map(
    ({ request, session }): Booking => ({ requestId: request.id, kind: request.kind, session, resolvedAt }),
  );
  const confirm = () => dataStore.bookings?.confirm(bookings, resolvedAt);
  try {
    const decided = granted.map(({ request }) => request);
    if (!(await decideOnce(confirmationsInFlight, decided, confirm))) return leftOut;
  } catch (error) {
    if (!isRefusal(error)) for (const booking of bookings) unansweredBookings.set(booking.requestId, booking);
    throw error;
  }
  for (const booking of bookings) takeOver(context, booking);
  return leftOut;
}

/** False when the hour has been taken since the coach offered it: then he reads by whom before he confirms it himself. */
export function isOfferStillFree(request: BookingRequest, state: AppState): boolean {
  return answerToRequests([request], state).booked.every(({ session }) => timeTakenBy(session, state).length === 0);
}

/** The server has the session: now the document gets it too. */
export function takeOver({ dispatch, getState, unansweredBookings }: ActionContext, booking: Booking): void {
  const { requestId, kind, resolvedAt } = booking;
  unansweredBookings.delete(requestId);
  const state = getState();
  const session = bookedSession(booking, state);
  if (!session) return;
  // A refresh may have brought the confirmed request first; no refresh brings its session.
  const request = findById(state.bookingRequests, requestId);
  const overtaken = request?.status === 'confirmed';
  const own: AppAction = overtaken
    ? { type: findById(state.sessions, session.id) ? 'UPDATE_SESSION' : 'ADD_SESSION', payload: session }
    : { type: 'CONFIRM_BOOKING_REQUEST', payload: { requestId, session, resolvedAt } };
  // The partner's session follows; `state` is the document before the confirmation. A session that stood there before
  // the request keeps the partner that it has.
  const joinsAnother = request?.sharedWithSessionId !== undefined;
  const bringsPartner = session.id === sessionIdFromRequestId(requestId) && !joinsAnother;
  const addPartner = () => (bringsPartner ? addPairMirror(session, state) : []);
  dispatch(own, ...(kind === 'book' ? addPartner() : updatePairPartner(session, state)));
}

/** Since his yes the coach may have worked on the session, or held or deleted it: then there is nothing left to move. */
function bookedSession({ kind, session }: Booking, { sessions }: AppState): Session | null {
  const { date, time, status, absenceCharged } = session;
  const stored = findById(sessions, session.id);
  if (kind === 'book') return { ...session, ...stored, date, time, status };
  return stored?.status === 'planned' ? patched(stored, { date, time, status, absenceCharged }) : null;
}
