/** The workouts that a client does without his coach. A write refused with 401 or 403: the coach has closed them. */

import { patched } from '@/core/fields';
import { toDbId } from '@/core/ids/dbIds';
import { isRecord, listOf } from '@/core/narrow';
import { eqFilter, joinQuery } from '@/core/rest/filters';
import { UpdateNotConfirmedError } from '@/core/rest/restErrors';
import { type RestSession, requestJson } from '@/core/rest/restRequest';
import { selectAll } from '@/core/rest/selectAll';
import { deleteById, patchWhere } from '@/core/rest/writeRows';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Instant, LocalDate } from '@/model/records/values';
import {
  findClientWorkout,
  replaceEditedVersion,
  selectClientWorkouts,
  writeOverVersion,
} from '@/persistence/coach/clientWorkoutCalls';
import { clientWorkoutToRow } from '@/persistence/rows/clientWorkoutRows';
import { textIfAny } from '@/persistence/rows/columns';

export function listClientWorkouts(session: RestSession): Promise<ClientWorkout[]> {
  return selectClientWorkouts('', session);
}

export function listProgramWorkoutsOn(date: LocalDate, programId: string, session: RestSession) {
  return selectClientWorkouts(joinQuery(eqFilter('program_id', toDbId(programId)), eqFilter('date', date)), session);
}

/** For a workout that the server does not have yet. Gives it with its version. */
export async function upsertClientWorkoutRow(
  workout: ClientWorkout,
  coachId: string,
  session: RestSession,
): Promise<ClientWorkout> {
  const [stored] = listOf(
    await requestJson('client_workouts?select=updated_at', session, {
      method: 'POST',
      headers: { Prefer: 'resolution=merge-duplicates,return=representation' },
      body: JSON.stringify([clientWorkoutToRow(workout, coachId)]),
    }),
  );
  return patched(workout, { updatedAt: isRecord(stored) ? textIfAny(stored['updated_at']) : undefined });
}

/** The first start counts, on whichever device it was. Gives the workout as the server has it. */
export async function startClientWorkoutRow(
  { id }: ClientWorkout,
  startedAt: Instant,
  session: RestSession,
): Promise<ClientWorkout> {
  const start = { started_at: startedAt };
  await patchWhere('client_workouts', `${eqFilter('id', toDbId(id))}&started_at=is.null`, start, session);
  const stored = await findClientWorkout(id, session);
  if (!stored) throw new UpdateNotConfirmedError(true);
  return stored;
}

/**
 * Marks go over the version that they were made on; another one fails with `NewerWorkoutError`. A workout that was
 * deleted meanwhile comes back with them.
 */
export async function saveClientWorkoutMarks(
  marked: ClientWorkout,
  coachId: string,
  session: RestSession,
): Promise<ClientWorkout> {
  try {
    return await writeOverVersion(marked, clientWorkoutToRow(marked, coachId), session);
  } catch (error) {
    if (!(error instanceof UpdateNotConfirmedError && error.noRows)) throw error;
    return upsertClientWorkoutRow(marked, coachId, session);
  }
}

/** What the server has now: the very same workout without news, null when it was deleted. */
export async function readClientWorkoutNews(known: ClientWorkout, session: RestSession): Promise<ClientWorkout | null> {
  const ofWorkout = eqFilter('id', toDbId(known.id));
  const [row] = await selectAll('client_workouts', `select=updated_at&${ofWorkout}&limit=1`, session);
  if (!row) return null;
  return row['updated_at'] === known.updatedAt ? known : ((await findClientWorkout(known.id, session)) ?? null);
}

export function replaceClientWorkoutRow(
  edited: ClientWorkout,
  coachId: string,
  session: RestSession,
): Promise<ClientWorkout> {
  return replaceEditedVersion(edited, clientWorkoutToRow(edited, coachId), session);
}

export function deleteClientWorkoutRow(id: string, session: RestSession): Promise<void> {
  return deleteById('client_workouts', toDbId(id), session);
}
