import { patched } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import type { Exercise } from '@/model/records/exercise';
import { memoized } from '@/model/slices/memoized';
import { byId } from '@/model/slices/sliceIndex';
import { BUILTIN_EXERCISE_IDS, BUILTIN_EXERCISES } from './builtinExercises';
import { referencedExerciseIds } from './exerciseReferences';

// Of a built-in exercise only the coach's deviations are kept; they are laid over the catalogue.

const BUILTIN_EDIT_FIELDS = [
  'name',
  'muscleGroup',
  'equipment',
  'difficulty',
  'description',
  'videoUrl',
  'photoPath',
  'kind',
] as const satisfies readonly (keyof Exercise)[];

/** The whole library: the catalogue as the coach left it, then his own exercises. */
export function mergeBuiltinExercises(exercises: readonly Exercise[]): Exercise[] {
  return [...overlaidCatalogue(exercises), ...exercises.filter(isOwn)];
}

function overlaidCatalogue(exercises: readonly Exercise[]): Exercise[] {
  const copies = byId(exercises);
  return BUILTIN_EXERCISES.map((entry) => {
    const copy = copies.get(entry.id);
    // A copy that he never edited gives way, so that a corrected catalogue text reaches him.
    return copy?.customized ? patched(copy, { source: 'builtin' }) : hiddenLike(copy, entry);
  });
}

export function isOwnOrEditedExercise(exercise: Exercise): boolean {
  return isOwn(exercise) || exercise.hidden === true || exercise.customized === true;
}

/** What to store after an edit. Typing the catalogue's values back takes the mark off again. */
export function markBuiltinCustomized(exercise: Exercise): Exercise {
  const entry = byId(BUILTIN_EXERCISES).get(exercise.id);
  if (!entry) return exercise;
  const differs = BUILTIN_EDIT_FIELDS.some((field) => (exercise[field] ?? '') !== (entry[field] ?? ''));
  return patched(exercise, { customized: differs || undefined });
}

/** Null for an exercise of the coach's own. */
export function resetBuiltinExercise(exercise: Exercise): Exercise | null {
  const entry = byId(BUILTIN_EXERCISES).get(exercise.id);
  return entry ? hiddenLike(exercise, entry) : null;
}

/** A built-in exercise gets a row only when it deviates or when another row points at it. */
export function exercisesStoredInCloud(
  state: Pick<AppState, 'exercises' | 'programs' | 'exerciseExecutions' | 'workoutSets'>,
): readonly Exercise[] {
  return ownEditedOrUsed(state.exercises, referencedExerciseIds(state));
}

const ownEditedOrUsed = memoized((exercises: readonly Exercise[], used: ReadonlySet<string>) => {
  const builtins = overlaidCatalogue(exercises).filter((entry) => used.has(entry.id) || isOwnOrEditedExercise(entry));
  return [...exercises.filter(isOwn), ...builtins];
});

function isOwn(exercise: Exercise): boolean {
  return !BUILTIN_EXERCISE_IDS.has(exercise.id);
}

function hiddenLike(copy: Exercise | undefined, entry: Exercise): Exercise {
  return copy?.hidden ? { ...entry, hidden: true } : entry;
}
