import { findContract } from '@/model/money/contracts/contractIndex';
import type { Session } from '@/model/records/session';
import { type EffectivePolicy, policyOfClient } from '@/model/regulation/effectivePolicy';
import { policyClientOf } from '@/model/regulation/policyClient';
import type { LinkedBundle } from './clientBundle';

type Rules = Pick<LinkedBundle, 'client' | 'contracts' | 'regulation' | 'overrides'>;
type SessionRules = Rules & Pick<LinkedBundle, 'pairPackages'>;

/** The rules under which he trains now. */
export function clientPolicy({ client, contracts, regulation, overrides }: Rules): EffectivePolicy {
  return policyOfClient(regulation, overrides, policyClientOf(client, contracts));
}

/**
 * Whoever owns the package of a session sets its rules. One that names none may still be charged to the family's, and
 * until the coach has chosen, his payer's rules stand.
 */
export function sessionPolicy({ contractId }: Pick<Session, 'contractId'>, data: SessionRules): EffectivePolicy {
  const mayBeFamilys = data.pairPackages.some(({ family, status }) => family && status === 'active');
  if (contractId === undefined && !mayBeFamilys) return clientPolicy(data);
  const { id, payerClientId = id } = data.client;
  return policyOfClient(data.regulation, data.overrides, findContract(data.contracts, contractId) ? id : payerClientId);
}
