/*
 * Returns a lookup from client id to shown name: a fixed one for the coach's own id, the stored
 * one for a known client, and «Клиент» otherwise.
 */
import { COACH_WORKOUT_NAME } from '@/model/schedule/calendar/calendarItems';
import { byId } from '@/model/slices/sliceIndex';
import { COACH_SELF_CLIENT_ID } from '@/model/workouts/coach/coachWorkoutView';
import { useAppSelector } from '@/state/store/storeHooks';

/** Gives the name under which a session's person is shown. */
export function usePersonName(): (clientId: string) => string {
  const clients = useAppSelector((state) => state.clients);
  return (clientId) =>
    clientId === COACH_SELF_CLIENT_ID ? COACH_WORKOUT_NAME : (byId(clients).get(clientId)?.name ?? 'Клиент');
}
