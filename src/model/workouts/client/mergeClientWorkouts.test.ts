/*
 * Checks the three-way merge of a client's workout, with each workout written as a short line of
 * text. aWorkout parses such a line into exercises and sets, mergeClientWorkouts gets the base,
 * this device's version and the other one's, and textOf turns the result back into text for
 * comparison. That text leaves out the row ids, so their uniqueness is checked apart. The date,
 * the times and the version have a test of their own.
 */
import { expect, test } from 'vitest';
import type { ClientWorkout, ClientWorkoutExercise, ClientWorkoutSet } from '@/model/records/clientWorkout';
import { mergeClientWorkouts } from './mergeClientWorkouts';

/** `Жим 50! 60 60`: a done set and two open ones, each with its weight. Exercises are parted by commas. */
function aWorkout(text: string, fields: Partial<ClientWorkout> = {}): ClientWorkout {
  return { id: 'cw1', clientId: 'c1', date: '2026-03-05', exercises: text.split(', ').map(rowOf), ...fields };
}

/**
 * Reversing the parts puts the exercise first whether or not an id precedes it: `r1:C` is exercise
 * C in row r1, while a plain `C` has one part, so its id falls back to C.
 */
function rowOf(text: string): ClientWorkoutExercise {
  const [name = '', ...sets] = text.split(' ');
  // `r1:Тяга` stands in the place of the row r1.
  const [exerciseId = '', id = exerciseId] = name.split(':').reverse();
  return { id, exerciseId, name: exerciseId, sets: sets.map(setOf) };
}

/**
 * parseFloat stops at the mark, so `50!` weighs 50. Reps are the same everywhere, which leaves
 * weight and mark as the only differences between sets.
 */
const setOf = (text: string): ClientWorkoutSet => ({
  reps: 10,
  weight: Number.parseFloat(text),
  done: text.endsWith('!'),
});

/**
 * Has to write a set the way setOf reads it, or the expected column could not use the same
 * notation.
 */
const textOf = ({ exercises }: ClientWorkout) =>
  exercises
    .map(({ exerciseId, sets }) => [exerciseId, ...sets.map((set) => `${set.weight}${set.done ? '!' : ''}`)].join(' '))
    .join(', ');

// The text columns stand in the order of the merge's parameters. In `A 40! 40` against `A 60! 60`
// both devices did the first set: 60! keeps that place and 40! takes the first open one. With no
// open set left, 40! goes to the end.
test.each<[what: string, base: string, mine: string, theirs: string, merged: string]>([
  ['marks of other sets', 'A 50 50 50', 'A 50 50 55!', 'A 50! 50! 50', 'A 50! 50! 55!'],
  ['the same set on both stands once', 'A 50 50', 'A 50! 50', 'A 50! 50', 'A 50! 50'],
  ['two different sets, each marked as the first', 'A 50 50', 'A 40! 40', 'A 60! 60', 'A 60! 40!'],
  ['… with no open set left', 'A 50', 'A 40!', 'A 60!', 'A 60! 40!'],
  ['a correction here, a mark there', 'A 50! 50', 'A 55! 50', 'A 50! 50!', 'A 55! 50!'],
  ['a done set deleted there', 'A 50! 60! 70 70', 'A 50! 60! 75! 70', 'A 60! 70 70', 'A 60! 75! 70'],
  ['a done set deleted here', 'A 50! 60! 70', 'A 60! 70', 'A 50! 60! 70!', 'A 60! 70!'],
  ['a correction of a deleted set', 'A 50! 60', 'A 60', 'A 55! 60', 'A 60'],
  ['an open set removed there, done here', 'A 50 60 70', 'A 50 60! 70', 'A 50 70', 'A 50 60! 70'],
  ['a set added on both', 'A 50!', 'A 50! 50', 'A 50! 50!', 'A 50! 50!'],
  ['an exercise added on each', 'A 50', 'A 50, B 10', 'A 50!, C 20', 'A 50!, C 20, B 10'],
  ['the same exercise added on both', 'A 50', 'A 50, r1:B 10!', 'A 50, r2:B 10', 'A 50, B 10!'],
  ['an exercise removed there', 'A 50, B 10', 'A 50!, B 10', 'A 50', 'A 50!'],
  ['an exercise removed there, begun here', 'A 50, B 10 10', 'A 50, B 10! 10', 'A 50', 'A 50, B 10! 10'],
  ['an exercise removed here, begun there', 'A 50, B 10', 'A 50', 'A 50!, B 10!', 'A 50!, B 10!'],
  ['a new order here', 'A 1, B 1, C 1', 'C 1, A 1, B 1', 'A 1!, B 1, C 1, D 1', 'C 1, A 1!, B 1, D 1'],
  ['a new order there', 'A 1, B 1', 'A 1!, B 1', 'B 1, A 1', 'B 1, A 1!'],
  ['another exercise in its place', 'r1:A 50, B 1', 'r1:C 10, B 1', 'r1:A 50, B 1!', 'C 10, B 1!'],
  ['… that was begun there', 'r1:A 50', 'r1:C 10', 'r1:A 50!', 'A 50!, C 10'],
  ['corrected to be another exercise', 'r1:A 50! 50', 'r1:C 50! 50', 'r1:A 50! 50!', 'C 50! 50!'],
])('%s', (_, base, mine, theirs, merged) => {
  const result = mergeClientWorkouts(aWorkout(base), aWorkout(mine), aWorkout(theirs));
  expect(textOf(result)).toBe(merged);
  // When C replaced A in r1 here and A was done there, both rows stay and both carry r1, so the
  // later one must become `r1:C`.
  expect(new Set(result.exercises.map(({ id }) => id)).size).toBe(result.exercises.length);
});

test('the end that another device has set stays, and the version is the newer one', () => {
  const base = aWorkout('A 50', { startedAt: 'then', updatedAt: '1' });
  const theirs = { ...base, completedAt: 'later', updatedAt: '2' };
  expect(mergeClientWorkouts(base, base, theirs)).toEqual(theirs);
  // Both sides have an end: `later` from the server's version wins over `last`. The date was
  // changed only here, so it is taken from here.
  expect(mergeClientWorkouts(base, { ...base, date: '2026-03-06', completedAt: 'last' }, theirs)).toEqual({
    ...theirs,
    date: '2026-03-06',
  });
});
