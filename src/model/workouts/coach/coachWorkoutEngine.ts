/*
 * Lets the coach's own workouts use the same reducer as client sessions. An action passes a list
 * of accepted types and a check that it touches only this workout or the coach's memory; then a
 * small document is built, the reducer runs on it, and the result is turned back into a workout
 * and memory. Each refusal returns the state object itself, so callers can tell by identity that
 * nothing happened. The check has to come before the reducer, which sees neither the client
 * records nor the other own workouts and so can't notice a clash with them.
 */
import { defined, patched } from '@/core/fields';
import { isOneOf } from '@/core/narrow';
import { createEmptyAppState } from '@/model/document/emptyState';
import type { WorkoutAction } from '@/model/records/action';
import type { AppState } from '@/model/records/appState';
import { COACH_WORKOUT_STATUSES, type CoachWorkout, type CoachWorkoutMemory } from '@/model/records/coachWorkout';
import { findById, replaceById } from '@/model/slices/listEdits';
import { findExecution, findSet } from '@/model/workouts/workoutIndex';
import { COACH_SELF_CLIENT_ID, coachWorkoutAsSession, goalsOfCoach, setupsOfCoach } from './coachWorkoutView';
import { cleanCoachWorkout, withoutClientId } from './normalizeCoachWorkouts';

/**
 * A type missing here is ignored for own workouts. One that is added also needs a case in
 * staysInside, which otherwise yields undefined and so refuses it.
 */
const COACH_WORKOUT_ENGINE_ACTION_TYPES = [
  'SELECT_SESSION_EXERCISE',
  'UPDATE_SESSION',
  'ADD_EXERCISE_EXECUTION',
  'UPDATE_EXERCISE_EXECUTION',
  'DELETE_EXERCISE_EXECUTION',
  'ADD_WORKOUT_SET',
  'UPDATE_WORKOUT_SET',
  'DELETE_WORKOUT_SET',
  'REORDER_SESSION_EXERCISES',
  'SESSION_REMOVE_PLANNED_EXERCISE',
  'SET_SESSION_EXERCISE_OVERRIDE',
  'CLEAR_SESSION_EXERCISE_OVERRIDE',
  'ADD_TRAINING_REMINDER',
  'UPDATE_TRAINING_REMINDER',
  'DELETE_TRAINING_REMINDER',
  'ACKNOWLEDGE_TRAINING_REMINDER',
  'SET_EXERCISE_SETUP',
  'SET_EXERCISE_GOAL',
  'REMOVE_EXERCISE_GOAL',
] as const satisfies readonly WorkoutAction['type'][];

/**
 * Runs an ordinary workout action on one of the coach's own workouts: the reducer gets a small document in which
 * the workout is a session, and what it makes of it is copied back. What does not apply gives the same state.
 */
export function applyCoachWorkoutAction(
  state: AppState,
  workoutId: string,
  action: WorkoutAction,
  reducer: (state: AppState, action: WorkoutAction) => AppState,
): AppState {
  const workout = findById(state.coachWorkouts, workoutId);
  if (!workout || !isOneOf(COACH_WORKOUT_ENGINE_ACTION_TYPES, action.type)) return state;
  if (!staysInside(state, workout, action)) return state;

  const before = workingDocument(state, workout);
  const after = reducer(before, action);
  // The comparison is with the small document, which is built anew for each call, so a reducer
  // that does nothing must return the object it got.
  const changed = after === before ? null : workoutFrom(after, workout);
  if (!changed) return state;
  // Only these two fields are written back. Whatever the reducer does to the exercises or programs
  // of the small document is dropped.
  return patched(state, {
    coachWorkouts: replaceById(state.coachWorkouts, changed),
    coachWorkoutMemory: memoryFrom(after, before, state.coachWorkoutMemory),
  });
}

