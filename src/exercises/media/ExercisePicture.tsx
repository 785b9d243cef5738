import { ExerciseIllustration } from '@/illustrations/ExerciseIllustration';
import { hasExerciseIllustration } from '@/illustrations/illustrationLookup';
import type { Exercise } from '@/model/records/exercise';
import { byId } from '@/model/slices/sliceIndex';
import { Icon } from '@/ui/icons/Icon';
import { ExercisePhoto } from './ExercisePhoto';
import { MuscleGroupIcon } from './MuscleGroupIcon';
import './ExercisePicture.css';

export const LIST_PICTURE_SIZE = 60;

interface ExercisePictureProps {
  readonly exercise: Pick<Exercise, 'id' | 'name' | 'muscleGroup' | 'photoPath'>;
  readonly size?: number | undefined;
}

/** The square beside an exercise's name: the coach's photo, else its drawing, else the icon of its group. */
export function ExercisePicture({ exercise, size = LIST_PICTURE_SIZE }: ExercisePictureProps) {
  return (
    <span className="exercise-picture" aria-hidden="true" style={{ width: size, height: size }}>
      {bestPicture(exercise, size)}
    </span>
  );
}

function bestPicture({ id, name, muscleGroup, photoPath }: ExercisePictureProps['exercise'], size: number) {
  if (photoPath) return <ExercisePhoto path={photoPath} size={size} alt={name} />;
  if (hasExerciseIllustration(id)) return <ExerciseIllustration exerciseId={id} size={size} />;
  const iconSize = Math.round(size / 2);
  if (muscleGroup.trim()) return <MuscleGroupIcon group={muscleGroup} size={iconSize} />;
  return <Icon name="exercises" size={iconSize} />;
}

interface ExerciseThumbnailProps {
  readonly exerciseId: string | null | undefined;
  readonly exercises: readonly Exercise[];
  readonly size: number;
}

/** The same by id. An exercise that the library lacks is shown from its id alone. */
export function ExerciseThumbnail({ exerciseId, exercises, size }: ExerciseThumbnailProps) {
  const id = exerciseId ?? '';
  return <ExercisePicture exercise={byId(exercises).get(id) ?? { id, name: '', muscleGroup: '' }} size={size} />;
}
