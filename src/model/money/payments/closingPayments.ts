/** The two ways in which money is settled without being paid: it is given back, or a debt is written off. */
import { formatDecimalComma } from '@/core/text/numbers';
import { formatRubleAmount } from '@/model/money/amounts';
import { type ContractFinance, contractRefundAmount, type RefundQuote } from '@/model/money/balance/contractFinance';
import type { Stamp } from '@/model/money/stamp';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { LocalDate, Money } from '@/model/records/values';
import { allocatePayment } from './allocatePayment';
import { confirmedPaymentsOfContract, newestPaymentsFirst } from './paymentSums';

export interface RefundOffer extends RefundQuote {
  /** The quote was higher, but a part of it is a forgiven debt. */
  readonly limitedToReceived: boolean;
}

/** A forgiven debt counts as paid for the package, but only money that came in can go back. */
export function refundOffer(
  contract: Contract,
  finance: ContractFinance,
  { serviceVariants, regulation }: Pick<AppState, 'serviceVariants' | 'regulation'>,
): RefundOffer {
  const quote = contractRefundAmount(contract, finance, serviceVariants, regulation.refundAtPackagePrice === true);
  const amount = Math.min(quote.amount, Math.max(0, finance.totalPaid));
  return { ...quote, amount, limitedToReceived: amount < quote.amount };
}

/** Goes back the way the last money came. */
export function refundPayment(
  contract: Contract,
  { amount, singlePrice, paidUsed }: RefundQuote,
  payments: readonly Payment[],
  today: LocalDate,
  { newId, now }: Stamp,
): Payment {
  const last = newestPaymentsFirst(confirmedPaymentsOfContract(payments, contract.id)).find(
    ({ kind }) => kind === 'payment',
  );
  return {
    id: newId('pay'),
    clientId: contract.clientId,
    contractId: contract.id,
    amount,
    paidAt: today,
    method: last?.method ?? 'transfer',
    status: 'confirmed',
    kind: 'refund',
    note:
      singlePrice === null
        ? 'Пропорциональный возврат при расторжении'
        : `Возврат: проведено ${formatDecimalComma(paidUsed)} по разовой цене ${formatRubleAmount(singlePrice)}`,
    createdAt: now,
  };
}

/** One row for each package that the debt lies on. */
export function forgivenPayments(
  clientId: string,
  debt: Money,
  { activeContracts, payments }: Pick<AppState, 'activeContracts' | 'payments'>,
  today: LocalDate,
  { newId, now }: Stamp,
): readonly Payment[] {
  return allocatePayment(clientId, debt, activeContracts, payments).map((part) => ({
    id: newId('pay'),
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
