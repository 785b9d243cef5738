/** The workouts that a client does without his coach. A write refused with 401 or 403: the coach has closed them. */

import { patched } from '@/core/fields';
import { toDbId } from '@/core/ids/dbIds';
import { isRecord, listOf } from '@/core/narrow';
import { type RestSession, requestJson } from '@/core/rest/restRequest';
import { deleteById } from '@/core/rest/writeRows';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { replaceEditedVersion, selectClientWorkouts } from '@/persistence/coach/clientWorkoutCalls';
import { clientWorkoutToRow } from '@/persistence/rows/clientWorkoutRows';
import { textIfAny } from '@/persistence/rows/columns';

export function listClientWorkouts(session: RestSession): Promise<ClientWorkout[]> {
  return selectClientWorkouts('', session);
}

/** For marks: they are sent as they are made, and the last one wins. Gives the workout with its new version. */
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
