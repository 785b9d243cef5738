import { useSaveTracker } from '@/client-app/data/saveTracker';
import type { BundleProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { removeById, upsertById } from '@/model/slices/listEdits';
import {
  deleteClientWorkoutRow,
  replaceClientWorkoutRow,
  upsertClientWorkoutRow,
} from '@/persistence/client/myOwnWorkouts';

/** The bundle changes once the server has the change. A failure goes to the caller. */
export function useOwnWorkoutWrites({ data: { coachUserId }, updateData }: BundleProps) {
  const auth = useAuthSessionRef();
  const { track } = useSaveTracker();
  const writeBy = (write: typeof upsertClientWorkoutRow) => async (workout: ClientWorkout) => {
    const stored = await track(() => write(workout, coachUserId, auth.current));
    updateData((now) => ({ ...now, clientWorkouts: upsertById(now.clientWorkouts, stored) }));
  };
  return {
    save: writeBy(upsertClientWorkoutRow),
    /** Fails when the coach has corrected the workout since it was opened. */
    replace: writeBy(replaceClientWorkoutRow),
    async remove(id: string) {
      await track(() => deleteClientWorkoutRow(id, auth.current));
      updateData((now) => ({ ...now, clientWorkouts: removeById(now.clientWorkouts, id) }));
    },
  };
}
