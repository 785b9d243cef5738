/*
 * Checks every built-in drawing as data, without rendering: ids match the exercise table, strokes
 * stay in the box, and each figure has one head.
 */
import { expect, it } from 'vitest';
import { BUILTIN_EXERCISE_IDS } from '@/model/exercises/builtinExercises';
import { EXERCISE_ILLUSTRATIONS, hasExerciseIllustration, resolveExerciseIllustration } from './illustrationLookup';
import type { Drawing, IlluElement } from './strokes';

const idsWhere = (holds: (art: Drawing) => boolean) =>
  EXERCISE_ILLUSTRATIONS.filter(({ art }) => holds(art)).map(({ exerciseId }) => exerciseId);

/**
 * Lists the numbers that must lie inside the box. A circle yields its four extremes; a square
 * yields nothing and would therefore fail the length check below.
 */
function coordinates(element: IlluElement): number[] {
  if (element.kind === 'path')
    return element.d
      .split(' ')
      .filter((word) => !/^[MLQ]$/.test(word))
      .map(Number);
  return element.kind === 'circle' ? [element.cx, element.cy].flatMap((at) => [at - element.r, at + element.r]) : [];
}

it('every built-in exercise has a drawing of its own, and any other id the fallback', () => {
  expect(idsWhere(() => true).sort()).toEqual([...BUILTIN_EXERCISE_IDS].sort());
  // Equal art serialises to equal text, so two exercises sharing one drawing shrink the set.
  expect(new Set(EXERCISE_ILLUSTRATIONS.map(({ art }) => JSON.stringify(art))).size).toBe(BUILTIN_EXERCISE_IDS.size);
  expect(hasExerciseIllustration('constructor')).toBe(false);
  expect(['bi-squat', 'own-1', undefined].map((id) => resolveExerciseIllustration(id).isFallback)).toEqual([
    false,
    true,
    true,
  ]);
});

it('no stroke is a lone point or leaves the box', () => {
  // The margin keeps a thick line from being cut at the edge: points may run from 5 to 251.
  const halfStroke = 5;
  // Two points make four numbers, so a path with a single point fails.
  const isSound = (element: IlluElement) =>
    coordinates(element).length >= 4 && coordinates(element).every((at) => at >= halfStroke && at <= 256 - halfStroke);
  expect(idsWhere((art) => !art.every(isSound))).toEqual([]);
});

it('a drawing has one head, and a floor unless the figure hangs', () => {
  // Plates and rollers are circles too, but on the equipment layer.
  const heads = (art: Drawing) => art.filter(({ kind, layer }) => kind === 'circle' && layer === 'illu-body');
  expect(idsWhere((art) => heads(art).length !== 1)).toEqual([]);
  expect(idsWhere((art) => !art.some(({ layer }) => layer === 'illu-ground')).sort()).toEqual([
    'bi-chinup',
    'bi-dead-hang',
    'bi-hanging-leg-raise',
    'bi-muscle-up',
    'bi-pullup',
    'bi-rope-climb',
    'bi-toes-to-bar',
  ]);
});
