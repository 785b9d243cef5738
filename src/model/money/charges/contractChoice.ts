import { serviceIdOfContract } from '@/model/money/balance/contractFinance';
import {
  contractsWithClient,
  findContract,
  isClosedContract,
  isContractExhausted,
  newestContract,
} from '@/model/money/contracts/contractIndex';
import { activeContractsForClient, isForSamePeople, mayFollowFor } from '@/model/money/sharing/usableContracts';
import type { Contract } from '@/model/records/contract';
import type { ServiceVariant } from '@/model/records/service';
import type { Session } from '@/model/records/session';

/** Several packages fit, and only the coach can tell which one is meant. */
export const AMBIGUOUS = 'ambiguous';

type Charged = Pick<Session, 'clientId' | 'contractId'>;

/** The id of the package that the session would be charged to, null for none, or `AMBIGUOUS`. */
export function resolveSessionContract(
  session: Charged,
  contracts: readonly Contract[],
  payerId: string | undefined,
  variants: readonly ServiceVariant[],
): string | null {
  if (session.contractId === null) return null;
  if (session.contractId !== undefined)
    return redirectToLiveContract(session.clientId, session.contractId, contracts, variants);
  const candidates = activeContractsForClient(session.clientId, contracts, payerId);
  return candidates.length === 0 ? null : (pickSingleFitContract(candidates, variants)?.id ?? AMBIGUOUS);
}

export function findSessionContractId(...question: Parameters<typeof resolveSessionContract>): string | null {
  const resolved = resolveSessionContract(...question);
  return resolved === AMBIGUOUS ? null : resolved;
}

export function needsContractSelection(
  session: Charged & Pick<Session, 'status' | 'fromNotebook' | 'fromPastCoach'>,
  contracts: readonly Contract[],
  payerId: string | undefined,
  variants: readonly ServiceVariant[],
): boolean {
  if (isImportedSession(session) || session.status === 'solo') return false;
  const resolved = resolveSessionContract(session, contracts, payerId, variants);
  if (resolved === AMBIGUOUS) return true;
  return resolved !== null && findContract(contracts, resolved)?.status !== 'active';
}

/** Sessions planned on a package that has since been used up or closed pass to its only successor. */
export function redirectToLiveContract(
  clientId: string,
  contractId: string,
  contracts: readonly Contract[],
  variants: readonly ServiceVariant[],
): string {
  const named = findContract(contracts, contractId);
  if (!named) return contractId;
  const closed = isClosedContract(named);
  if (!closed && !(named.status === 'active' && isContractExhausted(named))) return contractId;

  const successors = otherContractsOfKind(named, contracts, variants).filter(
    (other) => other.status === 'active' && mayFollowFor(clientId, named, other),
  );
  const successor = theOnlyWithSessionsLeft(successors) ?? (closed ? theOnly(successors) : undefined);
  return successor?.id ?? contractId;
}

/** Packages of one kind follow one another, so the choice among them is plain; among different kinds it is not. */
export function pickSingleFitContract(
  candidates: readonly Contract[],
  variants: readonly ServiceVariant[],
): Contract | undefined {
  const [first] = candidates;
  if (!first || !candidates.every((candidate) => isSameContractKind(first, candidate, variants))) return undefined;
  return candidates.every(isContractExhausted) ? newestContract(candidates) : theOnlyWithSessionsLeft(candidates);
}

/** The same people and the same service. A block of the coach's own making is like nothing but itself. */
export function isSameContractKind(a: Contract, b: Contract, variants: readonly ServiceVariant[]): boolean {
  if (!isForSamePeople(a, b)) return false;
  if (a.sessionTypeSnapshot !== b.sessionTypeSnapshot) return false;
  if (!a.serviceVariantId || !b.serviceVariantId) return a.id === b.id;
  if (a.serviceVariantId === b.serviceVariantId) return true;
  const serviceId = serviceIdOfContract(a, variants);
  return serviceId !== undefined && serviceId === serviceIdOfContract(b, variants);
}

export function otherContractsOfKind(
  contract: Contract,
  contracts: readonly Contract[],
  variants: readonly ServiceVariant[],
): readonly Contract[] {
  return contractsWithClient(contracts, contract.clientId).filter(
    (other) => other.id !== contract.id && isSameContractKind(contract, other, variants),
  );
}

/** History that was only copied in was paid for elsewhere: it is never charged. */
export function isImportedSession(session: Pick<Session, 'fromNotebook' | 'fromPastCoach'>): boolean {
  return session.fromNotebook === true || session.fromPastCoach === true;
}

function theOnly(contracts: readonly Contract[]): Contract | undefined {
  return contracts.length === 1 ? contracts[0] : undefined;
}

function theOnlyWithSessionsLeft(contracts: readonly Contract[]): Contract | undefined {
  return theOnly(contracts.filter((contract) => !isContractExhausted(contract)));
}
