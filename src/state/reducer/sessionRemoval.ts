import type { AppState } from '@/model/records/appState';
import { without, withoutKeys, withoutRecords } from '@/model/slices/listEdits';
import { executionsOfSession, setsOfSession } from '@/model/workouts/workoutIndex';
import type { Changes } from './effect';

/** Each takes a pass over the slice; beyond so many, one pass that reads every row is quicker. */
const FEW_SESSIONS = 8;

/** Removes sessions with their workouts and chats. Packages and balances are the caller's business. */
export function removeSessions(state: AppState, ids: ReadonlySet<string>): Changes {
  const isTheirs = (record: { readonly sessionId: string }) => ids.has(record.sessionId);
  const live = state.activeWorkoutSessionId;

  return {
    sessions: without(state.sessions, (session) => ids.has(session.id)),
    exerciseExecutions: withoutRowsOf(ids, state.exerciseExecutions, executionsOfSession),
    workoutSets: withoutRowsOf(ids, state.workoutSets, setsOfSession),
    sessionExerciseOrders: withoutKeys(state.sessionExerciseOrders, [...ids]),
    sessionExerciseOverrides: without(state.sessionExerciseOverrides, isTheirs),
    workoutMessages: without(state.workoutMessages, isTheirs),
    activeWorkoutSessionId: live !== null && ids.has(live) ? null : live,
  };
}

/** Mostly few of the sessions have rows at all: those come from the index, and the other rows are not read. */
function withoutRowsOf<T extends { readonly sessionId: string }>(
  ids: ReadonlySet<string>,
  slice: readonly T[],
  rowsOf: (slice: readonly T[], sessionId: string) => readonly T[],
): readonly T[] {
  const groups = [...ids].map((id) => rowsOf(slice, id)).filter((rows) => rows.length > 0);
  if (groups.length > FEW_SESSIONS) return without(slice, ({ sessionId }) => ids.has(sessionId));
  return groups.reduce((rest, rows) => withoutRecords(rest, rows), slice);
}
