import { patched } from '@/core/fields';
import { findContract, isClosedContract } from '@/model/money/contracts/contractIndex';
import { contractsOnDay, contractsToChooseOnDay } from '@/model/money/packages/burntPackages';
import { nextPackage, renewalsOf } from '@/model/money/packages/renewal';
import { familyPayerIdOf } from '@/model/money/sharing/familyLinks';
import { wasPartnerReplacedAfter } from '@/model/money/sharing/pairSessions';
import {
  activeContractsForClient,
  mayFollowFor,
  mayUseContract,
  pairPartnersOtherContracts,
} from '@/model/money/sharing/usableContracts';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { findById } from '@/model/slices/listEdits';
import { findSessionContractId } from './contractChoice';

export type PackageBooks = Pick<
  AppState,
  'clients' | 'sessions' | 'activeContracts' | 'services' | 'serviceVariants' | 'contractEvents' | 'payments'
>;

type DayBooks = Pick<
  AppState,
  'activeContracts' | 'services' | 'serviceVariants' | 'regulation' | 'clientPolicyOverrides'
>;

/** The package that the session belongs to, whether or not it has burnt by its day. */
export function packageOfSession(session: Session, books: PackageBooks): Contract | undefined {
  const { activeContracts } = books;
  const payerId = familyPayerIdOf(books.clients, session.clientId);
  const own = withoutForeignPackage(session, books);
  return findContract(activeContracts, findSessionContractId(own, activeContracts, payerId, books));
}

/** The package that the session is charged to. A closed one is given only where another could pay: the coach is asked. */
export function payingPackage(session: Session, books: PackageBooks & DayBooks): Contract | undefined {
  const paying = contractsOnDay(session.date, books);
  const contract = findContract(paying, packageOfSession(...onItsDay(session, books))?.id);
  if (!contract || !isClosedContract(contract)) return contract;
  const payerId = familyPayerIdOf(books.clients, session.clientId);
  return activeContractsForClient(session.clientId, paying, payerId).length > 0 ? contract : undefined;
}

/** The session as its day finds it, with the packages that it may belong to then. */
export function onItsDay<Books extends DayBooks>(session: Session, books: Books): [Session, Books] {
  const contractId = packageIdOnDay(session, books);
  const activeContracts = packagesInPlay(session.date, contractId, books);
  return [patched(session, { contractId }), { ...books, activeContracts }];
}

/** Those that may take the named one's place on that day: after one that can still pay then, none that has ended. */
export function packagesInPlay(
  date: LocalDate,
  contractId: string | null | undefined,
  books: DayBooks,
): readonly Contract[] {
  const paying = contractsOnDay(date, books);
  return findContract(paying, contractId)?.status === 'active' ? paying : contractsToChooseOnDay(date, books);
}

/** The package that the session names, or the one that has followed it by then. */
export function packageIdOnDay(
  { clientId, date, contractId }: Pick<Session, 'clientId' | 'date' | 'contractId'>,
  books: DayBooks,
) {
  const named = findContract(books.activeContracts, contractId);
  if (!named) return contractId;
  const onDay = contractsToChooseOnDay(date, books);
  if (findContract(onDay, contractId)) return contractId;
  const next = nextPackage(clientId, named, onDay, books);
  const isInDoubt = !next && renewalsOf(named, onDay, books).some((it) => mayFollowFor(clientId, named, it));
  return isInDoubt ? undefined : (next ?? named).id;
}

/** Whoever owns the package sets the rules: a ward follows his payer's. */
export function policyClientForSession(session: Session, books: PackageBooks): string {
  const { clientId } = session;
  return packageOfSession(session, books)?.clientId ?? familyPayerIdOf(books.clients, clientId) ?? clientId;
}

/**
 * A session may still name the package of a client who has handed it over, or of one who no longer pays for him: it is
 * then chosen anew.
 */
export function withoutForeignPackage(session: Session, books: PackageBooks): Session {
  const named = findContract(books.activeContracts, session.contractId);
  return !named || isChargeableTo(named, session, books) ? session : patched(session, { contractId: undefined });
}

function isChargeableTo(contract: Contract, session: Session, books: PackageBooks): boolean {
  const { id, clientId, date } = session;
  if (mayUseContract(contract, clientId, familyPayerIdOf(books.clients, clientId))) return true;
  const ofPartners = pairPartnersOtherContracts(clientId, books.activeContracts);
  if (ofPartners.some((other) => other.clientId === contract.clientId)) return true;
  // What a pair had planned before its partner was replaced stays the pair's.
  const wasHis = findById(books.sessions, id)?.clientId === clientId;
  return wasHis && wasPartnerReplacedAfter(date, contract, books.contractEvents);
}
