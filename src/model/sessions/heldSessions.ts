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

/**
 * An hour of the calendar that was also copied from a paper notebook stands in the history twice, but counts once. What
 * the client did alone that day is a workout of its own.
 */
export function withoutCopiedHours<Hour extends Pick<Session, 'clientId' | 'date' | 'status' | 'fromNotebook'>>(
  sessions: readonly Hour[],
): readonly Hour[] {
  const written = sessions.filter(({ status, fromNotebook }) => status === 'done' && fromNotebook);
  if (written.length === 0) return sessions;
  // Few days of a long history are in a notebook, so only their keys are built.
  const days = new Set(written.map(({ date }) => date));
  const isHour = ({ status, fromNotebook, date }: Hour) => status === 'done' && !fromNotebook && days.has(date);
  const dayOf = ({ clientId, date }: Hour) => `${date} ${clientId}`;
  const heldOn = new Set(sessions.filter(isHour).map(dayOf));
  const copied = new Set(written.filter((session) => heldOn.has(dayOf(session))));
  return copied.size > 0 ? sessions.filter((session) => !copied.has(session)) : sessions;
}

const heldNewestFirst = memoized((ofClient: readonly Session[]) =>
  ofClient.filter(({ status }) => isHeldStatus(status)).sort((a, b) => sessionOrder(b, a)),
);
