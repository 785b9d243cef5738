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
  const { exerciseId, activeInWorkout, substitutedForExerciseId: replacedId } = changed;
  const isReplaced = (row: ExerciseExecution) =>
    row.exerciseId === replacedId && row.activeInWorkout === true && !isRecordedByClient(row);
  const replaced = isRecordedByClient(execution)
    ? ofSession.filter(isReplaced).map((row) => ({ ...row, activeInWorkout: false }))
    : [];
  return [
    patched(changed, {
      activeInWorkout: activeInWorkout ?? decidedToBeIn([...ofSession, ...replaced]),
      // Back in its own place it replaces nothing, and would hide itself.
      substitutedForExerciseId: replacedId === exerciseId ? undefined : replacedId,
    }),
    ...replaced,
  ];
}

/**
 * What the coach puts into a workout from which a row was taken out says itself that it is in. Undecided, it would stay
 * out with the taken one: as the same exercise, or as the one that it replaced.
 */
export function decidedToBeIn(ofSession: readonly ExerciseExecution[]): true | undefined {
  return ofSession.some((row) => row.activeInWorkout === false) || undefined;
}

export function executionName(
  { exerciseId, exerciseName }: Pick<ExerciseExecution, 'exerciseId' | 'exerciseName'>,
  library: readonly Exercise[],
): string {
  return byId(library).get(exerciseId)?.name ?? exerciseName ?? UNNAMED_EXERCISE;
}
