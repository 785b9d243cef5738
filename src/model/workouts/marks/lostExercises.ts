import { nextDerivedId } from '@/core/ids/derivedIds';
import type { ExerciseExecution } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';
import { nextExerciseIndex } from '@/model/workouts/session/executions';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import type { WorkoutRows } from '@/model/workouts/workoutRecords';

/**
 * The exercises that marks of the coach are left without: another of his devices has taken them out, or put others in
 * their place, before it saw the marks. They come back as one of the `earlier` lists has them. Each has the same id on
 * all devices, since several may bring it back.
 */
export function lostExercises(
  { exerciseExecutions, workoutSets }: WorkoutRows,
  sessionId: string,
  ...earlier: readonly (readonly ExerciseExecution[])[]
): ExerciseExecution[] {
  const executions = executionsOfSession(exerciseExecutions, sessionId);
  const lost: ExerciseExecution[] = [];
  for (const set of setRowsOfSession(workoutSets, sessionId)) {
    const { exerciseId } = set;
    const isOfSet = (row: ExerciseExecution) => row.exerciseId === exerciseId;
    if (isRecordedByClient(set) || executions.some(isOfSet) || lost.some(isOfSet)) continue;
    const [known] = earlier.flatMap(
      (list) => list.find((row) => isOfSet(row) && row.sessionId === sessionId && !isRecordedByClient(row)) ?? [],
    );
    const exerciseIndex = nextExerciseIndex(executions) + lost.length;
    const id = nextDerivedId('ee', set.id, 1, byId(executions));
    lost.push({ sessionId, exerciseId, exerciseIndex, ...known, id });
  }
  return lost;
}
