import { sameValue } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import type { CoachWorkout, CoachWorkoutMemory } from '@/model/records/coachWorkout';
import type { Session } from '@/model/records/session';
import { appended } from '@/model/slices/listEdits';
import { memoized } from '@/model/slices/memoized';

/** The client under whom the coach's own training appears. No card has this id. */
export const COACH_SELF_CLIENT_ID = 'coach:self';

export const coachWorkoutAsSession = memoized((workout: CoachWorkout): Session => {
  const { executions, sets, exerciseOrder, overrides, startedAt, completedAt, ...session } = workout;
  return { ...session, clientId: COACH_SELF_CLIENT_ID, contractId: null };
});

/** The coach's setups and goals as those of a client. */
export const setupsOfCoach = memoized((setups: CoachWorkoutMemory['setups']) => setups.map(asOwn));
export const goalsOfCoach = memoized((goals: CoachWorkoutMemory['goals']) => goals.map(asOwn));

/** A view in which the coach is one more client, so that the screens of a workout serve him too. Never saved. */
export const mergeCoachWorkoutsIntoState = memoized((state: AppState): AppState => {
  const { coachWorkouts: workouts, coachWorkoutMemory: memory } = state;
  return {
    ...state,
    sessions: mergedSessions(state.sessions, workouts),
    exerciseExecutions: mergedExecutions(state.exerciseExecutions, workouts),
    workoutSets: mergedSets(state.workoutSets, workouts),
    sessionExerciseOverrides: mergedOverrides(state.sessionExerciseOverrides, workouts),
    sessionExerciseOrders: mergedOrders(state.sessionExerciseOrders, workouts),
    exerciseSetups: appended(state.exerciseSetups, setupsOfCoach(memory.setups)),
    exerciseGoals: appended(state.exerciseGoals, goalsOfCoach(memory.goals)),
    trainingReminders: appended(state.trainingReminders, memory.reminders),
  };
});

const mergedSessions = followedBy((workout) => [coachWorkoutAsSession(workout)]);
const mergedExecutions = followedBy((workout) => workout.executions);
const mergedSets = followedBy((workout) => workout.sets);
const mergedOverrides = followedBy((workout) => workout.overrides);

const mergedOrders = mergedSlice(
  (workout) => [workout.id, workout.exerciseOrder] as const,
  (orders: AppState['sessionExerciseOrders'], own) => ({ ...orders, ...Object.fromEntries(own) }),
);

function followedBy<T>(recordsOf: (workout: CoachWorkout) => readonly T[]) {
  return mergedSlice(recordsOf, (slice: readonly T[], own) => slice.concat(...own));
}

/** A set added to one workout makes the view's sets anew, and leaves the other long slices as they were. */
function mergedSlice<Slice extends object, Part>(
  partOf: (workout: CoachWorkout) => Part,
  merge: (slice: Slice, parts: readonly Part[]) => Slice,
) {
  const last = new WeakMap<Slice, { parts: readonly Part[]; merged: Slice }>();
  return (slice: Slice, workouts: readonly CoachWorkout[]): Slice => {
    if (workouts.length === 0) return slice;
    const parts = workouts.map(partOf);
    const known = last.get(slice);
    if (known && sameValue(known.parts, parts)) return known.merged;
    const merged = merge(slice, parts);
    last.set(slice, { parts, merged });
    return merged;
  };
}

function asOwn<T extends object>(record: T): T & { readonly clientId: string } {
  return { ...record, clientId: COACH_SELF_CLIENT_ID };
}
