/*
 * Checks `numberProblem` against the three kinds of limits, one row for each text, with null where
 * the text can be taken; the spaces in expected messages are non-breaking, as the formatter writes
 * them.
 */
import { expect, test } from 'vitest';
import { NUMBER_KINDS, numberProblem } from './numberText';

test.each([
  ['12 500,5', 'amount', null],
  ['25\u00a0000\u00a0₽', 'amount', null],
  ['₽', 'amount', null],
  ['1.500', 'weight', null],
  ['', 'amount', null],
  ['1e9', 'amount', 'Введите число'],
  ['1,2,3', 'amount', 'Введите число'],
  ['-1', 'weight', 'Не меньше 0'],
  ['12,555', 'weight', 'Знаков после запятой — не больше 2'],
  ['12,5', 'count', 'Введите целое число'],
  ['99 999 999 999', 'count', 'Не больше 9\u00a0999'],
] as const)('«%s» as %s', (text, kind, problem) => {
  expect(numberProblem(text, NUMBER_KINDS[kind])).toBe(problem);
});
