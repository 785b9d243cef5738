/** The lists and totals of everything that a client trains. */
import { daysBetween } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Session, SessionStatus } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { heldSessionsNewestFirst, withoutCopiedHours } from '@/model/sessions/heldSessions';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { splitClientWorkouts } from '@/model/workouts/client/clientWorkoutStatus';
import type { LinkedBundle } from './clientBundle';
import { type ClientSessionRow, clientSessionRows } from './sessionRows';

const RECENT_DAYS = 30;

type Records = Pick<LinkedBundle, 'sessions' | 'programs' | 'workoutSets' | 'exercises' | 'clientWorkouts'>;

export type WorkoutListItem = { readonly id: string; readonly date: LocalDate } & (
  | { readonly kind: 'coach'; readonly row: ClientSessionRow }
  | { readonly kind: 'own'; readonly workout: ClientWorkout }
);

export interface WorkoutLists {
  readonly upcoming: readonly WorkoutListItem[];
  readonly past: readonly WorkoutListItem[];
}

/** Both lists begin nearest to today. On one date the coach's sessions stand before the client's own workouts. */
export function clientWorkoutLists(records: Records, clientId: string, today: LocalDate): WorkoutLists {
  const withCoach = clientSessionRows(records, clientId, today);
  const own = splitClientWorkouts(records.clientWorkouts, today);
  const itemsOf = (list: keyof WorkoutLists): WorkoutListItem[] => [
    ...withCoach[list].map((row) => ({ kind: 'coach' as const, id: row.sessionId, date: row.date, row })),
    ...own[list].map((workout) => ({ kind: 'own' as const, id: workout.id, date: workout.date, workout })),
  ];
  return {
    upcoming: itemsOf('upcoming').sort((a, b) => compareText(a.date, b.date)),
    past: itemsOf('past').sort((a, b) => compareText(b.date, a.date)),
  };
}

/** What a tap on the session's row opens. One that was held without a set still has its chat. */
export function sessionViewKind({
  status,
  dayName,
  hasFact,
}: Pick<ClientSessionRow, 'status' | 'dayName' | 'hasFact'>): 'plan' | 'fact' | null {
  if (status === 'planned' || (status === 'solo' && dayName)) return 'plan';
  return hasFact || isHeldStatus(status) ? 'fact' : null;
}

export function hasSessionFact({ hasFact, status }: ClientSessionRow): boolean {
  return hasFact && status !== 'planned';
}

/** What the row says of a session that was held without a set. */
export function missingFactNote(row: ClientSessionRow): string | null {
  return !row.hasFact && sessionViewKind(row) === 'fact' ? missingFactText(row.status) : null;
}

export function missingFactText(status: SessionStatus): string {
  return status === 'solo' ? 'Подходы не отмечены' : 'Тренер не записал, что делали';
}

export interface AttendanceSummary {
  readonly totalDone: number;
  readonly last30Days: number;
  readonly lastSessionDaysAgo: number | null;
}

export function clientAttendanceSummary(
  sessions: readonly Session[],
  clientId: string,
  today: LocalDate,
): AttendanceSummary {
  const held = withoutCopiedHours(heldSessionsNewestFirst(sessions, clientId));
  const daysAgo = held.filter(({ date }) => date <= today).map(({ date }) => daysBetween(date, today));
  return {
    totalDone: held.length,
    last30Days: daysAgo.filter((days) => days < RECENT_DAYS).length,
    lastSessionDaysAgo: daysAgo[0] ?? null,
  };
}
