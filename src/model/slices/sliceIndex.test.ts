/*
 * Checks that an index derived from the previous version of a slice equals one grouped from
 * scratch, and that untouched groups stay the very same arrays. Each test asks for an old version
 * first, since the index can only derive from the last long slice it has seen. Fixed edits come
 * first, then a random run, then a count of key reads.
 */
import { expect, it } from 'vitest';
import { replacedAndAppended } from './listEdits';
import { sameRecords } from './regroup';
import { groupBy, sliceIndex } from './sliceIndex';

const keyOf = (record: { key: number }) => record.key;
/**
 * At 900 records the slice is above `LONG_SLICE`, so the second version goes through `regroup`. It
 * makes 30 groups of 30 records.
 */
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
  // No case touches key 3, so its group has to be the same array, not just an equal one.
  expect(after.get(3)).toBe(before.get(3));
  // Deriving the new index must leave the old one as it was.
  expect(before).toEqual(groupBy(slice, keyOf));
});

it.each([
  [[880], [newcomer]],
  [[500, 20], []],
  [[], [newcomer]],
])('follows one edit that replaces at %j and appends %j', (places, added) => {
  const index = sliceIndex(keyOf);
  index(slice);
  const edited = slice.map((record) => (places.includes(record.n) ? { ...record, key: 5 } : record));
  // The pairs use the very objects of `edited`, as the index compares records by identity.
  const replacements = places.map((at) => [slice[at] ?? newcomer, edited[at] ?? newcomer] as const);
  const changed = replacedAndAppended(slice, replacements, added);
  expect(changed).toEqual([...edited, ...added]);
  expect(index(changed)).toEqual(groupBy(changed, keyOf));
});

it('agrees with grouping anew through any run of scattered edits', () => {
  let seed = 7;
  const draw = (below: number) => {
    // The product stays far below 2^53, so the remainder is exact and every run draws the same
    // numbers: 7 becomes 337897, and below 40 that gives 17.
    seed = (seed * 48_271) % 2_147_483_647;
    return seed % below;
  };
  // Keys go up to 39 while the slice starts with 0 to 29, so new groups appear too.
  const fresh = (key = draw(40)) => ({ n: draw(1e6), key });
  const edits: ((list: typeof slice) => typeof slice)[] = [
    (list) => list.filter(() => draw(200) > 0),
    (list) => list.map((record) => (draw(100) === 0 ? fresh(record.key) : record)),
    (list) => list.with(draw(list.length), fresh()),
    (list) => list.toSpliced(draw(list.length), 0, fresh(), fresh()),
    (list) => [fresh(), ...list],
    (list) => [...list, fresh(), fresh()],
  ];
  const index = sliceIndex(keyOf);
  let list = slice;
  for (let step = 0; step < 400; step++) {
    const before = index(list);
    // One to three edits pass between two looks at the index, so it also has to skip versions it
    // never saw.
    for (let more = draw(3); more >= 0; more--) list = edits[draw(edits.length)]?.(list) ?? list;
    const expected = groupBy(list, keyOf);
    // The loop below visits only expected keys and would miss an emptied group left behind.
    expect(index(list).size).toBe(expected.size);
    for (const [key, group] of expected) {
      expect(sameRecords(index(list).get(key) ?? [], group), `step ${step}, key ${key}`).toBe(true);
      if (sameRecords(before.get(key) ?? [], group)) expect(index(list).get(key)).toBe(before.get(key));
    }
  }
});

it('reads only what changed, however far apart, once it has been warmed in steps', () => {
  const long = Array.from({ length: 12_000 }, (_, n) => ({ n, key: n % 1000 }));
  let reads = 0;
  const index = sliceIndex((record: { key: number }) => {
    reads++;
    return record.key;
  });
  // The generator has to be drained, because the index is kept only after its last step. 12,000
  // records in steps of 5000 yield three times.
  expect(Array.from(index.warm(long)).length).toBeGreaterThan(1);

  reads = 0;
  // Twelve records go, from place 7 to 11,007, and one is added. Each removal reads two keys, its
  // own and its successor's, and the addition one: 25 in all.
  const changed = [...long.filter((record) => record.key !== 7), { n: -1, key: 8 }];
  expect(new Map(index(changed))).toEqual(groupBy(changed, keyOf));
  expect(reads).toBeLessThan(50);
});