function staysInside(state: AppState, workout: CoachWorkout, action: WorkoutAction): boolean {
  const { type, payload } = action;
  const isOwnSession = (sessionId: string) => sessionId === workout.id;
  // Compared by identity, as the workout was taken from this same list. Leaving it out means that
  // an id it already holds is not refused below; the reducer decides what to do with it.
  const others = state.coachWorkouts.filter((other) => other !== workout);
  switch (type) {
    case 'UPDATE_SESSION':
      // Both are needed: the right id with a client's clientId would turn the workout into that
      // client's session.
      return isOwnSession(payload.id) && payload.clientId === COACH_SELF_CLIENT_ID;
    case 'SELECT_SESSION_EXERCISE':
    case 'ADD_EXERCISE_EXECUTION':
      // Ids must stay unique across client records and all own workouts, because the merged view
      // puts them into one list.
      return (
        isOwnSession(payload.sessionId) &&
        !findExecution(state.exerciseExecutions, payload.id) &&
        !others.some((other) => holds(other.executions, payload.id))
      );
    case 'ADD_WORKOUT_SET':
      return (
        isOwnSession(payload.sessionId) &&
        !findSet(state.workoutSets, payload.id) &&
        !others.some((other) => holds(other.sets, payload.id))
      );
    case 'UPDATE_EXERCISE_EXECUTION':
      return isOwnSession(payload.sessionId) && holds(workout.executions, payload.id);
    case 'DELETE_EXERCISE_EXECUTION':
      // The payload of a deletion is not checked for a session, so belonging is judged by the id
      // alone.
      return holds(workout.executions, payload.id);
    case 'UPDATE_WORKOUT_SET':
      return isOwnSession(payload.sessionId) && holds(workout.sets, payload.id);
    case 'DELETE_WORKOUT_SET':
      return holds(workout.sets, payload.id);
    case 'REORDER_SESSION_EXERCISES':
    case 'SESSION_REMOVE_PLANNED_EXERCISE':
    case 'SET_SESSION_EXERCISE_OVERRIDE':
    case 'CLEAR_SESSION_EXERCISE_OVERRIDE':
    case 'ADD_TRAINING_REMINDER':
      return isOwnSession(payload.sessionId);
    // A reminder left in one workout is read, and so acknowledged, in a later one.
    case 'UPDATE_TRAINING_REMINDER':
    case 'DELETE_TRAINING_REMINDER':
    case 'ACKNOWLEDGE_TRAINING_REMINDER':
      // Checked against the shared memory and not the workout: a reminder with sessionId cw2 may
      // be deleted while cw1 is open.
      return holds(state.coachWorkoutMemory.reminders, payload.id);
    case 'SET_EXERCISE_SETUP':
    case 'SET_EXERCISE_GOAL':
    case 'REMOVE_EXERCISE_GOAL':
      return payload.clientId === COACH_SELF_CLIENT_ID;
  }
}

function holds(list: readonly { readonly id: string }[], id: string): boolean {
  return findById(list, id) !== undefined;
}

/** The other workouts stay out: no accepted action reads or writes their exercises and sets. */
function workingDocument(state: AppState, workout: CoachWorkout): AppState {
  const { setups, reminders, goals } = state.coachWorkoutMemory;
  // Executions, sets and overrides go in whole, and workoutFrom takes the lists back whole,
  // without filtering by session. A record of another workout put in here would end up in this
  // one.
  return {
    ...createEmptyAppState(),
    exercises: state.exercises,
    programs: state.programs,
    sessions: [coachWorkoutAsSession(workout)],
    exerciseExecutions: workout.executions,
    workoutSets: workout.sets,
    sessionExerciseOverrides: workout.overrides,
    // With an order, even an empty one, what is added would stand there alone, and so come first.
    sessionExerciseOrders: workout.exerciseOrder.length > 0 ? { [workout.id]: workout.exerciseOrder } : {},
    trainingReminders: reminders,
    exerciseSetups: setupsOfCoach(setups),
    exerciseGoals: goalsOfCoach(goals),
  };
}

/** Made from the session, not laid over the old workout: a name or a length taken away must stay away. */
function workoutFrom(document: AppState, { id, startedAt, completedAt }: CoachWorkout): CoachWorkout | null {
  const session = findById(document.sessions, id);
  // A session may have statuses that an own workout can't, such as `no_show`. Null makes the
  // caller drop the whole action, along with any change to the memory.
  if (!session || !isOneOf(COACH_WORKOUT_STATUSES, session.status)) return null;
  // The run times come from the old workout because its session form leaves them out. An empty
  // order makes the round trip too: it was not put into the document, so its absence is read as an
  // empty list.
  return cleanCoachWorkout({
    ...defined({ startedAt, completedAt }),
    ...session,
    status: session.status,
    executions: document.exerciseExecutions,
    sets: document.workoutSets,
    overrides: document.sessionExerciseOverrides,
    exerciseOrder: document.sessionExerciseOrders[id] ?? [],
  });
}

function memoryFrom(after: AppState, before: AppState, memory: CoachWorkoutMemory): CoachWorkoutMemory {
  const { exerciseSetups: setups, exerciseGoals: goals } = after;
  // Setups and goals carry the coach's client id only inside the document. An unchanged list is
  // recognised by identity and the stored one kept, since stripping the id again would make new
  // objects for nothing. Reminders went in as they are and need no conversion.
  return patched(memory, {
    setups: setups === before.exerciseSetups ? memory.setups : setups.map(withoutClientId),
    goals: goals === before.exerciseGoals ? memory.goals : goals.map(withoutClientId),
    reminders: after.trainingReminders,
  });
}
