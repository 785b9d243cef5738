import { useMemo } from 'react';
import { conductedExecutions, exercisesRemovedByClient } from '@/model/workouts/console/coachExecutions';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import type { WorkoutRecords } from '@/model/workouts/workoutRecords';
import { useGetWorkoutState, useWorkoutSelector } from '@/state/CoachWorkoutScope';

/** The exercises of a session in their order, the saved order itself, and what the client wants to leave out. */
export function useSessionExercises(sessionId: string) {
  const stored = useWorkoutSelector((state) => executionsOfSession(state.exerciseExecutions, sessionId));
  const order = useWorkoutSelector((state) => state.sessionExerciseOrders[sessionId]);
  const executions = useMemo(() => conductedExecutions(stored, sessionId, order), [stored, sessionId, order]);
  const removedByClient = useMemo(() => exercisesRemovedByClient(stored), [stored]);
  return { executions, order, removedByClient };
}

/**
 * The records for the rules that look back from a session. They keep their identity while the session's own sets
 * change, so that advice and records are not worked out again with every mark.
 */
export function useHistoryRecords(sessionId: string): WorkoutRecords {
  const getState = useGetWorkoutState();
  const sessions = useWorkoutSelector((state) => state.sessions);
  const otherSets = useWorkoutSelector(
    ({ workoutSets }) => workoutSets.length - setRowsOfSession(workoutSets, sessionId).length,
  );
  return useMemo(() => {
    const { exerciseExecutions, workoutSets } = getState();
    return { sessions, exerciseExecutions, workoutSets };
  }, [getState, sessions, otherSets]);
}
