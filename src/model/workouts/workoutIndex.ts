import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { NONE, sliceIndex } from '@/model/slices/sliceIndex';

export const setsBySession = sliceIndex((set: WorkoutSet) => set.sessionId);

export const executionsBySession = sliceIndex((execution: ExerciseExecution) => execution.sessionId);

/** Of both sides, in the order of the slice. The list keeps its identity until a set of this session changes. */
export function setsOfSession(sets: readonly WorkoutSet[], sessionId: string): readonly WorkoutSet[] {
  return setsBySession(sets).get(sessionId) ?? NONE;
}

export function executionsOfSession(
  executions: readonly ExerciseExecution[],
  sessionId: string,
): readonly ExerciseExecution[] {
  return executionsBySession(executions).get(sessionId) ?? NONE;
}
