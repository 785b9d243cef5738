import { lazyPart, useLazyPart } from '@/core/loading/lazyPart';
import { exerciseMediaKind } from '@/model/exercises/exerciseMedia';
import type { Exercise } from '@/model/records/exercise';
import { byId } from '@/model/slices/sliceIndex';
import { LoadFailure } from '@/ui/notices/LoadFailure';
import { TechniqueBlock } from './TechniqueBlocks';
import './TechniqueAnimation.css';

const player = lazyPart(() => import('@/animation/ExerciseAnimation'));
const legend = lazyPart(() => import('@/animation/ExerciseAnimationNotes'));

/** The player, loaded on first use. Its place is kept meanwhile, so that the sheet does not jump. */
export function TechniqueAnimation({ exerciseId }: { readonly exerciseId: string }) {
  const { value, failed, reload } = useLazyPart(player);
  if (value) return <value.ExerciseAnimation exerciseId={exerciseId} />;
  if (failed) return <LoadFailure onRetry={reload}>Не удалось загрузить анимацию техники.</LoadFailure>;
  return <div className="technique-animation-place" />;
}

interface ExerciseMusclesBlockProps {
  readonly exerciseId: string;
  readonly exercises: readonly Exercise[];
}

/** The legend of the animation; nothing beside a video or a photo. */
export function ExerciseMusclesBlock({ exerciseId, exercises }: ExerciseMusclesBlockProps) {
  const isAnimated = exerciseMediaKind(exerciseId, byId(exercises).get(exerciseId)) === 'animation';
  const { value } = useLazyPart(legend, isAnimated);
  if (!isAnimated || !value) return null;
  return (
    <TechniqueBlock label="Какие мышцы работают">
      <value.ExerciseAnimationNotes exerciseId={exerciseId} />
    </TechniqueBlock>
  );
}
