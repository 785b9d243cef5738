/** What the client and the coach's other devices record in a session, as the coach's console follows it. */

import { toDbId } from '@/core/ids/dbIds';
import { eqFilter } from '@/core/rest/filters';
import type { RestSession } from '@/core/rest/restRequest';
import { deleteById } from '@/core/rest/writeRows';
import type { MarkSide } from '@/model/workouts/session/recordedBy';
import { fromExerciseExecutionRow, fromWorkoutSetRow } from '@/persistence/rows/workoutRows';
import type { SessionFacts } from '@/state/dataStore';
import { selectCoachRows } from './tableReads';

/**
 * Narrows the general reader to what the client recorded; entries of the coach's side are not in
 * the result.
 */
export function listClientFacts(coachId: string, sessionId: string, session: RestSession): Promise<SessionFacts> {
  return listFactsOf('client', coachId, sessionId, session);
}

/**
 * The side is a parameter, so the same reading serves the client's entries and those from the
 * coach's own devices.
 */
export async function listFactsOf(
  side: MarkSide,
  coachId: string,
  sessionId: string,
  session: RestSession,
): Promise<SessionFacts> {
  // One filter serves both tables, which works because each has the columns session_id and
  // recorded_by.
  const query = `${eqFilter('session_id', toDbId(sessionId))}&recorded_by=eq.${side}`;
  // The tables are read in parallel by separate requests. If one fails the promise rejects, so a
  // caller never takes half a session for the whole of it.
  const [sets, executions] = await Promise.all([
    selectCoachRows('workout_sets', coachId, query, session),
    selectCoachRows('exercise_executions', coachId, query, session),
  ]);
  return { workoutSets: sets.map(fromWorkoutSetRow), exerciseExecutions: executions.map(fromExerciseExecutionRow) };
}

/**
 * The row is found by its id alone: which side recorded the set is not checked here.
 */
export function deleteWorkoutSetRow(setId: string, session: RestSession): Promise<void> {
  return deleteById('workout_sets', toDbId(setId), session);
}
