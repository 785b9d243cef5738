import type { MoneyBooks } from '@/model/money/balance/balanceSummary';
import { contractsOfClient, isRunningContract } from '@/model/money/contracts/contractIndex';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import { isClauseEnabled } from '@/model/regulation/clauseCodes';
import { type EffectivePolicy, policyOfClient } from '@/model/regulation/effectivePolicy';
import { type RefundOffer, refundOffer } from './closingPayments';

export interface PromisedRefund {
  readonly contract: Contract;
  readonly offer: RefundOffer;
}

/** Whoever stops, the client gets money for the sessions that he has not used. */
export function isRefundPromised(policy: Pick<EffectivePolicy, 'enabledClauses'>): boolean {
  return isClauseEnabled(policy, 'refund_on_termination_client');
}

/** What a client who leaves now still has to get back, by package. */
export function promisedRefunds(
  clientId: string,
  books: MoneyBooks & Pick<AppState, 'serviceVariants' | 'regulation' | 'clientPolicyOverrides'>,
): readonly PromisedRefund[] {
  if (!isRefundPromised(policyOfClient(books.regulation, books.clientPolicyOverrides, clientId))) return [];
  return contractsOfClient(books.activeContracts, clientId)
    .filter(isRunningContract)
    .map((contract) => ({ contract, offer: refundOffer(contract, books) }))
    .filter(({ offer }) => offer.amount > 0);
}
