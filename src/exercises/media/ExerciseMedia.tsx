/*
 * Picks the one large medium that explains an exercise. The order of the checks is the rule: a
 * video, then the coach's photo, then the animation, and last a still thumbnail.
 */
import { exerciseMediaKind } from '@/model/exercises/exerciseMedia';
import type { Exercise } from '@/model/records/exercise';
import { byId } from '@/model/slices/sliceIndex';
import { ExercisePhoto } from './ExercisePhoto';
import { ExerciseThumbnail } from './ExercisePicture';
import { ExerciseVideo } from './ExerciseVideo';
import { TechniqueAnimation } from './TechniqueAnimation';
import './ExerciseMedia.css';

export interface ExerciseMediaProps {
  readonly exerciseId: string;
  readonly exercises: readonly Exercise[];
  readonly title: string;
}

/** The large showing of an exercise's technique. */
export function ExerciseMedia({ exerciseId, exercises, title }: ExerciseMediaProps) {
  // Undefined when the list lacks the id. The photo is then ruled out, and the kind is worked out
  // from the id alone.
  const exercise = byId(exercises).get(exerciseId);
  const kind = exerciseMediaKind(exerciseId, exercise);
  if (kind === 'video') return <ExerciseVideo link={exercise?.videoUrl} title={title} />;
  // Asked before the animation, so a photo replaces the animation even when `kind` is 'animation'.
  if (exercise?.photoPath) return <ExercisePhoto path={exercise.photoPath} alt={title} zoomable />;
  if (kind === 'animation') return <TechniqueAnimation exerciseId={exerciseId} />;
  return (
    <div className="exercise-media-still">
      <ExerciseThumbnail exerciseId={exerciseId} exercises={exercises} size={120} />
    </div>
  );
}
