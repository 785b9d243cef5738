import { memoized } from './memoized';

/** Two versions of a slice differ only in `before[start, beforeEnd)` and `after[start, afterEnd)`. */
export interface ChangedSpan {
  readonly start: number;
  readonly beforeEnd: number;
  readonly afterEnd: number;
}

const between = memoized((_before: readonly unknown[], _after: readonly unknown[]): { span?: ChangedSpan } => ({}));

/** The indexes, the save and the offline copy all ask about the same two versions: the lists are walked once at most. */
export function changedSpan<T>(before: readonly T[], after: readonly T[]): ChangedSpan {
  const known = between(before, after);
  known.span ??= findSpan(before, after);
  return known.span;
}

/** Gives `after`. An edit knows where it has changed the list, which spares everybody the walk. */
export function withSpan<T>(before: readonly T[], after: readonly T[], start: number, removed: number): readonly T[] {
  const beforeEnd = start + removed;
  between(before, after).span = { start, beforeEnd, afterEnd: beforeEnd + after.length - before.length };
  return after;
}

/** Compares by identity from both ends, which reads no record: a quarter of a million take a moment. */
function findSpan<T>(before: readonly T[], after: readonly T[]): ChangedSpan {
  const shorter = Math.min(before.length, after.length);
  let start = before === after ? shorter : 0;
  while (start < shorter && Object.is(before[start], after[start])) start++;
  let beforeEnd = before.length;
  let afterEnd = after.length;
  while (beforeEnd > start && afterEnd > start && Object.is(before[beforeEnd - 1], after[afterEnd - 1])) {
    beforeEnd--;
    afterEnd--;
  }
  return { start, beforeEnd, afterEnd };
}
