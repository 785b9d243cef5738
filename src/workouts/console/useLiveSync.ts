import { useEffect } from 'react';
import { afterPaint } from '@/core/loading/afterPaint';
import { memoized } from '@/model/slices/memoized';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import { useWorkoutActions, useWorkoutSelector } from '@/state/CoachWorkoutScope';
import { useSessionSync } from '@/workouts/screen/useSessionSync';

/** The same list for as long as its rows are the same. */
const listOf = memoized((...rows: object[]) => rows);

/** Keeps the console and the client's phone in step: his marks are pulled, the coach's are pushed ahead of the save. */
export function useLiveSync(sessionId: string): void {
  const { pushSessionFacts } = useWorkoutActions();
  const coachRows = useWorkoutSelector(({ exerciseExecutions, workoutSets }) => {
    const rows = [...executionsOfSession(exerciseExecutions, sessionId), ...setRowsOfSession(workoutSets, sessionId)];
    return listOf(...rows.filter((row) => !isRecordedByClient(row)));
  });

  useEffect(() => {
    afterPaint(() => pushSessionFacts(sessionId));
  }, [pushSessionFacts, sessionId, coachRows]);

  useSessionSync(sessionId);
}
