import { patched } from '@/core/fields';
import { isChargedContract } from '@/model/money/balance/contractCost';
import {
  counterEvent,
  deductionEvent,
  LATE_CANCELLATION_REASON,
  reversalEvent,
} from '@/model/money/contracts/contractEvents';
import { findContract } from '@/model/money/contracts/contractIndex';
import {
  contractsChargedFor,
  eventsOfSession,
  hasNetDeduction,
  sessionDeductedUnits,
} from '@/model/money/contracts/deductedUnits';
import { contractsOnDay } from '@/model/money/packages/burntPackages';
import { packagesInLine } from '@/model/money/packages/renewal';
import { sessionUnits } from '@/model/money/sessionUnits';
import { familyPayerIdOf } from '@/model/money/sharing/familyLinks';
import { pairSlotPartnerSessions } from '@/model/money/sharing/pairSessions';
import { activeContractsForClient } from '@/model/money/sharing/usableContracts';
import type { Stamp } from '@/model/money/stamp';
import type { AppState } from '@/model/records/appState';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Session, SessionStatus } from '@/model/records/session';
import { isNoShowClauseOn } from '@/model/regulation/effectivePolicy';
import { findById } from '@/model/slices/listEdits';
import { isImportedSession, needsContractSelection } from './contractChoice';
import { chargesByDeletedPartner } from './deletedPartner';
import {
  onItsDay,
  type PackageBooks,
  packageOfSession,
  payingPackage,
  policyClientForSession,
  withoutForeignPackage,
} from './sessionPackage';

/** The document as it is before the change. */
export type ChargeBooks = Pick<
  AppState,
  | 'clients'
  | 'sessions'
  | 'activeContracts'
  | 'contractEvents'
  | 'payments'
  | 'services'
  | 'serviceVariants'
  | 'regulation'
  | 'clientPolicyOverrides'
>;

/** The reducer applies the reversal first. The deduction may be for the partner's session of the same slot. */
interface ChargeEvents {
  readonly contractReversal?: ContractEvent;
  readonly contractDeduction?: ContractEvent;
}

export interface ContractDeductionResult extends ChargeEvents {
  /** The session to store, bound to the package that it is charged to. */
  readonly enrichedSession: Session;
  /** The session left a pair slot with a deduction of its own: the partner who stays takes the slot's charge. */
  readonly partnerDeduction?: ContractEvent;
  /** It was charged before, so no balance moves. */
  readonly duplicateDeduction?: true;
  /** Nothing may be stored: the coach has to pick a package first. */
  readonly selectionRequired?: true;
}

/**
 * What a new or changed session does to the packages.
 * `absenceCharge` is the coach's word on a session that was cancelled or missed. Without it the last word on a cancellation
 * stands, and the rules decide about a missed one.
 */
export function computeSessionDeduction(
  edited: Session,
  books: ChargeBooks,
  stamp: Stamp,
  absenceCharge?: boolean,
): ContractDeductionResult {
  if (isImportedSession(edited)) return { enrichedSession: edited };

  const prev = findById(books.sessions, edited.id);
  const noShowCharged = isNoShowCharged(edited, books);
  const byRule =
    edited.status === 'cancelled'
      ? prev !== undefined && isChargedCancellation(prev, books.contractEvents)
      : isChargingStatus(edited.status, noShowCharged);
  const charged = isAbsence(edited.status) ? (absenceCharge ?? byRule) : byRule;
  const isDecision = prev?.status !== edited.status || absenceCharge !== undefined;
  const next = isDecision
    ? patched(edited, { absenceCharged: isAbsence(edited.status) ? charged : undefined })
    : edited;
  const unchanged = { enrichedSession: next };

  if (!prev || !wasCharged(prev, next, books.contractEvents, noShowCharged)) {
    if (!charged) return unchanged;
    if (hasNetDeduction(books.contractEvents, next.id)) return { ...unchanged, duplicateDeduction: true };
    return charge(next, books, stamp) ?? askForPackage(prev ?? { ...next, status: 'planned' });
  }
  if (!charged) return { ...unchanged, ...release(prev, books, stamp, noShowCharged) };
  if (prev.clientId === next.clientId) return { ...unchanged, ...resize(prev, next, books, stamp) };
  return handOver(prev, next, books, stamp);
}

/** What deleting a session gives back. The charge of a pair slot never moves to a session that is deleted with it. */
export function reverseAndRededuct(
  sessionId: string,
  books: ChargeBooks,
  stamp: Stamp,
  deletedIds?: ReadonlySet<string>,
): ChargeEvents {
  const session = findById(books.sessions, sessionId);
  if (!session || session.status === 'planned' || session.status === 'solo') return {};
  return release(session, books, stamp, isNoShowCharged(session, books), deletedIds);
}

function isChargingStatus(status: SessionStatus, noShowCharged: boolean): boolean {
  return status === 'done' || (status === 'no_show' && noShowCharged);
}

function isAbsence(status: SessionStatus): boolean {
  return status === 'cancelled' || status === 'no_show';
}

export function isChargedCancellation(
  session: Pick<Session, 'id' | 'status'>,
  events: readonly ContractEvent[],
): boolean {
  return session.status === 'cancelled' && hasNetDeduction(events, session.id);
}

function wasCharged(prev: Session, next: Session, events: readonly ContractEvent[], noShowCharged: boolean): boolean {
  // The clause may have been switched since, or be another client's: only the log knows whether a no-show was charged.
  const isSameNoShow = next.status === 'no_show' && next.clientId === prev.clientId;
  const askTheLog = prev.status === 'cancelled' || (prev.status === 'no_show' && !isSameNoShow);
  return askTheLog ? hasNetDeduction(events, prev.id) : isChargingStatus(prev.status, noShowCharged);
}

