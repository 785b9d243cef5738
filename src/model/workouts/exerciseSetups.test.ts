/*
 * Checks how setup notes are cleaned, built from quick words, and reduced to the newest for each
 * client and exercise.
 */
import { expect, test } from 'vitest';
import { appendSetupPart, findExerciseSetupText, normalizeExerciseSetups, normalizeSetupText } from './exerciseSetups';

// The cut at 200 can fall just after a space or inside an emoji, which takes two code units;
// either way 199 letters stay.
test.each([
  ['  Седло \n 5  ', 'Седло 5'],
  ['я'.repeat(250), 'я'.repeat(200)],
  [`${'я'.repeat(199)} ещё`, 'я'.repeat(199)],
  [`${'я'.repeat(199)}💪`, 'я'.repeat(199)],
])('a setup is cleaned (%#)', (text, expected) => {
  expect(normalizeSetupText(text)).toBe(expected);
});

test('quick words build a list', () => {
  expect(appendSetupPart('Седло 5, ', 'Спинка')).toBe('Седло 5, спинка ');
  expect(appendSetupPart(' ', 'Спинка')).toBe('Спинка ');
});

test('the newest note stays, of equally new ones the last; an empty one is none', () => {
  const note = (setup: string, updatedAt?: string, exerciseId = 'e1') => ({
    clientId: 'c1',
    exerciseId,
    setup,
    updatedAt,
  });
  const setups = normalizeExerciseSetups([
    note('а', '2'),
    note('б', '2'),
    note('в'),
    note(' ', '1', 'e2'),
    note('г', '3', ''),
    7,
  ]);
  // The row without an exercise id and the bare number are dropped; the blank note keeps its row
  // but reads as null.
  expect(setups).toHaveLength(2);
  expect(['e1', 'e2'].map((id) => findExerciseSetupText(setups, 'c1', id))).toEqual(['б', null]);
});
