import { amendedMap } from './amendedMap';
import { type ChangedSpan, changedSpan } from './changedSpan';

type Groups<T, K> = ReadonlyMap<K, readonly T[]>;

/** What happens to one group, in the order of the slice. */
interface GroupEdits<T> {
  /** Records that go, each with the one that takes its place, if any. */
  readonly gone: (readonly [T] | readonly [T, T])[];
  /** They stand at the end of the changed span. */
  readonly added: T[];
}

/** When more than this share of a slice has changed, grouping it anew is quicker. */
const MOST_EDITS = 1 / 8;

/** The groups of `after`, made from those of `before` by touching only what changed; null when that is too much. */
export function regroup<T, K>(
  before: readonly T[],
  old: Groups<T, K>,
  after: readonly T[],
  keyOf: (record: T) => K,
): Groups<T, K> | null {
  const span = changedSpan(before, after);
  const edits = findEdits(before, after, span, keyOf);
  if (!edits) return null;

  const placeOfAdded = placeFinder(before, span);
  const changes = new Map<K, readonly T[] | undefined>();
  for (const [key, { gone, added }] of edits) {
    const group = old.get(key) ?? [];
    const at = added.length > 0 && group.length > 0 ? placeOfAdded(group) : group.length;
    const next = edited(group.slice(0, at), gone).concat(added, group.slice(at));
    if (!sameRecords(group, next)) changes.set(key, next.length > 0 ? next : undefined);
  }
  return amendedMap(old, changes);
}

export function sameRecords<T>(a: readonly T[], b: readonly T[]): boolean {
  return a.length === b.length && a.every((record, index) => record === b[index]);
}

/**
 * Walks both versions side by side and reads only the records that differ. The span alone would not do: the sets of
 * one client lie all over the slice, so deleting him spans nearly everything.
 */
function findEdits<T, K>(before: readonly T[], after: readonly T[], span: ChangedSpan, keyOf: (record: T) => K) {
  const edits = new Map<K, GroupEdits<T>>();
  let allowance = before.length * MOST_EDITS;
  function editsOf(key: K): GroupEdits<T> {
    const known = edits.get(key) ?? { gone: [], added: [] };
    edits.set(key, known);
    allowance--;
    return known;
  }

  let next = span.start;
  for (let index = span.start; index < span.beforeEnd; index++) {
    const record = before[index];
    const successor = next < span.afterEnd ? after[next] : undefined;
    if (Object.is(record, successor)) next++;
    else if (record !== undefined) {
      const key = keyOf(record);
      const isReplaced = successor !== undefined && keyOf(successor) === key;
      editsOf(key).gone.push(isReplaced ? [record, successor] : [record]);
      if (isReplaced) next++;
      if (allowance < 0) return null;
    }
  }
  if (span.afterEnd - next > allowance) return null;
  for (const record of after.slice(next, span.afterEnd)) editsOf(keyOf(record)).added.push(record);
  return edits;
}

/** How many members of a group stand before the end of the span. Only the shorter side of the slice is looked at. */
function placeFinder<T>(before: readonly T[], { beforeEnd }: ChangedSpan): (group: readonly T[]) => number {
  const isHeadShorter = beforeEnd < before.length / 2;
  let side: ReadonlySet<T> | undefined;
  return (group) => {
    side ??= new Set(isHeadShorter ? before.slice(0, beforeEnd) : before.slice(beforeEnd));
    const members = side;
    return group.findLastIndex((record) => members.has(record) === isHeadShorter) + 1;
  };
}

function edited<T>(records: readonly T[], gone: GroupEdits<T>['gone']): readonly T[] {
  if (gone.length === 0) return records;
  const kept: T[] = [];
  let next = 0;
  for (const record of records) {
    const edit = gone[next];
    if (edit?.[0] !== record) kept.push(record);
    else {
      if (edit?.length === 2) kept.push(edit[1]);
      next++;
    }
  }
  return kept;
}
