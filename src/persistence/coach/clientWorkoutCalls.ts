/** The clients' own workouts as the coach reads and corrects them, and the switches of what a client may do himself. */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { toDbId, toDbIds } from '@/core/ids/dbIds';
import { eqFilter, joinQuery } from '@/core/rest/filters';
import type { RestSession } from '@/core/rest/restRequest';
import { selectAll } from '@/core/rest/selectAll';
import { patchById, patchByIdConfirmed } from '@/core/rest/writeRows';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { LocalDate } from '@/model/records/values';
import { clientWorkoutContent, parseClientWorkoutRow } from '@/persistence/rows/clientWorkoutRows';
import type { ServerGroups } from '@/state/dataStore';
import { readRows } from './tableReads';

export function createClientWorkoutsGroup(auth: AuthSessionRef): ServerGroups['clientWorkouts'] {
  const patchCard = (clientId: string, columns: object) =>
    patchById('clients', toDbId(clientId), columns, auth.current);
  return {
    listForDates: (from, to) => listClientWorkoutsForDates(from, to, auth.current),
    listForClient: (clientId) => listWorkoutsOfClient(clientId, auth.current),
    saveByCoach: (workout) => saveClientWorkoutByCoach(workout, auth.current),
    setEnabled: (clientId, on) => patchCard(clientId, { self_workouts: on }),
    setEditSets: (clientId, on) => patchCard(clientId, { client_edit_sets: on }),
    setEditExercises: (clientId, on) => patchCard(clientId, { client_edit_exercises: on }),
    setTelegramReminder: (clientId, on, time) =>
      patchCard(clientId, { telegram_reminder: on, telegram_reminder_time: time }),
    setTelegramBlockNotice: (clientId, on) => patchCard(clientId, { telegram_block_notice: on }),
    setShop: (clientId, on, hiddenVariantIds) =>
      patchCard(clientId, { shop_enabled: on, shop_hidden_variant_ids: toDbIds(hiddenVariantIds) }),
  };
}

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

/** Fails when the client has deleted the workout meanwhile. */
function saveClientWorkoutByCoach(workout: ClientWorkout, session: RestSession) {
  return patchByIdConfirmed('client_workouts', toDbId(workout.id), clientWorkoutContent(workout), session);
}
