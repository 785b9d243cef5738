import { useEffect, useRef, useState } from 'react';
import type { Exercise } from '@/model/records/exercise';
import { ExercisePicture, LIST_PICTURE_SIZE } from './ExercisePicture';

interface ListPictureProps {
  readonly exercise: Exercise;
  readonly size?: number | undefined;
}

/** In a list of hundreds, a drawing is made and a photo fetched only when its row comes near the screen. */
export function ListPicture({ exercise, size = LIST_PICTURE_SIZE }: ListPictureProps) {
  const place = useRef<HTMLSpanElement>(null);
  const [near, setNear] = useState(false);
  useEffect(() => (place.current && !near ? whenNear(place.current, () => setNear(true)) : undefined), [near]);
  if (near) return <ExercisePicture exercise={exercise} size={size} />;
  return <span ref={place} className="exercise-picture" style={{ width: size, height: size }} />;
}

// `scrollMargin` reaches into a list that scrolls by itself, where the browser knows it.
const MARGINS = { rootMargin: '300px', scrollMargin: '300px' };

const waiting = new WeakMap<Element, () => void>();
let observer: IntersectionObserver | undefined;

function whenNear(element: Element, show: () => void): () => void {
  observer ??= new IntersectionObserver((entries) => {
    for (const { target, isIntersecting } of entries) if (isIntersecting) waiting.get(target)?.();
  }, MARGINS);
  waiting.set(element, show);
  observer.observe(element);
  return () => observer?.unobserve(element);
}
