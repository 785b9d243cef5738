import { todayLocalDate } from '@/core/dates/localDate';
import { newContractEvent } from '@/model/money/contracts/contractEvents';
import { expiredPackagesToBurn, expiryBurnReason } from '@/model/money/packages/burntPackages';
import { awaitsUnclosedSession } from '@/model/money/packages/unclosedSessions';
import { findById } from '@/model/slices/listEdits';
import { type ActionContext, stampNow } from '@/state/actions/actionContext';
import { loadBookingAnswers } from '@/state/actions/bookingActions';
import { leaveExtensions } from '@/state/actions/issueContract';
import { loadTelling } from './clientNotices';

// What fell due while the coach was away. Neither is decided on an offline copy.

/** A package that was sold on one device lacks the days of a leave that was entered on another meanwhile. */
export function prolongForLeaves({ getState, dispatch }: ActionContext): void {
  const state = getState();
  dispatch(...leaveExtensions(state.activeContracts, state, stampNow()));
}

export function completeExpiredPackages({ getState, dispatch }: ActionContext): void {
  const state = getState();
  const { activeContracts, regulation, clientPolicyOverrides } = state;
  const stamp = stampNow();
  for (const expired of expiredPackagesToBurn(activeContracts, regulation, clientPolicyOverrides, todayLocalDate())) {
    const { contractId } = expired;
    if (awaitsUnclosedSession(expired, state)) continue;
    const details = { completionReason: 'expired', reason: expiryBurnReason(expired) } as const;
    const event = newContractEvent(contractId, 'contract_completed', stamp, details);
    dispatch({ type: 'COMPLETE_CONTRACT_EXPIRED', payload: { contractId, event } });
  }
}

/** The client has agreed to the coach's own offer, so nobody has to decide any more while its hour is free. */
export async function confirmAcceptedRequests(context: ActionContext, isOpen: () => boolean): Promise<void> {
  const { getState } = context;
  const accepted = getState().bookingRequests.filter(({ status }) => status === 'accepted');
  // What can't be confirmed now stays in the coach's list, where he can do it by hand.
  const answers = accepted.length > 0 ? await loadBookingAnswers().catch(() => undefined) : undefined;
  for (const { id } of answers ? accepted : []) {
    if (!isOpen()) return;
    const { bookingRequests, clients } = getState();
    const request = findById(bookingRequests, id);
    if (request?.status !== 'accepted' || findById(clients, request.clientId)?.status === 'deleted') continue;
    if (answers?.isOfferStillFree(request, getState())) {
      await answers.confirmBookings(context, [request]).catch(() => {});
    }
  }
}

/** Somebody may be waiting for an hour that a client has given up by changing coach. Each is told only once. */
export async function offerFreedHours({ getState, dataStore }: ActionContext): Promise<void> {
  if (!getState().clients.some(({ clientLeftAt }) => clientLeftAt)) return;
  const telling = await loadTelling().catch(() => null);
  telling?.offerHoursOfLeavers(getState(), todayLocalDate(), dataStore);
}
