import { defined } from '@/core/fields';
import type { ProgramExercise } from '@/model/records/program';
import type { SessionExerciseOverride } from '@/model/records/workout';

export function findEntryOverride(
  overrides: readonly SessionExerciseOverride[],
  sessionId: string,
  programExerciseId: string,
): SessionExerciseOverride | undefined {
  return overrides.find((item) => item.sessionId === sessionId && item.programExerciseId === programExerciseId);
}

/** The entry's planned sets and its weight stay; a rest of 0 is no rest of the session's own. */
export function applyEntryOverride(entry: ProgramExercise, override?: SessionExerciseOverride): ProgramExercise {
  if (!override) return entry;
  const { sets, reps, restSec = 0, note } = override;
  return { ...entry, ...defined({ sets, reps, note, restSec: restSec > 0 ? restSec : undefined }) };
}
