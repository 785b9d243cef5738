/*
 * Amends a map 400 times beside a plain `Map` and expects both to read alike.
 */
import { expect, test } from 'vitest';
import { amendedMap } from './amendedMap';

test('every version reads like a copy would, however many follow it', () => {
  const plain = new Map(Array.from({ length: 1000 }, (_, key) => [key, key]));
  const first: ReadonlyMap<number, number> = new Map(plain);
  let map = first;
  for (let step = 0; step < 400; step++) {
    // The 400 keys all differ, so the changes outgrow the 256 that are carried along, and a full
    // copy is made on the way. Keys from 1000 on are not in the first map.
    const key = (step * 37) % 1100;
    const value = step % 3 === 0 ? undefined : -step;
    const [before, was] = [map, plain.get(key)];
    map = amendedMap(map, new Map([[key, value]]));
    if (value === undefined) plain.delete(key);
    else plain.set(key, value);
    // `before` is read after the change, to show that the older version has kept its value.
    expect([map.get(key), map.has(key), before.get(key)]).toEqual([value, value !== undefined, was]);
    if (step % 100 === 99) expect([map.size, new Map(map)]).toEqual([plain.size, plain]);
  }
  expect(first.size).toBe(1000);
});
