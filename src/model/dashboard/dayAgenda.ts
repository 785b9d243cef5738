/*
 * Answers what one day holds: its sessions and coach workouts, how many workouts that makes, which
 * comes next, which are under way, and the short texts that go with a session. The session lists
 * start from sessionsOnDate, and those shown in order are sorted by compareByDateTime.
 * nextSessionOfDay leans on that order, since it takes the first planned session it meets.
 */
import { minutesUntil } from '@/core/dates/timeOfDay';
import type { AppState } from '@/model/records/appState';
import type { CoachWorkout } from '@/model/records/coachWorkout';
import type { Program } from '@/model/records/program';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { withoutCopiedHours } from '@/model/sessions/heldSessions';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { compareByDateTime, type Moment } from '@/model/sessions/sessionOrder';
import { memoized } from '@/model/slices/memoized';
import { memoizedByKey } from '@/model/slices/memoizedByKey';
import { byId } from '@/model/slices/sliceIndex';
import { setsOfSession } from '@/model/workouts/session/sessionSets';

/**
 * Minutes left until the start, so a negative number means that the start has passed.
 */
const NOW_FROM_MINUTES = -30;
const NOW_TO_MINUTES = 5;
const COUNTDOWN_MINUTES = 120;

/**
 * Sorts a copy, because the array from the session index must keep its own order.
 */
const earliestFirst = memoized((sessions: readonly Session[]) => sessions.toSorted(compareByDateTime));

/** Of every status, earliest first. */
export function daySessions(sessions: readonly Session[], date: LocalDate): readonly Session[] {
  return earliestFirst(sessionsOnDate(sessions, date));
}

export const dayCoachWorkouts = memoizedByKey((date, workouts: readonly CoachWorkout[]): readonly CoachWorkout[] =>
  workouts.filter((workout) => workout.date === date).sort(compareByDateTime),
);

/** A pair that trains at one time is one workout. */
export function dayWorkoutCount(sessions: readonly Session[], date: LocalDate): number {
  const taking = withoutCopiedHours(sessionsOnDate(sessions, date)).filter(({ status }) => status !== 'cancelled');
  // Counts distinct times: two clients at 10:00 and one at 12:00 make 2.
  return new Set(taking.map(({ time }) => time)).size;
}

/** It stays the next one after its time has passed, until the coach says what became of it. */
export function nextSessionOfDay(sessions: readonly Session[], date: LocalDate): Session | undefined {
  return daySessions(sessions, date).find(({ status }) => status === 'planned');
}

/** Begun and not finished: today's, and the live workout of whichever day. */
export function inProgressSessionsToday(
  {
    sessions,
    workoutSets,
    activeWorkoutSessionId,
  }: Pick<AppState, 'sessions' | 'workoutSets' | 'activeWorkoutSessionId'>,
  today: LocalDate,
): readonly Session[] {
  // Looked up by id among all sessions, as the live workout may belong to another day.
  const active = activeWorkoutSessionId ? byId(sessions).get(activeWorkoutSessionId) : undefined;
  // Today's live session is already in the first list, so adding it again would show it twice. The
  // live one has to pass the same filter: without a set, or once it is no longer planned, it drops
  // out.
  return [...sessionsOnDate(sessions, today), ...(active && active.date !== today ? [active] : [])]
    .filter(({ id, status }) => status === 'planned' && setsOfSession(workoutSets, id).length > 0)
    .sort(compareByDateTime);
}

export function sessionStartLabel({ date, time }: Moment, now: Date): string | null {
  const minutes = minutesUntil(date, time, now);
  // Both bounds still get a label: -30 and 120 do, -31 and 121 do not.
  if (minutes < NOW_FROM_MINUTES || minutes > COUNTDOWN_MINUTES) return null;
  return minutes <= NOW_TO_MINUTES ? 'Сейчас' : `Через ${minutes} мин`;
}

export function sessionProgramLine(session: Session, programs: readonly Program[]): string | null {
  return session.sessionType === 'online' ? 'Онлайн-тренировка' : sessionProgramName(session, programs);
}

/** The day's name, else the program's. */
export function sessionProgramName(session: Session, programs: readonly Program[]): string | null {
  const program = session.programId ? byId(programs).get(session.programId) : undefined;
  // With || an empty name counts as missing, so a nameless day falls back to its program, as does
  // a day that the program does not have.
  return program?.days.find(({ id }) => id === session.dayId)?.name || program?.name || null;
}
