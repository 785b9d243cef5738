import { findContract } from '@/model/money/contracts/contractIndex';
import type { Contract } from '@/model/records/contract';
import { type ChargeBooks, reverseAndRededuct } from './sessionDeduction';

const UNSTORED = { now: '', newId: (prefix: string) => prefix };

/** Whether a package gains by undoing the session. A pair's hour stays charged while the partner has trained in it. */
export function returnsCharge(sessionId: string, books: ChargeBooks): boolean {
  const { contractReversal, contractDeduction } = reverseAndRededuct(sessionId, books, UNSTORED);
  return contractReversal !== undefined && contractDeduction === undefined;
}

/** The package that a session was charged to, whatever has become of it since. */
export function chargedPackage(sessionId: string, books: ChargeBooks): Contract | undefined {
  const { contractReversal } = reverseAndRededuct(sessionId, books, UNSTORED);
  return findContract(books.activeContracts, contractReversal?.contractId);
}
