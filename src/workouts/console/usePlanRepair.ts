import { useEffectEvent, useLayoutEffect, useState } from 'react';
import type { Session } from '@/model/records/session';
import { sessionProgramDay } from '@/model/sessions/sessionProgramDay';
import { repairSessionPlans } from '@/model/workouts/prefill/planPrefill';
import { useGetWorkoutState } from '@/state/CoachWorkoutScope';
import { useExecutionEdits } from '@/workouts/screen/useExecutionEdits';

/**
 * When the client began marking before the coach planned anything, the program day becomes the plan. True once that is
 * done, still before the first paint, so that the console begins with the whole plan.
 */
export function usePlanRepair(session: Session): boolean {
  const getState = useGetWorkoutState();
  const edits = useExecutionEdits(session.id, session.clientId);
  const [isRepaired, setIsRepaired] = useState(false);
  const repair = useEffectEvent(() => {
    const state = getState();
    const day = sessionProgramDay(session, state.programs);
    if (!day) return;
    const { update, add } = repairSessionPlans(state, { sessionId: session.id, clientId: session.clientId }, day);
    for (const { executionId, plan } of update) edits.change(executionId, { plan });
    edits.appendPlan(add);
  });
  useLayoutEffect(() => {
    repair();
    setIsRepaired(true);
  }, []);
  return isRepaired;
}
