import { sumOf } from '@/core/arithmetic';
import { sessionUnits } from '@/model/money/sessionUnits';
import type { Session } from '@/model/records/session';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';

/** What a session takes from the card's own balance, the one from before packages. `contractId` null: not charged. */
export function unitsOnCard(session: Session): number {
  return session.status === 'done' && session.contractId !== null && !session.fromNotebook ? sessionUnits(session) : 0;
}

export function heldUnitsOnCard(clientId: string, sessions: readonly Session[]): number {
  return sumOf(sessionsOfClient(sessions, clientId), unitsOnCard);
}
