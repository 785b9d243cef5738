/** The client's sessions and what was done in them, without what the coach noted for himself. */

import { toDbId } from '@/core/ids/dbIds';
import { eqFilter, joinQuery } from '@/core/rest/filters';
import type { RestSession } from '@/core/rest/restRequest';
import { callRpcVoid } from '@/core/rest/restRequest';
import { selectAll } from '@/core/rest/selectAll';
import { durationHoursPatch } from '@/model/money/sessionUnits';
import type { AppState } from '@/model/records/appState';
import type { ExerciseSetup } from '@/model/records/exercise';
import type { Session } from '@/model/records/session';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { numberIfAny, textIfFilled } from '@/persistence/rows/columns';
import { fromExerciseSetupRow } from '@/persistence/rows/exerciseRows';
import { fromClientSessionRow, fromSessionExerciseOrderRows } from '@/persistence/rows/sessionRows';
import { fromClientExecutionRow, fromClientWorkoutSetRow } from '@/persistence/rows/workoutRows';
import { procedureRows } from './procedureRows';

type Orders = AppState['sessionExerciseOrders'];

/**
 * Durations come from a procedure of their own, so both lists are requested together and joined
 * here. If either request fails, the whole list fails.
 */
export async function listMySessions(session: RestSession): Promise<Session[]> {
  const [rows, durations] = await Promise.all([
    procedureRows('list_my_sessions', session),
    procedureRows('list_my_session_durations', session),
  ]);
  // Keyed by the id as it stands in the raw row, which is also what the lookup below uses. The id
  // of a converted session is not compared.
  const hoursById = new Map(durations.map((row) => [row['id'], numberIfAny(row['duration_hours'])]));
  // A session without a duration row hands undefined to the patch. The patch is spread last, so
  // its fields win over those read from the session row.
  return rows.map((row) => ({ ...fromClientSessionRow(row), ...durationHoursPatch(hoursById.get(row['id'])) }));
}

/** Of one session, or of all. The procedure hides every reason for skipping; those that he gave himself are read apart. */
export async function listMyExerciseExecutions(session: RestSession, sessionId?: string): Promise<ExerciseExecution[]> {
  // Both reads get the same filter, so the reasons cover the same executions as the rows that they
  // are joined to.
  const ofSession = sessionFilterQuery(sessionId);
  const skippedByHim = 'select=id,skipped_reason&recorded_by=eq.client&skipped_reason=not.is.null';
  const [rows, skipped] = await Promise.all([
    procedureRows('list_my_exercise_executions_v2', session, {}, ofSession),
    selectAll('exercise_executions', joinQuery(skippedByHim, ofSession), session),
  ]);
  const reasonById = new Map(skipped.map((row) => [row['id'], textIfFilled(row['skipped_reason'])]));
  return rows.map((row) => {
    const execution = fromClientExecutionRow(row);
    // The reason is put back only if the execution itself says that the client recorded it and a
    // filled text was found for its id. Any other execution stays as converted: one recorded by
    // the coach is returned without looking for a reason.
    const skippedReason = execution.recordedBy === 'client' && reasonById.get(row['id']);
    return skippedReason ? { ...execution, skippedReason } : execution;
  });
}

/** Of one session, or of all. */
export async function listMyWorkoutSets(session: RestSession, sessionId?: string): Promise<WorkoutSet[]> {
  const rows = await procedureRows('list_my_workout_sets', session, {}, sessionFilterQuery(sessionId));
  return rows.map(fromClientWorkoutSetRow);
}

/** The orders that the coach has set. */
export async function listMySessionExerciseOrders(session: RestSession): Promise<Orders> {
  return fromSessionExerciseOrderRows(await procedureRows('list_my_session_exercise_orders', session));
}

/** The orders that the client has set. */
export async function listMyClientExerciseOrders(session: RestSession): Promise<Orders> {
  return fromSessionExerciseOrderRows(await procedureRows('list_my_client_exercise_orders', session));
}

export async function listMyExerciseSetups(clientId: string, session: RestSession): Promise<ExerciseSetup[]> {
  // The client id of each setup is the caller's argument, not something read from the row.
  return (await procedureRows('list_my_exercise_setups', session)).map((row) => fromExerciseSetupRow(row, clientId));
}

export function rpcSetMyExerciseSetup(exerciseId: string, setup: string, session: RestSession): Promise<void> {
  return callRpcVoid('set_my_exercise_setup', { p_exercise_id: toDbId(exerciseId), p_setup: setup }, session);
}

/**
 * The id is converted to its database form before it is compared. Without an id no filter is
 * added, and the callers get every row that the procedure gives.
 */
function sessionFilterQuery(sessionId: string | undefined): string {
  return sessionId ? eqFilter('session_id', toDbId(sessionId)) : '';
}
