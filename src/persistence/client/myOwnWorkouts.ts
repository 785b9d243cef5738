/** The workouts that a client does without his coach. A write refused with 401 or 403: the coach has closed them. */

import { toDbId } from '@/core/ids/dbIds';
import { isRecord, listOf } from '@/core/narrow';
import { type RestSession, requestJson } from '@/core/rest/restRequest';
import { deleteById } from '@/core/rest/writeRows';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { replaceEditedVersion, selectClientWorkouts } from '@/persistence/coach/clientWorkoutCalls';
import { clientWorkoutToRow, parseClientWorkoutRow } from '@/persistence/rows/clientWorkoutRows';

export function listClientWorkouts(session: RestSession): Promise<ClientWorkout[]> {
  return selectClientWorkouts('', session);
}

/** For marks: they are sent as they are made, and the last one wins. Gives the workout as it is stored now. */
export async function upsertClientWorkoutRow(
  workout: ClientWorkout,
  coachId: string,
  session: RestSession,
): Promise<ClientWorkout> {
  const [stored] = listOf(
    await requestJson('client_workouts', session, {
      method: 'POST',
      headers: { Prefer: 'resolution=merge-duplicates,return=representation' },
      body: JSON.stringify([clientWorkoutToRow(workout, coachId)]),
    }),
  );
  return (isRecord(stored) && parseClientWorkoutRow(stored)) || workout;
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
