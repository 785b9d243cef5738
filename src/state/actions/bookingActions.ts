import { nowInstant } from '@/core/dates/instant';
import type { AppState } from '@/model/records/appState';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { sessionFromBookingRequest } from '@/model/schedule/booking/requestSession';
import { isBookingRequestAwaiting } from '@/model/schedule/booking/requestStatus';
import { findById } from '@/model/slices/listEdits';
import type { AppAction } from '@/state/appReducer';
import { type ActionContext, refreshWith } from './actionContext';
import { addPairMirror, updatePairPartner } from './sessionActions';

export function bookingActions(context: ActionContext) {
  const { dispatch, getState, confirmationsInFlight } = context;
  const { bookings } = context.dataStore;
  const find = (requestId: string) => findById(getState().bookingRequests, requestId);

  return {
    async confirmBookingRequest(requestId: string): Promise<void> {
      const request = find(requestId);
      if (request && isBookingRequestAwaiting(request)) await confirmBooking(context, request);
    },

    async declineBookingRequest(requestId: string): Promise<void> {
      const request = find(requestId);
      const resolvedAt = nowInstant();
      const decline = () => bookings?.decline(requestId, resolvedAt);
      if (request && (await confirmBookingOnce(confirmationsInFlight, request, decline))) {
        dispatch({ type: 'DECLINE_BOOKING_REQUEST', payload: { requestId, resolvedAt } });
      }
    },

    async counterBookingRequest(requestId: string, counterDate: LocalDate, counterTime: TimeOfDay): Promise<void> {
      if (find(requestId)?.status !== 'pending') return;
      await bookings?.counter(requestId, counterDate, counterTime);
      dispatch({ type: 'COUNTER_BOOKING_REQUEST', payload: { requestId, counterDate, counterTime } });
    },

    refreshBookingRequests: refreshWith(context, bookings, (payload) => ({ type: 'MERGE_BOOKING_REQUESTS', payload })),
  };
}

/** Does nothing when the request's session is gone or no longer planned. */
export async function confirmBooking(context: ActionContext, request: BookingRequest): Promise<void> {
  const { dispatch, getState, dataStore, confirmationsInFlight } = context;
  const session = sessionFromBookingRequest(request, getState());
  if (!session) return;
  const resolvedAt = nowInstant();
  const confirm = () => dataStore.bookings?.confirm(request.id, session, resolvedAt);
  if (!(await confirmBookingOnce(confirmationsInFlight, request, confirm))) return;

  const state = getState();
  // A refresh may have brought the confirmed request first; no refresh brings its session.
  const overtaken = findById(state.bookingRequests, request.id)?.status === 'confirmed';
  const own: AppAction = overtaken
    ? { type: findById(state.sessions, session.id) ? 'UPDATE_SESSION' : 'ADD_SESSION', payload: session }
    : { type: 'CONFIRM_BOOKING_REQUEST', payload: { requestId: request.id, session, resolvedAt } };
  dispatch(own, ...applyBookingRequestToSessions(request, session, state));
}

/** The partner's session follows; `state` is the document before the confirmation. */
function applyBookingRequestToSessions({ kind }: BookingRequest, session: Session, state: AppState): AppAction[] {
  return kind === 'book' ? addPairMirror(session, state) : updatePairPartner(session, state);
}

/** An accepted request is also confirmed without the coach, at the start: only one of the two calls may run. */
async function confirmBookingOnce(
  inFlight: Set<string>,
  { id, status }: BookingRequest,
  call: () => Promise<void> | undefined,
): Promise<boolean> {
  if (status === 'accepted') {
    if (inFlight.has(id)) return false;
    inFlight.add(id);
  }
  try {
    await call();
    return true;
  } catch (error) {
    inFlight.delete(id);
    throw error;
  }
}
