import { sumOf } from '@/core/arithmetic';
import { addDays } from '@/core/dates/localDate';
import {
  contractStartDate,
  findContract,
  isClosedContract,
  isContractExhausted,
} from '@/model/money/contracts/contractIndex';
import { eventsOfSession, hasNetDeduction, sessionDeductedUnits } from '@/model/money/contracts/deductedUnits';
import { contractsOnDay } from '@/model/money/packages/burntPackages';
import type { Catalogue } from '@/model/money/packages/renewal';
import { sessionUnits } from '@/model/money/sessionUnits';
import { slotNeighbours } from '@/model/money/sharing/pairSessions';
import {
  activeContractsForClient,
  contractIncludesClient,
  contractsWithSessionsLeft,
} from '@/model/money/sharing/usableContracts';
import type { Stamp } from '@/model/money/stamp';
import type { AppState } from '@/model/records/appState';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { findById, replaceById } from '@/model/slices/listEdits';
import { memoizedByKey } from '@/model/slices/memoizedByKey';
import { groupBy, NONE } from '@/model/slices/sliceIndex';
import { AMBIGUOUS, isImportedSession, resolveSessionContract } from './contractChoice';
import { chargesByDeletedPartner } from './deletedPartner';
import { withoutPaidByPartner } from './paidByPartner';
import { type ChargeBooks, type ContractDeductionResult, computeSessionDeduction } from './sessionDeduction';
import { withoutForeignPackage } from './sessionPackage';

// An uncovered session was held, or missed under the clause, while no package fitted, so nothing was charged for it. Lists
// are earliest first.

type Books = Pick<AppState, 'sessions' | 'activeContracts' | 'contractEvents'>;
export type UncoveredBooks = Books & Pick<AppState, 'regulation' | 'clientPolicyOverrides'>;

/** Nobody is asked about older ones by themselves. */
const LOOK_BACK_DAYS = 30;

/** All that wait for the coach's word, however old: a package pays for them, or nobody does. */
export function unsettledSessions(
  clientId: string,
  { sessions, contractEvents, activeContracts }: Books,
): readonly Session[] {
  return unsettledOf(clientId, sessions, contractEvents, activeContracts);
}

/** Home asks about each client's whole history each time it opens. */
const unsettledOf = memoizedByKey(
  (
    clientId: string,
    sessions: readonly Session[],
    events: readonly ContractEvent[],
    contracts: readonly Contract[],
  ): readonly Session[] => {
    const waiting = uncoveredHeldSessions(clientId, '', sessions, events, contracts);
    return withoutPaidByPartner(clientId, waiting, { sessions, contractEvents: events, activeContracts: contracts });
  },
);

export interface UnsettledGroup {
  /** What could pay for each of them. Of several packages the coach has to choose one; without any they wait for one. */
  readonly contracts: readonly Contract[];
  readonly sessions: readonly Session[];
  /** From long before the package, or without one long ago. */
  readonly isOld: boolean;
}

/** The same sessions, by what can be done about them; the latest group first. */
export function unsettledGroups(
  clientId: string,
  today: LocalDate,
  books: ChargeBooks,
  payerId?: string,
): readonly UnsettledGroup[] {
  const groups = new Map<string, UnsettledGroup>();
  for (const session of unsettledSessions(clientId, books)) {
    const contracts = contractsToPay(clientId, contractsOnDay(session.date, books), books, payerId);
    const [since = today] = contracts.map(contractStartDate).sort();
    const isOld = session.date < addDays(since, -LOOK_BACK_DAYS);
    const key = [isOld, ...contracts.map(({ id }) => id)].join();
    groups.set(key, { contracts, isOld, sessions: [...(groups.get(key)?.sessions ?? NONE), session] });
  }
  return [...groups.values()].reverse();
}

function contractsToPay(
  clientId: string,
  contracts: readonly Contract[],
  catalogue: Catalogue,
  payerId?: string,
): readonly Contract[] {
  const resolved = resolveSessionContract({ clientId }, contracts, payerId, catalogue);
  const active = activeContractsForClient(clientId, contracts, payerId);
  return resolved === AMBIGUOUS
    ? active.filter((contract) => !isContractExhausted(contract))
    : active.filter(({ id }) => id === resolved);
}

/** Those of the last days that no package can pay for. */
export function clientUncoveredSessions(
  clientId: string,
  today: LocalDate,
  books: UncoveredBooks,
  payerId?: string,
): readonly Session[] {
  const from = addDays(today, -LOOK_BACK_DAYS);
  const waiting = uncoveredHeldSessions(clientId, from, books.sessions, books.contractEvents);
  return withoutPaidByPartner(clientId, waiting, books).filter(
    ({ date }) => contractsWithSessionsLeft(clientId, contractsOnDay(date, books), payerId).length === 0,
  );
}

