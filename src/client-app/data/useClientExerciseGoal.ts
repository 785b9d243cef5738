/*
 * Finds the goal of one exercise in the bundle and, where changes are allowed, adds the callbacks
 * that save and remove it. The server is asked first, and the bundle is edited after it has
 * accepted. The goal on the page then changes with the next bundle.
 */
import type { ExerciseProgressPageProps } from '@/body/progress/ExerciseProgressPage';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { nowInstant } from '@/core/dates/instant';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { normalizeExerciseGoal, withExerciseGoal, withoutExerciseGoal } from '@/model/goals/exerciseGoals';
import { goalSaveErrorText } from '@/model/goals/goalSaveErrorText';
import { deleteExerciseGoalRow, upsertExerciseGoalRow } from '@/persistence/coach/goalCalls';
import { useToast } from '@/ui/notices/ToastProvider';
import type { UpdateData } from './bundleKeeper';
import { useSaveTracker } from './saveTracker';

/** The goal's part of an exercise's page. Without `updateData`, and for an archived card, it can only be looked at. */
export function useClientExerciseGoal(
  { client, coachUserId, exerciseGoals }: LinkedBundle,
  updateData: UpdateData | undefined,
  exerciseId: string,
): Pick<ExerciseProgressPageProps, 'goal' | 'onSaveGoal' | 'onRemoveGoal'> {
  const auth = useAuthSessionRef();
  const { track } = useSaveTracker();
  const { showToast } = useToast();
  const clientId = client.id;
  // `find` gives undefined when there is no goal, and the page gets null instead.
  const goal = exerciseGoals.find((one) => one.exerciseId === exerciseId) ?? null;
  // Leaving the callbacks out, rather than passing empty ones, is what makes the goal read-only.
  if (!updateData || client.status === 'archived') return { goal };

  return {
    goal,
    async onSaveGoal(metric, value) {
      const next = normalizeExerciseGoal({ clientId, exerciseId, metric, value, updatedAt: nowInstant() });
      // Nothing is sent for input that gives no goal, and the caller sees no error.
      if (!next) return;
      await track(() => upsertExerciseGoalRow(next, coachUserId, auth.current));
      updateData((now) => ({ ...now, exerciseGoals: withExerciseGoal(now.exerciseGoals, next) }));
    },
    // A failed save rejects, but a failed removal ends in a toast and resolves, with the goal left
    // in the bundle.
    onRemoveGoal: () =>
      track(() => deleteExerciseGoalRow({ clientId, exerciseId }, auth.current)).then(
        () =>
          updateData((now) => ({
            ...now,
            exerciseGoals: withoutExerciseGoal(now.exerciseGoals, clientId, exerciseId),
          })),
        (error: unknown) => showToast(goalSaveErrorText(error, 'убрана'), 'error'),
      ),
  };
}
