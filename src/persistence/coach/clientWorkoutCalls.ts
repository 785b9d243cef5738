/** The clients' own workouts as the coach reads and corrects them, and the switches of what a client may do himself. */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { sameValue } from '@/core/fields';
import { toDbId } from '@/core/ids/dbIds';
import { eqFilter, joinQuery } from '@/core/rest/filters';
import { UpdateNotConfirmedError } from '@/core/rest/restErrors';
import { callRpc, type RestSession } from '@/core/rest/restRequest';
import { selectAll } from '@/core/rest/selectAll';
import { patchById, patchByIdConfirmed } from '@/core/rest/writeRows';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { LocalDate } from '@/model/records/values';
import { toSwitchColumns } from '@/persistence/rows/clientSwitches';
import { clientWorkoutContent, parseClientWorkoutRow } from '@/persistence/rows/clientWorkoutRows';
import type { ServerGroups } from '@/state/dataStore';
import { coachLoader, readRows } from './tableReads';

export function createClientWorkoutsGroup(auth: AuthSessionRef): Omit<ServerGroups['clientWorkouts'], 'listAll'> {
  return {
    listForDates: (from, to) => listClientWorkoutsForDates(from, to, auth.current),
    listForClient: (clientId) => listWorkoutsOfClient(clientId, auth.current),
    anyWithExercise: async (exerciseId) =>
      (await callRpc('clients_train_with', { p_exercise: toDbId(exerciseId) }, auth.current)) === true,
    saveByCoach: (workout) => replaceEditedVersion(workout, clientWorkoutContent(workout), auth.current),
    setSwitches: (clientId, switches) =>
      patchById('clients', toDbId(clientId), toSwitchColumns(switches), auth.current),
  };
}

export const listAllClientWorkouts = coachLoader(
  'client_workouts',
  'order=date.desc,created_at.desc',
  parseClientWorkoutRow,
);

/** Newest first; rows that don't read as a workout are left out. */
export async function selectClientWorkouts(filter: string, session: RestSession): Promise<ClientWorkout[]> {
  const rows = await selectAll('client_workouts', joinQuery(filter, 'order=date.desc,created_at.desc'), session);
  return readRows(rows, parseClientWorkoutRow);
}

function listClientWorkoutsForDates(from: LocalDate, to: LocalDate, session: RestSession) {
  return selectClientWorkouts(`date=gte.${encodeURIComponent(from)}&date=lte.${encodeURIComponent(to)}`, session);
}

function listWorkoutsOfClient(clientId: string, session: RestSession) {
  return selectClientWorkouts(eqFilter('client_id', toDbId(clientId)), session);
}

/** Client and coach may both correct a report, and neither may wipe what the other did since it was opened. */
export class NewerWorkoutError extends Error {
  override readonly name = 'NewerWorkoutError';
  readonly stored: ClientWorkout;

  constructor(stored: ClientWorkout) {
    super('The workout was changed since it was opened');
    this.stored = stored;
  }
}

/** Writes the columns only over the version that was edited. Also fails when the workout is deleted meanwhile. */
export async function writeOverVersion(
  edited: ClientWorkout,
  columns: object,
  session: RestSession,
): Promise<ClientWorkout> {
  const version = edited.updatedAt ? eqFilter('updated_at', edited.updatedAt) : '';
  try {
    const row = await patchByIdConfirmed('client_workouts', toDbId(edited.id), columns, session, version);
    return parseClientWorkoutRow(row) ?? edited;
  } catch (error) {
    if (!(error instanceof UpdateNotConfirmedError && error.noRows)) throw error;
    const stored = await findClientWorkout(edited.id, session);
    throw stored ? new NewerWorkoutError(stored) : error;
  }
}

/** For a correction, which is one form: it is saved as a whole, or the newer version is shown in its place. */
export async function replaceEditedVersion(
  edited: ClientWorkout,
  columns: object,
  session: RestSession,
): Promise<ClientWorkout> {
  try {
    return await writeOverVersion(edited, columns, session);
  } catch (error) {
    // An earlier attempt had arrived, and only its answer was lost.
    const arrived =
      error instanceof NewerWorkoutError && sameValue(clientWorkoutContent(error.stored), clientWorkoutContent(edited));
    if (arrived) return error.stored;
    throw error;
  }
}

export async function findClientWorkout(id: string, session: RestSession): Promise<ClientWorkout | undefined> {
  const [stored] = await selectClientWorkouts(eqFilter('id', toDbId(id)), session);
  return stored;
}
