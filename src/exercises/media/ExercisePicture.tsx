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
  /** Without a photo or a drawing of its own it gets the generic figure, not the icon of its group. */
  readonly drawn?: boolean | undefined;
}

/** The square beside an exercise's name: the coach's photo, else its drawing, else the icon of its group. */
export function ExercisePicture({ exercise, size = LIST_PICTURE_SIZE, drawn = false }: ExercisePictureProps) {
  return (
    <span className="exercise-picture" aria-hidden="true" style={{ width: size, height: size }}>
      {bestPicture(exercise, size, drawn)}
    </span>
  );
}

function bestPicture(exercise: ExercisePictureProps['exercise'], size: number, drawn: boolean) {
  const { id, name, muscleGroup, photoPath } = exercise;
  if (photoPath) return <ExercisePhoto path={photoPath} size={size} alt={name} />;
  if (drawn || hasExerciseIllustration(id)) return <ExerciseIllustration exerciseId={id} size={size} />;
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
