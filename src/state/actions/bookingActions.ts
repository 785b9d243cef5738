import { nowInstant } from '@/core/dates/instant';
import { patched } from '@/core/fields';
import { isRefusal } from '@/core/rest/restErrors';
import type { AppState } from '@/model/records/appState';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { answerToRequests } from '@/model/schedule/booking/requestAnswer';
import { sessionIdFromRequestId } from '@/model/schedule/booking/requestSession';
import { isBookingRequestAwaiting } from '@/model/schedule/booking/requestStatus';
import { findById } from '@/model/slices/listEdits';
import type { AppAction } from '@/state/appReducer';
import { type ActionContext, type Booking, refreshWith } from './actionContext';
import { addPairMirror, updatePairPartner } from './sessionActions';

export function bookingActions(context: ActionContext) {
  const { dispatch, getState, confirmationsInFlight, unansweredBookings } = context;
  const { bookings } = context.dataStore;
  const find = (requestId: string) => findById(getState().bookingRequests, requestId);

  const refresh = refreshWith(context, bookings, (payload) => ({ type: 'MERGE_BOOKING_REQUESTS', payload }));
  const findAll = (ids: readonly string[]) => ids.flatMap((id) => find(id) ?? []);

  async function declineBookingRequest(...requestIds: string[]): Promise<void> {
    const resolvedAt = nowInstant();
    const decline = () => bookings?.decline(requestIds, resolvedAt);
    if (await decideOnce(confirmationsInFlight, findAll(requestIds), decline)) {
      dispatch(
        ...requestIds.map(
          (requestId) => ({ type: 'DECLINE_BOOKING_REQUEST', payload: { requestId, resolvedAt } }) as const,
        ),
      );
    }
  }

  return {
    /**
     * Those of a series together: it is one answer. With the others are closed those at whose time the client can't
     * come; a request that is alone stays open then, for the coach never said no to it.
     */
    async confirmBookingRequest(...requestIds: string[]): Promise<void> {
      const requests = findAll(requestIds).filter(isBookingRequestAwaiting);
      const { impossible } = answerToRequests(requests, getState());
      await confirmBookings(context, requests);
      if (impossible.length > 0 && impossible.length < requests.length)
        await declineBookingRequest(...impossible.map(({ request }) => request.id));
    },

    declineBookingRequest,

    async counterBookingRequest(requestId: string, counterDate: LocalDate, counterTime: TimeOfDay): Promise<void> {
      if (find(requestId)?.status !== 'pending') return;
      await bookings?.counter(requestId, counterDate, counterTime);
      dispatch({ type: 'COUNTER_BOOKING_REQUEST', payload: { requestId, counterDate, counterTime } });
    },

    async refreshBookingRequests(): Promise<void> {
      await refresh();
      for (const [id, booking] of unansweredBookings) {
        if (find(id)?.status === 'confirmed') takeOver(context, booking);
      }
    },
  };
}

/** Leaves out those that can't be granted: their session is gone, or the client has another one then. */
export async function confirmBookings(context: ActionContext, requests: readonly BookingRequest[]): Promise<void> {
  const { getState, dataStore, confirmationsInFlight, unansweredBookings } = context;
  const resolvedAt = nowInstant();
  const { booked, standing } = answerToRequests(requests, getState());
  const granted = [...booked, ...standing];
  if (granted.length === 0) return;
  const bookings = granted.map(
    ({ request, session }): Booking => ({ requestId: request.id, kind: request.kind, session, resolvedAt }),
  );
  const confirm = () => dataStore.bookings?.confirm(bookings, resolvedAt);
  try {
    const decided = granted.map(({ request }) => request);
    if (!(await decideOnce(confirmationsInFlight, decided, confirm))) return;
  } catch (error) {
    if (!isRefusal(error)) for (const booking of bookings) unansweredBookings.set(booking.requestId, booking);
    throw error;
  }
  for (const booking of bookings) takeOver(context, booking);
}

/** The server has the session: now the document gets it too. */
function takeOver({ dispatch, getState, unansweredBookings }: ActionContext, booking: Booking): void {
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

/** An accepted request is also confirmed without the coach, at the start: only one of the two calls may run. */
async function decideOnce(
  inFlight: Set<string>,
  requests: readonly BookingRequest[],
  call: () => Promise<void> | undefined,
): Promise<boolean> {
  const accepted = requests.filter(({ status }) => status === 'accepted').map(({ id }) => id);
  if (requests.length === 0 || accepted.some((id) => inFlight.has(id))) return false;
  for (const id of accepted) inFlight.add(id);
  try {
    await call();
    return true;
  } catch (error) {
    for (const id of accepted) inFlight.delete(id);
    throw error;
  }
}
