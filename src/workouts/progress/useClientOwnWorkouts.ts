import { useMemo } from 'react';
import { useLoaded } from '@/core/loading/useLoaded';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { NONE } from '@/model/slices/sliceIndex';
import { COACH_SELF_CLIENT_ID } from '@/model/workouts/coach/coachWorkoutView';
import { useAppActions } from '@/state/store/storeHooks';

interface ClientOwnWorkouts {
  /** Empty while they load and after a failure. */
  readonly workouts: readonly ClientWorkout[];
  readonly loading: boolean;
  readonly failed: boolean;
}

/** The workouts that a client does by himself; they count towards his records. Asked for once. */
export function useClientOwnWorkouts(clientId: string): ClientOwnWorkouts {
  const { loadClientWorkouts } = useAppActions();
  const load = useMemo(
    () => (loadClientWorkouts && clientId !== COACH_SELF_CLIENT_ID ? () => loadClientWorkouts(clientId) : null),
    [loadClientWorkouts, clientId],
  );
  const { value, failed } = useLoaded(load);
  return { workouts: value?.length ? value : NONE, loading: load !== null && !value && !failed, failed };
}
