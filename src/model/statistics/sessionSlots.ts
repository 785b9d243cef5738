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

/** The coach's workouts of one status: a pair that trains at one time is one workout. Both days count. */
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
    const key = `${date} ${time}`;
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
