import { nowInstant } from '@/core/dates/instant';
import type { WorkoutAction } from '@/model/records/action';
import type { AppState } from '@/model/records/appState';
import { COACH_SELF_CLIENT_ID, mergeCoachWorkoutsIntoState } from '@/model/workouts/coach/coachWorkoutView';
import type { AppActions } from './appActions';
import { workoutActions } from './workoutActions';

/** The same actions, with those of a workout sent to this workout of the coach's own. None of them asks the server. */
export function coachWorkoutActions(plain: AppActions, getState: () => AppState, workoutId: string): AppActions {
  const dispatch = (...actions: readonly WorkoutAction[]) => {
    for (const action of actions) plain.dispatchCoachWorkoutAction(workoutId, action);
  };
  const own = workoutActions({ dispatch, getState: () => mergeCoachWorkoutsIntoState(getState()) });
  const clientId = COACH_SELF_CLIENT_ID;

  return {
    ...plain,
    ...own,
    updateSession(session) {
      dispatch({ type: 'UPDATE_SESSION', payload: session });
      return true;
    },
    addExerciseExecutions: (_, executions) => executions.forEach(own.addExerciseExecution),
    deleteWorkoutSet: async (id) => dispatch({ type: 'DELETE_WORKOUT_SET', payload: { id } }),
    refreshClientFacts: async () => {},
    refreshCoachRows: async () => {},
    pushSessionFacts: () => {},
    setExerciseSetup: (_, exerciseId, setup) => own.setExerciseSetup(clientId, exerciseId, setup),
    setExerciseGoal: async (_, exerciseId, metric, value) =>
      dispatch({
        type: 'SET_EXERCISE_GOAL',
        payload: { clientId, exerciseId, metric, value, updatedAt: nowInstant() },
      }),
    removeExerciseGoal: async (_, exerciseId) =>
      dispatch({ type: 'REMOVE_EXERCISE_GOAL', payload: { clientId, exerciseId } }),
  };
}
