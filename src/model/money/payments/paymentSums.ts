/*
 * Looks up the confirmed payments of a client or a package and adds them up. Two indexes over the
 * payment list serve the lookups, and the totals are built on those. Money received and forgiven
 * debt are summed apart, so a caller who wants what counts as paid must add both.
 */
import { sumOf } from '@/core/arithmetic';
import { compareText } from '@/core/text/compareText';
import type { Payment } from '@/model/records/payment';
import type { Money } from '@/model/records/values';
import { NONE, sliceIndex } from '@/model/slices/sliceIndex';

// Only confirmed payments count anywhere, so the others are filed under no client and no package.
const confirmedByClient = sliceIndex((payment: Payment) => (payment.status === 'confirmed' ? payment.clientId : null));
/**
 * A payment on the client's account has no package either, so it is found through the client's
 * index alone.
 */
const confirmedByContract = sliceIndex((payment: Payment) =>
  payment.status === 'confirmed' ? payment.contractId : null,
);

export function confirmedPaymentsOfClient(payments: readonly Payment[], clientId: string): readonly Payment[] {
  return confirmedByClient(payments).get(clientId) ?? NONE;
}

export function confirmedPaymentsOfContract(payments: readonly Payment[], contractId: string): readonly Payment[] {
  return confirmedByContract(payments).get(contractId) ?? NONE;
}

export function newestPaymentsFirst(payments: readonly Payment[]): readonly Payment[] {
  // Payments of the same day are told apart by the moment they were entered. `toSorted` copies,
  // which the readonly lists from the indexes need.
  return payments.toSorted((a, b) => compareText(b.paidAt, a.paidAt) || compareText(b.createdAt, a.createdAt));
}

/** As money received: a refund went back, and a forgiven debt never came. */
export function signedPaymentAmount(payment: Pick<Payment, 'kind' | 'amount'>): Money {
  // Refunds carry a positive amount and get their minus sign here: 10,000 paid and 4,000 refunded
  // sum to 6,000.
  if (isForgivenPayment(payment)) return 0;
  return payment.kind === 'refund' ? -payment.amount : payment.amount;
}

export function isForgivenPayment(payment: Pick<Payment, 'kind'>): boolean {
  return payment.kind === 'forgiven';
}

export function sumSignedAmounts(payments: readonly Payment[]): Money {
  return sumOf(payments, signedPaymentAmount);
}

/**
 * The counterpart of `sumSignedAmounts`, which counts these same rows as 0.
 */
export function sumForgiven(payments: readonly Payment[]): Money {
  return sumOf(payments, (payment) => (isForgivenPayment(payment) ? payment.amount : 0));
}

/** On his packages and on his account alike. */
export function clientPaidTotal(clientId: string, payments: readonly Payment[]): Money {
  return sumSignedAmounts(confirmedPaymentsOfClient(payments, clientId));
}

export function contractPaidTotal(payments: readonly Payment[], contractId: string): Money {
  return sumSignedAmounts(confirmedPaymentsOfContract(payments, contractId));
}
