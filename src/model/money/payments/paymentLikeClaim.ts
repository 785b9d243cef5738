import type { Payment, PaymentClaim } from '@/model/records/payment';
import { paymentIdForClaim } from './paymentClaims';
import { confirmedPaymentsOfClient } from './paymentSums';

/** The coach may have entered the money himself before he saw the claim, and would count it twice by confirming. */
export function paymentLikeClaim(
  claim: Pick<PaymentClaim, 'id' | 'clientId' | 'amount' | 'paidOn'>,
  payments: readonly Payment[],
): Payment | undefined {
  return confirmedPaymentsOfClient(payments, claim.clientId).find(
    ({ id, kind, amount, paidAt }) =>
      kind === 'payment' && amount === claim.amount && paidAt >= claim.paidOn && id !== paymentIdForClaim(claim.id),
  );
}
