/*
 * Checks the arithmetic behind the steppers, the keypad, dragging and the rest length, with no
 * component rendered. The tables call pure functions, so their rows don't depend on each other.
 * The last test shares one in-memory storage between its steps, so there the order counts.
 */
import { expect, it } from 'vitest';
import { createMemoryStorage } from '@/core/storage/keyValueStorage';
import { dropTarget } from './dropTarget';
import { readFreeRestSec, storeFreeRestSec } from './restLength';
import { REPS_RULES, SECONDS_RULES, textAfterKey, WEIGHT_RULES } from './stepperRules';

// Undefined is a usable answer, no weight, while null refuses the text. A count below the range is
// raised instead: «-3» repetitions become 1.
it.each([
  [WEIGHT_RULES, ' 12,555 ', 12.56],
  [WEIGHT_RULES, '0', undefined],
  [WEIGHT_RULES, '0,', undefined],
  [WEIGHT_RULES, '-1', null],
  [WEIGHT_RULES, '1e9', null],
  [REPS_RULES, '-3', 1],
  [REPS_RULES, '', null],
  [SECONDS_RULES, '5000', 3600],
])('a stepper reads typed text (%#)', ({ parse }, text, value) => {
  expect(parse(text)).toBe(value);
});

it.each([
  ['', ',', true, '0,'],
  ['1,', ',', true, null],
  ['1', ',', false, null],
  ['12345', '6', true, '123456'],
  ['123456', '7', true, null],
  ['', 'back', true, null],
])('the keypad turns «%s» and the key %s into its text', (text, key, decimal, next) => {
  expect(textAfterKey(text, key, decimal, 6)).toBe(next);
});

// With a pitch of 100, 60 px is 0.6 of a row: it rounds to 1 but lies 0.4 off, too far to group,
// while 80 px lies only 0.2 off.
it.each([
  [1, 40, { index: 1, groups: false }],
  [1, 60, { index: 2, groups: false }],
  [1, 80, { index: 2, groups: true }],
  [1, -100, { index: 0, groups: true }],
  [2, 300, { index: 3, groups: false }],
])('of four rows, row %i dropped %i px away', (start, dy, target) => {
  expect(dropTarget(start, dy, 100, 4)).toEqual(target);
});

it('keeps only a valid rest length, and the usual one as none', () => {
  const key = 'kestrova:free-rest-sec:v1';
  const storage = createMemoryStorage({ [key]: '700' });
  expect(readFreeRestSec(storage)).toBe(60);
  // Only 90 gets stored; 601 is too long and 14.5 is not whole, so neither replaces it.
  for (const seconds of [90, 601, 14.5]) storeFreeRestSec(storage, seconds);
  expect(readFreeRestSec(storage)).toBe(90);
  storeFreeRestSec(storage, 60);
  expect(storage.getItem(key)).toBeNull();
});
