/*
 * Runs typed amounts through validation and parsing together, as texts that end either in a number
 * or in a refusal.
 */
import { expect, it } from 'vitest';
import { plain } from '@/model/testing/practice';
import { parsePaymentAmount, validatePaymentAmount } from './paymentAmount';

it.each([
  [' 1500.505 ', 1500.51],
  ['0.33', 0.33],
  ['2\u00a0708.33', 2708.33],
  ['1.500', 'Тысячи пишите без точки и запятой'],
  ['', 'Введите сумму'],
  ['1.000,5', 'Введите число'],
  ['1e9', 'Введите число'],
  ['0.004', 'Сумма должна быть больше нуля'],
  ['-5', 'Сумма должна быть больше нуля'],
  ['100000000', 'Сумма — не больше 99 999 999 ₽'],
])('reads «%s» as %s', (text, expected) => {
  // A refusal wins; the parsed number is compared only when validation returns null.
  expect(plain(validatePaymentAmount(text)) ?? parsePaymentAmount(text)).toBe(expected);
});
