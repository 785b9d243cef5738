/**
 * Two devices that work apart each add their events to the log, and each write the balance that they have counted.
 * The log is then whole, but may say one thing twice, and the balance is only that of the device that wrote last.
 */

import { sumOf } from '@/core/arithmetic';
import { patched } from '@/core/fields';
import { toDbId } from '@/core/ids/dbIds';
import { xorLastHexWord } from '@/core/ids/derivedIds';
import { compareText } from '@/core/text/compareText';
import { pairSlotPartnerSessions } from '@/model/money/sharing/pairSessions';
import type { AppState } from '@/model/records/appState';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import type { Instant } from '@/model/records/values';
import { appended, updateEach } from '@/model/slices/listEdits';
import { byId, groupBy, NONE } from '@/model/slices/sliceIndex';
import { hasReleasedItsSessions } from './cancellation';
import { chargeSign } from './chargeSign';
import { findContract } from './contractIndex';
import {
  contractUnitsDeducted,
  eventsOfContract,
  eventsOfSession,
  sessionUnitsOnContract,
  signedUnits,
} from './deductedUnits';
import { inOrder, withTermByLog } from './mergedTerm';

const REPEATED_EVENT_REASON = 'Повтор с другого устройства';

const STATUS_EVENT_REASON = 'Сверка с другим устройством';

const COUNTER_EVENT_MASK = 0x5a5a5a5a;

type Books = Pick<AppState, 'sessions' | 'activeContracts' | 'contractEvents' | 'payments'>;

/** The very same lists for books that one device has kept. */
export function reconcileMergedLog(merged: Books, now: Instant): Omit<Books, 'payments'> {
  const byTerm = updateEach(merged.activeContracts, (contract) => withTermByLog(contract, merged.contractEvents));
  const loaded = { ...merged, activeContracts: byTerm };
  const cancelled = new Set(
    loaded.activeContracts.filter((contract) => hasReleasedItsSessions(contract, loaded)).map(({ id }) => id),
  );
  // Held on one device while another was cancelling the package: it waits for the next one, like those held before.
  const isReleased = ({ status }: Session, contractId: Session['contractId']) =>
    status === 'done' && cancelled.has(contractId ?? '');
  const sessions = updateEach(loaded.sessions, (session) =>
    isReleased(session, session.contractId) ? patched(session, { contractId: undefined }) : session,
  );
  const books = { ...loaded, sessions, contractEvents: settleDeletedSessions(loaded, now) };
  const counterEvents = sessions.flatMap((session) => {
    const ofSession = eventsOfSession(books.contractEvents, session.id);
    const released = ofSession.filter(({ contractId }) => isReleased(session, contractId));
    const others = released.length > 0 ? ofSession.filter((event) => !released.includes(event)) : ofSession;
    const repeats = cancelRepeats(session, others, now);
    const log = others.concat(repeats);
    const due = log.length > 0 ? chargesDue(session, log, books) : null;
    return [...release(released, now), ...repeats, ...followStatus(session, log, due, now)];
  });
  const contractEvents =
    counterEvents.length > 0 ? appended(books.contractEvents, counterEvents) : books.contractEvents;
  const activeContracts = updateEach(books.activeContracts, (contract) =>
    patched(contract, { sessionsLeft: balanceByLog(contract, contractEvents) }),
  );
  return { sessions, activeContracts, contractEvents };
}

/** A deleted session owes as little as a planned one. One that an unsaved edit has brought back has its events again. */
function settleDeletedSessions({ sessions, contractEvents }: Books, now: Instant): readonly ContractEvent[] {
  const events = updateEach(contractEvents, (event) =>
    event.deletedSessionId && byId(sessions).has(event.deletedSessionId)
      ? patched(event, { sessionId: event.deletedSessionId, deletedSessionId: undefined })
      : event,
  );
  const ofDeleted = events.filter((event) => event.deletedSessionId);
  const counterEvents = [...groupBy(ofDeleted, (event) => event.deletedSessionId).values()].flatMap((log) => {
    const repeats = cancelRepeats({ status: 'planned' }, log, now);
    return repeats.concat(followStatus({}, log.concat(repeats), 0, now));
  });
  return counterEvents.length > 0 ? appended(events, counterEvents) : events;
}

/** What a session has on a package comes to nothing, to the half unit by which another device may have prolonged it. */
function release(log: readonly ContractEvent[], now: Instant): ContractEvent[] {
  if (!log.some((event) => chargeSign(event) > 0)) return [];
  return withoutPairs(log).map((event, at) => ({
    ...counter(event, now),
    id: counterId(event, log.length + at),
    reason: STATUS_EVENT_REASON,
  }));
}

/** A session is charged once, and a charge is given back once. Events are never deleted: a repeat is countered. */
function cancelRepeats(
  { status }: Pick<Session, 'status'>,
  ofSession: readonly ContractEvent[],
  now: Instant,
): ContractEvent[] {
  if (ofSession.length < 2) return [];
  const log = ofSession.filter((event) => chargeSign(event) !== 0).sort(inOrder);
  const known = new Set(log.map(({ id }) => id));
  const made = log.filter(isMadeByCoach).reverse();
  const [last] = made;
  if (!last) return [];

  const added: ContractEvent[] = [];
  const standing = (contractId?: string) =>
    sumOf([...log, ...added], (event) => (!contractId || event.contractId === contractId ? chargeSign(event) : 0));
  // Where the session and the last event agree, they tell what the coach meant.
  const isOwed = status === 'done' && chargeSign(last) > 0;
  const isFree = status === 'planned' && chargeSign(last) < 0;

  for (const event of made.filter((it) => chargeSign(it) < 0)) {
    const { contractId } = event;
    // A lone reversal is no repeat: its charge stands on another package, or has lost its session.
    if (!made.some((it) => it.contractId === contractId && chargeSign(it) > 0)) continue;
    const isRepeat = standing(contractId) < 0 || (isOwed && contractId === last.contractId && standing() < 1);
    if (isRepeat && !known.has(counterId(event))) added.push(counter(event, now));
  }
  for (const event of made.filter((it) => chargeSign(it) > 0)) {
    const isRepeat = standing() > (isFree ? 0 : 1) && standing(event.contractId) > 0;
    if (isRepeat && !known.has(counterId(event))) added.push(counter(event, now));
  }
  if (!isOwed || standing() !== 1 || sumOf([...log, ...added], signedUnits) === signedUnits(last)) return added;
  // Each gave back the old length and charged its own one: only the last length stands.
  return added.concat(withoutPairs(made.slice(1)).flatMap((it) => (known.has(counterId(it)) ? [] : counter(it, now))));
}

