/** What a client records in a session with his coach: his sets, his edits of the plan, his order of exercises. */
import { toDbId } from '@/core/ids/dbIds';
import { callRpcVoid, type RestSession } from '@/core/rest/restRequest';
import { deleteById, insertRowsIgnoreDuplicates, upsertRows } from '@/core/rest/writeRows';
import type { ClientBundle } from '@/model/client-app/clientBundle';
import type { ExerciseExecution, OrderKey, WorkoutSet } from '@/model/records/workout';
import type { MarkChange } from '@/model/workouts/marks/markChanges';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { toExerciseExecutionRow, toWorkoutSetRow } from '@/persistence/rows/workoutRows';
import { listMyExerciseExecutions, listMyWorkoutSets } from './myTraining';

/** How often an open plan of today asks for the coach's marks. */
export const SESSION_MARKS_POLL_MS = 3000;

const EXECUTIONS = 'exercise_executions';
const SETS = 'workout_sets';

/** Sends nothing when any row of the change is the coach's. */
export async function writeClientMarkChange(change: MarkChange, coachId: string, session: RestSession): Promise<void> {
  // Must stay ahead of the first request: a change of several rows is written one request at a
  // time, so a check made along the way could stop with part of it stored.
  assertOwnRows(change);
  const rowsOf = (execution: ExerciseExecution) => [toExerciseExecutionRow(execution, coachId)];
  const putSet = (set: WorkoutSet) => upsertRows(SETS, [toWorkoutSetRow(set, coachId)], session);

  switch (change.kind) {
    case 'edit':
      return putSet(change.set);
    case 'mark':
      // The execution goes in before the set, and one that is already stored is left as it is. If
      // the second request fails, the same change can be sent again: the insert is skipped and the
      // set is upserted.
      if (change.execution) await insertRowsIgnoreDuplicates(EXECUTIONS, rowsOf(change.execution), session);
      return putSet(change.set);
    case 'unmark':
      // The reverse of marking: the set goes first, then the execution if the change carries one.
      // A failure between the two leaves the execution without this set.
      await deleteById(SETS, toDbId(change.set.id), session);
      if (change.execution) await deleteById(EXECUTIONS, toDbId(change.execution.id), session);
      return;
    case 'exercises':
      // A row that is rewritten goes in one request: were it deleted first, a broken connection would lose it.
      for (const { id } of change.remove) {
        if (!hasId(change.add, id)) await deleteById(EXECUTIONS, toDbId(id), session);
      }
      // An id in both lists is overwritten, one only in `add` is inserted unless it exists
      // already. With a and b to remove and b and c to add, a is deleted above, b is upserted and
      // c is inserted.
      for (const execution of change.add) {
        const write = hasId(change.remove, execution.id) ? upsertRows : insertRowsIgnoreDuplicates;
        await write(EXECUTIONS, rowsOf(execution), session);
      }
  }
}

export function saveMyExerciseOrder(
  sessionId: string,
  orderedKeys: readonly OrderKey[],
  session: RestSession,
): Promise<void> {
  // Only the session's id is converted for the database; the order keys are sent as they are, in
  // the given order.
  const args = { p_session_id: toDbId(sessionId), p_ordered_keys: orderedKeys };
  return callRpcVoid('set_my_client_exercise_order', args, session);
}

/** The rows of both sides. */
export async function loadSessionMarks(
  sessionId: string,
  session: RestSession,
): Promise<Pick<ClientBundle, 'workoutSets' | 'exerciseExecutions'>> {
  const [sets, executions] = await Promise.all([
    listMyWorkoutSets(session, sessionId),
    listMyExerciseExecutions(session, sessionId),
  ]);
  // Both lists are filtered by the exact session id, so the result holds rows of this session
  // alone, whatever else the reads give back.
  const isOfSession = (row: { readonly sessionId: string }) => row.sessionId === sessionId;
  return { workoutSets: sets.filter(isOfSession), exerciseExecutions: executions.filter(isOfSession) };
}

/**
 * Covers each row that the change would write or delete: both lists of an `exercises` change,
 * otherwise the set and, for `mark` and `unmark`, the execution if there is one. A new kind of
 * change that carries more rows has to be added here too.
 */
function assertOwnRows(change: MarkChange): void {
  if (change.kind === 'exercises') {
    for (const execution of [...change.remove, ...change.add]) assertClientRecorded(execution, 'запись выполнения');
    return;
  }
  assertClientRecorded(change.set, 'подход');
  if (change.kind !== 'edit' && change.execution) assertClientRecorded(change.execution, 'запись выполнения');
}

function assertClientRecorded(row: WorkoutSet | ExerciseExecution, what: string): void {
  if (!isRecordedByClient(row)) throw new Error(`Клиент пишет только свои строки: ${what} без recordedBy = "client"`);
}

/**
 * Compares ids only, so a row counts as rewritten even if its other fields differ.
 */
function hasId(executions: readonly ExerciseExecution[], id: string): boolean {
  return executions.some((execution) => execution.id === id);
}
