import { useEffect } from 'react';
import { byId } from '@/model/slices/sliceIndex';
import { useAppSelector } from '@/state/store/storeHooks';
import { WorkoutFlow, type WorkoutFlowProps } from '@/workouts/flow/WorkoutFlow';

export function WorkoutFlowSheet({ open, ...flow }: WorkoutFlowProps & { readonly open: boolean }) {
  const gone = useAppSelector((state) => open && !byId(state.sessions).has(flow.sessionId ?? ''));
  // Deleted on another device: the screen underneath must not stay paused behind nothing.
  useEffect(() => {
    if (gone) flow.onClose();
  }, [gone, flow.onClose]);
  return open && <WorkoutFlow {...flow} />;
}
