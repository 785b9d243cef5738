/*
 * Writes a chosen source into the session's executions and keeps the session's program fields in
 * step with it. Each apply clears the present exercises first, then sets or drops the program
 * link, then appends the new plans. The store is read through getState at the moment of use and
 * not from the render, because these steps change it one after another.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { patched } from '@/core/fields';
import type { ProgramDay } from '@/model/records/program';
import type { Session } from '@/model/records/session';
import { sessionProgramDay } from '@/model/sessions/sessionProgramDay';
import { conductedExecutions } from '@/model/workouts/console/coachExecutions';
import { plansFromLoggedSets, plansOfSession, sessionPlanLabel } from '@/model/workouts/plan/planSources';
import { adjustPlanByHistory } from '@/model/workouts/prefill/planAdjustment';
import { prefillFromProgramDay } from '@/model/workouts/prefill/planPrefill';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import { useGetWorkoutState, useWorkoutActions } from '@/state/CoachWorkoutScope';
import { useExecutionEdits } from '@/workouts/screen/useExecutionEdits';

export type PlanSource =
  | { readonly kind: 'empty' }
  | { readonly kind: 'previous' | 'copy'; readonly from: Session }
  | { readonly kind: 'program'; readonly programId: string; readonly day: ProgramDay };

/** Fills the plan from a source, and from the session's program day when the screen opens on an empty one. */
export function usePlanSource(session: Session) {
  const { updateSession, deleteExerciseExecution } = useWorkoutActions();
  const getState = useGetWorkoutState();
  const { id: sessionId, clientId } = session;
  const edits = useExecutionEdits(sessionId, clientId);
  const [source, setSource] = useState<PlanSource | null>(null);

  const stored = () => executionsOfSession(getState().exerciseExecutions, sessionId);
  const prefill = (day: ProgramDay) =>
    edits.appendPlan(prefillFromProgramDay(getState(), { sessionId, clientId }, day));

  // The check with every also holds for an empty list, so a session without rows is prefilled,
  // while a single row not recorded by the client prevents it. The source stays null in this case.
  const prefillOnOpening = useEffectEvent(() => {
    const day = sessionProgramDay(session, getState().programs);
    // The client's edits of the day's plan are rows too, but they are no plan.
    if (day && stored().every(isRecordedByClient)) prefill(day);
  });
  useEffect(() => prefillOnOpening(), []);

  // Rows not recorded by the client are deleted outright. The second pass reads the store again,
  // so it meets only what is left, and takes those rows out through edits.remove.
  function clear() {
    for (const execution of stored()) if (!isRecordedByClient(execution)) deleteExerciseExecution(execution.id);
    for (const execution of conductedExecutions(stored(), sessionId)) edits.remove(execution);
  }

  // The write is skipped when patched hands back the session itself.
  function leaveProgram(planName = session.planName) {
    const free = patched(session, { programId: null, dayId: null, planName });
    if (free !== session) updateSession(free);
  }

  function apply(next: PlanSource) {
    clear();
    setSource(next);
    const state = getState();
    switch (next.kind) {
      case 'program':
        // The free plan name is dropped along with the link to a program.
        updateSession(patched(session, { programId: next.programId, dayId: next.day.id, planName: undefined }));
        return prefill(next.day);
      case 'empty':
        return leaveProgram();
      case 'copy':
        // Passing undefined makes the default parameter apply, so when the copied session has no
        // label this one keeps its own plan name.
        leaveProgram(sessionPlanLabel(next.from, state.programs) ?? undefined);
        return edits.appendPlan(plansOfSession(state, next.from.id));
      case 'previous':
        leaveProgram();
        // Starts from the sets logged last time and adjusts each plan by this client's history of
        // the exercise. A copy takes the plans unadjusted.
        return edits.appendPlan(
          plansFromLoggedSets(state, next.from.id).map((item) => ({
            ...item,
            plan: adjustPlanByHistory(state, { sessionId, clientId, exerciseId: item.exerciseId }, item.plan),
          })),
        );
    }
  }

  return { source, apply };
}
