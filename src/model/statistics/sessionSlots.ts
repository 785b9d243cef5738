import { sessionUnits } from '@/model/money/sessionUnits';
import type { Session, SessionStatus } from '@/model/records/session';
import type { LocalDate, TimeOfDay } from '@/model/records/values';

export interface SessionSlot {
  readonly date: LocalDate;
  readonly time: TimeOfDay;
  /** Of its longest session. */
  readonly hours: number;
  readonly clientIds: readonly string[];
}

/** Sessions at one time are one workout. A notebook tells no time, so there each session is a workout of its own. */
export function workoutKeyOf({ id, date, time, fromNotebook }: Session): string {
  return fromNotebook ? id : `${date} ${time}`;
}

/** Where one of a pair is finished and the other still planned, the hour is held and nothing of it is ahead. */
export function outsideHeldHours(sessions: readonly Session[]): readonly Session[] {
  const held = new Set(sessions.flatMap((session) => (session.status === 'done' ? workoutKeyOf(session) : [])));
  return sessions.filter((session) => !held.has(workoutKeyOf(session)));
}

/** The coach's workouts of one status. Both days count. */
export function groupSessionsBySlot(
  sessions: readonly Session[],
  from: LocalDate,
  to: LocalDate,
  status: SessionStatus,
): readonly SessionSlot[] {
  const slots = new Map<string, SessionSlot>();
  for (const session of sessions) {
    const { date, time } = session;
    if (session.status !== status || date < from || date > to) continue;
    const key = workoutKeyOf(session);
    const { hours = 0, clientIds = [] } = slots.get(key) ?? {};
    slots.set(key, {
      date,
      time,
      hours: Math.max(hours, sessionUnits(session)),
      clientIds: [...clientIds, session.clientId],
    });
  }
  return [...slots.values()];
}
