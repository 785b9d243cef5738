import { defined } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import type { CoachWorkout } from '@/model/records/coachWorkout';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import type { ExerciseExecution } from '@/model/records/workout';
import { requestsInForce } from '@/model/schedule/booking/requestLists';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { sessionsOverlap } from '@/model/sessions/sessionsOverlap';

/** The workout that the session form describes. An edited one keeps what was planned and done in it. */
export function coachWorkoutFromSession(
  session: Session,
  id: string,
  edited: CoachWorkout | undefined,
  copiedExecutions: readonly ExerciseExecution[] = [],
): CoachWorkout {
  const { clientId, contractId, fromNotebook, fromPastCoach, status, ...fields } = session;
  return defined({
    executions: copiedExecutions,
    sets: [],
    exerciseOrder: [],
    overrides: [],
    ...edited,
    ...fields,
    id,
    status: status === 'done' || status === 'cancelled' ? status : 'planned',
    durationHours: session.durationHours,
  });
}

/** Why these workouts can't be saved, or null. `replacedIds` are stored workouts that they take the place of. */
export function coachWorkoutConflictText(
  workouts: readonly CoachWorkout[],
  replacedIds: readonly string[],
  state: Pick<AppState, 'sessions' | 'coachWorkouts' | 'bookingRequests'>,
): string | null {
  const gone = new Set([...replacedIds, ...workouts.map(({ id }) => id)]);
  const busy: Parameters<typeof sessionsOverlap>[0][] = [
    ...state.sessions.filter(({ status }) => status === 'planned'),
    ...state.coachWorkouts.filter(({ id, status }) => status !== 'cancelled' && !gone.has(id)),
    // An accepted counter-offer is promised to the client before it becomes a session.
    ...requestsInForce(state.bookingRequests, state.sessions).flatMap(
      ({ status, counterDate: date, counterTime: time, durationHours }) =>
        status === 'accepted' && date && time ? { date, time, durationHours } : [],
    ),
  ];
  for (const workout of workouts.filter(({ status }) => status !== 'cancelled')) {
    if (busy.some((taken) => sessionsOverlap(workout, taken))) {
      return `${workout.date}, ${workout.time}: время уже занято. Выберите другое время.`;
    }
    busy.push(workout);
  }
  return null;
}

export function isCoachWorkoutStarted({ startedAt, sets }: CoachWorkout): boolean {
  return Boolean(startedAt) || sets.length > 0;
}

/** Both lists begin nearest to today. A planned workout whose day has passed is history. */
export function splitCoachWorkouts(
  workouts: readonly CoachWorkout[],
  today: LocalDate,
): { upcoming: CoachWorkout[]; history: CoachWorkout[] } {
  const isUpcoming = ({ status, date }: CoachWorkout) => status === 'planned' && date >= today;
  return {
    upcoming: workouts.filter(isUpcoming).sort(compareByDateTime),
    history: workouts.filter((workout) => !isUpcoming(workout)).sort((a, b) => compareByDateTime(b, a)),
  };
}
