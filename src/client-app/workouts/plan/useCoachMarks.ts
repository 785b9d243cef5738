import type { BundleProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { usePoll } from '@/core/polling/usePoll';
import { useStableCallback } from '@/core/useStableCallback';
import { replaceSessionSideMarks } from '@/model/workouts/marks/sideMarks';
import type { WorkoutRows } from '@/model/workouts/workoutRecords';
import { loadSessionMarks, SESSION_MARKS_POLL_MS } from '@/persistence/client/myMarks';

/** Brings what the coach records in the session within seconds. The client's own rows are left as they are. */
export function useCoachMarks({ data, updateData }: BundleProps, sessionId: string, enabled: boolean): void {
  const auth = useAuthSessionRef();
  const takeOver = useStableCallback((fresh: WorkoutRows) => {
    // Any update drops the bundle's own refresh, which would then hardly ever arrive on a slow line.
    if (replaceSessionSideMarks(data, sessionId, fresh, 'coach') === data) return;
    updateData((now) => replaceSessionSideMarks(now, sessionId, fresh, 'coach'));
  });
  usePoll(
    async (stopped) => {
      const fresh = await loadSessionMarks(sessionId, auth.current);
      if (!stopped.aborted) takeOver(fresh);
    },
    SESSION_MARKS_POLL_MS,
    enabled,
  );
}
