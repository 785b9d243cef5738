/*
 * Mounts the workout flow while it is open, wires its links to the coach's navigation, and closes
 * it when its session is no longer in the store.
 */
import { useEffect } from 'react';
import { byId } from '@/model/slices/sliceIndex';
import { useAppSelector } from '@/state/store/storeHooks';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { WorkoutFlow, type WorkoutFlowProps } from '@/workouts/flow/WorkoutFlow';

type WorkoutFlowSheetProps = Omit<WorkoutFlowProps, 'onOpenClient' | 'onOpenCalendar'> & { readonly open: boolean };

export function WorkoutFlowSheet({ open, ...flow }: WorkoutFlowSheetProps) {
  const { onNavigateToClient, onNavigateToCalendar } = useCoachNavigation();
  // False whenever the sheet is closed, so a session that disappears later doesn't call `onClose`.
  const gone = useAppSelector((state) => open && !byId(state.sessions).has(flow.sessionId ?? ''));
  // Deleted on another device: the screen underneath must not stay paused behind nothing.
  useEffect(() => {
    if (gone) flow.onClose();
  }, [gone, flow.onClose]);
  // Closing unmounts the flow, so its local state doesn't carry over to the next opening.
  return open && <WorkoutFlow {...flow} onOpenClient={onNavigateToClient} onOpenCalendar={onNavigateToCalendar} />;
}
