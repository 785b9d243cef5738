import { useSaveTracker } from '@/client-app/data/saveTracker';
import type { BundleProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { usePoll } from '@/core/polling/usePoll';
import { useStableCallback } from '@/core/useStableCallback';
import { replaceSessionSideMarks } from '@/model/workouts/marks/sideMarks';
import type { MarkSide } from '@/model/workouts/session/recordedBy';
import type { WorkoutRows } from '@/model/workouts/workoutRecords';
import { loadSessionMarks, SESSION_MARKS_POLL_MS } from '@/persistence/client/myMarks';

/** Brings within seconds what the coach records in the session, and what the client marks on another device. */
export function useSessionMarks({ data, updateData }: BundleProps, sessionId: string, enabled: boolean): void {
  const auth = useAuthSessionRef();
  const { isWriting } = useSaveTracker();
  const takeOver = useStableCallback((fresh: WorkoutRows, asked: WorkoutRows | null) => {
    // An answer that knows nothing of a mark made meanwhile must not take it away.
    const isCurrent =
      asked?.workoutSets === data.workoutSets && asked.exerciseExecutions === data.exerciseExecutions && !isWriting();
    const sides: MarkSide[] = isCurrent ? ['coach', 'client'] : ['coach'];
    const withFresh = <State extends WorkoutRows>(state: State) =>
      sides.reduce((rows, side) => replaceSessionSideMarks(rows, sessionId, fresh, side), state);
    // Any update drops the bundle's own refresh, which would then hardly ever arrive on a slow line.
    if (withFresh(data) !== data) updateData(withFresh);
  });
  usePoll(
    async (stopped) => {
      const asked = isWriting() ? null : data;
      const fresh = await loadSessionMarks(sessionId, auth.current);
      if (!stopped.aborted) takeOver(fresh, asked);
    },
    SESSION_MARKS_POLL_MS,
    enabled,
  );
}
