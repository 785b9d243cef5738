import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { findById } from '@/model/slices/listEdits';
import { NONE, sliceIndex } from '@/model/slices/sliceIndex';

export const setsBySession = sliceIndex((set: WorkoutSet) => set.sessionId);

export const executionsBySession = sliceIndex((execution: ExerciseExecution) => execution.sessionId);

/**
 * As they are stored: a set that coach and client both marked stands in it twice. For what was done, `setsOfSession`.
 * The list keeps its identity until a set of this session changes.
 */
export function setRowsOfSession(sets: readonly WorkoutSet[], sessionId: string): readonly WorkoutSet[] {
  return setsBySession(sets).get(sessionId) ?? NONE;
}

export function executionsOfSession(
  executions: readonly ExerciseExecution[],
  sessionId: string,
): readonly ExerciseExecution[] {
  return executionsBySession(executions).get(sessionId) ?? NONE;
}

// A map of a quarter of a million ids would be slow to build and large to keep. An id ends in random digits, so its
// ending tells which small part of the slice to search.
const idEnding = (id: string) => (id.charCodeAt(id.length - 2) << 16) | id.charCodeAt(id.length - 1);

export const setsByIdEnding = sliceIndex((set: WorkoutSet) => idEnding(set.id));

export const executionsByIdEnding = sliceIndex((execution: ExerciseExecution) => idEnding(execution.id));

export function findSet(sets: readonly WorkoutSet[], id: string): WorkoutSet | undefined {
  return findById(setsByIdEnding(sets).get(idEnding(id)) ?? NONE, id);
}

export function findExecution(executions: readonly ExerciseExecution[], id: string): ExerciseExecution | undefined {
  return findById(executionsByIdEnding(executions).get(idEnding(id)) ?? NONE, id);
}
