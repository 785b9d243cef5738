import { useSaveTracker } from '@/client-app/data/saveTracker';
import type { BundleProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { removeById, upsertById } from '@/model/slices/listEdits';
import { deleteClientWorkoutRow, upsertClientWorkoutRow } from '@/persistence/client/myOwnWorkouts';

/** The bundle changes once the server has the change. A failure goes to the caller. */
export function useOwnWorkoutWrites({ data: { coachUserId }, updateData }: BundleProps) {
  const auth = useAuthSessionRef();
  const { track } = useSaveTracker();
  return {
    async save(workout: ClientWorkout) {
      await track(() => upsertClientWorkoutRow(workout, coachUserId, auth.current));
      updateData((now) => ({ ...now, clientWorkouts: upsertById(now.clientWorkouts, workout) }));
    },
    async remove(id: string) {
      await track(() => deleteClientWorkoutRow(id, auth.current));
      updateData((now) => ({ ...now, clientWorkouts: removeById(now.clientWorkouts, id) }));
    },
  };
}
