/*
 * Draws an exercise's picture as inline SVG. The lookup turns the id into a list of shapes and
 * says whether they are the generic ones; `drawElement` then makes one SVG element of each shape,
 * with its layer as the class name for the stylesheet.
 */
import { memo } from 'react';
import { classNames } from '@/ui/classNames';
import { resolveExerciseIllustration } from './illustrationLookup';
import type { IlluElement } from './strokes';
import './ExerciseIllustration.css';

/**
 * The drawings' coordinates are in this square, whatever `size` is. At the default 48 one unit is
 * 48 / 256 = 0.1875 pixels.
 */
const ILLUSTRATION_VIEW_BOX = '0 0 256 256';

interface Props {
  readonly exerciseId?: string | undefined;
  readonly size?: number;
  /** Without one the picture is an ornament beside the exercise's name. */
  readonly title?: string;
  readonly className?: string;
}

/** The drawing of a built-in exercise; any other id gets a faded generic figure. */
export const ExerciseIllustration = memo(function ExerciseIllustration({
  exerciseId,
  size = 48,
  title,
  className,
}: Props) {
  const { art, isFallback } = resolveExerciseIllustration(exerciseId);
  return (
    <svg
      className={classNames('exercise-illustration', isFallback && 'exercise-illustration--fallback', className)}
      width={size}
      height={size}
      viewBox={ILLUSTRATION_VIEW_BOX}
      role={title ? 'img' : undefined}
      aria-label={title || undefined}
      aria-hidden={title ? undefined : true}
      focusable="false"
      data-testid="exercise-illustration"
      data-exercise-id={exerciseId}
      data-fallback={isFallback}
    >
      {art.map(drawElement)}
    </svg>
  );
});

/**
 * The key is the place in the list, which also sets the depth: SVG paints later elements over
 * earlier ones.
 */
function drawElement(element: IlluElement, key: number) {
  switch (element.kind) {
    case 'path':
      return <path key={key} className={element.layer} d={element.d} />;
    case 'circle':
      return <circle key={key} className={element.layer} cx={element.cx} cy={element.cy} r={element.r} />;
    // `side` serves as width and height. With `ry` left out, SVG takes it from `rx`, so the
    // corners are round evenly.
    case 'square': {
      const { layer, x, y, side, r } = element;
      return <rect key={key} className={layer} x={x} y={y} width={side} height={side} rx={r} />;
    }
  }
}
