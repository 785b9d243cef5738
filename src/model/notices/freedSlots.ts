import { addDays } from '@/core/dates/localDate';
import { addHoursToTime, MINUTES_PER_DAY, timeToMinutes } from '@/core/dates/timeOfDay';
import { sameValue } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { hoursTaken } from '@/model/schedule/hours/workingDay';
import { type Span, spansOverlap } from '@/model/schedule/slots/busyIntervals';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { changedSpan } from '@/model/slices/changedSpan';

const FREED_SLOTS_LIMIT = 50;

export interface FreedSlot {
  readonly date: LocalDate;
  readonly start: TimeOfDay;
  /** Wrapped at midnight. */
  readonly end: TimeOfDay;
}

type Calendar = Pick<AppState, 'sessions' | 'availabilityRules'>;

/** The times that planned sessions took in the baseline and that nothing takes now, for clients who wait for one. */
export function findFreedSlots(baseline: Pick<Calendar, 'sessions'>, current: Calendar, today: LocalDate): FreedSlot[] {
  const { start, beforeEnd } = changedSpan(baseline.sessions, current.sessions);
  const freed: FreedSlot[] = [];
  for (const was of baseline.sessions.slice(start, beforeEnd)) {
    if (freed.length === FREED_SLOTS_LIMIT) break;
    if (was.status !== 'planned' || was.date < today) continue;
    if (standsStill(was, current.sessions) || isOccupied(was, current)) continue;
    const slot = {
      date: was.date,
      start: was.time,
      end: addHoursToTime(was.time, hoursTaken(was, current.availabilityRules)),
    };
    if (!freed.some((other) => sameValue(other, slot))) freed.push(slot);
  }
  return freed;
}

/** A session that was marked as held or missed has used its time, not given it up. */
function standsStill(was: Session, sessions: readonly Session[]): boolean {
  return sessionsOnDate(sessions, was.date).some(
    ({ id, time, status }) => id === was.id && time === was.time && status !== 'cancelled',
  );
}

/** A late session runs past midnight, so the days before and after are looked at too. */
function isOccupied(was: Session, { sessions, availabilityRules }: Calendar): boolean {
  const spanOf = (session: Session, daysLater: number): Span => {
    const start = daysLater * MINUTES_PER_DAY + timeToMinutes(session.time);
    return { start, end: start + hoursTaken(session, availabilityRules) * 60 };
  };
  const span = spanOf(was, 0);
  return [0, -1, 1].some((days) =>
    sessionsOnDate(sessions, addDays(was.date, days)).some(
      (other) => other.status === 'planned' && spansOverlap(span, spanOf(other, days)),
    ),
  );
}
