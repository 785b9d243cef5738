import { sumOf } from '@/core/arithmetic';
import { chargeSign } from '@/model/money/contracts/chargeSign';
import { isManualCorrection } from '@/model/money/contracts/contractEvents';
import { sessionsOfContract } from '@/model/money/contracts/contractIndex';
import { eventsOfContract, hasNetDeduction } from '@/model/money/contracts/deductedUnits';
import { pairSlotPartnerSessions } from '@/model/money/sharing/pairSessions';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { byId, groupBy, NONE } from '@/model/slices/sliceIndex';

/**
 * The charges that a pair's sessions owe to a partner whose card has been deleted since, by session. When he trained is
 * forgotten, but a session that was held on the package without a charge shared an hour with one that had it.
 */
export function chargesByDeletedPartner(
  contract: Contract,
  sessions: readonly Session[],
  events: readonly ContractEvent[],
): ReadonlyMap<string, ContractEvent> {
  const orphans = contract.pairClientId ? chargesWithoutSession(contract, sessions, events) : [];
  if (orphans.length === 0) return new Map();
  const isPaidByPartner = (session: Session) =>
    (session.status === 'done' || session.absenceCharged === true) &&
    ![session, ...pairSlotPartnerSessions(session, contract, sessions, { clients: NONE, contractEvents: events })].some(
      ({ id }) => hasNetDeduction(events, id),
    );
  const shared = sessionsOfContract(sessions, contract.id).filter(isPaidByPartner).sort(compareByDateTime);
  return new Map(orphans.slice(0, shared.length).map((charge, at) => [shared[at]?.id ?? '', charge]));
}

/** Those that still stand. Older ones have lost even the name of their session. */
function chargesWithoutSession(
  { id }: Contract,
  sessions: readonly Session[],
  events: readonly ContractEvent[],
): readonly ContractEvent[] {
  const log = eventsOfContract(events, id).filter(
    (event) => chargeSign(event) !== 0 && !isManualCorrection(event) && !byId(sessions).has(event.sessionId ?? ''),
  );
  return [...groupBy(log, ({ sessionId }) => sessionId).values()].flatMap((ofSession) => {
    const standing = Math.max(0, sumOf(ofSession, chargeSign));
    const charges = ofSession.filter((event) => chargeSign(event) > 0);
    return charges.slice(charges.length - standing);
  });
}
