/*
 * Checks that settings survive the way into the form and back.
 */
import { expect, it } from 'vitest';
import { aProgram } from '@/model/testing/samples';
import { programSettingsFields, programWithSettings } from './programSettings';

const SALE = { onSale: true, price: 2900, text: 'Три дня' };
const PROGRAM = aProgram({ goalType: 'strength', clientId: 'c1', sale: SALE });

// The strict comparison also tells an absent field from an undefined one: clearing the price, goal
// type and client must leave no trace of them.
it.each([
  [{}, PROGRAM],
  [
    { onSale: false, weeks: '2.5' },
    { ...PROGRAM, durationWeeks: 2.5, sale: { ...SALE, onSale: false } },
  ],
  [{ onSale: false, price: '', goalType: '', clientId: '' }, aProgram()],
] as const)('settings changed by %j', (change, stored) => {
  expect(programWithSettings(PROGRAM, { ...programSettingsFields(PROGRAM), ...change })).toStrictEqual(stored);
});
