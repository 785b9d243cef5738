import type { ExerciseExecution, OrderKey, WorkoutSet } from '@/model/records/workout';
import { groupBy } from '@/model/slices/sliceIndex';
import { executionOrderKey, flattenOrderKeys } from '@/model/workouts/order/orderKeys';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import { isRecordedByClient, sideOf } from './recordedBy';
import { performedSetsByExercise } from './sessionSets';

export type ExecutionStatus = 'substituted' | 'skipped' | 'completed' | 'not_started' | 'in_progress';

/** Both sides number their own rows. At the same number the coach's plan leads. */
export function sessionExecutions(executions: readonly ExerciseExecution[], sessionId: string): ExerciseExecution[] {
  return executionsOfSession(executions, sessionId).toSorted(
    (a, b) => a.exerciseIndex - b.exerciseIndex || Number(isRecordedByClient(a)) - Number(isRecordedByClient(b)),
  );
}

/** The exercises of a workout as it is shown. Those that the order doesn't name go last. */
export function orderedSessionExecutions(
  executions: readonly ExerciseExecution[],
  sessionId: string,
  order?: readonly OrderKey[],
): ExerciseExecution[] {
  const all = sessionExecutions(executions, sessionId);
  const keys = flattenOrderKeys(order ?? []);
  const place = ({ id }: ExerciseExecution) => {
    const index = keys.indexOf(executionOrderKey(id));
    return index < 0 ? keys.length : index;
  };
  return dedupeExecutions(all)
    .filter((execution) => !isExecutionReplaced(all, execution))
    .sort((a, b) => place(a) - place(b) || a.exerciseIndex - b.exerciseIndex);
}

/** One execution for each session, exercise, side and program entry; of several, the one most in the workout. */
export function dedupeExecutions(executions: readonly ExerciseExecution[]): ExerciseExecution[] {
  const keyOf = identityIn(executions);
  const kept = new Map<string, ExerciseExecution>();
  for (const execution of executions) {
    const key = keyOf(execution);
    const rival = kept.get(key);
    if (!rival || priority(execution) > priority(rival)) kept.set(key, execution);
  }
  return [...kept.values()];
}

/** The execution and its duplicates: two devices of the coach may have planned the same exercise. */
export function rowsOfExecution(
  executions: readonly ExerciseExecution[],
  execution: ExerciseExecution,
): readonly ExerciseExecution[] {
  const keyOf = identityIn(executions);
  return executions.filter((row) => row.id === execution.id || keyOf(row) === keyOf(execution));
}

/** Once the coach has put an exercise into the workout, only the client's own substitute takes it out again. */
export function isExecutionReplaced(executions: readonly ExerciseExecution[], execution: ExerciseExecution): boolean {
  if (execution.activeInWorkout === false) return true;
  return executions.some(
    (other) =>
      other.substitutedForExerciseId === execution.exerciseId &&
      other.sessionId === execution.sessionId &&
      (execution.activeInWorkout === undefined || isRecordedByClient(other)),
  );
}

/** The exercise itself, or what the coach has put in its place since: there the workout goes on. */
export function exerciseInPlaceOf(exerciseId: string, ofSession: readonly ExerciseExecution[]): string {
  const ofCoach = ofSession.filter((execution) => !isRecordedByClient(execution));
  const isIn = (execution: ExerciseExecution) => !isExecutionReplaced(ofCoach, execution);
  // A substitute may have been replaced in its turn.
  const candidates = new Set([exerciseId]);
  for (const candidate of candidates) {
    if (ofCoach.some((execution) => execution.exerciseId === candidate && isIn(execution))) return candidate;
    for (const other of ofCoach) if (other.substitutedForExerciseId === candidate) candidates.add(other.exerciseId);
  }
  return exerciseId;
}

/** The sets are those of the execution or of its session, not the whole slice. */
export function executionStatus(
  execution: ExerciseExecution,
  sets: readonly WorkoutSet[],
  plannedCount?: number,
): ExecutionStatus {
  if (execution.substitutedForExerciseId) return 'substituted';
  if (execution.skippedReason) return 'skipped';
  if (execution.completedManually) return 'completed';
  const ofSession = sets.filter((set) => set.sessionId === execution.sessionId);
  const done = performedSetsByExercise(ofSession).get(execution.exerciseId)?.length ?? 0;
  if (done === 0) return 'not_started';
  return plannedCount !== undefined && done >= plannedCount ? 'completed' : 'in_progress';
}

/** Done as planned: neither skipped nor in the place of another. */
export function isUsableExecution(execution: ExerciseExecution): boolean {
  return !execution.skippedReason && !execution.substitutedForExerciseId;
}

function identityIn(executions: readonly ExerciseExecution[]) {
  const groups = groupBy(executions, groupKey);
  return (execution: ExerciseExecution) => {
    const group = groupKey(execution);
    return `${group}|${execution.programExerciseId ?? onlyEntryOf(groups.get(group) ?? []) ?? ''}`;
  };
}

function groupKey(execution: ExerciseExecution): string {
  return `${execution.sessionId}|${execution.exerciseId}|${sideOf(execution)}`;
}

function onlyEntryOf(group: readonly ExerciseExecution[]): string | undefined {
  const [entryId, another] = new Set(group.flatMap((execution) => execution.programExerciseId ?? []));
  return another === undefined ? entryId : undefined;
}

function priority({ activeInWorkout }: ExerciseExecution): number {
  if (activeInWorkout === undefined) return 0;
  return activeInWorkout ? 2 : 1;
}

export function nextExerciseIndex(executions: readonly ExerciseExecution[]): number {
  return Math.max(-1, ...executions.map((execution) => execution.exerciseIndex)) + 1;
}
