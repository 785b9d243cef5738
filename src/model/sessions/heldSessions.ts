import type { Session } from '@/model/records/session';
import { memoized } from '@/model/slices/memoized';
import { sessionsOfClient } from './sessionIndex';
import { compareByDateTime, sessionOrder } from './sessionOrder';
import { isHeldStatus } from './sessionStatus';

export function heldSessionsNewestFirst(sessions: readonly Session[], clientId: string): readonly Session[] {
  return heldNewestFirst(sessionsOfClient(sessions, clientId));
}

/** The same client's, strictly before this one, newest first. */
export function previousHeldSessions(sessions: readonly Session[], session: Session): Session[] {
  return heldSessionsNewestFirst(sessions, session.clientId).filter(
    (other) => other.id !== session.id && compareByDateTime(other, session) < 0,
  );
}

/** The last time of the same program day. Two sessions without a program are comparable too. */
export function previousComparableSession(sessions: readonly Session[], session: Session): Session | null {
  const isSameDay = ({ programId, dayId }: Session) => programId === session.programId && dayId === session.dayId;
  return previousHeldSessions(sessions, session).find(isSameDay) ?? null;
}

const heldNewestFirst = memoized((ofClient: readonly Session[]) =>
  ofClient.filter(({ status }) => isHeldStatus(status)).sort((a, b) => sessionOrder(b, a)),
);
