/*
 * Holds which session's workout is shown and builds the sheet that displays it. `start` also marks
 * the session as active in the store, while `editSets` opens the sheet without doing so. The
 * caller has to render `flow` for either to become visible.
 */
import { type ReactNode, useCallback, useState } from 'react';
import { useAppActions } from '@/state/store/storeHooks';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import type { WorkoutFlowProps } from '@/workouts/flow/WorkoutFlow';

const WorkoutFlowSheet = lazySheet(async () => (await import('./WorkoutFlowSheet')).WorkoutFlowSheet);

interface SessionWorkout {
  /** Keeps its identity. */
  start(sessionId: string): void;
  /** Corrects the sets of a finished workout. */
  editSets(sessionId: string): void;
  /** A workout covers the screen. */
  readonly open: boolean;
  readonly flow: ReactNode;
}

/** Runs a session's workout over a screen. With `onOpenCalendar` its summary offers the calendar. */
export function useSessionWorkout(onOpenCalendar?: WorkoutFlowProps['onOpenCalendar']): SessionWorkout {
  const { setActiveWorkoutSession } = useAppActions();
  const { onNavigateToClient, onAutoStartHandled } = useCoachNavigation();
  // Null means closed. Spreading null into the sheet adds no props, so a closed sheet gets neither
  // a session id nor `editDone`.
  const [shown, setShown] = useState<{ sessionId: string; editDone: boolean } | null>(null);

  // Also serves as `onNextSession`, which swaps the shown session while the sheet stays open.
  const start = useCallback(
    (sessionId: string) => {
      setActiveWorkoutSession(sessionId);
      setShown({ sessionId, editDone: false });
    },
    [setActiveWorkoutSession],
  );

  function close() {
    setShown(null);
    // Runs on each close, whether the workout was begun by `start` or opened for editing.
    onAutoStartHandled();
  }

  return {
    start,
    editSets: (sessionId) => setShown({ sessionId, editDone: true }),
    open: shown !== null,
    flow: (
      <WorkoutFlowSheet
        {...shown}
        open={shown !== null}
        onClose={close}
        onNextSession={start}
        onOpenClient={onNavigateToClient}
        onOpenCalendar={onOpenCalendar}
      />
    ),
  };
}
