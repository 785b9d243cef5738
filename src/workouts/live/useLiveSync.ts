import { useEffect, useEffectEvent } from 'react';
import { afterPaint } from '@/core/loading/afterPaint';
import { usePoll } from '@/core/polling/usePoll';
import type { Session } from '@/model/records/session';
import { sessionProgramDay } from '@/model/sessions/sessionProgramDay';
import { memoized } from '@/model/slices/memoized';
import { repairSessionPlans } from '@/model/workouts/prefill/planPrefill';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { executionsOfSession, setsOfSession } from '@/model/workouts/workoutIndex';
import { useGetWorkoutState, useWorkoutActions, useWorkoutSelector } from '@/state/CoachWorkoutScope';
import type { ExecutionEdits } from '@/workouts/screen/useExecutionEdits';

export const CLIENT_FACTS_POLL_MS = 3000;

/** The same list for as long as its rows are the same. */
const listOf = memoized((...rows: object[]) => rows);

/** Keeps the console and the client's phone in step: his marks are pulled, the coach's are pushed ahead of the save. */
export function useLiveSync(sessionId: string): void {
  const { refreshClientFacts, pushSessionFacts } = useWorkoutActions();
  const coachRows = useWorkoutSelector(({ exerciseExecutions, workoutSets }) => {
    const rows = [...executionsOfSession(exerciseExecutions, sessionId), ...setsOfSession(workoutSets, sessionId)];
    return listOf(...rows.filter((row) => !isRecordedByClient(row)));
  });

  useEffect(() => {
    afterPaint(() => pushSessionFacts(sessionId));
  }, [pushSessionFacts, sessionId, coachRows]);

  usePoll(() => refreshClientFacts(sessionId), CLIENT_FACTS_POLL_MS);
}

/** When the client began marking before the coach planned anything, the program day becomes the plan. */
export function usePlanRepair(session: Session, edits: ExecutionEdits): void {
  const getState = useGetWorkoutState();
  const repair = useEffectEvent(() => {
    const state = getState();
    const day = sessionProgramDay(session, state.programs);
    if (!day) return;
    const { update, add } = repairSessionPlans(state, { sessionId: session.id, clientId: session.clientId }, day);
    for (const { executionId, plan } of update) edits.change(executionId, { plan });
    edits.append(add);
  });
  useEffect(() => repair(), []);
}
