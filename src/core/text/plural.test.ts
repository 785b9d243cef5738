/*
 * Checks Russian word forms and number formatting at the edges of their rules.
 */
import { expect, test } from 'vitest';
import { formatNumberRu } from './numbers';
import { daysWord, formatSessionCount } from './plural';

test.each([
  ['день', [1, 21, 101, -1]],
  ['дня', [2, 4, 22, 1.5, Number.NaN]],
  ['дней', [0, 5, 11, 12, 14, 111]],
])('«%s» follows %j', (word, numbers) => expect(new Set(numbers.map(daysWord))).toEqual(new Set([word])));

test('numbers have a decimal comma, and no minus before a zero', () => {
  expect(formatSessionCount(1.5)).toBe('1,5 занятия');
  // -0.2 rounds to «-0», which the formatter's caller must see as «0».
  expect([formatNumberRu(1234.56, 1), formatNumberRu(-0.2)]).toEqual(['1\u00a0234,6', '0']);
});
