/** The workouts that a client does without his coach. A write refused with 401 or 403: the coach has closed them. */

import { toDbId } from '@/core/ids/dbIds';
import type { RestSession } from '@/core/rest/restRequest';
import { deleteById, upsertRows } from '@/core/rest/writeRows';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { selectClientWorkouts } from '@/persistence/coach/clientWorkoutCalls';
import { clientWorkoutToRow } from '@/persistence/rows/clientWorkoutRows';

export function listClientWorkouts(session: RestSession): Promise<ClientWorkout[]> {
  return selectClientWorkouts('', session);
}

export function upsertClientWorkoutRow(workout: ClientWorkout, coachId: string, session: RestSession): Promise<void> {
  return upsertRows('client_workouts', [clientWorkoutToRow(workout, coachId)], session);
}

export function deleteClientWorkoutRow(id: string, session: RestSession): Promise<void> {
  return deleteById('client_workouts', toDbId(id), session);
}
