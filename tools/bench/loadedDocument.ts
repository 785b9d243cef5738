/*
 * Turns a state held in memory into the shape it would have after a load, by sending the long
 * slices through their database rows and back. Sessions go first, because their resulting order
 * decides that of executions and sets. The other slices are passed on as they are, and the whole
 * is normalized at the end.
 */
import type { Row } from '@/core/rest/selectAll';
import { compareText } from '@/core/text/compareText';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import type { AppState } from '@/model/records/appState';
import { ofSessions } from '@/persistence/load/readWorkouts';
import { asRows } from '@/persistence/rows/columns';
import { fromContractEventRow, toContractEventRow } from '@/persistence/rows/contractRows';
import { fromSessionRow, toSessionRow } from '@/persistence/rows/sessionRows';
import {
  fromExerciseExecutionRow,
  fromWorkoutSetRow,
  toExerciseExecutionRow,
  toWorkoutSetRow,
} from '@/persistence/rows/workoutRows';

/** The document as a load gives it: made of rows, and in the order in which the load leaves the long slices. */
export function loadedDocument(state: AppState): AppState {
  // With the same rank for every session, the order is decided by the id alone.
  const sessions = loaded(state.sessions, toSessionRow, fromSessionRow, () => 0);
  const places = new Map(sessions.map(({ id }, at) => [id, at]));
  // Sorts by the session's place first and by the index within it second. The set with index 3 in
  // the session at place 2 gets 2003. This holds while indexes stay below 1000; an unknown session
  // counts as place 0.
  const rank = (sessionId: string, index: number) => (places.get(sessionId) ?? 0) * 1000 + index;
  return normalizeAppState({
    ...state,
    sessions,
    ...ofSessions(sessions, {
      exerciseExecutions: loaded(state.exerciseExecutions, toExerciseExecutionRow, fromExerciseExecutionRow, (it) =>
        rank(it.sessionId, it.exerciseIndex),
      ),
      workoutSets: loaded(state.workoutSets, toWorkoutSetRow, fromWorkoutSetRow, (it) =>
        rank(it.sessionId, it.setIndex),
      ),
    }),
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
  // Equal ranks are settled by id, so the result does not depend on the order of the input, which
  // is itself left unsorted.
  const ordered = records.toSorted((a, b) => rank(a) - rank(b) || compareText(a.id, b.id));
  // The trip through JSON text drops undefined fields and shares no objects with the given
  // records, as with rows that arrive over the network.
  return asRows(JSON.parse(JSON.stringify(ordered.map((record) => toRow(record, ''))))).map(fromRow);
}
