/*
 * Checks rounding and the rouble formats at halves, binary fractions and values just below zero.
 */
import { expect, test } from 'vitest';
import { formatRubleAmount, formatRubles, roundMoney } from './amounts';

// Halves go upward, so -2.505 gives -2.5. `toBe` tells -0 from 0, so -0.001 must end as a plain
// zero.
test.each([
  [0.1 + 0.2, 0.3],
  [1.005, 1.01],
  [1234567.005, 1234567.01],
  [1.0049, 1],
  [20000 / 3, 6666.67],
  [-2.505, -2.5],
  [-0.001, 0],
])('%d roubles round to %d', (amount, rounded) => {
  expect(roundMoney(amount)).toBe(rounded);
});

test('an amount is written as it is, or in whole roubles', () => {
  expect(formatRubleAmount(1250.5)).toBe('1\u00a0250,5\u00a0₽');
  expect(formatRubles(1250.5)).toBe('1\u00a0251\u00a0₽');
  expect(formatRubles(-0.4)).toBe('0\u00a0₽');
  expect(formatRubles(-14_000)).toBe('−14\u00a0000\u00a0₽');
});
