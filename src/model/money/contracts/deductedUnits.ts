import { sumOf } from '@/core/arithmetic';
import { isManualCorrection } from '@/model/money/contracts/contractEvents';
import { contractEventUnits } from '@/model/money/sessionUnits';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Instant } from '@/model/records/values';
import { memoized } from '@/model/slices/memoized';
import { groupBy, NONE, sliceIndex } from '@/model/slices/sliceIndex';
import { chargeSign } from './chargeSign';
import { withoutTakenBack } from './takenBack';

// What the event log says about charges. It is the only source of them: a session does not know that it was charged.

type PackageSize = Pick<Contract, 'id' | 'sessionsTotal'>;

const eventsByContract = sliceIndex((event: ContractEvent) => event.contractId);
const eventsBySession = sliceIndex((event: ContractEvent) => event.sessionId);

export function eventsOfContract(events: readonly ContractEvent[], contractId: string): readonly ContractEvent[] {
  return withoutTakenBack(eventsByContract(events).get(contractId) ?? NONE);
}

export function eventsOfSession(events: readonly ContractEvent[], sessionId: string): readonly ContractEvent[] {
  return eventsBySession(events).get(sessionId) ?? NONE;
}

/** Over all packages. */
export function sessionDeductedUnits(events: readonly ContractEvent[], sessionId: string): number {
  return Math.max(0, netUnits(eventsOfSession(events, sessionId)));
}

export function sessionUnitsOnContract(
  events: readonly ContractEvent[],
  contractId: string,
  sessionId: string,
): number {
  return Math.max(0, netUnits(eventsOfSession(events, sessionId).filter((event) => event.contractId === contractId)));
}

/** Counts events, not units: a charge stands until it has been reversed, by whatever amount. */
export function hasNetDeduction(events: readonly ContractEvent[], sessionId: string): boolean {
  return sumOf(eventsOfSession(events, sessionId), chargeSign) > 0;
}

/** The packages on which units of the session stand; more than one only in damaged data. */
export function contractsChargedFor(events: readonly ContractEvent[], sessionId: string): readonly string[] {
  const touched = new Set(eventsOfSession(events, sessionId).map((event) => event.contractId));
  return [...touched].filter((contractId) => sessionUnitsOnContract(events, contractId, sessionId) > 0);
}

/** The units that each session holds on the package; sessions that hold none are left out. */
export function sessionChargesOfContract(
  events: readonly ContractEvent[],
  contractId: string,
): ReadonlyMap<string, number> {
  return chargesOf(eventsOfContract(events, contractId)).bySession;
}

/** What the package has lost, to sessions and to manual corrections. */
export function contractUnitsDeducted(contract: PackageSize, events: readonly ContractEvent[]): number {
  const { sessions, ofForgottenSessions } = chargesOf(eventsOfContract(events, contract.id));
  return Math.max(0, sessions + ofForgottenSessions + effectOfCorrections(contract, events));
}

/** What sessions took beyond the package. A correction alone takes nothing beyond it. */
export function contractOverageUnits(contract: PackageSize, events: readonly ContractEvent[]): number {
  const { sessions } = chargesOf(eventsOfContract(events, contract.id));
  return Math.max(0, sessions - roomForSessions(contract, events));
}

/** What sessions took of the package itself. */
export function contractUnitsHeld(contract: PackageSize, events: readonly ContractEvent[]): number {
  const { sessions } = chargesOf(eventsOfContract(events, contract.id));
  return Math.min(sessions, roomForSessions(contract, events));
}

/** The size of the package after its corrections: one taken off leaves room for one less, one given for one more. */
export function roomForSessions(contract: PackageSize, events: readonly ContractEvent[]): number {
  return Math.max(0, contract.sessionsTotal - effectOfCorrections(contract, events));
}

/**
 * As the balance moved: no correction takes more than is left, and what was given goes with the sessions that it was
 * given for, and comes back with them. The server keeps the same rule in `app.units_taken`.
 */
