import { lazyWithReloadGuard } from '@/core/config/staleBuildGuard';
import { nowInstant } from '@/core/dates/instant';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { isBookingRequestAwaiting } from '@/model/schedule/booking/requestStatus';
import { findById } from '@/model/slices/listEdits';
import { type ActionContext, refreshWith } from './actionContext';
import { decideOnce } from './decideOnce';

/** It has to know the whole calendar, and a confirmation needs the server anyway. */
export const loadBookingAnswers = lazyWithReloadGuard(() => import('./bookingAnswers'));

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
      const { confirmBookings } = await loadBookingAnswers();
      const impossible = await confirmBookings(context, requests);
      if (impossible.length > 0 && impossible.length < requests.length) await declineBookingRequest(...impossible);
    },

    declineBookingRequest,

    async counterBookingRequest(requestId: string, counterDate: LocalDate, counterTime: TimeOfDay): Promise<void> {
      if (find(requestId)?.status !== 'pending') return;
      await bookings?.counter(requestId, counterDate, counterTime);
      dispatch({ type: 'COUNTER_BOOKING_REQUEST', payload: { requestId, counterDate, counterTime } });
    },

    async refreshBookingRequests(): Promise<void> {
      await refresh();
      const answered = [...unansweredBookings.values()].filter((it) => find(it.requestId)?.status === 'confirmed');
      if (answered.length === 0) return;
      const { takeOver } = await loadBookingAnswers();
      for (const booking of answered) takeOver(context, booking);
    },
  };
}
