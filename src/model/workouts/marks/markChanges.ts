/*
 * Describes a change to a client's marks as a value, then applies it to the rows, inverts it, or
 * tells whether the rows already agree with it. The builders look up the current rows and put
 * whole records into the change, so that applying and inverting need no further lookup. Marking
 * and unmarking mirror each other, and an exercise change swaps its two lists. Applying returns a
 * new state and leaves the given one as it was.
 */
import { patched, sameValue } from '@/core/fields';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { appended, findById, removeById, replaceById, without } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import type { WorkoutRows } from '@/model/workouts/workoutRecords';
import { type MarkedValues, markedFields } from './clientRows';
import { sameRow } from './sideMarks';

/** Shown at once on the client's screen, and undone by its inverse when the server refuses it. */
export type MarkChange =
  | { readonly kind: 'mark' | 'unmark'; readonly set: WorkoutSet; readonly execution: ExerciseExecution | null }
  | { readonly kind: 'edit'; readonly set: WorkoutSet; readonly previous: WorkoutSet }
  | {
      /**
       * A row may stand in both lists under one id: it is then replaced, not taken out.
       */
      readonly kind: 'exercises';
      readonly remove: readonly ExerciseExecution[];
      readonly add: readonly ExerciseExecution[];
    };

/** The execution comes along only when the exercise has none yet. */
export function markChange(rows: WorkoutRows, set: WorkoutSet, execution: ExerciseExecution): MarkChange {
  return { kind: 'mark', set, execution: executionsOfSet(rows, set).length > 0 ? null : execution };
}

/** The last set takes with it the execution that was made only to carry it. */
export function unmarkChange(rows: WorkoutRows, setId: string): MarkChange | null {
  const set = findClientSet(rows, setId);
  if (!set) return null;
  const ofSession = setRowsOfSession(rows.workoutSets, set.sessionId);
  // Sets of the coach count here too, so the execution stays while any other set of the exercise
  // is left.
  const isLast = ofSession.filter(({ exerciseId }) => exerciseId === set.exerciseId).length === 1;
  const own = isLast ? executionsOfSet(rows, set).find(isRecordedByClient) : undefined;
  // An execution with a plan or a substitution holds more than the mark, so it outlives its last
  // set.
  return { kind: 'unmark', set, execution: own && !own.plan && !own.substitutedForExerciseId ? own : null };
}

export function editChange(rows: WorkoutRows, setId: string, values: MarkedValues): MarkChange | null {
  const previous = findClientSet(rows, setId);
  if (!previous) return null;
  // An edit that gives no effort keeps the previous one, not the usual value.
  const set = patched(previous, markedFields(values, previous.effort));
  // Null also when the values are the same, so an edit without effect yields no change.
  return sameValue(set, previous) ? null : { kind: 'edit', set, previous };
}

export function applyClientMarkChange<State extends WorkoutRows>(state: State, change: MarkChange): State {
  const { workoutSets: sets, exerciseExecutions: executions } = state;
  switch (change.kind) {
    case 'mark':
      return {
        ...state,
        workoutSets: putLast(sets, change.set),
        exerciseExecutions: change.execution ? putLast(executions, change.execution) : executions,
      };
    case 'unmark':
      return {
        ...state,
        workoutSets: removeById(sets, change.set.id),
        exerciseExecutions: change.execution ? removeById(executions, change.execution.id) : executions,
      };
    case 'edit':
      return { ...state, workoutSets: replaceById(sets, change.set) };
    case 'exercises': {
      // Added ids are taken out first as well, so a replaced row, or a change applied twice,
      // leaves no duplicate.
      const ids = new Set([...change.remove, ...change.add].map(({ id }) => id));
      const kept = without(executions, ({ id }) => ids.has(id));
      return { ...state, exerciseExecutions: appended(kept, change.add) };
    }
  }
}

/**
 * The execution travels along unchanged: undoing a mark removes it only if that mark brought it,
 * and undoing an unmark puts back what went with the set.
 */
export function invertMarkChange(change: MarkChange): MarkChange {
  switch (change.kind) {
    case 'mark':
      return { ...change, kind: 'unmark' };
    case 'unmark':
      return { ...change, kind: 'mark' };
    case 'edit':
      return { kind: 'edit', set: change.previous, previous: change.set };
    case 'exercises':
      return { kind: 'exercises', remove: change.add, add: change.remove };
  }
}

/** The rows are as the change would have them, whoever wrote them. */
export function isMarkChangeHeld(
  { workoutSets: sets, exerciseExecutions: executions }: WorkoutRows,
  change: MarkChange,
) {
  switch (change.kind) {
    case 'mark': {
      const { sessionId, exerciseId, setIndex } = change.set;
      // Matched by place, not by id: a set that the coach recorded at the same index also counts
      // as the mark.
      return setRowsOfSession(sets, sessionId).some(
        (set) => set.exerciseId === exerciseId && set.setIndex === setIndex,
      );
    }
    case 'unmark':
      // Only the set is looked at; an execution that is still there doesn't matter.
      return findById(sets, change.set.id) === undefined;
    case 'edit': {
      const stored = findById(sets, change.set.id);
      // Both sides get the same default effort, and empty drops become undefined, so a missing
      // effort equals 2 and `[]` equals no drops.
      return stored !== undefined && sameValue(markedFields(stored, 2), markedFields(change.set, 2));
    }
    case 'exercises': {
      const [added, stored] = [byId(change.add), byId(executions)];
      const hasAdded = change.add.every((row) => sameRow(stored.get(row.id) ?? {}, row));
      // An id that is also added is a replacement and must still be stored, so only the other
      // removed ids have to be gone.
      return hasAdded && change.remove.every(({ id }) => added.has(id) || !stored.has(id));
    }
  }
}

/** A client never changes a set of the coach. */
function findClientSet(rows: WorkoutRows, setId: string): WorkoutSet | undefined {
  // A set of the coach is treated like an unknown id, which makes both `unmarkChange` and
  // `editChange` return null.
  const set = findById(rows.workoutSets, setId);
  return set && isRecordedByClient(set) ? set : undefined;
}

function executionsOfSet(rows: WorkoutRows, { sessionId, exerciseId }: WorkoutSet): ExerciseExecution[] {
  return executionsOfSession(rows.exerciseExecutions, sessionId).filter((row) => row.exerciseId === exerciseId);
}

function putLast<T extends { readonly id: string }>(list: readonly T[], record: T): readonly T[] {
  // Removing the id first keeps it unique when the same record is put in again; the record then
  // moves to the end.
  return appended(removeById(list, record.id), [record]);
}
