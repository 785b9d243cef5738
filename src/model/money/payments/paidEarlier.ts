/** The price of a free block, which is what the client had paid for it before the application. */
import { nextDerivedId } from '@/core/ids/derivedIds';
import { isRefunded } from '@/model/money/balance/contractCost';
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
  // After a refund the price tells what was kept, and a payment may have been booked here from another block.
  if (isRefunded(contract, payments) || before.createdAt < contract.createdAt) return activeContracts;
  // The price did not come from a part of it: the rest is owed.
  if (before.amount < contract.priceSnapshot || (after && after.contractId !== contractId)) return activeContracts;
  const price = after ?? prices.find((it) => it.id !== id);
  return amendById(activeContracts, contractId, { priceSnapshot: price?.amount ?? 0 });
}
