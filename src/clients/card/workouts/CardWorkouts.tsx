/** What the card's history and its list of the client's own workouts share. */
import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import { sameValue } from '@/core/fields';
import { type Loaded, useLoaded } from '@/core/loading/useLoaded';
import { useLiveRefresh } from '@/core/polling/useLiveRefresh';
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

/**
 * Null marks the lack of a provider, so the hook below can throw at once instead of handing out an
 * empty list that looks like real data.
 */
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
  // Stays falsy when the store offers no such action, and then nothing is loaded or polled. The
  // memo keeps the function the same between renders, so it changes only with the action or the
  // client.
  const load = useMemo(
    () => loadClientWorkouts && (() => loadClientWorkouts(clientId)),
    [loadClientWorkouts, clientId],
  );
  // The number of merged cards goes along because a merge brings in more workouts while the
  // client's id stays the same.
  const loaded = useLoaded(load, mergedIds?.length);
  /** What the client has changed since that was loaded. */
  const [news, setNews] = useState<{ readonly since: unknown; readonly value: readonly ClientWorkout[] }>();
  // Polled news holds only for the load it was compared with. Once a reload puts another value in
  // loaded.value, since no longer matches and the newer load wins without any clean-up.
  const own = news && news.since === loaded.value ? { ...loaded, value: news.value } : loaded;
  useLiveRefresh(async () => {
    const value = await load?.();
    // Equal data is dropped, so a quiet poll causes no render and the list keeps its identity for
    // those who memoize on it.
    if (value && !sameValue(value, own.value)) setNews({ since: loaded.value, value });
    return true;
  }, loaded.value !== undefined);
  const viewer = useRecordSheet<ClientWorkout>();
  return (
    <CardWorkoutsContext value={{ own, openOwn: viewer.show, openReport: onOpenReport }}>
      {children}
      <OwnWorkoutSheet
        open={viewer.open}
        workout={viewer.record}
        allWorkouts={own.value ?? []}
        onSaved={(saved) => {
          // Showing the saved workout first keeps the open sheet on the new version while the list
          // is still being reloaded.
          viewer.show(saved);
          own.reload();
        }}
        onClose={viewer.close}
      />
    </CardWorkoutsContext>
  );
}
