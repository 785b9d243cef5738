import { memoized } from './memoized';
import { regroup, sameRecords } from './regroup';

export type Groups<T, K> = ReadonlyMap<K, readonly T[]>;

/** The one empty list: an absent group keeps its identity like any other. */
export const NONE: readonly never[] = Object.freeze([]);

/** A shorter slice is grouped anew faster than its change is found. */
const LONG_SLICE = 500;

/** So many records are grouped in a few milliseconds. */
const WARM_STEP = 5000;

/** The records by id, once per version of the slice. Of two with one id the first is found. */
export const byId: <T extends { readonly id: string }>(slice: readonly T[]) => ReadonlyMap<string, T> = memoized(
  (slice) => {
    const index = new Map<string, (typeof slice)[number]>();
    for (const record of slice) if (!index.has(record.id)) index.set(record.id, record);
    return index;
  },
);

/** The records by key, each group in the order of the list. */
export function groupBy<T, K>(list: readonly T[], keyOf: (record: T) => K): Map<K, T[]> {
  return addToGroups(new Map(), list, keyOf);
}

function addToGroups<T, K>(groups: Map<K, T[]>, list: readonly T[], keyOf: (record: T) => K): Map<K, T[]> {
  let lastKey: K | undefined;
  let group: T[] | undefined;
  for (const record of list) {
    const key = keyOf(record);
    // Records of one group mostly stand together, and comparing two keys is quicker than looking one up.
    if (!group || key !== lastKey) group = groups.get(key);
    lastKey = key;
    if (group) group.push(record);
    else {
      group = [record];
      groups.set(key, group);
    }
  }
  return groups;
}

interface SliceIndex<T, K> {
  (slice: readonly T[]): Groups<T, K>;
  /** Builds the index of a slice that was just loaded in short steps, so that no tap has to. */
  warm(slice: readonly T[]): Generator<void>;
}

/**
 * An index of a slice by key, to be made once in a module: `const setsBySession = sliceIndex(...)`.
 *
 * The index of a new version of a long slice is derived from the last one, and the groups that did not change keep
 * their identity, so what is `memoized` per group survives the change too. The order of the keys means nothing.
 */
export function sliceIndex<T, K>(keyOf: (record: T) => K): SliceIndex<T, K> {
  const known = new WeakMap<readonly T[], Groups<T, K>>();
  let last: { slice: readonly T[]; groups: Groups<T, K> } | undefined;

  function keep(slice: readonly T[], groups: Groups<T, K>): Groups<T, K> {
    known.set(slice, groups);
    if (slice.length >= LONG_SLICE) last = { slice, groups };
    return groups;
  }

  function index(slice: readonly T[]): Groups<T, K> {
    const groups = known.get(slice);
    if (groups) return groups;
    if (!last || slice.length < LONG_SLICE) return keep(slice, groupBy(slice, keyOf));
    return keep(slice, regroup(last.slice, last.groups, slice, keyOf) ?? sharing(last.groups, groupBy(slice, keyOf)));
  }

  function* warm(slice: readonly T[]): Generator<void> {
    const groups = new Map<K, T[]>();
    const lastAtStart = last;
    // A screen that could not wait has built it meanwhile.
    const isNeeded = () => last === lastAtStart && !known.has(slice);
    for (let start = 0; start < slice.length && isNeeded(); start += WARM_STEP) {
      addToGroups(groups, slice.slice(start, start + WARM_STEP), keyOf);
      yield;
    }
    if (isNeeded()) keep(slice, groups);
  }

  return Object.assign(index, { warm });
}

/** The new groups, of which those that hold what they held before are the old ones. */
function sharing<T, K>(old: Groups<T, K>, groups: Map<K, readonly T[]>): Groups<T, K> {
  for (const [key, group] of groups) {
    const before = old.get(key);
    if (before && sameRecords(before, group)) groups.set(key, before);
  }
  return groups;
}
