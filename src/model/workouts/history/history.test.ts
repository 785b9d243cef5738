/*
 * Checks what earlier workouts offer the current one: previous sets, the set at the same place,
 * and the history list. Each test builds a state from a few trainings and queries it for
 * `exercise`, or for `ofEntry` when the program entry matters. The lookups differ in which
 * sessions they admit and in whether they search further back.
 */
import { expect, test } from 'vitest';
import { afterTrainings, TODAY, type Training } from '@/model/testing/trainings';
import { collectExerciseHistory } from './exerciseHistory';
import { latestSetsOfExercise, previousSetAtIndex, previousSetsForExercise } from './previousSets';

const exercise = { ...TODAY, exerciseId: 'e1' };
const ofEntry = { ...exercise, programExerciseId: 'pe1' };

test('last time is the last time with the exercise; the latest session may not have it', () => {
  const state = afterTrainings(
    { sets: [{}, {}], execution: { programExerciseId: 'pe1' } },
    { sets: [{}, { completionStatus: 'skipped' }] },
    { sets: [{}], execution: { exerciseId: 'e2', programExerciseId: 'pe1' } },
  );
  expect(previousSetsForExercise(state, exercise).map(({ id }) => id)).toEqual(['ws2-0']);
  expect(latestSetsOfExercise(state, exercise)).toEqual([]);
  // Place 1 of the second workout was skipped, so the search goes on to the first.
  expect(previousSetAtIndex(state, exercise, 1)?.id).toBe('ws1-1');
  // The third workout has pe1 too, but e2 was done for it, so it doesn't count.
  expect(previousSetAtIndex(state, ofEntry, 0)?.id).toBe('ws1-0');
  expect(previousSetAtIndex(state, { ...exercise, sessionId: 'unknown' }, 0)).toBeUndefined();
});

test('sets stored with a gap are compared by their places', () => {
  const state = afterTrainings({ sets: [{}, { setIndex: 2 }] });
  // Places count the stored rows, so place 1 finds the set whose index is 2.
  expect([1, 2].map((place) => previousSetAtIndex(state, exercise, place)?.id)).toEqual(['ws1-1', undefined]);
});

test('a later session of the same date is the latest, but not an earlier one', () => {
  const state = afterTrainings({ sets: [{}], session: { date: '2026-03-20', time: '18:00' } });
  // This lookup compares dates alone; the one below compares the time as well.
  expect(latestSetsOfExercise(state, exercise)).toHaveLength(1);
  expect(previousSetsForExercise(state, exercise)).toEqual([]);
});

// The last column holds a `crossProgram` flag for each entry found, so an empty list means that
// the workout is left out. Equal moments are ordered by id: `a` comes before the current session,
// `z` after it.
test.each<[string, Partial<Training>, boolean[]]>([
  ['of the same entry', { execution: { programExerciseId: 'pe1' } }, [false]],
  ['of another program', { execution: { programExerciseId: 'pe9' } }, [true]],
  ['done alone', { session: { status: 'solo' } }, [true]],
  ['of the same moment with a lower id', { session: { id: 'a', date: '2026-03-20' } }, [true]],
  ['of the same moment with a higher id', { session: { id: 'z', date: '2026-03-20' } }, []],
  ['not held', { session: { status: 'no_show' } }, []],
  ['of another client', { session: { clientId: 'c2' } }, []],
  ['skipped', { execution: { skippedReason: 'client' } }, []],
  ['in place of another exercise', { execution: { substitutedForExerciseId: 'e9' } }, [true]],
  ['with another exercise in its place', { execution: { exerciseId: 'e9', programExerciseId: 'pe1' } }, []],
  ['with skipped sets only', { sets: [{ completionStatus: 'skipped' }] }, []],
])('history: a workout %s', (_, training, crossProgram) => {
  const history = collectExerciseHistory(afterTrainings({ sets: [{}], ...training }), ofEntry);
  expect(history.map((entry) => entry.crossProgram)).toEqual(crossProgram);
});

test('history goes five workouts back', () => {
  const history = collectExerciseHistory(
    afterTrainings(...Array.from({ length: 7 }, () => ({ sets: [{}] }))),
    exercise,
  );
  // Newest first, so the limit drops se2 and se1.
  expect(history.map(({ session }) => session.id)).toEqual(['se7', 'se6', 'se5', 'se4', 'se3']);
});
