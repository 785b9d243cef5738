/*
 * Checks that `holdsId` compares whole ids: 'c-17' shares its last two characters with two records
 * but must not be found.
 */
import { expect, test } from 'vitest';
import { holdsId } from './holdsId';

test('ids that end alike are told apart', () => {
  const slice = [{ id: 'a-17' }, { id: 'b-17' }, { id: 'x' }];
  expect(['b-17', 'c-17', 'x', ''].map((id) => holdsId(slice, id))).toEqual([true, false, true, false]);
});
