/** The two ways in which money is settled without being paid: it is given back, or a debt is written off. */
import { nextDerivedId } from '@/core/ids/derivedIds';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatRubleAmount, roundMoney } from '@/model/money/amounts';
import type { MoneyBooks } from '@/model/money/balance/balanceSummary';
import { computeContractFinance, contractRefundAmount, type RefundQuote } from '@/model/money/balance/contractFinance';
import { creditedPayments } from '@/model/money/balance/creditedPayments';
import { unusedMoneyOf } from '@/model/money/balance/moneyByPackage';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { Instant, LocalDate, Money } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import { allocatePayment } from './allocatePayment';
import {
  confirmedPaymentsOfClient,
  confirmedPaymentsOfContract,
  newestPaymentsFirst,
  sumForgiven,
  sumSignedAmounts,
} from './paymentSums';

/** Of one package there are seldom more than a few of each, and their ids are counted on from here. */
export const ID_MASKS = {
  forgiven: 0x10000000,
  refund: 0x20000000,
  aheadRefund: 0x30000000,
  rest: 0x40000000,
  paidEarlier: 0x50000000,
} as const;

export interface RefundOffer extends RefundQuote {
  /** At the price of the package. */
  readonly prepaid: Money;
  /** Of `prepaid`, what was paid beyond the price of the package. No session was held for it: it goes back in full. */
  readonly ahead: Money;
  readonly received: Money;
  /** Of `paid`, the debt that was forgiven. */
  readonly forgiven: Money;
  /** The quote was higher, but a part of it is a forgiven debt. */
  readonly limitedToReceived: boolean;
}

/** A forgiven debt counts as paid for the package, but only money that came in can go back. */
export function refundOffer(
  contract: Contract,
  books: MoneyBooks & Pick<AppState, 'serviceVariants' | 'regulation'>,
): RefundOffer {
  const finance = computeContractFinance(contract, books.payments);
  const { forSessions, ahead, received } = unusedMoneyOf(contract, books);
  const quote = contractRefundAmount(
    contract,
    { ...finance, earnedBalance: forSessions, prepaidAmount: forSessions },
    books.serviceVariants,
    books.regulation.refundAtPackagePrice === true,
  );
  const due = roundMoney(quote.amount + ahead);
  const amount = Math.min(due, received);
  const credited = confirmedPaymentsOfContract(creditedPayments(contract.clientId, books), contract.id);
  return {
    ...quote,
    prepaid: roundMoney(forSessions + ahead),
    ahead,
    received,
    forgiven: Math.min(quote.paid, roundMoney(sumForgiven(credited))),
    amount,
    limitedToReceived: amount < due,
  };
}

/**
 * The refund, which goes back the way the last money came, and the payments that change their place for it: first
 * exactly that lies on the package which was paid for it, so that its refund tells what it has kept.
 */
export function refundPayments(
  contract: Contract,
  { amount, ahead, paid, singlePrice, paidUsed }: RefundOffer,
  payments: readonly Payment[],
  today: LocalDate,
  now: Instant,
): readonly Payment[] {
  const { id, clientId } = contract;
  const isMoney = ({ kind }: Payment) => kind === 'payment';
  const last =
    newestPaymentsFirst(confirmedPaymentsOfContract(payments, id)).find(isMoney) ??
    newestPaymentsFirst(confirmedPaymentsOfClient(payments, clientId)).find(isMoney);
  const fromAhead = Math.min(amount, ahead);
  const parts = [
    {
      id: closingId(id, 'refund', payments),
      contractId: id,
      amount: roundMoney(amount - fromAhead),
      note:
        singlePrice === null
          ? 'Пропорциональный возврат при расторжении'
          : `Возврат: проведено ${formatDecimalComma(paidUsed)} по разовой цене ${formatRubleAmount(singlePrice)}`,
    },
    {
      id: closingId(id, 'aheadRefund', payments),
      contractId: null,
      amount: fromAhead,
      note: 'Возврат аванса',
    },
  ];
  const refunds = parts
    .filter((part) => part.amount > 0)
    .map(
      (part): Payment => ({
        clientId,
        ...part,
        paidAt: today,
        method: last?.method ?? 'transfer',
        status: 'confirmed',
        kind: 'refund',
        createdAt: now,
      }),
    );
  return [...rebookedPayments(contract, paid, payments), ...refunds];
}

/** The payments that must lie elsewhere for `due` to lie on the package. One that does so only in part is divided. */
function rebookedPayments({ id, clientId }: Contract, due: Money, payments: readonly Payment[]): readonly Payment[] {
  const own = confirmedPaymentsOfContract(payments, id);
  const missing = roundMoney(due - sumSignedAmounts(own) - sumForgiven(own));
  // What has been refunded on another package is counted against the payments there.
  const settled = new Set(payments.filter(({ kind }) => kind === 'refund').map(({ contractId }) => contractId));
  const movable = newestPaymentsFirst(confirmedPaymentsOfClient(payments, clientId)).filter(
    ({ kind, contractId }) =>
      kind !== 'refund' &&
      (missing < 0 ? contractId === id : contractId === null || (contractId !== id && !settled.has(contractId))),
  );
  const rebooked: Payment[] = [];
  let rest = Math.abs(missing);
  for (const payment of movable.toSorted((a, b) => lastToMove(a) - lastToMove(b))) {
    const part = Math.min(rest, payment.amount);
    if (part <= 0) break;
    rest = roundMoney(rest - part);
    rebooked.push({ ...payment, amount: part, contractId: missing < 0 ? null : id });
    if (part < payment.amount) {
      rebooked.push({
        ...payment,
        id: closingId(payment.id, 'rest', payments),
        amount: roundMoney(payment.amount - part),
      });
    }
  }
  return rebooked;
}

/** Money that lies on the account moves first, a forgiven debt last. */
function lastToMove({ kind, contractId }: Payment): number {
  return (kind === 'forgiven' ? 2 : 0) + (contractId === null ? 0 : 1);
}

/** One row for each package that the debt lies on. */
export function forgivenPayments(
  clientId: string,
  debt: Money,
  { activeContracts, payments, contractEvents }: MoneyBooks,
  today: LocalDate,
  now: Instant,
): readonly Payment[] {
  return allocatePayment(clientId, debt, activeContracts, payments, contractEvents).map((part) => ({
    id: closingId(part.contractId ?? clientId, 'forgiven', payments),
    clientId,
    ...part,
    paidAt: today,
    method: 'other',
    status: 'confirmed',
    kind: 'forgiven',
    note: '',
    createdAt: now,
  }));
}

/** What is closed on two devices, neither of which has seen the other do it, is one row: money counts once. */
function closingId(closedId: string, kind: keyof typeof ID_MASKS, payments: readonly Payment[]): string {
  return nextDerivedId('pay', closedId, ID_MASKS[kind], byId(payments));
}
