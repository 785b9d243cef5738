import { wholeRubles } from '@/model/money/amounts';
import type { Contract } from '@/model/records/contract';
import type { Payment, PaymentClaim } from '@/model/records/payment';
import { paymentIdForClaim } from './paymentClaims';
import { confirmedPaymentsOfClient } from './paymentSums';

/**
 * The coach may have entered the money himself before he saw the claim, and would count it twice by confirming. With a
 * new package he enters what is left to pay, while the client may have paid, and reports, its whole price.
 */
export function paymentLikeClaim(
  claim: Pick<PaymentClaim, 'id' | 'clientId' | 'amount' | 'paidOn'>,
  payments: readonly Payment[],
  contracts: readonly Contract[],
): Payment | undefined {
  const claimed = wholeRubles(claim.amount);
  const isForPackageAtThatPrice = ({ contractId, createdAt }: Payment) =>
    contracts.some((it) => it.id === contractId && it.createdAt === createdAt && it.priceSnapshot === claimed);
  return confirmedPaymentsOfClient(payments, claim.clientId).find(
    (payment) =>
      payment.kind === 'payment' &&
      payment.paidAt >= claim.paidOn &&
      payment.id !== paymentIdForClaim(claim.id) &&
      (wholeRubles(payment.amount) === claimed || isForPackageAtThatPrice(payment)),
  );
}
