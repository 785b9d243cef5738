import type { Exercise } from '@/model/records/exercise';
import { memoized } from '@/model/slices/memoized';
import { BUILTIN_EXERCISES } from './builtinExercises';
import { findEquipmentByName } from './equipment';
import type { BuiltinExerciseId } from './tables/exerciseTable';

/** Held in one hand, or in both hands together. */
const WITH_ONE_DUMBBELL: readonly BuiltinExerciseId[] = [
  'bi-db-pullover',
  'bi-db-row',
  'bi-concentration-curl',
  'bi-overhead-tricep',
  'bi-single-leg-rdl',
  'bi-suitcase-carry',
  'bi-db-snatch',
];
const ONE_DUMBBELL_IDS: ReadonlySet<string> = new Set(WITH_ONE_DUMBBELL);
/** Of the coach's own exercises only the name tells. */
const ONE_DUMBBELL_NAME = /гантелью|(^|\s)с гантелей|одной рук|гоблет/i;

/** Done with two: its weight is entered for one hand and counts twice. */
export function isDumbbellExercise(exercise: Pick<Exercise, 'id' | 'name' | 'equipment'> | null | undefined): boolean {
  if (!exercise || ONE_DUMBBELL_IDS.has(exercise.id) || ONE_DUMBBELL_NAME.test(exercise.name)) return false;
  return findEquipmentByName(exercise.equipment)?.id === 'dumbbells';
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
