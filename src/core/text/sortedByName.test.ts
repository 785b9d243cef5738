/*
 * Sorts the same four records from two starting orders and expects one result.
 */
import { expect, test } from 'vitest';
import { sortedByName } from './sortedByName';

test('names stand by the Russian alphabet, and namesakes keep their places after every load', () => {
  const [yoga, first, second, last] = [
    { id: 'd', name: 'ёга' },
    { id: 'a', name: 'Сила ' },
    { id: 'b', name: 'Сила' },
    { id: 'c', name: 'Тонус' },
  ];
  // Trimmed, both «Сила» are equal, so the ids decide: a before b.
  const ordered = [yoga, first, second, last];
  expect(sortedByName([last, second, first, yoga])).toEqual(ordered);
  expect(sortedByName([first, last, yoga, second])).toEqual(ordered);
});
