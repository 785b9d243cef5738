import type { Exercise } from '@/model/records/exercise';
import { memoized } from '@/model/slices/memoized';
import { BUILTIN_EXERCISES } from './builtinExercises';
import { findEquipmentByName } from './equipment';

/** Its weight is entered for one hand and counts twice. */
export function isDumbbellExercise(exercise: Pick<Exercise, 'equipment'> | null | undefined): boolean {
  return findEquipmentByName(exercise?.equipment)?.id === 'dumbbells';
}

/** Of the catalogue and of the library; where the library names the equipment, its word holds. */
export const dumbbellExerciseIds = memoized((library: readonly Exercise[]): ReadonlySet<string> => {
  const ids = new Set<string>();
  for (const exercise of [...BUILTIN_EXERCISES, ...library]) {
    if (isDumbbellExercise(exercise)) ids.add(exercise.id);
    else if (exercise.equipment) ids.delete(exercise.id);
  }
  return ids;
});