export interface UncoveredForNewPackage {
  readonly sessions: readonly Session[];
  readonly units: number;
  /** What would remain of the package; may be negative. */
  readonly left: number;
}

/** Those that a package about to be issued would pay for at once; `books` do not hold it yet. */
export function uncoveredSessionsForNewPackage(
  clientId: string,
  packageSize: number,
  partnerId: string | undefined,
  today: LocalDate,
  books: UncoveredBooks,
  payerId?: string,
): UncoveredForNewPackage {
  const sessions = [
    ...clientUncoveredSessions(clientId, today, books, payerId),
    ...(partnerId ? clientUncoveredSessions(partnerId, today, books, clientId) : NONE),
  ].sort(compareByDateTime);
  const charges = groupBy(sessions, ({ id, date, time }) => (partnerId ? `${date} ${time}` : id));
  const units = sumOf([...charges.values()], (slot) => Math.max(...slot.map(sessionUnits)));
  return { sessions, units, left: packageSize - units };
}

/** Without `contracts`, sessions bound to a closed package are not found. */
export function uncoveredHeldSessions(
  clientId: string,
  from: LocalDate,
  sessions: readonly Session[],
  events: readonly ContractEvent[],
  contracts: readonly Contract[] = NONE,
): readonly Session[] {
  return sessionsOfClient(sessions, clientId)
    .filter(
      (session) =>
        session.date >= from &&
        sessionDeductedUnits(events, session.id) === 0 &&
        awaitsPackage(session, sessions, contracts, events),
    )
    .sort(compareByDateTime);
}

/** Bound to a package that was closed before it was charged, and the partner's charge did not pay for the slot. */
export function isUncoveredOnClosedContract(
  session: Session,
  sessions: readonly Session[],
  contracts: readonly Contract[],
  events: readonly ContractEvent[],
): boolean {
  const named = findContract(contracts, session.contractId);
  if (!named || !isClosedContract(named)) return false;
  if (chargesByDeletedPartner(named, sessions, events).has(session.id)) return false;
  const paysForHim = ({ type, contractId }: ContractEvent) => {
    const contract = type === 'session_deducted' && findContract(contracts, contractId);
    return contract && (contract === named || contractIncludesClient(contract, session.clientId));
  };
  return !slotNeighbours(session, sessions).some(
    ({ id }) => hasNetDeduction(events, id) && eventsOfSession(events, id).some(paysForHim),
  );
}

/** One update for each session that can be charged to the package, to be applied in this order. */
export function chargeDoneSessionsToContract(
  sessionIds: readonly string[],
  contractId: string,
  books: ChargeBooks,
  stamp: Stamp,
): readonly ContractDeductionResult[] {
  const isWaiting = (session: Session) =>
    awaitsPackage(session, books.sessions, books.activeContracts, books.contractEvents);
  const asked = sessionIds.flatMap((id) => findById(books.sessions, id) ?? NONE).filter(isWaiting);
  // Each charge must see the ones before it. It reads only its own slot, so the working copies need hold no more.
  let sessions: readonly Session[] = [...new Set(asked.flatMap((it) => [it, ...slotNeighbours(it, books.sessions)]))];
  let contractEvents = sessions.flatMap(({ id }) => eventsOfSession(books.contractEvents, id));

  const updates: ContractDeductionResult[] = [];
  for (const { id } of asked) {
    const session = findById(sessions, id);
    if (!session || !awaitsPackage(session, sessions, books.activeContracts, contractEvents)) continue;
    const notYetHeld = replaceById<Session>(sessions, { ...session, status: 'planned' });
    const named = { ...session, contractId };
    if (withoutForeignPackage(named, books) !== named) continue;
    if (!findContract(contractsOnDay(session.date, books), contractId)) continue;
    const update = computeSessionDeduction(named, { ...books, contractEvents, sessions: notYetHeld }, stamp, true);
    if (update.selectionRequired) continue;
    updates.push(update);
    sessions = replaceById(sessions, update.enrichedSession);
    if (update.contractDeduction) contractEvents = [...contractEvents, update.contractDeduction];
  }
  return updates;
}

/** Never one that the coach chose to hold without a package (`contractId` null). */
function awaitsPackage(
  session: Session,
  sessions: readonly Session[],
  contracts: readonly Contract[],
  events: readonly ContractEvent[],
): boolean {
  if (!isOwed(session) || isImportedSession(session)) return false;
  return session.contractId === undefined || isUncoveredOnClosedContract(session, sessions, contracts, events);
}

/** Held, or missed by a client whose rules charge that. */
export function isOwed({ status, absenceCharged }: Session): boolean {
  return status === 'done' || (status === 'no_show' && absenceCharged === true);
}
