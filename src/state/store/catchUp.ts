import { todayLocalDate } from '@/core/dates/localDate';
import { newContractEvent } from '@/model/money/contracts/contractEvents';
import { expiredPackagesToBurn, expiryBurnReason } from '@/model/money/packages/packageExpiry';
import type { AppState } from '@/model/records/appState';
import type { BookingRequest } from '@/model/records/schedule';
import { answerToRequests } from '@/model/schedule/booking/requestAnswer';
import { timeTakenBy } from '@/model/schedule/overlaps/takenTime';
import { findById } from '@/model/slices/listEdits';
import { type ActionContext, stampNow } from '@/state/actions/actionContext';
import { confirmBookings } from '@/state/actions/bookingActions';

// What fell due while the coach was away. Neither is decided on an offline copy.

export function completeExpiredPackages({ getState, dispatch }: ActionContext): void {
  const { activeContracts, regulation, clientPolicyOverrides } = getState();
  const stamp = stampNow();
  for (const expired of expiredPackagesToBurn(activeContracts, regulation, clientPolicyOverrides, todayLocalDate())) {
    const { contractId } = expired;
    const details = { completionReason: 'expired', reason: expiryBurnReason(expired) } as const;
    const event = newContractEvent(contractId, 'contract_completed', stamp, details);
    dispatch({ type: 'COMPLETE_CONTRACT_EXPIRED', payload: { contractId, event } });
  }
}

/**
 * The client has agreed to the coach's own offer, so nobody has to decide any more, unless the hour has been taken
 * since: then the coach reads by whom before he confirms it himself.
 */
export async function confirmAcceptedRequests(context: ActionContext, isOpen: () => boolean): Promise<void> {
  for (const { id } of context.getState().bookingRequests.filter(({ status }) => status === 'accepted')) {
    if (!isOpen()) return;
    const request = findById(context.getState().bookingRequests, id);
    // One that fails stays in the coach's list, where he can confirm it by hand.
    if (request?.status === 'accepted' && isStillFree(request, context.getState())) {
      await confirmBookings(context, [request]).catch(() => {});
    }
  }
}

function isStillFree(request: BookingRequest, state: AppState): boolean {
  return answerToRequests([request], state).booked.every(({ session }) => timeTakenBy(session, state).length === 0);
}
