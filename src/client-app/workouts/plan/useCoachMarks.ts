import { useSaveTracker } from '@/client-app/data/saveTracker';
import type { BundleProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { usePoll } from '@/core/polling/usePoll';
import { useStableCallback } from '@/core/useStableCallback';
import { replaceSessionSideMarks } from '@/model/workouts/marks/sideMarks';
import type { MarkSide } from '@/model/workouts/session/recordedBy';
import type { WorkoutRows } from '@/model/workouts/workoutRecords';
import { loadSessionMarks, SESSION_MARKS_POLL_MS } from '@/persistence/client/myMarks';

/**
 * Brings what the coach records in the session within seconds. The client's own rows are left as they are, unless one
 * `isInDoubt`: then the server tells whether it has arrived.
 */
export function useCoachMarks(
  { data, updateData }: BundleProps,
  sessionId: string,
  enabled: boolean,
  isInDoubt: boolean,
): void {
  const auth = useAuthSessionRef();
  const { isWriting } = useSaveTracker();
  const takeOver = useStableCallback((fresh: WorkoutRows, ownAsked: boolean) => {
    const sides: MarkSide[] = ownAsked && isInDoubt && !isWriting() ? ['coach', 'client'] : ['coach'];
    const withFresh = <State extends WorkoutRows>(state: State) =>
      sides.reduce((rows, side) => replaceSessionSideMarks(rows, sessionId, fresh, side), state);
    // Any update drops the bundle's own refresh, which would then hardly ever arrive on a slow line.
    if (withFresh(data) !== data) updateData(withFresh);
  });
  usePoll(
    async (stopped) => {
      const ownAsked = isInDoubt && !isWriting();
      const fresh = await loadSessionMarks(sessionId, auth.current);
      if (!stopped.aborted) takeOver(fresh, ownAsked);
    },
    SESSION_MARKS_POLL_MS,
    enabled,
  );
}
