import { useRef } from 'react';
import { useIsNear } from '@/core/loading/useIsNear';
import type { Exercise } from '@/model/records/exercise';
import { ExercisePicture, LIST_PICTURE_SIZE } from './ExercisePicture';

interface ListPictureProps {
  readonly exercise: Exercise;
  readonly size?: number | undefined;
  readonly drawn?: boolean | undefined;
}

/** In a list of hundreds, a drawing is made and a photo fetched only when its row comes near the screen. */
export function ListPicture({ exercise, size = LIST_PICTURE_SIZE, drawn }: ListPictureProps) {
  const place = useRef<HTMLSpanElement>(null);
  const near = useIsNear(place);
  if (near) return <ExercisePicture exercise={exercise} size={size} drawn={drawn} />;
  return <span ref={place} className="exercise-picture" style={{ width: size, height: size }} />;
}
