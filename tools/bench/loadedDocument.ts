import type { Row } from '@/core/rest/selectAll';
import { compareText } from '@/core/text/compareText';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import type { AppState } from '@/model/records/appState';
import { asRows } from '@/persistence/rows/columns';
import { fromContractEventRow, toContractEventRow } from '@/persistence/rows/contractRows';
import { fromSessionRow, toSessionRow } from '@/persistence/rows/sessionRows';
import {
  fromExerciseExecutionRow,
  fromWorkoutSetRow,
  toExerciseExecutionRow,
  toWorkoutSetRow,
} from '@/persistence/rows/workoutRows';

/**
 * The document as a load gives it. That is the hard case: the long slices come in the backend's order, so the sets of
 * one session lie all over theirs, and equal ids are different strings, which take longer to compare.
 */
export function loadedDocument(state: AppState): AppState {
  return normalizeAppState({
    ...state,
    sessions: loaded(state.sessions, toSessionRow, fromSessionRow, () => 0),
    exerciseExecutions: loaded(
      state.exerciseExecutions,
      toExerciseExecutionRow,
      fromExerciseExecutionRow,
      (execution) => execution.exerciseIndex,
    ),
    workoutSets: loaded(state.workoutSets, toWorkoutSetRow, fromWorkoutSetRow, (set) => set.setIndex),
    contractEvents: loaded(state.contractEvents, toContractEventRow, fromContractEventRow, (event) =>
      Date.parse(event.createdAt),
    ),
  });
}

function loaded<T extends { readonly id: string }>(
  records: readonly T[],
  toRow: (record: T, coachId: string) => Row,
  fromRow: (row: Row) => T,
  rank: (record: T) => number,
): T[] {
  const ordered = records.toSorted((a, b) => rank(a) - rank(b) || compareText(a.id, b.id));
  return asRows(JSON.parse(JSON.stringify(ordered.map((record) => toRow(record, ''))))).map(fromRow);
}
