import {
  findContract,
  isClosedContract,
  isContractExhausted,
  newestContract,
} from '@/model/money/contracts/contractIndex';
import { type Catalogue, isOfSameService, nextPackage, packagesInLine } from '@/model/money/packages/renewal';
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
  catalogue: Catalogue,
): string | null {
  if (session.contractId === null) return null;
  if (session.contractId !== undefined)
    return redirectToLiveContract(session.clientId, session.contractId, contracts, catalogue);
  const candidates = activeContractsForClient(session.clientId, contracts, payerId);
  return candidates.length === 0 ? null : (pickSingleFitContract(candidates, catalogue)?.id ?? AMBIGUOUS);
}

export function findSessionContractId(...question: Parameters<typeof resolveSessionContract>): string | null {
  const resolved = resolveSessionContract(...question);
  return resolved === AMBIGUOUS ? null : resolved;
}

export function needsContractSelection(
  session: Charged & Pick<Session, 'status' | 'fromNotebook' | 'fromPastCoach'>,
  contracts: readonly Contract[],
  payerId: string | undefined,
  catalogue: Catalogue,
): boolean {
  if (isImportedSession(session) || session.status === 'solo') return false;
  const resolved = resolveSessionContract(session, contracts, payerId, catalogue);
  if (resolved === AMBIGUOUS) return true;
  return resolved !== null && findContract(contracts, resolved)?.status !== 'active';
}

/** Sessions planned on a package that has since been used up or closed pass to the next one. */
export function redirectToLiveContract(
  clientId: string,
  contractId: string,
  contracts: readonly Contract[],
  catalogue: Catalogue,
): string {
  const named = findContract(contracts, contractId);
  if (!named) return contractId;
  const closed = isClosedContract(named);
  if (!closed && !(named.status === 'active' && isContractExhausted(named))) return contractId;
  const next = nextPackage(clientId, named, contracts, catalogue);
  if (next || !closed) return (next ?? named).id;
  const usedUp = packagesInLine(named, contracts, catalogue).filter(
    (it) =>
      it.status === 'active' &&
      isSameContractKind(named, it, catalogue.serviceVariants) &&
      mayFollowFor(clientId, named, it),
  );
  return (theOnly(usedUp) ?? named).id;
}

/**
 * For a session that names none: the only one with sessions left or, with all used up, the newest. A free one comes last
 * then, because nobody would owe what goes beyond it. The choice is plain only where a session that names any of the
 * others would pass on to it, too.
 */
export function pickSingleFitContract(candidates: readonly Contract[], catalogue: Catalogue): Contract | undefined {
  const priced = candidates.filter(({ priceSnapshot }) => priceSnapshot > 0);
  const fit = candidates.every(isContractExhausted)
    ? newestContract(priced.length > 0 ? priced : candidates)
    : theOnlyWithSessionsLeft(candidates);
  const inLine = fit && [fit, ...packagesInLine(fit, candidates, catalogue)];
  return candidates.every((candidate) => inLine?.includes(candidate)) ? fit : undefined;
}

/** The same people and the same service. A block of the coach's own making is like nothing but itself. */
function isSameContractKind(a: Contract, b: Contract, variants: readonly ServiceVariant[]): boolean {
  if (!isForSamePeople(a, b)) return false;
  if (a.sessionTypeSnapshot !== b.sessionTypeSnapshot) return false;
  return a.serviceVariantId ? isOfSameService(a, b, variants) : a.id === b.id;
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
