import { normalizeSearchText } from '@/core/text/searchText';
import type { Exercise, ExerciseDifficulty } from '@/model/records/exercise';
import { memoized } from '@/model/slices/memoized';
import { groupBy } from '@/model/slices/sliceIndex';
import { canonicalEquipmentName } from './equipment';
import { exerciseMuscles } from './exerciseMuscles';
import type { MuscleId } from './tables/muscleTable';

export type ExerciseChip = 'all' | 'mine' | 'hidden' | `group:${string}`;

export interface ExerciseQuery {
  readonly text: string;
  readonly chip: ExerciseChip;
  readonly muscle: MuscleId | null;
  /** A name of `equipmentFilterOptions`; empty for any. */
  readonly equipment: string;
  /** None for any. */
  readonly levels: readonly ExerciseDifficulty[];
}

export const ANY_EXERCISE: ExerciseQuery = { text: '', chip: 'all', muscle: null, equipment: '', levels: [] };

/**
 * In the order of the list; with a muscle, those that aim at it come first. «Разгибания» finds «Разгибание», but only
 * where no name has the word as it was typed: loose matches may stand before the right one.
 */
export function findExercises(exercises: readonly Exercise[], query: ExerciseQuery): Exercise[] {
  const { text, chip, muscle, equipment, levels } = query;
  const offered = (muscle ? exercisesForMuscle(exercises, muscle) : exercises).filter(
    (exercise) =>
      exerciseMatchesFilter(exercise, chip) &&
      (levels.length === 0 || levels.includes(exercise.difficulty)) &&
      (equipment === '' || canonicalEquipmentName(exercise.equipment) === equipment),
  );
  const named = (words: string) => offered.filter(({ name }) => exerciseNameMatches(name, words));
  const found = named(text);
  return found.length > 0 ? found : named(withoutEndings(text));
}

/** At least four letters of a word stay. */
function withoutEndings(text: string): string {
  return normalizeSearchText(text).replace(/(\S{4,}?)[аеиоуыэюяйь]+(?!\S)/g, '$1');
}

export const visibleExercises = memoized((exercises: readonly Exercise[]): readonly Exercise[] =>
  exercises.filter((exercise) => !exercise.hidden),
);

/** Every word of the query is a part of the name, in any order. */
export function exerciseNameMatches(name: string, query: string): boolean {
  const searched = normalizeSearchText(name);
  return normalizeSearchText(query)
    .split(/\s+/)
    .every((word) => searched.includes(word));
}

export function exerciseMatchesFilter(exercise: Exercise, chip: ExerciseChip): boolean {
  if (chip === 'hidden' || exercise.hidden) return chip === 'hidden' && exercise.hidden === true;
  if (chip === 'mine') return exercise.source === 'custom';
  return chip === 'all' || chip === `group:${exercise.muscleGroup}`;
}

/** The groups in the order in which they first occur. */
export function groupExercisesByMuscleGroup<T extends Pick<Exercise, 'muscleGroup'>>(
  exercises: readonly T[],
): { group: string; items: T[] }[] {
  return [...groupBy(exercises, ({ muscleGroup }) => muscleGroup)].map(([group, items]) => ({ group, items }));
}

export const visibleMuscleGroups = memoized((exercises: readonly Exercise[]): readonly string[] =>
  groupExercisesByMuscleGroup(visibleExercises(exercises)).map(({ group }) => group),
);

export function preferMuscleGroup(exercises: readonly Exercise[], group: string | null | undefined): Exercise[] {
  if (!group) return [...exercises];
  const isPreferred = (exercise: Exercise) => exercise.muscleGroup === group;
  return [...exercises.filter(isPreferred), ...exercises.filter((exercise) => !isPreferred(exercise))];
}

/** Those that aim at the muscle, then those in which it assists. */
export function exercisesForMuscle(exercises: readonly Exercise[], muscle: MuscleId): Exercise[] {
  const aimed: Exercise[] = [];
  const assisted: Exercise[] = [];
  for (const exercise of exercises) {
    const { primary, secondary } = exerciseMuscles(exercise);
    if (primary.includes(muscle)) aimed.push(exercise);
    else if (secondary.includes(muscle)) assisted.push(exercise);
  }
  return [...aimed, ...assisted];
}