/** Without the charges that were given back as they were made. */
function withoutPairs(events: readonly ContractEvent[]): readonly ContractEvent[] {
  return events.reduce<readonly ContractEvent[]>((left, event) => {
    const pair = left.find((it) => it.contractId === event.contractId && signedUnits(it) === -signedUnits(event));
    return pair ? left.filter((it) => it !== pair) : left.concat(event);
  }, NONE);
}

/** The session is the last writer's, while the log has the events of all: the charge follows the status. */
function followStatus(
  session: Pick<Session, 'contractId'>,
  log: readonly ContractEvent[],
  due: 0 | 1 | null,
  now: Instant,
): ContractEvent[] {
  const added: ContractEvent[] = [];
  const standing = (contractId?: string) =>
    sumOf([...log, ...added], (event) => (!contractId || event.contractId === contractId ? chargeSign(event) : 0));
  while (due !== null && (due > 0 ? standing() !== due : standing() > 0)) {
    const isShort = standing() < due;
    const model = log
      .filter(isMadeByCoach)
      .sort(inOrder)
      .findLast(({ contractId }) => (isShort ? contractId === session.contractId : standing(contractId) > 0));
    if (!model) break;
    // The length of the log makes the id a new one each time, and the same on every device.
    const id = counterId(model, log.length + added.length);
    const type = isShort ? 'session_deducted' : 'session_deduction_reversed';
    added.push({ ...model, id, type, createdAt: now, reason: STATUS_EVENT_REASON });
  }
  return added;
}

/** Null where the session does not tell: one half of a pair may be charged or free, and so may an old absence. */
function chargesDue(session: Session, log: readonly ContractEvent[], books: Books): 0 | 1 | null {
  const { status } = session;
  if (status === 'planned' || status === 'solo') return 0;
  const isPaidFor = status === 'done' || session.absenceCharged;
  const contract = findContract(books.activeContracts, session.contractId);
  if (contract?.pairClientId) {
    const isFree = isPaidFor === false && !hasPartnerTrained(session, contract, books);
    return isFree || isSlotChargedTwice(session, contract, books) ? 0 : null;
  }
  if (isPaidFor === false) return 0;
  const wasCharged = log.some((event) => event.contractId === contract?.id && chargeSign(event) > 0);
  return isPaidFor && contract?.status === 'active' && wasCharged ? 1 : null;
}

/** The slot is then paid for, on whichever half the charge stands. */
function hasPartnerTrained(session: Session, contract: Contract, { sessions }: Books): boolean {
  return pairSlotPartnerSessions(session, contract, sessions).some(({ status }) => status === 'done');
}

/** True for the half that gives way: the shorter one, and of equals the same one on every device. */
function isSlotChargedTwice(session: Session, contract: Contract, { sessions, contractEvents }: Books): boolean {
  const units = ({ id }: Session) => sessionUnitsOnContract(contractEvents, contract.id, id);
  const own = units(session);
  return (
    own > 0 &&
    pairSlotPartnerSessions(session, contract, sessions).some(
      (other) =>
        other.clientId !== session.clientId &&
        other.status !== 'planned' &&
        other.status !== 'solo' &&
        (units(other) - own || compareText(session.id, other.id)) > 0,
    )
  );
}

function isMadeByCoach({ reason }: ContractEvent): boolean {
  return reason !== REPEATED_EVENT_REASON && reason !== STATUS_EVENT_REASON;
}

function counter(event: ContractEvent, now: Instant): ContractEvent {
  const type = chargeSign(event) > 0 ? 'session_deduction_reversed' : 'session_deducted';
  return { ...event, id: counterId(event), type, createdAt: now, reason: REPEATED_EVENT_REASON };
}

/** Every device that finds the repeat makes the same event. */
function counterId({ id }: ContractEvent, turn = 0): string {
  return `ce-${xorLastHexWord(toDbId(id), COUNTER_EVENT_MASK + turn)}`;
}

/** The stored balance stands as long as the log allows it. */
function balanceByLog(contract: Contract, events: readonly ContractEvent[]): number {
  const { sessionsTotal, sessionsLeft } = contract;
  const taken = contractUnitsDeducted(contract, events);
  const most = Math.max(0, sessionsTotal - taken);
  if (sessionsLeft >= most) return taken > 0 ? most : sessionsLeft;

  // Too few are left only where a reversal was written over. Any other gap is a history from before the log.
  const log = eventsOfContract(events, contract.id);
  const givenBack = sumOf(log, (event) => Math.max(0, -signedUnits(event)));
  const isWhole = log.some(({ type }) => type === 'contract_activated') && most - sessionsLeft <= givenBack;
  return isWhole ? most : sessionsLeft;
}
