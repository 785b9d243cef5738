import type { AppState } from '@/model/records/appState';
import { without, withoutKeys, withoutRecords } from '@/model/slices/listEdits';
import { executionsOfSession, setsOfSession } from '@/model/workouts/workoutIndex';
import type { Changes } from './effect';

/** Removes sessions with their workouts and chats. Packages and balances are the caller's business. */
export function removeSessions(state: AppState, ids: ReadonlySet<string>): Changes {
  const isTheirs = (record: { readonly sessionId: string }) => ids.has(record.sessionId);
  const [first] = ids;
  const only = ids.size === 1 ? first : undefined;
  const live = state.activeWorkoutSessionId;

  return {
    sessions: without(state.sessions, (session) => ids.has(session.id)),
    // One session is the everyday case: its rows come from the index, and the other sets are not read.
    exerciseExecutions: only
      ? withoutRecords(state.exerciseExecutions, executionsOfSession(state.exerciseExecutions, only))
      : without(state.exerciseExecutions, isTheirs),
    workoutSets: only
      ? withoutRecords(state.workoutSets, setsOfSession(state.workoutSets, only))
      : without(state.workoutSets, isTheirs),
    sessionExerciseOrders: withoutKeys(state.sessionExerciseOrders, [...ids]),
    sessionExerciseOverrides: without(state.sessionExerciseOverrides, isTheirs),
    workoutMessages: without(state.workoutMessages, isTheirs),
    activeWorkoutSessionId: live !== null && ids.has(live) ? null : live,
  };
}
