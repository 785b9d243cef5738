import { expect, it } from 'vitest';
import { groupBy, sliceIndex } from './sliceIndex';

const keyOf = (record: { key: number }) => record.key;
const slice = Array.from({ length: 900 }, (_, n) => ({ n, key: n % 30 }));
const newcomer = { n: -1, key: 7 };

it.each([
  ['appended', [...slice, newcomer]],
  ['put first', [newcomer, ...slice]],
  ['put into the middle', slice.toSpliced(400, 0, newcomer)],
  ['moved to another key', slice.with(400, newcomer)],
  ['given a new key', slice.with(400, { n: -1, key: 99 })],
  ['removed with its whole group', slice.filter((record) => record.key !== 7)],
  ['swapped within its group', slice.with(7, slice[877] ?? newcomer).with(877, slice[7] ?? newcomer)],
])('follows a record that is %s and keeps the other groups', (_, changed) => {
  const index = sliceIndex(keyOf);
  const before = index(slice);
  const after = index(changed);
  expect(after).toEqual(groupBy(changed, keyOf));
  expect(after.get(3)).toBe(before.get(3));
  expect(before).toEqual(groupBy(slice, keyOf));
});
