/*
 * Checks that ids keep their value on the way to a backend key and back, and that text which only
 * resembles an id is left alone.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { BUILTIN_EXERCISE_UUIDS } from './builtinExerciseUuids';
import { createId } from './createId';
import { fromDbId, isCloudId, LOCAL_ID_PREFIXES, toDbId } from './dbIds';

const SQUAT = '0bd2bac1-7ffe-40b6-b489-bbacba530378';

// Without this a later test would draw its ids from the stubbed generator.
afterEach(() => vi.unstubAllGlobals());

test('every id survives the way to the backend and back', () => {
  for (const prefix of LOCAL_ID_PREFIXES) {
    const id = createId(prefix);
    expect([toDbId(id), fromDbId(prefix, toDbId(id))]).toEqual([id.slice(-36), id]);
  }
  for (const id of BUILTIN_EXERCISE_UUIDS.keys())
    expect([isCloudId(id), fromDbId('e', toDbId(id))]).toEqual([true, id]);
});

test('a built-in uuid is built-in only for exercises', () => {
  expect([toDbId('bi-squat'), fromDbId('c', SQUAT)]).toEqual([SQUAT, `c-${SQUAT}`]);
});

// The extra `x` shifts the last 36 characters off the uuid; `constructor` would be found in a
// table that was a plain object.
test.each(['c-1', 'bi-unknown', `zz-${SQUAT}`, `c-${SQUAT}x`, 'constructor', ''])('"%s" has no backend key', (id) => {
  expect([toDbId(id), fromDbId('c', id), isCloudId(id)]).toEqual([id, id, false]);
});

test('a page without the uuid generator still makes version 4', () => {
  vi.stubGlobal('crypto', { getRandomValues: (bytes: Uint8Array) => bytes.fill(255) });
  expect(createId('se')).toBe('se-ffffffff-ffff-4fff-bfff-ffffffffffff');
});
