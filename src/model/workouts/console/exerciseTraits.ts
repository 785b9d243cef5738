import { dumbbellExerciseIds } from '@/model/exercises/dumbbellExercises';
import type { Exercise } from '@/model/records/exercise';
import { byId } from '@/model/slices/sliceIndex';
import { isCardioExercise } from '@/model/workouts/sets/cardio';

/** How the sets of an exercise are entered and shown. Its sets can't tell: a plank has timed ones, as a treadmill has. */
export function exerciseTraits(library: readonly Exercise[], exerciseId: string) {
  return {
    /** Done with two dumbbells. */
    paired: dumbbellExerciseIds(library).has(exerciseId),
    cardio: isCardioExercise(byId(library).get(exerciseId)),
  };
}
