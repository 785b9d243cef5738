/*
 * Finds a client's goal for one exercise and pairs it with the actions that change it.
 */
import { goalSaveErrorText } from '@/model/goals/goalSaveErrorText';
import type { ExerciseGoalMetric } from '@/model/records/goal';
import { byId } from '@/model/slices/sliceIndex';
import { useWorkoutActions, useWorkoutSelector } from '@/state/CoachWorkoutScope';
import { useToast } from '@/ui/notices/ToastProvider';

/** The goal of an exercise with its handlers, for the progress page. An archived client's can only be looked at. */
export function useExerciseGoal(clientId: string, exerciseId: string) {
  const { setExerciseGoal, removeExerciseGoal } = useWorkoutActions();
  const { showToast } = useToast();
  const isArchived = useWorkoutSelector((state) => byId(state.clients).get(clientId)?.status === 'archived');
  const goal = useWorkoutSelector((state) =>
    state.exerciseGoals.find((one) => one.clientId === clientId && one.exerciseId === exerciseId),
  );
  // No handlers are returned here, so the caller can tell a read-only goal by their absence.
  if (isArchived) return { goal };
  return {
    goal,
    // The result of a save goes to the caller as it is. Only a failed removal is caught here and
    // shown as a toast.
    onSaveGoal: (metric: ExerciseGoalMetric, value: number) => setExerciseGoal(clientId, exerciseId, metric, value),
    onRemoveGoal: () =>
      removeExerciseGoal(clientId, exerciseId).catch((error) => showToast(goalSaveErrorText(error, 'убрана'), 'error')),
  };
}
