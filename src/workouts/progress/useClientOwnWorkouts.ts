import { useMemo } from 'react';
import { useLoaded } from '@/core/loading/useLoaded';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { byId, NONE } from '@/model/slices/sliceIndex';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';

export interface ClientOwnWorkouts {
  /** Empty while they load, after a failure, and for a client who keeps none. */
  readonly workouts: readonly ClientWorkout[];
  readonly loading: boolean;
  readonly failed: boolean;
}

/** The workouts that a client does by himself; they count towards his records. Asked for once. */
export function useClientOwnWorkouts(clientId: string): ClientOwnWorkouts {
  const { loadClientWorkouts } = useAppActions();
  const keepsOwn = useAppSelector((state) => byId(state.clients).get(clientId)?.selfWorkouts);
  const load = useMemo(
    () => (keepsOwn && loadClientWorkouts ? () => loadClientWorkouts(clientId) : null),
    [keepsOwn, loadClientWorkouts, clientId],
  );
  const { value, failed } = useLoaded(load);
  return { workouts: value ?? NONE, loading: load !== null && !value && !failed, failed };
}
