import { toLocalDateFromIso } from '@/core/dates/localDate';
import { contractCost } from '@/model/money/balance/contractCost';
import { findContract } from '@/model/money/contracts/contractIndex';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Payment, ProgramPurchase } from '@/model/records/payment';
import { confirmedPaymentsOfContract, sumForgiven, sumSignedAmounts } from './paymentSums';

interface Books {
  readonly contracts: readonly Contract[];
  readonly contractEvents: readonly ContractEvent[];
  readonly payments: readonly Payment[];
  readonly programPurchases: readonly ProgramPurchase[];
}

/**
 * The package that a client reads beside a payment. What is left over of his money is booked on his newest package; when
 * that was paid for and he then bought a program, it was never the package's.
 */
export function shownPackageOf(payment: Payment, books: Books): string | null {
  const contract = findContract(books.contracts, payment.contractId);
  const boughtProgram = books.programPurchases.some(({ createdAt }) => toLocalDateFromIso(createdAt) >= payment.paidAt);
  if (!contract || !boughtProgram || payment.kind !== 'payment') return payment.contractId;
  const earlier = confirmedPaymentsOfContract(books.payments, contract.id).filter((it) => isEarlier(it, payment));
  const paid = sumSignedAmounts(earlier) + sumForgiven(earlier);
  return paid > 0 && paid >= contractCost(contract, books) ? null : payment.contractId;
}

function isEarlier(one: Payment, other: Payment): boolean {
  return one.paidAt === other.paidAt ? one.createdAt < other.createdAt : one.paidAt < other.paidAt;
}
