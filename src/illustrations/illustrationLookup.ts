/*
 * Joins each exercise's movement, view and drawing into one list, then indexes the drawings by id
 * for lookups that fall back to a placeholder figure.
 */
import { EXERCISE_ART } from './exerciseArt';
import { EXERCISE_MOVEMENTS } from './exerciseMovements';
import { movementView } from './movementClasses';
import { both, circle, type Drawing, strokes } from './strokes';

/**
 * The art is a list of pieces, so one `flat` gives a single Drawing in paint order.
 */
export const EXERCISE_ILLUSTRATIONS = EXERCISE_MOVEMENTS.map(({ exerciseId, movement }) => ({
  exerciseId,
  movement,
  view: movementView(movement),
  art: EXERCISE_ART[exerciseId].flat(),
}));

/**
 * A Map, unlike a plain object, finds nothing under inherited names such as 'constructor'.
 * Undefined is allowed as a key type so that callers may look up a missing id.
 */
const ART_BY_ID = new Map<string | undefined, Drawing>(
  EXERCISE_ILLUSTRATIONS.map(({ exerciseId, art }) => [exerciseId, art]),
);

/** A small standing figure in a dashed frame. */
const FallbackIllustration: Drawing = [
  { layer: 'illu-placeholder-frame', kind: 'square', x: 48, y: 48, side: 160, r: 28 },
  ...circle('illu-placeholder-figure', 128, 83, 8),
  ...[
    '128,91 128,128 / 116,97 140,97 / 120,128 136,128',
    both('116,97 114,117 113,136'),
    both('120,128 119,152 119,175'),
    '113,178 125,178 / 131,178 143,178',
  ].flatMap((text) => strokes('illu-placeholder-figure', text)),
];

export function hasExerciseIllustration(exerciseId: string): boolean {
  return ART_BY_ID.has(exerciseId);
}

export function resolveExerciseIllustration(exerciseId: string | undefined): { art: Drawing; isFallback: boolean } {
  const art = ART_BY_ID.get(exerciseId);
  return { art: art ?? FallbackIllustration, isFallback: !art };
}
