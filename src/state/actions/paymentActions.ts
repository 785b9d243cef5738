import { nowInstant } from '@/core/dates/instant';
import { claimTargetContract, paymentFromClaim } from '@/model/money/payments/paymentClaims';
import type { Payment } from '@/model/records/payment';
import type { Money, Month } from '@/model/records/values';
import { findById } from '@/model/slices/listEdits';
import { type ActionContext, refreshWith } from './actionContext';

export function paymentActions(context: ActionContext) {
  const { dispatch, getState } = context;
  const { paymentClaims } = context.dataStore;
  return {
    addPayment: (payment: Payment) => dispatch({ type: 'ADD_PAYMENT', payload: payment }),
    updatePayment: (payment: Payment) => dispatch({ type: 'UPDATE_PAYMENT', payload: payment }),
    deletePayment: (id: string) => dispatch({ type: 'DELETE_PAYMENT', payload: { id } }),

    async confirmPaymentClaim(claimId: string): Promise<void> {
      const state = getState();
      const claim = findById(state.paymentClaims, claimId);
      if (!claim || claim.status === 'rejected') return;
      const contractId = claimTargetContract(claim.clientId, state.activeContracts, state.payments);
      const stored = await paymentClaims?.confirm(claimId, contractId);
      const resolvedAt = nowInstant();
      const payment = stored ?? paymentFromClaim(claim, contractId, resolvedAt);
      dispatch({ type: 'CONFIRM_PAYMENT_CLAIM', payload: { claimId, payment, resolvedAt } });
    },

    async rejectPaymentClaim(claimId: string): Promise<void> {
      await paymentClaims?.reject(claimId);
      dispatch({ type: 'REJECT_PAYMENT_CLAIM', payload: { claimId, resolvedAt: nowInstant() } });
    },

    refreshPaymentClaims: refreshWith(context, paymentClaims, (payload) => ({ type: 'MERGE_PAYMENT_CLAIMS', payload })),

    /** Null removes the goal. */
    setCoachMonthGoal: (month: Month, amount: Money | null) =>
      dispatch({ type: 'SET_COACH_MONTH_GOAL', payload: { month, amount, updatedAt: nowInstant() } }),
  };
}
