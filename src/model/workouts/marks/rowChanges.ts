import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { replacedAndAppended, withoutRecords } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { sameRow, withLocalFields } from './sideMarks';

/** Null: there was no such row, or there is none any more. */
export interface RowChange<Row> {
  readonly before: Row | null;
  readonly after: Row | null;
}

/** What another device of the coach has changed in a session. */
export interface CoachRowChanges {
  readonly exerciseExecutions: readonly RowChange<ExerciseExecution>[];
  readonly workoutSets: readonly RowChange<WorkoutSet>[];
}

/** A session's rows as this device last knew them on the server, and the ids of those that it has not saved yet. */
export interface SavedRows<Row> {
  readonly rows: readonly Row[];
  readonly unsaved: ReadonlySet<string>;
}

/** Three versions meet: what this device has changed or deleted itself is no news, whatever the server still says. */
export function changesOnServer<Row extends ExerciseExecution | WorkoutSet>(
  { rows, unsaved }: SavedRows<Row>,
  fresh: readonly Row[],
): RowChange<Row>[] {
  const [known, now] = [byId(rows), byId(fresh)];
  const added = fresh.filter(({ id }) => !known.has(id) && !unsaved.has(id));
  const changed = rows.flatMap((before): RowChange<Row> | [] => {
    const after = now.get(before.id);
    if (unsaved.has(before.id) || (after && sameRow(withInstant(before), withInstant(after)))) return [];
    return { before, after: after ? withLocalFields(after, before) : null };
  });
  return [...changed, ...added.map((after) => ({ before: null, after }))];
}

/** The server writes the same moment in another way. */
function withInstant(row: ExerciseExecution | WorkoutSet): object {
  return 'completedAt' in row ? { ...row, completedAt: Date.parse(row.completedAt) } : row;
}

/** Of the changes, those of rows that are still as they were before them, which they then name. */
export function openChanges<Row extends ExerciseExecution | WorkoutSet>(
  changes: readonly RowChange<Row>[],
  shown: readonly Row[],
): RowChange<Row>[] {
  return changes.flatMap(({ before, after }): RowChange<Row> | [] => {
    const row = byId(shown).get((before ?? after)?.id ?? '');
    // What the other device has taken over from the client is known here as the client's.
    if (!before) return !row || isRecordedByClient(row) ? { before: row ?? null, after } : [];
    return row && sameRow(row, before) ? { before: row, after } : [];
  });
}

export function applyRowChanges<Row>(slice: readonly Row[], changes: readonly RowChange<Row>[]): readonly Row[] {
  const gone = changes.flatMap(({ before, after }) => (before && !after ? before : []));
  const replaced = changes.flatMap(({ before, after }) => (before && after ? [[before, after] as const] : []));
  const added = changes.flatMap(({ before, after }) => (!before && after ? after : []));
  return replacedAndAppended(withoutRecords(slice, gone), replaced, added);
}