function effectOfCorrections({ id, sessionsTotal }: PackageSize, events: readonly ContractEvent[]): number {
  let sessions = 0;
  let lasting = 0;
  let corrections = 0;
  for (const move of chargesOf(eventsOfContract(events, id)).corrected) {
    if (move.isByHand) {
      corrections += Math.min(move.units, Math.max(0, sessionsTotal - sessions - corrections));
    } else {
      sessions += move.units;
      lasting += move.lasting;
    }
    corrections = Math.max(corrections, Math.min(0, -lasting));
  }
  return corrections;
}

/** One package's log as far as it tells of sessions that had been charged by then, with all that became of them since. */
export function withoutLaterSessions(log: readonly ContractEvent[], moment: Instant): readonly ContractEvent[] {
  const known = new Set(
    log.filter(({ createdAt }) => !(Date.parse(createdAt) > Date.parse(moment))).map(sessionOfCharge),
  );
  return log.filter((event) => !sessionOfCharge(event) || known.has(sessionOfCharge(event)));
}

/** A deleted session counts like one that was undone, whether or not the server has put its id aside. */
function sessionOfCharge({ sessionId, deletedSessionId }: ContractEvent): string | undefined {
  return sessionId ?? deletedSessionId;
}

export function signedUnits(event: ContractEvent): number {
  return chargeSign(event) * contractEventUnits(event);
}

function netUnits(events: readonly ContractEvent[]): number {
  return sumOf(events, signedUnits);
}

/** Of the events of one instant a session's reversal was made before its new charge. */
function asTheBalanceMoved(a: ContractEvent, b: ContractEvent): number {
  return (
    Date.parse(a.createdAt) - Date.parse(b.createdAt) ||
    Number(isManualCorrection(a)) - Number(isManualCorrection(b)) ||
    chargeSign(a) - chargeSign(b)
  );
}

interface BalanceMove {
  readonly isByHand: boolean;
  readonly units: number;
  /**
   * The same without the gaps of a session that is charged again later, as when its length is corrected: what was given
   * for it meanwhile stays with it.
   */
  readonly lasting: number;
}

function movesInTime(events: readonly ContractEvent[]): readonly BalanceMove[] {
  const log = events.toSorted(asTheBalanceMoved);
  const lasting = new Map<ContractEvent, number>();
  for (const [sessionId, ofSession] of groupBy(log, sessionOfCharge)) {
    if (!sessionId) continue;
    const held = ofSession.map((_, at) => netUnits(ofSession.slice(0, at + 1)));
    const filled = held.map((_, at) => Math.min(Math.max(...held.slice(0, at + 1)), Math.max(...held.slice(at))));
    for (const [at, event] of ofSession.entries()) lasting.set(event, (filled[at] ?? 0) - (filled[at - 1] ?? 0));
  }
  return log.map((event) => {
    const units = signedUnits(event);
    return { isByHand: isManualCorrection(event), units, lasting: lasting.get(event) ?? units };
  });
}

/** Of one package's events, which keep their identity while other packages change. */
const chargesOf = memoized((events: readonly ContractEvent[]) => {
  const bySession = new Map<string, number>();
  let ofForgottenSessions = 0;
  for (const event of events) {
    const units = signedUnits(event);
    const sessionId = sessionOfCharge(event);
    if (sessionId) bySession.set(sessionId, (bySession.get(sessionId) ?? 0) + units);
    else if (!isManualCorrection(event)) ofForgottenSessions += units;
  }
  let sessions = 0;
  for (const [sessionId, units] of bySession) {
    if (units > 0) sessions += units;
    else bySession.delete(sessionId);
  }
  return {
    bySession,
    sessions,
    /** Older charges, which have lost their session. */
    ofForgottenSessions: Math.max(0, ofForgottenSessions),
    /** In the order of time; empty without corrections. */
    corrected: events.some(isManualCorrection) ? movesInTime(events) : NONE,
  };
});
