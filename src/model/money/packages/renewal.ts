import { isSameContractKind } from '@/model/money/charges/contractChoice';
import { contractsWithClient, isContractExhausted } from '@/model/money/contracts/contractIndex';
import type { Contract } from '@/model/records/contract';
import type { ServiceVariant } from '@/model/records/service';
import { isOfSameType } from './packageKinds';

/**
 * The packages that the client already holds and goes on with when this one is used up. While there is one, nobody has
 * to offer him a renewal.
 */
export function renewalsOf(
  contract: Contract,
  contracts: readonly Contract[],
  variants: readonly ServiceVariant[],
): readonly Contract[] {
  return contractsWithClient(contracts, contract.clientId).filter(
    (other) =>
      other.id !== contract.id &&
      other.status === 'active' &&
      !isContractExhausted(other) &&
      canFollow(contract, other, variants),
  );
}

/** A block of the coach's own making belongs to no service, so its type of session decides. */
function canFollow(contract: Contract, other: Contract, variants: readonly ServiceVariant[]): boolean {
  if (contract.serviceVariantId && other.serviceVariantId) return isSameContractKind(contract, other, variants);
  return isOfSameType(contract, other);
}