/** Null when the coach has to pick the package. */
function charge(held: Session, allBooks: ChargeBooks, stamp: Stamp): ContractDeductionResult | null {
  const [session, books] = onItsDay(held, allBooks);
  const own = withoutForeignPackage(session, books);
  const payerId = familyPayerIdOf(books.clients, session.clientId);
  const paying = activeContractsForClient(session.clientId, contractsOnDay(session.date, books), payerId);
  const contract = packageOfSession(own, books);
  // Nobody is asked to choose among packages that have all ended.
  const isOver = contract ? !payingPackage(own, books) : own.contractId !== null && paying.length === 0;
  if (!isOver && needsContractSelection(own, books.activeContracts, payerId, books)) return null;

  const paidOn = contract && packageThatPaidForSlot(session, contract, allBooks);
  if (paidOn) return { enrichedSession: patched(session, { contractId: paidOn.id }) };
  if (isOver) return { enrichedSession: patched(own, { contractId: undefined }) };
  if (!contract) return { enrichedSession: own };

  const enrichedSession = patched(session, { contractId: contract.id });
  return { enrichedSession, contractDeduction: chargeFor(session, contract.id, stamp) };
}

function chargeFor(session: Session, contractId: string, stamp: Stamp): ContractEvent {
  const reason = session.status === 'cancelled' ? LATE_CANCELLATION_REASON : undefined;
  return deductionEvent(contractId, session.id, sessionUnits(session), stamp, reason);
}

/**
 * A pair pays once for its slot. The partner's charge may have used up the previous package a moment ago: the slot is
 * paid for all the same.
 */
export function packageThatPaidForSlot(
  session: Session,
  contract: Contract,
  books: PackageBooks,
): Contract | undefined {
  return [contract, ...packagesInLine(contract, books.activeContracts, books)].find(
    (candidate) =>
      isChargedContract(candidate, books.payments) &&
      pairSlotPartnerSessions(session, candidate, books.sessions, books).some(({ id }) =>
        hasNetDeduction(books.contractEvents, id),
      ),
  );
}

/** Gives the session's charge back. A pair slot is charged once, so a partner who did train takes the charge over. */
function release(
  session: Session,
  books: ChargeBooks,
  stamp: Stamp,
  noShowCharged: boolean,
  excludedIds?: ReadonlySet<string>,
): ChargeEvents {
  const events = books.contractEvents;
  const contractId = chargedContractId(session, events);
  const contract = findContract(books.activeContracts, contractId);
  if (!contractId || !hasNetDeduction(events, session.id)) {
    const ofPartner = contract && chargesByDeletedPartner(contract, books.sessions, events).get(session.id);
    return ofPartner ? { contractReversal: counterEvent(ofPartner, stamp) } : {};
  }
  const contractReversal = reversalEvent(contractId, session.id, sessionDeductedUnits(events, session.id), stamp);
  const partner = contract && findPartnerSessionToCharge(session, contract, books, noShowCharged, excludedIds);
  return partner
    ? { contractReversal, contractDeduction: chargeFor(partner, contractId, stamp) }
    : { contractReversal };
}

function findPartnerSessionToCharge(
  session: Session,
  contract: Contract,
  books: ChargeBooks,
  noShowCharged: boolean,
  excludedIds?: ReadonlySet<string>,
): Session | undefined {
  return pairSlotPartnerSessions(session, contract, books.sessions, books).find(
    ({ id, status, absenceCharged = isChargingStatus(status, noShowCharged) }) =>
      !excludedIds?.has(id) && absenceCharged && !hasNetDeduction(books.contractEvents, id),
  );
}

/** A charged session that was entered for the wrong client takes its charge along. */
function handOver(prev: Session, next: Session, books: ChargeBooks, stamp: Stamp): ContractDeductionResult {
  const recharged = charge(next, books, stamp);
  if (!recharged) return askForPackage(prev);
  const released = release(prev, books, stamp, isNoShowCharged(prev, books));
  const partnerDeduction = recharged.contractDeduction && released.contractDeduction;
  // Handed to the partner himself, the session is still of the pair's slot, which is charged once.
  const leftThePair =
    partnerDeduction?.sessionId && findById(books.sessions, partnerDeduction.sessionId)?.clientId !== next.clientId;
  return { ...released, ...recharged, ...(leftThePair && { partnerDeduction }) };
}

/** A charged session whose length was corrected is charged anew. */
function resize(prev: Session, next: Session, books: ChargeBooks, stamp: Stamp): ChargeEvents {
  const events = books.contractEvents;
  const units = sessionDeductedUnits(events, prev.id);
  if (units === 0 || units === sessionUnits(next)) return {};
  const contract = findContract(books.activeContracts, chargedContractId(prev, events));
  // A package that is not active would take the reversal and refuse the deduction, leaving the session free.
  if (contract?.status !== 'active') return {};

  const reason = eventsOfSession(events, prev.id).findLast(({ type }) => type === 'session_deducted')?.reason;
  return {
    contractReversal: reversalEvent(contract.id, prev.id, units, stamp),
    contractDeduction: deductionEvent(contract.id, prev.id, sessionUnits(next), stamp, reason),
  };
}

/** Editing a held session can change its link without moving its charge; the log tells where the charge stands. */
function chargedContractId(session: Session, events: readonly ContractEvent[]): string | null | undefined {
  const [only, another] = contractsChargedFor(events, session.id);
  return only && !another ? only : session.contractId;
}

function askForPackage(stored: Session): ContractDeductionResult {
  return { enrichedSession: stored, selectionRequired: true };
}

export function isNoShowCharged(session: Session, books: ChargeBooks): boolean {
  return isNoShowClauseOn(books.regulation, books.clientPolicyOverrides, policyClientForSession(session, books));
}
