import { patched } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import type { Exercise } from '@/model/records/exercise';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { remembered } from '@/model/slices/remembered';
import { byId } from '@/model/slices/sliceIndex';
import { executionsBySession, setsBySession } from '@/model/workouts/workoutIndex';
import { BUILTIN_EXERCISE_IDS, BUILTIN_EXERCISES } from './builtinExercises';

// Of a built-in exercise only the coach's deviations are kept; they are laid over the catalogue.

export const BUILTIN_EDIT_FIELDS = [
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
): Exercise[] {
  const used = new Set(
    state.programs.flatMap(({ days }) =>
      days.flatMap(({ exercises }) => exercises.map(({ exerciseId }) => exerciseId)),
    ),
  );
  for (const groups of [executionsBySession(state.exerciseExecutions), setsBySession(state.workoutSets)]) {
    for (const group of groups.values()) for (const id of exerciseIdsOf(group)) used.add(id);
  }
  const builtins = overlaidCatalogue(state.exercises).filter(
    (entry) => used.has(entry.id) || isOwnOrEditedExercise(entry),
  );
  return [...state.exercises.filter(isOwn), ...builtins];
}

/** Remembered by session: the save after a marked set reads that session's sets again, not all of them. */
const exerciseIdsOf = remembered((records: readonly (ExerciseExecution | WorkoutSet)[]) => {
  const ids = new Set<string>();
  for (const record of records) {
    ids.add(record.exerciseId);
    if ('substitutedForExerciseId' in record) ids.add(record.substitutedForExerciseId);
  }
  return [...ids];
});

function isOwn(exercise: Exercise): boolean {
  return !BUILTIN_EXERCISE_IDS.has(exercise.id);
}

function hiddenLike(copy: Exercise | undefined, entry: Exercise): Exercise {
  return copy?.hidden ? { ...entry, hidden: true } : entry;
}
