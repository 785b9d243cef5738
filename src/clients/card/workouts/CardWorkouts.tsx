/** What the card's history and its list of the client's own workouts share. */
import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { type Loaded, useLoaded } from '@/core/loading/useLoaded';
import type { Client } from '@/model/records/client';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { useAppActions } from '@/state/store/storeHooks';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';

const OwnWorkoutSheet = lazySheet(async () => (await import('./OwnWorkoutSheet')).OwnWorkoutSheet);

interface CardWorkouts {
  readonly own: Loaded<readonly ClientWorkout[]>;
  readonly openOwn: (workout: ClientWorkout) => void;
  readonly openReport: (sessionId: string) => void;
}

const CardWorkoutsContext = createContext<CardWorkouts | null>(null);

export function useCardWorkouts(): CardWorkouts {
  const workouts = useContext(CardWorkoutsContext);
  if (!workouts) throw new Error('useCardWorkouts must be used inside the client card');
  return workouts;
}

interface CardWorkoutsProviderProps {
  readonly client: Client;
  readonly onOpenReport: (sessionId: string) => void;
  readonly children: ReactNode;
}

/** Asks also for a client who may no longer compose workouts: those that he did stay in his history. */
export function CardWorkoutsProvider({ client, onOpenReport, children }: CardWorkoutsProviderProps) {
  const { id: clientId, mergedIds } = client;
  const { loadClientWorkouts } = useAppActions();
  const own = useLoaded(
    useMemo(() => loadClientWorkouts && (() => loadClientWorkouts(clientId)), [loadClientWorkouts, clientId]),
    mergedIds?.length,
  );
  const viewer = useRecordSheet<ClientWorkout>();
  return (
    <CardWorkoutsContext value={{ own, openOwn: viewer.show, openReport: onOpenReport }}>
      {children}
      <OwnWorkoutSheet
        open={viewer.open}
        workout={viewer.record}
        allWorkouts={own.value ?? []}
        onSaved={(saved) => {
          viewer.show(saved);
          own.reload();
        }}
        onClose={viewer.close}
      />
    </CardWorkoutsContext>
  );
}
