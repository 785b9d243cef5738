/** The family members whose training a client may follow. */
import { defined } from '@/core/fields';
import { toDbId } from '@/core/ids/dbIds';
import { isOneOf } from '@/core/narrow';
import { eqFilter } from '@/core/rest/filters';
import type { RestSession } from '@/core/rest/restRequest';
import type { ClientBundle, Ward } from '@/model/client-app/clientBundle';
import { GENDERS } from '@/model/records/client';
import type { Session } from '@/model/records/session';
import { asId, asText } from '@/persistence/rows/columns';
import { fromClientSessionRow } from '@/persistence/rows/sessionRows';
import { fromClientExecutionRow, fromClientWorkoutSetRow } from '@/persistence/rows/workoutRows';
import { procedureRows } from './procedureRows';

type WardHistory = Pick<ClientBundle, 'sessions' | 'workoutSets' | 'exerciseExecutions'>;

export async function listMyWards(session: RestSession): Promise<Ward[]> {
  const rows = await procedureRows('list_my_wards', session);
  // A gender that is not in GENDERS becomes undefined, so an unknown value does not fail the whole
  // list.
  return rows.map(({ id, name, gender }) =>
    defined({ id: asId('c', id), name: asText(name), gender: isOneOf(GENDERS, gender) ? gender : undefined }),
  );
}

/**
 * Without a filter it gives the sessions of every ward that the procedure returns; loadWardHistory
 * passes one to narrow them to a single ward.
 */
export async function listWardSessions(session: RestSession, filter?: string): Promise<Session[]> {
  return (await procedureRows('list_ward_sessions', session, {}, filter)).map(fromClientSessionRow);
}

/**
 * Only the sessions are requested by ward. Sets and executions are requested without a filter and
 * narrowed here through the session they belong to, which lets all three requests run at once.
 */
export async function loadWardHistory(session: RestSession, wardId: string): Promise<WardHistory> {
  const [sessions, setRows, executionRows] = await Promise.all([
    listWardSessions(session, eqFilter('client_id', toDbId(wardId))),
    procedureRows('list_ward_workout_sets', session),
    procedureRows('list_ward_exercise_executions_v2', session),
  ]);
  // Holds converted ids, so rows must be converted before they are filtered. With sessions A and B
  // loaded, a set of session C is dropped.
  const sessionIds = new Set(sessions.map(({ id }) => id));
  const isOfWard = ({ sessionId }: { readonly sessionId: string }) => sessionIds.has(sessionId);
  return {
    sessions,
    workoutSets: setRows.map(fromClientWorkoutSetRow).filter(isOfWard),
    exerciseExecutions: executionRows.map(fromClientExecutionRow).filter(isOfWard),
  };
}
