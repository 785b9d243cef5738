import { type Patch, patched } from '@/core/fields';
import type { Exercise } from '@/model/records/exercise';
import type { ExerciseExecution, OrderKey } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';
import { orderedSessionExecutions } from '@/model/workouts/session/executions';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { UNNAMED_EXERCISE } from '@/model/workouts/workoutRecords';

/**
 * The exercises that the coach plans and conducts, in their order. The client's edits of the plan are rows too, but
 * no exercises of their own: they would show the same exercise twice.
 */
export function conductedExecutions(
  executions: readonly ExerciseExecution[],
  sessionId: string,
  order?: readonly OrderKey[],
): ExerciseExecution[] {
  const ordered = orderedSessionExecutions(executions, sessionId, order);
  const coachHas = new Set(ordered.filter((row) => !isRecordedByClient(row)).map((row) => row.exerciseId));
  return ordered.filter((row) => !(isRecordedByClient(row) && (row.skippedReason || coachHas.has(row.exerciseId))));
}

/** The exercises that the client has taken out of the plan: they stay on the coach's screen, which says so. */
export function exercisesRemovedByClient(executions: readonly ExerciseExecution[]): ReadonlySet<string> {
  const removals = executions.filter((row) => isRecordedByClient(row) && row.skippedReason);
  return new Set(removals.map((row) => row.exerciseId));
}

/**
 * What the coach changes becomes his; the next pull would otherwise bring the client's row back unchanged. An exercise
 * that the client replaced by it has to be taken out too: only his own substitute kept it out. Gives the changed rows.
 */
export function changedByCoach(
  ofSession: readonly ExerciseExecution[],
  execution: ExerciseExecution,
  patch: Patch<ExerciseExecution>,
): readonly ExerciseExecution[] {
  const changed = patched(execution, { ...patch, recordedBy: undefined });
  if (!isRecordedByClient(execution) || changed.activeInWorkout === false) return [changed];
  const replaced = ofSession.filter(
    (row) =>
      row.exerciseId === execution.substitutedForExerciseId && row.activeInWorkout === true && !isRecordedByClient(row),
  );
  if (replaced.length === 0) return [changed];
  return [{ ...changed, activeInWorkout: true }, ...replaced.map((row) => ({ ...row, activeInWorkout: false }))];
}

export function executionName(
  { exerciseId, exerciseName }: Pick<ExerciseExecution, 'exerciseId' | 'exerciseName'>,
  library: readonly Exercise[],
): string {
  return byId(library).get(exerciseId)?.name ?? exerciseName ?? UNNAMED_EXERCISE;
}
