import type { Exercise } from '@/model/records/exercise';
import { NONE } from '@/model/slices/sliceIndex';
import { EXERCISE_MUSCLES, type WorkedMuscles } from './tables/exerciseMuscleTable';
import type { MuscleId } from './tables/muscleTable';

export interface ExerciseMuscles {
  readonly primary: readonly MuscleId[];
  readonly secondary: readonly MuscleId[];
}

/** What is assumed of an exercise that the catalogue does not know. Any other section gives no muscles. */
// biome-ignore format: one line for each section keeps the table readable
const GROUP_MUSCLES: ReadonlyMap<string, WorkedMuscles> = new Map<string, WorkedMuscles>([
  ['Грудь', [['chest'], ['triceps', 'delts']]],
  ['Спина', [['lats'], ['biceps']]],
  ['Плечи', [['delts'], []]],
  ['Бицепс', [['biceps'], []]],
  ['Трицепс', [['triceps'], []]],
  ['Кор', [['abs'], []]],
  ['Ноги', [['quads', 'glutes'], ['hams']]],
]);

/** A built-in exercise keeps its muscles, even none, whatever section the coach has put it in. */
export function exerciseMuscles(exercise: Pick<Exercise, 'id' | 'muscleGroup'> | null | undefined): ExerciseMuscles {
  const worked = exercise && (EXERCISE_MUSCLES[exercise.id] ?? GROUP_MUSCLES.get(exercise.muscleGroup.trim()));
  const [primary, secondary] = worked ?? [NONE, NONE];
  return { primary, secondary };
}
