import type { Exercise } from '@/model/records/exercise';
import { BUILTIN_EXERCISE_IDS } from './builtinExercises';
import { parseVideoLink } from './videoLinks';

type ExerciseMediaKind = 'video' | 'photo' | 'animation' | 'picture';

/** What shows the technique: whatever the coach attached goes before what the catalogue has. */
export function exerciseMediaKind(id: string | null | undefined, exercise?: Exercise | null): ExerciseMediaKind {
  if (parseVideoLink(exercise?.videoUrl)) return 'video';
  if (exercise?.photoPath) return 'photo';
  return id && BUILTIN_EXERCISE_IDS.has(id) ? 'animation' : 'picture';
}

/** There is nothing to explain the technique with. */
export function isExerciseInfoEmpty(id: string, exercise: Exercise | null | undefined, note: string): boolean {
  return exerciseMediaKind(id, exercise) === 'picture' && !exercise?.description.trim() && !note.trim();
}

/** «Другое» on an exercise of the coach's own says nothing, and is not worth a tag. */
export function exerciseMuscleGroupLabel({ muscleGroup, source }: Pick<Exercise, 'muscleGroup' | 'source'>): string {
  const group = muscleGroup.trim();
  return source !== 'builtin' && group === 'Другое' ? '' : group;
}
