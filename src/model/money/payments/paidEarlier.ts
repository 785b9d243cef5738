/** The price of a free block, which is what the client had paid for it before the application. */
import { nextDerivedId } from '@/core/ids/derivedIds';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import { amendById, findById } from '@/model/slices/listEdits';
import { ID_MASKS } from './closingPayments';

export const PAID_EARLIER = 'Оплачено до приложения';

/** The payment that gives the price is known by it, and two devices that enter the price make one payment. */
export function paidEarlierId(contractId: string): string {
  return nextDerivedId('pay', contractId, ID_MASKS.paidEarlier, new Set());
}

/**
 * The packages after a payment was corrected or, without `after`, deleted: nobody has agreed on such a price, so it
 * follows its payment. A refund only books the payment elsewhere, and changes no price.
 */
export function pricedAsPaid(
  { activeContracts, payments }: Pick<AppState, 'activeContracts' | 'payments'>,
  id: string,
  after?: Payment,
): readonly Contract[] {
  const contractId = findById(payments, id)?.contractId ?? '';
  // Older ones have an id like any other, and each of two devices may have made one.
  const prices = payments.filter(
    (it) => it.contractId === contractId && (it.note === PAID_EARLIER || it.id === paidEarlierId(contractId)),
  );
  const before = findById(prices, id);
  const contract = findById(activeContracts, contractId);
  if (!before || contract?.serviceVariantId !== null) return activeContracts;
  // A part of the price is not where it came from: the rest is owed, or a refund has divided a payment.
  if (before.amount < contract.priceSnapshot || (after && after.contractId !== contractId)) return activeContracts;
  const price = after ?? prices.find((it) => it.id !== id);
  return amendById(activeContracts, contractId, { priceSnapshot: price?.amount ?? 0 });
}
