/*
 * Lists that are packed, parsed and unpacked must give the same JSON as before, and damaged input
 * null.
 */
import { expect, test } from 'vitest';
import { packRecords, unpackRecords } from './packedRecords';

/**
 * Above the limit of 30 fields a record is written whole, yet still takes a kind number: after two
 * of these, { a: 2 } refers to kind 2.
 */
const wide = (value: number) => Object.fromEntries(Array.from({ length: 33 }, (_, at) => [`f${at}`, at * value]));

test.each([
  [
    'kinds that take turns',
    [{ a: 1, b: 'x' }, { b: 'x', a: 1 }, { a: 1 }, { a: 2, b: 'x' }, { a: 1 }, { a: 2, b: null }],
  ],
  [
    'a field that is undefined',
    [
      { a: 1, b: undefined, c: 3 },
      { a: 1, c: 4 },
      { a: 1, b: 2, c: 4 },
    ],
  ],
  ['nested values', [{ plan: { reps: [8] } }, { plan: { reps: [10] } }, { plan: [] }]],
  ['more fields than bits, and what follows them', [wide(1), wide(2), { a: 1 }, { a: 2 }]],
  ['plain values', ['ex-1', 2, null]],
])('comes back as plain JSON would: %s', (_, entries) => {
  expect(JSON.stringify(unpackRecords(JSON.parse(packRecords(entries))))).toBe(JSON.stringify(entries));
});

// In the last case the bit announces a value that is missing: reading ends at 3, but the length is
// 2.
test.each([[{}], [[[0, 1, 'no kind']]], [[{ a: 1 }, [0, 1]]]])('a damaged piece is told: %j', (packed) => {
  expect(unpackRecords(packed)).toBeNull();
});
