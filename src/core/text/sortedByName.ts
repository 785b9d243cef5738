import { compareNames, compareText } from './compareText';

/** Namesakes keep their places too, in whatever order they were loaded. */
export function sortedByName<T extends { readonly id: string; readonly name: string }>(records: readonly T[]): T[] {
  return records.toSorted((a, b) => compareNames(a.name.trim(), b.name.trim()) || compareText(a.id, b.id));
}
