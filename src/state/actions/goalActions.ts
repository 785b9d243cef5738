import { nowInstant } from '@/core/dates/instant';
import { normalizeBodyGoal } from '@/model/goals/bodyGoals';
import { normalizeExerciseGoal } from '@/model/goals/exerciseGoals';
import type { BodyMetricKey } from '@/model/records/body';
import type { ExerciseGoalMetric } from '@/model/records/goal';
import { type ActionContext, refreshWith } from './actionContext';

/** The client sets these goals too. A value outside its metric's range changes nothing. */
export function goalActions(context: ActionContext) {
  const { dispatch } = context;
  const { bodyCompositionGoals, exerciseGoals } = context.dataStore;
  return {
    async setBodyCompositionGoal(clientId: string, metric: BodyMetricKey, value: number): Promise<void> {
      const goal = normalizeBodyGoal({ clientId, metric, value, updatedAt: nowInstant() });
      if (!goal) return;
      await bodyCompositionGoals?.save(goal);
      dispatch({ type: 'SET_BODY_COMPOSITION_GOAL', payload: goal });
    },

    async removeBodyCompositionGoal(clientId: string, metric: BodyMetricKey): Promise<void> {
      await bodyCompositionGoals?.remove({ clientId, metric });
      dispatch({ type: 'REMOVE_BODY_COMPOSITION_GOAL', payload: { clientId, metric } });
    },

    refreshBodyCompositionGoals: refreshWith(context, bodyCompositionGoals, (payload) => ({
      type: 'REPLACE_BODY_COMPOSITION_GOALS',
      payload,
    })),

    async setExerciseGoal(
      clientId: string,
      exerciseId: string,
      metric: ExerciseGoalMetric,
      value: number,
    ): Promise<void> {
      const goal = normalizeExerciseGoal({ clientId, exerciseId, metric, value, updatedAt: nowInstant() });
      if (!goal) return;
      await exerciseGoals?.save(goal);
      dispatch({ type: 'SET_EXERCISE_GOAL', payload: goal });
    },

    async removeExerciseGoal(clientId: string, exerciseId: string): Promise<void> {
      await exerciseGoals?.remove({ clientId, exerciseId });
      dispatch({ type: 'REMOVE_EXERCISE_GOAL', payload: { clientId, exerciseId } });
    },

    refreshExerciseGoals: refreshWith(context, exerciseGoals, (payload) => ({
      type: 'REPLACE_EXERCISE_GOALS',
      payload,
    })),
  };
}
