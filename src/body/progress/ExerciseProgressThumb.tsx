/*
 * Shows the illustration of an exercise, or a general icon when the lookup has none for its id.
 */
import { ExerciseIllustration } from '@/illustrations/ExerciseIllustration';
import { hasExerciseIllustration } from '@/illustrations/illustrationLookup';
import { classNames } from '@/ui/classNames';
import { Icon } from '@/ui/icons/Icon';
import './ExerciseProgressThumb.css';

interface ExerciseProgressThumbProps {
  readonly exerciseId: string;
  readonly small?: boolean | undefined;
}

export function ExerciseProgressThumb({ exerciseId, small = false }: ExerciseProgressThumbProps) {
  // Hidden from screen readers as decoration, so the name must stand beside it as text. The icon
  // is drawn smaller than an illustration: 24 against 52, or 20 against 40 when small.
  return (
    <span className={classNames('xp-thumb', small && 'xp-thumb--sm')} aria-hidden="true">
      {hasExerciseIllustration(exerciseId) ? (
        <ExerciseIllustration exerciseId={exerciseId} size={small ? 40 : 52} />
      ) : (
        <Icon name="exercises" size={small ? 20 : 24} />
      )}
    </span>
  );
}
