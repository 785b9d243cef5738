/*
 * Carries deletions from one pair of document versions over to a third: for each slice of
 * `target`, the keys that vanished between `before` and `after` are filtered out, and the other
 * records stay.
 */
import { isRecord, listOf } from '@/core/narrow';
import type { AppState } from '@/model/records/appState';
import { changedSpan } from '@/model/slices/changedSpan';

/** What tells apart the records that have no id. */
const KEY_FIELDS = ['clientId', 'sessionId', 'exerciseId', 'programExerciseId', 'month', 'metric'];

/** `target` without the records that `before` held and `after` no longer does. */
export function withoutDeleted(target: AppState, before: AppState, after: AppState): AppState {
  const slices = Object.entries(target).flatMap(([name, slice]) => {
    const gone = deletedKeys(listOf(Reflect.get(before, name)), listOf(Reflect.get(after, name)));
    return gone.size > 0 ? [[name, listOf(slice).filter((record) => !gone.has(keyOf(record)))] as const] : [];
  });
  return { ...target, ...Object.fromEntries(slices) };
}

function deletedKeys(before: readonly unknown[], after: readonly unknown[]): ReadonlySet<unknown> {
  const { start, beforeEnd, afterEnd } = changedSpan(before, after);
  const keys = new Set(before.slice(start, beforeEnd).map(keyOf));
  // An edited or moved record still has its key here, so it doesn't count as deleted.
  for (const record of after.slice(start, afterEnd)) keys.delete(keyOf(record));
  return keys;
}

function keyOf(record: unknown): unknown {
  // Missing fields leave gaps, so a client `c1` with the month `2024-05` becomes `c1,,,,2024-05,`.
  return isRecord(record) ? (record['id'] ?? KEY_FIELDS.map((field) => record[field]).join()) : record;
}
