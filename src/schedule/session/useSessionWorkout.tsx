import { type ReactNode, useState } from 'react';
import { useAppActions } from '@/state/store/storeHooks';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import type { WorkoutFlowProps } from '@/workouts/flow/WorkoutFlow';

const WorkoutFlow = lazySheet<WorkoutFlowProps & { open: boolean }>(
  async () => (await import('@/workouts/flow/WorkoutFlow')).WorkoutFlow,
);

export interface SessionWorkout {
  start(sessionId: string): void;
  /** Corrects the sets of a finished workout. */
  editSets(sessionId: string): void;
  readonly flow: ReactNode;
}

/** Runs a session's workout over the calendar. */
export function useSessionWorkout(): SessionWorkout {
  const { setActiveWorkoutSession } = useAppActions();
  const { onNavigateToClient } = useCoachNavigation();
  const [shown, setShown] = useState<{ sessionId: string; editDone: boolean } | null>(null);

  function start(sessionId: string) {
    setActiveWorkoutSession(sessionId);
    setShown({ sessionId, editDone: false });
  }

  function openClient(clientId: string) {
    setShown(null);
    onNavigateToClient(clientId);
  }

  return {
    start,
    editSets: (sessionId) => setShown({ sessionId, editDone: true }),
    flow: (
      <WorkoutFlow
        open={shown !== null}
        sessionId={shown?.sessionId ?? null}
        editDone={shown?.editDone}
        onClose={() => setShown(null)}
        onNextSession={start}
        onOpenClient={openClient}
      />
    ),
  };
}
