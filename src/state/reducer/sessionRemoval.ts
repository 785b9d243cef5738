/*
 * Takes a set of sessions out of the state together with what hangs on them: exercise rows, sets,
 * orders, overrides and messages. Booking requests are not deleted but passed on with the
 * cancellations granted, and the live workout is cleared if it was among the sessions. Client
 * balances and contracts are absent from the result, so a caller that owes units back must add
 * them itself.
 */
import { compareText } from '@/core/text/compareText';
import type { AppState } from '@/model/records/appState';
import { withCancellationsGranted } from '@/model/schedule/booking/requestStatus';
import { without, withoutKeys, withoutRecords } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import type { Changes } from './effect';

/** Removes sessions with their workouts and chats. Packages and balances are the caller's business. */
export function removeSessions(state: AppState, ids: ReadonlySet<string>): Changes {
  const isTheirs = (record: { readonly sessionId: string }) => ids.has(record.sessionId);
  // Their rows come from the indexes, and the oldest session's stand first in the lists.
  const dateOf = (id: string) => byId(state.sessions).get(id)?.date ?? '';
  // The set is copied into an array before sorting, so the caller's ids are not touched.
  const oldestFirst = [...ids].sort((a, b) => compareText(dateOf(a), dateOf(b)));
  // Gathers the rows of all the sessions first, then removes them in one pass over the slice.
  const withoutRows = <T>(slice: readonly T[], rowsOf: (slice: readonly T[], sessionId: string) => readonly T[]) =>
    withoutRecords(
      slice,
      oldestFirst.flatMap((id) => rowsOf(slice, id)),
    );
  const live = state.activeWorkoutSessionId;

  return {
    sessions: without(state.sessions, (session) => ids.has(session.id)),
    exerciseExecutions: withoutRows(state.exerciseExecutions, executionsOfSession),
    workoutSets: withoutRows(state.workoutSets, setRowsOfSession),
    sessionExerciseOrders: withoutKeys(state.sessionExerciseOrders, [...ids]),
    sessionExerciseOverrides: without(state.sessionExerciseOverrides, isTheirs),
    workoutMessages: without(state.workoutMessages, isTheirs),
    bookingRequests: withCancellationsGranted(state.bookingRequests, ids),
    activeWorkoutSessionId: live !== null && ids.has(live) ? null : live,
  };
}
