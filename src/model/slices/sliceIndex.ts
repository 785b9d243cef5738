import { amendedMap } from './amendedMap';
import { changedSpan } from './changedSpan';
import { remembered } from './remembered';

export type Groups<T, K> = ReadonlyMap<K, readonly T[]>;

/** The one empty list: an absent group keeps its identity like any other. */
export const NONE: readonly never[] = Object.freeze([]);

/** A shorter slice is grouped anew faster than its change is found. */
const LONG_SLICE = 500;

/** The records by id, once per version of the slice. Of two with one id the first is found. */
export const byId: <T extends { readonly id: string }>(slice: readonly T[]) => ReadonlyMap<string, T> = remembered(
  (slice) => {
    const index = new Map<string, (typeof slice)[number]>();
    for (const record of slice) if (!index.has(record.id)) index.set(record.id, record);
    return index;
  },
);

/** The records by key, each group in the order of the list. */
export function groupBy<T, K>(list: readonly T[], keyOf: (record: T) => K): Map<K, T[]> {
  const groups = new Map<K, T[]>();
  for (const record of list) {
    const key = keyOf(record);
    const group = groups.get(key);
    if (group) group.push(record);
    else groups.set(key, [record]);
  }
  return groups;
}

/**
 * An index of a slice by key, to be made once in a module: `const setsBySession = sliceIndex(...)`.
 *
 * The index of a new version of a long slice is derived from the last one, and the groups that did not change keep
 * their identity, so what is `remembered` per group survives the change too. The order of the keys means nothing.
 */
export function sliceIndex<T, K>(keyOf: (record: T) => K): (slice: readonly T[]) => Groups<T, K> {
  let last: { slice: readonly T[]; groups: Groups<T, K> } | undefined;
  return remembered((slice: readonly T[]) => {
    if (slice.length < LONG_SLICE) return groupBy(slice, keyOf);
    const groups = last ? regroup(last.slice, last.groups, slice, keyOf) : groupBy(slice, keyOf);
    last = { slice, groups };
    return groups;
  });
}

function regroup<T, K>(before: readonly T[], old: Groups<T, K>, after: readonly T[], keyOf: (record: T) => K) {
  const { start, beforeEnd, afterEnd } = changedSpan(before, after);
  const removed = groupBy(before.slice(start, beforeEnd), keyOf);
  const added = groupBy(after.slice(start, afterEnd), keyOf);
  const changes = new Map<K, readonly T[] | undefined>();
  let untouchedTail: ReadonlySet<T> | undefined;

  for (const key of new Set([...removed.keys(), ...added.keys()])) {
    const group = old.get(key) ?? NONE;
    const gone = removed.get(key) ?? NONE;
    const come = added.get(key) ?? NONE;
    if (gone.length === come.length && gone.every((record, i) => record === come[i])) continue;

    let at = gone[0] === undefined ? group.length : group.indexOf(gone[0]);
    if (gone.length === 0 && group.length > 0 && beforeEnd < before.length) {
      // Put into the middle of the slice: the newcomers stand before the members that follow the change.
      untouchedTail ??= new Set(before.slice(beforeEnd));
      const tail = untouchedTail;
      at = group.findLastIndex((record) => !tail.has(record)) + 1;
    }
    const next = group.slice(0, at).concat(come, group.slice(at + gone.length));
    changes.set(key, next.length > 0 ? next : undefined);
  }
  return amendedMap(old, changes);
}
