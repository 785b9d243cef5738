import { sameValue } from '@/core/fields';
import { changedSpan } from '@/model/slices/changedSpan';

/** A new record has no `before`, a deleted one no `after`. */
export type RecordChange<T> =
  | { readonly key: string; readonly before: T | null; readonly after: T }
  | { readonly key: string; readonly before: T; readonly after: null };

/** What differs between two versions of a list. A record that both of them hold is not read; order is no change. */
export function diffRecords<T extends object>(
  before: readonly T[],
  after: readonly T[],
  keyOf: (record: T) => string,
): RecordChange<T>[] {
  if (before === after) return [];
  const { gone, come } = unsharedRecords(before, after);
  const replaced = new Map(Array.from(gone, (record) => [keyOf(record), record]));
  const changes: RecordChange<T>[] = [];
  for (const record of come) {
    const key = keyOf(record);
    const old = replaced.get(key) ?? null;
    replaced.delete(key);
    if (!sameValue(old, record)) changes.push({ key, before: old, after: record });
  }
  for (const [key, old] of replaced) changes.push({ key, before: old, after: null });
  return changes;
}

/** Walks both lists in step, so that two edits far apart cost no more than two edits side by side. */
function unsharedRecords<T extends object>(before: readonly T[], after: readonly T[]) {
  const { start, beforeEnd, afterEnd } = changedSpan(before, after);
  const gone = new Set<T>();
  const come = new Set<T>();
  for (let i = start, j = start; i < beforeEnd || j < afterEnd; ) {
    const old = i < beforeEnd ? before[i] : undefined;
    const fresh = j < afterEnd ? after[j] : undefined;
    if (old !== fresh && old && come.delete(old)) i++;
    else if (old !== fresh && fresh && gone.delete(fresh)) j++;
    else {
      if (old !== fresh && old) gone.add(old);
      if (old !== fresh && fresh) come.add(fresh);
      i++;
      j++;
    }
  }
  return { gone, come };
}
