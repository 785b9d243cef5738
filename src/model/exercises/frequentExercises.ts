import type { WorkoutSet } from '@/model/records/workout';
import { memoized } from '@/model/slices/memoized';

const FREQUENT_COUNT = 5;

/** The exercises with the most sets, most first; of equals, the one that occurs first. */
export const frequentExerciseIds = memoized((sets: readonly WorkoutSet[]): readonly string[] => {
  const tallies = new Map<string, { readonly id: string; sets: number }>();
  let tally: { readonly id: string; sets: number } | undefined;
  for (const { exerciseId } of sets) {
    // The sets of one exercise stand together, which spares most of the look-ups.
    if (tally?.id !== exerciseId) {
      tally = tallies.get(exerciseId) ?? { id: exerciseId, sets: 0 };
      tallies.set(exerciseId, tally);
    }
    tally.sets++;
  }
  return [...tallies.values()]
    .sort((a, b) => b.sets - a.sets)
    .slice(0, FREQUENT_COUNT)
    .map(({ id }) => id);
});
