import { toLocalDateFromIso } from '@/core/dates/localDate';
import { defined, patched } from '@/core/fields';
import { presentClients } from '@/model/clients/presentClients';
import { pickSingleFitContract } from '@/model/money/charges/contractChoice';
import { contractsWithClient, findContract, isContractExhausted } from '@/model/money/contracts/contractIndex';
import { eventsOfContract } from '@/model/money/contracts/deductedUnits';
import { durationHoursPatch, normalizeDurationHours, sessionUnits } from '@/model/money/sessionUnits';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { programStartForClient } from '@/model/sessions/programStart';
import { sessionsOfClient, sessionsOnDate } from '@/model/sessions/sessionIndex';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { findById } from '@/model/slices/listEdits';
import { NONE } from '@/model/slices/sliceIndex';
import { familyPayerIdOf } from './familyLinks';
import type { SharedPackage } from './sharedPackages';
import { activeContractsForClient, contractIncludesClient, isForSamePeople } from './usableContracts';

// Each session of a pair exists twice, once per client, in one slot and on one package.

type PackageState = Pick<AppState, 'clients' | 'activeContracts' | 'services' | 'serviceVariants'>;
type MirrorState = PackageState & Pick<AppState, 'programs' | 'sessions'>;

/**
 * The pair package that a planned session names or, when it names nothing, the only one that it could use. Used-up
 * packages stay active: they don't count while there is another.
 */
export function pairContractOfSession(
  { clientId, contractId, status }: Session,
  { clients, activeContracts, services, serviceVariants }: PackageState,
): Contract | null {
  if (status !== 'planned') return null;
  const usable = activeContractsForClient(clientId, activeContracts, familyPayerIdOf(clients, clientId));
  const open = usable.filter((it) => !isContractExhausted(it));
  const contract =
    contractId === undefined
      ? pickSingleFitContract(open.length > 0 ? open : usable, { services, serviceVariants })
      : usable.find(({ id }) => id === contractId);
  // A ward trains on his payer's package alone: his payer gets no session for it.
  return contract?.pairClientId && contractIncludesClient(contract, clientId) ? contract : null;
}

export function pairMirrorForNewSession(session: Session, state: MirrorState, id: string): Session | null {
  const contract = pairContractOfSession(session, state);
  return contract && createPairMirrorSession(session, contract, state, id);
}

function createPairMirrorSession(
  session: Session,
  contract: Contract,
  state: Pick<AppState, 'clients' | 'programs' | 'sessions'>,
  id: string,
): Session | null {
  const partnerId = session.clientId === contract.clientId ? contract.pairClientId : contract.clientId;
  if (!partnerId || partnerId === session.clientId) return null;
  // Who has finished, or is in the archive, no longer comes.
  if (!findById(presentClients(state.clients), partnerId)) return null;
  const others = slotNeighbours(session, state.sessions);
  if (others.some((other) => other.clientId === partnerId && other.status !== 'cancelled')) return null;
  return defined({
    id,
    clientId: partnerId,
    ...programStartForClient(partnerId, state),
    date: session.date,
    time: session.time,
    sessionType: session.sessionType,
    status: 'planned',
    comment: '',
    completedExerciseIds: [],
    contractId: contract.id,
    recurrenceGroupId: session.recurrenceGroupId,
    ...durationHoursPatch(session.durationHours),
  });
}

/**
 * The partner's planned session after the other one was moved, resized, cancelled or passed to the pair's next package;
 * null when it stays as it is.
 */
export function syncPairPartnerSession(
  before: Session,
  after: Session,
  state: Pick<AppState, 'sessions' | 'activeContracts'>,
): Session | null {
  const contract = findContract(state.activeContracts, before.contractId);
  if (!contract || before.status !== 'planned' || before.clientId !== after.clientId) return null;
  const moved = compareByDateTime(before, after) !== 0;
  const cancelled = after.status === 'cancelled';
  const ofPair = contractsWithClient(state.activeContracts, contract.clientId).filter((it) =>
    isForSamePeople(it, contract),
  );
  const next = after.contractId === before.contractId ? undefined : findContract(ofPair, after.contractId);
  if (!moved && !cancelled && !next && sessionUnits(before) === sessionUnits(after)) return null;

  const partner = ofPair
    .flatMap((it) => pairSlotPartnerSessions(before, it, state.sessions))
    .find(({ status }) => status === 'planned');
  if (!partner) return null;
  return patched(partner, {
    contractId: next?.id ?? partner.contractId,
    date: after.date,
    time: after.time,
    status: cancelled ? 'cancelled' : partner.status,
    durationHours: normalizeDurationHours(after.durationHours),
  });
}

/**
 * The pair's other sessions in this one's slot on this package; none when its client is not one of the pair.
 * With the log, one whose partner has been replaced since counts as the pair that it was. The owner's wards are no part of
 * it: they train on his package alone.
 */
export function pairSlotPartnerSessions(
  session: Session,
  contract: Contract,
  sessions: readonly Session[],
  { clients, contractEvents }: Pick<AppState, 'clients' | 'contractEvents'> = { clients: NONE, contractEvents: NONE },
): readonly Session[] {
  const isOfPair = ({ clientId }: Session) =>
    contractIncludesClient(contract, clientId) ||
    (familyPayerIdOf(clients, clientId) !== contract.clientId &&
      wasPartnerReplacedAfter(session.date, contract, contractEvents));
  if (!contract.pairClientId || !isOfPair(session)) return [];
  return slotNeighbours(session, sessions).filter((other) => other.contractId === contract.id && isOfPair(other));
}

/** The new partner takes over what is planned from that day on. All else, also of that very day, stays the old one's. */
export function wasPartnerReplacedAfter(date: LocalDate, { id }: Contract, log: readonly ContractEvent[]): boolean {
  return eventsOfContract(log, id).some(
    ({ type, createdAt }) => type === 'contract_pair_member_changed' && date <= toLocalDateFromIso(createdAt),
  );
}

/** Who may take the partner's place. */
export function pairMemberCandidates(contract: Contract, clients: readonly Client[]): readonly Client[] {
  return clients.filter((client) => client.status === 'active' && !contractIncludesClient(contract, client.id));
}

export function partnerFutureSessionsOnContract(
  contract: Contract,
  sessions: readonly Session[],
  from: LocalDate,
): readonly Session[] {
  if (!contract.pairClientId) return [];
  return sessionsOfClient(sessions, contract.pairClientId)
    .filter(({ contractId, status, date }) => contractId === contract.id && status === 'planned' && date >= from)
    .sort(compareByDateTime);
}

export function reassignSessionsToClient(
  sessions: readonly Session[],
  clientId: string,
  state: Pick<AppState, 'clients' | 'programs'>,
): readonly Session[] {
  const start = programStartForClient(clientId, state);
  return sessions.map((session) => ({ ...session, clientId, ...start }));
}

/** The partner's own application knows the package only as a shared one. */
export function isPairContractSession(
  { contractId }: Pick<Session, 'contractId'>,
  contracts: readonly Contract[],
  shared: readonly SharedPackage[] = [],
): boolean {
  return (
    shared.some((pkg) => pkg.contractId === contractId && !pkg.family) ||
    !!findContract(contracts, contractId)?.pairClientId
  );
}

/** Every other session at the same date and time. */
export function slotNeighbours(session: Session, sessions: readonly Session[]): readonly Session[] {
  return sessionsOnDate(sessions, session.date).filter(({ id, time }) => time === session.time && id !== session.id);
}
