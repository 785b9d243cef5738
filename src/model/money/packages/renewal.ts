/** Which package comes after another: for the advice to renew, and for the sessions that were planned on the first one. */
import { serviceIdOfContract } from '@/model/money/balance/contractFinance';
import { contractsWithClient, isContractExhausted, oldestContract } from '@/model/money/contracts/contractIndex';
import { isForSamePeople, mayFollowFor } from '@/model/money/sharing/usableContracts';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { ServiceVariant } from '@/model/records/service';
import { byId } from '@/model/slices/sliceIndex';

export type Catalogue = Pick<AppState, 'services' | 'serviceVariants'>;

/**
 * The packages that the client already holds and goes on with when this one is used up. While there is one, nobody has
 * to offer him a renewal.
 */
export function renewalsOf(
  contract: Contract,
  contracts: readonly Contract[],
  catalogue: Catalogue,
): readonly Contract[] {
  return packagesInLine(contract, contracts, catalogue).filter(
    (other) => other.status === 'active' && !isContractExhausted(other),
  );
}

/**
 * The one that pays for this client's sessions in the place of a package that no longer does: the oldest of the same
 * service, or else of all that renew it. Undefined when there is none, or when those are of several kinds, and only the
 * coach can tell which one is meant.
 */
export function nextPackage(
  clientId: string,
  contract: Contract,
  contracts: readonly Contract[],
  catalogue: Catalogue,
): Contract | undefined {
  const renewals = renewalsOf(contract, contracts, catalogue).filter((it) => mayFollowFor(clientId, contract, it));
  const ofService = renewals.filter((it) => isOfSameService(contract, it, catalogue.serviceVariants));
  if (ofService.length > 0) return oldestContract(ofService);
  const areOfOneLine = renewals.every((a) => renewals.every((b) => canFollow(a, b, catalogue)));
  return areOfOneLine ? oldestContract(renewals) : undefined;
}

/** The others that may come before or after it, in any status. */
export function packagesInLine(
  contract: Contract,
  contracts: readonly Contract[],
  catalogue: Catalogue,
): readonly Contract[] {
  return contractsWithClient(contracts, contract.clientId).filter(
    (other) => other.id !== contract.id && canFollow(contract, other, catalogue),
  );
}

/** Blocks of the coach's own making belong to no service, and so together. */
export function isOfSameService(a: Contract, b: Contract, variants: readonly ServiceVariant[]): boolean {
  if (a.serviceVariantId === b.serviceVariantId) return true;
  const serviceId = serviceIdOfContract(a, variants);
  return serviceId !== undefined && serviceId === serviceIdOfContract(b, variants);
}

/** Where one of them is of no service that is still on offer, the type of session decides. */
function canFollow(a: Contract, b: Contract, catalogue: Catalogue): boolean {
  if (!isForSamePeople(a, b)) return false;
  if (a.serviceVariantId && isOfSameService(a, b, catalogue.serviceVariants)) return true;
  const types = [a.sessionTypeSnapshot, b.sessionTypeSnapshot];
  return !(isOffered(a, catalogue) && isOffered(b, catalogue)) && (types[0] === types[1] || types.includes('other'));
}

function isOffered(contract: Contract, { services, serviceVariants }: Catalogue): boolean {
  const serviceId = serviceIdOfContract(contract, serviceVariants);
  return contract.serviceVariantId !== null && byId(services).get(serviceId ?? '')?.status !== 'archived';
}
