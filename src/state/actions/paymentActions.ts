/*
 * Turns payment edits, refunds, the month goal and decisions on payment claims into dispatched
 * actions. A decision on a claim goes to the claim store first, if there is one, and reaches the
 * state only after that call succeeds. Confirming and refreshing share a set of claim ids: a
 * confirmation that throws leaves its id there, and a later refresh that finds the claim confirmed
 * runs the confirmation again to obtain the payment.
 */
import { nowInstant } from '@/core/dates/instant';
import { todayLocalDate } from '@/core/dates/localDate';
import { type RefundOffer, refundPayments } from '@/model/money/payments/closingPayments';
import { claimTargetContract, paymentFromClaim } from '@/model/money/payments/paymentClaims';
import type { Contract } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { Money, Month } from '@/model/records/values';
import { findById } from '@/model/slices/listEdits';
import type { ActionContext } from './actionContext';

export function paymentActions(context: ActionContext) {
  const { dispatch, getState } = context;
  const { paymentClaims } = context.dataStore;
  /** The claims whose confirmation was sent and has brought no payment back. */
  const unanswered = new Set<string>();

  async function confirmPaymentClaim(claimId: string): Promise<void> {
    const state = getState();
    const claim = findById(state.paymentClaims, claimId);
    // A claim already confirmed must pass, or the repeat started by refreshPaymentClaims would
    // stop here.
    if (!claim || claim.status === 'rejected') return;
    const contractId = claimTargetContract(claim.clientId, state.activeContracts, state.payments);
    unanswered.add(claimId);
    const stored = await paymentClaims?.confirm(claimId, contractId);
    // Reached only when the call did not throw. After a failure the id stays in the set, which is
    // what the refresh looks for.
    unanswered.delete(claimId);
    const resolvedAt = nowInstant();
    // Without a claim store, or when it returns no payment, the payment is built from the claim
    // itself.
    const payment = stored ?? paymentFromClaim(claim, contractId, resolvedAt);
    dispatch({ type: 'CONFIRM_PAYMENT_CLAIM', payload: { claimId, payment, resolvedAt } });
  }

  return {
    addPayment: (payment: Payment) => dispatch({ type: 'ADD_PAYMENT', payload: payment }),
    updatePayment: (payment: Payment) => dispatch({ type: 'UPDATE_PAYMENT', payload: payment }),
    deletePayment: (id: string) => dispatch({ type: 'DELETE_PAYMENT', payload: { id } }),

    /** Gives back what was paid for sessions that will not be held. The package itself stays as it is. */
    refundContract(contract: Contract, offer: RefundOffer): void {
      const { payments } = getState();
      const changes = refundPayments(contract, offer, payments, todayLocalDate(), nowInstant());
      // A change whose id is already among the payments updates that one; any other is added. All
      // go out in one dispatch.
      dispatch(
        ...changes.map((payment) => ({
          type: findById(payments, payment.id) ? ('UPDATE_PAYMENT' as const) : ('ADD_PAYMENT' as const),
          payload: payment,
        })),
      );
    },

    confirmPaymentClaim,

    async rejectPaymentClaim(claimId: string): Promise<void> {
      await paymentClaims?.reject(claimId);
      dispatch({ type: 'REJECT_PAYMENT_CLAIM', payload: { claimId, resolvedAt: nowInstant() } });
    },

    async refreshPaymentClaims(): Promise<void> {
      const claims = await paymentClaims?.listAll();
      if (!claims) return;
      // Merged before the loop, because confirmPaymentClaim reads the claim back from the state.
      dispatch({ type: 'MERGE_PAYMENT_CLAIMS', payload: claims });
      // Only the answer was lost. Asked again, the server gives the same payment; without it the coach would enter another.
      for (const { id, status } of claims)
        if (status === 'confirmed' && unanswered.has(id)) await confirmPaymentClaim(id);
    },

    /** Null removes the goal. */
    setCoachMonthGoal: (month: Month, amount: Money | null) =>
      dispatch({ type: 'SET_COACH_MONTH_GOAL', payload: { month, amount, updatedAt: nowInstant() } }),
  };
}
