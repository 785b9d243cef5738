import type { AppState } from '@/model/records/appState';
import { changedSpan } from '@/model/slices/changedSpan';
import { memoized } from '@/model/slices/memoized';
import { sameRecords } from '@/model/slices/regroup';

interface Reference {
  readonly exerciseId: string;
  readonly substitutedForExerciseId?: string;
}

const namedByExecutions = referenceTally();
const namedBySets = referenceTally();

const namedByPrograms = memoized((programs: AppState['programs']) =>
  programs.flatMap(({ days }) => days.flatMap(({ exercises }) => exercises.map(({ exerciseId }) => exerciseId))),
);
const union = memoized((...lists: (readonly string[])[]) => new Set(lists.flat()));

/** The exercises that stored rows point at. One more set of a known exercise gives the very same answer. */
export function referencedExerciseIds(
  state: Pick<AppState, 'programs' | 'exerciseExecutions' | 'workoutSets'>,
): ReadonlySet<string> {
  return union(
    namedByPrograms(state.programs),
    namedByExecutions(state.exerciseExecutions),
    namedBySets(state.workoutSets),
  );
}

/** Every save asks, so the counts are carried from the last version of the slice and only its change is read. */
function referenceTally(): (slice: readonly Reference[]) => readonly string[] {
  const counts = new Map<string, number>();
  let counted: readonly Reference[] = [];
  let named: readonly string[] = [];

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
      const ids = [...counts.keys()].filter((id) => counts.get(id) !== 0);
      if (!sameRecords(named, ids)) named = ids;
    }
    return named;
  };
}
