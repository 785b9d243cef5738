import type { AppState } from '@/model/records/appState';
import { changedSpan } from '@/model/slices/changedSpan';

interface Reference {
  readonly exerciseId: string;
  readonly substitutedForExerciseId?: string;
}

const namedByExecutions = referenceTally();
const namedBySets = referenceTally();

/** The exercises that stored rows point at. */
export function referencedExerciseIds(
  state: Pick<AppState, 'programs' | 'exerciseExecutions' | 'workoutSets'>,
): Set<string> {
  const entries = state.programs.flatMap(({ days }) => days.flatMap(({ exercises }) => exercises));
  return new Set([
    ...entries.map(({ exerciseId }) => exerciseId),
    ...namedByExecutions(state.exerciseExecutions),
    ...namedBySets(state.workoutSets),
  ]);
}

/** Every save asks, so the counts are carried from the last version of the slice and only its change is read. */
function referenceTally(): (slice: readonly Reference[]) => string[] {
  const counts = new Map<string, number>();
  let counted: readonly Reference[] = [];

  function count(records: readonly Reference[], step: 1 | -1) {
    for (const { exerciseId, substitutedForExerciseId: replacedId } of records) {
      counts.set(exerciseId, (counts.get(exerciseId) ?? 0) + step);
      if (replacedId) counts.set(replacedId, (counts.get(replacedId) ?? 0) + step);
    }
  }

  return (slice) => {
    if (slice !== counted) {
      const { start, beforeEnd, afterEnd } = changedSpan(counted, slice);
      count(counted.slice(start, beforeEnd), -1);
      count(slice.slice(start, afterEnd), 1);
      counted = slice;
    }
    return [...counts].filter(([, references]) => references > 0).map(([id]) => id);
  };
}
