import { nowInstant, nowInstantAfter } from '@/core/dates/instant';
import type { WorkoutAction } from '@/model/records/action';
import type { AppState } from '@/model/records/appState';
import type {
  ExerciseExecution,
  OrderKey,
  ReminderType,
  SessionExerciseOverride,
  TrainingReminder,
  WorkoutSet,
} from '@/model/records/workout';
import { dedupeExecutions } from '@/model/workouts/session/executions';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { setsOfSession } from '@/model/workouts/session/sessionSets';
import { executionsOfSession } from '@/model/workouts/workoutIndex';

/** A client's session, or one of the coach's own workouts seen as a session. */
interface WorkoutTarget {
  readonly getState: () => AppState;
  readonly dispatch: (...actions: readonly WorkoutAction[]) => void;
}

/** What is done in a workout without the server, and therefore in the same way for a client and for the coach. */
export function workoutActions({ dispatch, getState }: WorkoutTarget) {
  const executionsOf = (sessionId: string) => executionsOfSession(getState().exerciseExecutions, sessionId);

  function setCompleted(executions: readonly (ExerciseExecution | undefined)[], completedManually: boolean): void {
    const updates = executions.flatMap((execution): WorkoutAction | [] =>
      execution && !isRecordedByClient(execution) && Boolean(execution.completedManually) !== completedManually
        ? { type: 'UPDATE_EXERCISE_EXECUTION', payload: { ...execution, completedManually } }
        : [],
    );
    dispatch(...updates);
  }

  return {
    /** The id of the execution that now stands for the exercise; null when the pick changes nothing. */
    selectSessionExercise(execution: ExerciseExecution, replaceExecutionId?: string | null): string | null {
      const before = getState();
      dispatch({
        type: 'SELECT_SESSION_EXERCISE',
        payload: execution,
        ...(replaceExecutionId && { replaceExecutionId }),
      });
      if (getState() === before) return null;
      const standing = dedupeExecutions(executionsOf(execution.sessionId)).find(isOf(execution.exerciseId));
      return (standing ?? execution).id;
    },

    addExerciseExecution: (execution: ExerciseExecution) =>
      dispatch({ type: 'ADD_EXERCISE_EXECUTION', payload: execution }),
    updateExerciseExecution: (execution: ExerciseExecution) =>
      dispatch({ type: 'UPDATE_EXERCISE_EXECUTION', payload: execution }),
    deleteExerciseExecution: (id: string) => dispatch({ type: 'DELETE_EXERCISE_EXECUTION', payload: { id } }),

    completeExerciseManually: (sessionId: string, exerciseId: string) =>
      setCompleted([executionsOf(sessionId).find(isOf(exerciseId))], true),
    /** The opposite, by exercise as a spoken command needs it. The console goes on with one execution, also a client's. */
    uncompleteExerciseManually: (sessionId: string, exerciseId: string) =>
      setCompleted([executionsOf(sessionId).find(isOf(exerciseId))], false),

    finalizeSessionExercises(sessionId: string): void {
      const sets = setsOfSession(getState().workoutSets, sessionId);
      const begun = executionsOf(sessionId).filter(({ exerciseId }) => sets.some(isOf(exerciseId)));
      setCompleted(begun, true);
    },

    addWorkoutSet: (set: WorkoutSet, rested?: WorkoutSet) =>
      dispatch({ type: 'ADD_WORKOUT_SET', payload: set, ...(rested && { rested }) }),
    updateWorkoutSet: (set: WorkoutSet) => dispatch({ type: 'UPDATE_WORKOUT_SET', payload: set }),

    reorderSessionExercises: (sessionId: string, orderedKeys: readonly OrderKey[]) =>
      dispatch({ type: 'REORDER_SESSION_EXERCISES', payload: { sessionId, orderedKeys } }),
    /** A new order without one exercise. The screens delete the exercise itself, and its place goes with it. */
    sessionRemovePlannedExercise: (sessionId: string, newOrder: readonly OrderKey[]) =>
      dispatch({ type: 'SESSION_REMOVE_PLANNED_EXERCISE', payload: { sessionId, newOrder } }),
    /** Overrides come from older versions, which the plan still honours; today's screens write a plan of the session. */
    setSessionExerciseOverride: (override: SessionExerciseOverride) =>
      dispatch({ type: 'SET_SESSION_EXERCISE_OVERRIDE', payload: override }),
    clearSessionExerciseOverride: (sessionId: string, programExerciseId: string) =>
      dispatch({ type: 'CLEAR_SESSION_EXERCISE_OVERRIDE', payload: { sessionId, programExerciseId } }),

    addTrainingReminder: (reminder: TrainingReminder) => dispatch({ type: 'ADD_TRAINING_REMINDER', payload: reminder }),
    updateTrainingReminder: (id: string, text: string, type: ReminderType) =>
      dispatch({ type: 'UPDATE_TRAINING_REMINDER', payload: { id, text, type } }),
    deleteTrainingReminder: (id: string) => dispatch({ type: 'DELETE_TRAINING_REMINDER', payload: { id } }),
    acknowledgeTrainingReminder: (id: string) =>
      dispatch({ type: 'ACKNOWLEDGE_TRAINING_REMINDER', payload: { id, acknowledgedAt: nowInstant() } }),

    setExerciseSetup(clientId: string, exerciseId: string, setup: string): void {
      const old = getState().exerciseSetups.find((one) => one.clientId === clientId && one.exerciseId === exerciseId);
      // Of two setups the server keeps the one with the later time, and says nothing.
      const updatedAt = nowInstantAfter(old?.updatedAt);
      dispatch({ type: 'SET_EXERCISE_SETUP', payload: { clientId, exerciseId, setup, updatedAt } });
    },
  };
}

function isOf(exerciseId: string) {
  return (record: { readonly exerciseId: string }) => record.exerciseId === exerciseId;
}
