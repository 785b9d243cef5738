import { sumOf } from '@/core/arithmetic';
import { roundMoney } from '@/model/money/amounts';
import type { Payment, PaymentClaim } from '@/model/records/payment';
import type { Money } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import { paymentIdForClaim } from './paymentClaims';

/** What a confirmed claim counts on the account today: the coach may correct the payment, or delete it (0). */
export function claimedPaymentAmount(claim: PaymentClaim, payments: readonly Payment[]): Money {
  const payment = byId(payments).get(paymentIdForClaim(claim.id));
  if (!payment) return 0;
  // A refund may have divided it between two packages. Its parts keep its moment.
  const parts = payments.filter(({ kind, createdAt }) => kind === payment.kind && createdAt === payment.createdAt);
  return roundMoney(sumOf(parts, ({ amount }) => amount));
}
