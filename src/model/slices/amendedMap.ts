/** From so many changes on, one copy of the whole map is cheaper than carrying them along. */
const MOST_CHANGES = 256;

/** The map with some keys set anew, or removed by `undefined`. A long map is shared, not copied. */
export function amendedMap<K, V>(map: ReadonlyMap<K, V>, changes: ReadonlyMap<K, V | undefined>): ReadonlyMap<K, V> {
  const base = map instanceof AmendedMap ? map.base : map;
  const all = map instanceof AmendedMap ? new Map([...map.changes, ...changes]) : changes;
  return all.size > MOST_CHANGES || base.size <= MOST_CHANGES ? copyWith(base, all) : new AmendedMap(base, all);
}

function copyWith<K, V>(base: ReadonlyMap<K, V>, changes: ReadonlyMap<K, V | undefined>): Map<K, V> {
  const copy = new Map(base);
  for (const [key, value] of changes) {
    if (value === undefined) copy.delete(key);
    else copy.set(key, value);
  }
  return copy;
}

/** Answers a look-up at once; only who asks for all of it pays for the copy. */
class AmendedMap<K, V> implements ReadonlyMap<K, V> {
  readonly base: ReadonlyMap<K, V>;
  readonly changes: ReadonlyMap<K, V | undefined>;
  private copy: ReadonlyMap<K, V> | undefined;

  constructor(base: ReadonlyMap<K, V>, changes: ReadonlyMap<K, V | undefined>) {
    this.base = base;
    this.changes = changes;
  }

  get(key: K) {
    return this.changes.has(key) ? this.changes.get(key) : this.base.get(key);
  }

  has(key: K) {
    return this.get(key) !== undefined;
  }

  get size() {
    return this.whole().size;
  }

  keys() {
    return this.whole().keys();
  }

  values() {
    return this.whole().values();
  }

  entries() {
    return this.whole().entries();
  }

  [Symbol.iterator]() {
    return this.entries();
  }

  forEach(visit: (value: V, key: K, map: ReadonlyMap<K, V>) => void) {
    this.whole().forEach(visit);
  }

  private whole() {
    this.copy ??= copyWith(this.base, this.changes);
    return this.copy;
  }
}
