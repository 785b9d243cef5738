import { todayLocalDate } from '@/core/dates/localDate';
import { sameValue } from '@/core/fields';
import { createId } from '@/core/ids/createId';
import { inProgressSessionsToday } from '@/model/dashboard/dayAgenda';
import type { WorkoutAction } from '@/model/records/action';
import type { CoachWorkout } from '@/model/records/coachWorkout';
import type { ExerciseExecution, RecommendationEvent, WorkoutSet } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';
import { lostExercises } from '@/model/workouts/marks/lostExercises';
import { applyRowChanges, openChanges } from '@/model/workouts/marks/rowChanges';
import { nextExerciseIndex } from '@/model/workouts/session/executions';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { rowsOfSet } from '@/model/workouts/session/sessionSets';
import { executionsOfSession, findSet, setRowsOfSession } from '@/model/workouts/workoutIndex';
import type { SessionFacts } from '@/state/dataStore';
import type { ActionContext } from './actionContext';

/** The workout that is running, with the marks that the client makes on his own phone; and the coach's own workouts. */
export function liveWorkoutActions({ dispatch, getState, dataStore, reload, isSettled }: ActionContext) {
  const { workoutSets } = dataStore;
  let pushes: Promise<void> = Promise.resolve();
  let removals = 0;
  /** Of the last pull: the exercises with marks of the client that had no execution. */
  let uncarried: ReadonlySet<string> = new Set();

  function coachRowsOf(sessionId: string) {
    const { exerciseExecutions, workoutSets } = getState();
    const isOwn = (row: ExerciseExecution | WorkoutSet) => !isRecordedByClient(row);
    return {
      exerciseExecutions: executionsOfSession(exerciseExecutions, sessionId).filter(isOwn),
      workoutSets: setRowsOfSession(workoutSets, sessionId).filter(isOwn),
    };
  }

  /** The client has marked an exercise that the coach was just taking out of the plan: without one his sets are lost. */
  function carriersOf(sessionId: string, facts: SessionFacts): ExerciseExecution[] {
    const { sessions, exerciseExecutions } = getState();
    if (byId(sessions).get(sessionId)?.status !== 'planned') return [];
    const own = executionsOfSession(exerciseExecutions, sessionId).filter((row) => !isRecordedByClient(row));
    const carried = new Set([...own, ...facts.exerciseExecutions].map(({ exerciseId }) => exerciseId));
    const missing = new Set(facts.workoutSets.flatMap(({ exerciseId }) => (carried.has(exerciseId) ? [] : exerciseId)));
    // Another device of the coach may have planned it just now: that arrives before the next pull.
    const isStillMissing = (exerciseId: string) => uncarried.has(`${sessionId} ${exerciseId}`);
    const lost = [...missing].filter(isStillMissing);
    uncarried = new Set([...missing].map((exerciseId) => `${sessionId} ${exerciseId}`));
    return lost.map((exerciseId, place) => ({
      id: createId('ee'),
      sessionId,
      exerciseId,
      exerciseIndex: nextExerciseIndex(own) + place,
    }));
  }

  /** Takes over what the coach does in the session on another device, so that neither records it anew. */
  async function refreshCoachRows(sessionId: string, isSecondLook = false): Promise<void> {
    const asked = coachRowsOf(sessionId);
    const changes = await workoutSets?.listOtherDevicesChanges(sessionId);
    // An answer from before an edit would undo it until the next one.
    if (!changes || !sameValue(asked, coachRowsOf(sessionId))) return;
    const executions = executionsOfSession(getState().exerciseExecutions, sessionId);
    const sets = setRowsOfSession(getState().workoutSets, sessionId);
    const open = {
      exerciseExecutions: openChanges(changes.exerciseExecutions, executions),
      workoutSets: openChanges(changes.workoutSets, sets),
    };
    if (open.exerciseExecutions.length + open.workoutSets.length > 0) {
      const merged = {
        exerciseExecutions: applyRowChanges(executions, open.exerciseExecutions),
        workoutSets: applyRowChanges(sets, open.workoutSets),
      };
      const earlier = open.exerciseExecutions.flatMap(({ before }) => before ?? []);
      const lost = lostExercises(merged, sessionId, earlier);
      // The other device was saving: its exercises were read before that, and its marks after it.
      if (lost.length > 0 && !isSecondLook) return refreshCoachRows(sessionId, true);
      workoutSets?.takeFromOtherDevices(open);
      // Counts as an edit: a save of the version before it would delete the new rows.
      dispatch({ type: 'MERGE_COACH_ROWS', payload: open });
      if (lost.length > 0) dispatch({ type: 'ADD_EXERCISE_EXECUTIONS', payload: { sessionId, executions: lost } });
    }
    // With the status go charges and packages, which only a load can put together.
    const { status } = changes;
    if (status && status !== byId(getState().sessions).get(sessionId)?.status && isSettled()) reload();
  }

  return {
    /** A whole plan is one change, because every change copies the list of all workouts. */
    addExerciseExecutions: (sessionId: string, executions: readonly ExerciseExecution[]) =>
      dispatch({ type: 'ADD_EXERCISE_EXECUTIONS', payload: { sessionId, executions } }),
    setActiveWorkoutSession: (sessionId: string) =>
      dispatch({ type: 'SET_ACTIVE_WORKOUT_SESSION', payload: { sessionId } }),
    /** Leaves the session undecided. No screen does: finishing or deleting a session ends its workout by itself. */
    clearActiveWorkoutSession: () => dispatch({ type: 'CLEAR_ACTIVE_WORKOUT_SESSION' }),

    /** Also the client's mark of the same set, which would otherwise come to light in its place. */
    async deleteWorkoutSet(id: string): Promise<void> {
      const set = findSet(getState().workoutSets, id);
      if (!set) return;
      const rows = rowsOfSet(getState().workoutSets, set);
      // No save deletes a row of the client.
      await Promise.all(rows.filter(isRecordedByClient).map((row) => workoutSets?.removeClientSet(row.id)));
      removals++;
      dispatch(...rows.map((row) => ({ type: 'DELETE_WORKOUT_SET' as const, payload: { id: row.id } })));
    },

    async refreshClientFacts(sessionId: string): Promise<void> {
      const removalsBefore = removals;
      const facts = await workoutSets?.listClientFacts(sessionId);
      // An answer from before a removal would bring the removed mark back until the next one.
      if (!facts || removals !== removalsBefore) return;
      dispatch(
        ...carriersOf(sessionId, facts).map((execution) => ({
          type: 'ADD_EXERCISE_EXECUTION' as const,
          payload: execution,
        })),
        { type: 'MERGE_CLIENT_FACTS', payload: { sessionId, ...facts } },
      );
    },

    refreshCoachRows,
    /** The same for the workouts that no screen may be showing: finished elsewhere, they would stay under way here. */
    async refreshBegunWorkouts(): Promise<void> {
      const begun = workoutSets ? inProgressSessionsToday(getState(), todayLocalDate()) : [];
      await Promise.all(begun.map(({ id }) => refreshCoachRows(id)));
    },

    /** Shows the coach's marks to the client ahead of the save, which also makes up for a push that fails. */
    pushSessionFacts(sessionId: string): void {
      const push = () => {
        const document = getState();
        const facts = {
          workoutSets: setRowsOfSession(document.workoutSets, sessionId),
          exerciseExecutions: executionsOfSession(document.exerciseExecutions, sessionId),
        };
        return workoutSets?.pushCoachFacts(facts, document);
      };
      pushes = pushes.then(push).catch(() => {});
    },

    executeVoiceAddSet: (execution: ExerciseExecution | null, set: WorkoutSet) =>
      dispatch({ type: 'EXECUTE_VOICE_ADD_SET', payload: { execution, set } }),
    /** Nobody logs the advice yet; the list that takes it is kept and cleaned up like the others. */
    addRecommendationEvent: (event: RecommendationEvent) =>
      dispatch({ type: 'ADD_RECOMMENDATION_EVENT', payload: event }),

    saveCoachWorkout: (workout: CoachWorkout) => dispatch({ type: 'UPSERT_COACH_WORKOUT', payload: workout }),
    deleteCoachWorkout: (id: string) => dispatch({ type: 'DELETE_COACH_WORKOUT', payload: { id } }),
    dispatchCoachWorkoutAction: (id: string, action: WorkoutAction) =>
      dispatch({ type: 'COACH_WORKOUT_ENGINE', payload: { id, action } }),
  };
}
