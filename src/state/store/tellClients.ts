import { sameValue } from '@/core/fields';
import { buildClientDigests } from '@/model/notices/clientDigests';
import { findFreedSlots } from '@/model/notices/freedSlots';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { changedSpan } from '@/model/slices/changedSpan';
import { updateEach } from '@/model/slices/listEdits';
import { byId, groupBy } from '@/model/slices/sliceIndex';
import type { DataStore } from '@/state/dataStore';

/** What the coach has changed between two versions of the document. */
export interface UntoldChanges {
  readonly before: AppState;
  readonly after: AppState;
  readonly today: LocalDate;
}

/** They differ by what the coach did on an earlier page, which was closed before it could save that and tell of it. */
export interface RestoredSessions {
  readonly known: readonly Session[];
  readonly loaded: readonly Session[];
}

/** What a client must hear of soon. The rest, plans and rules, is written in many steps, and he shall not read of each. */
export function isPressing(told: AppState, now: AppState): boolean {
  const slices = ['bookingRequests', 'workoutMessages', 'payments', 'activeContracts'] as const;
  return isRescheduled(told.sessions, now.sessions) || slices.some((slice) => !sameValue(told[slice], now[slice]));
}

/** A session also names its plan, which the coach may choose anew several times. */
function isRescheduled(before: readonly Session[], after: readonly Session[]): boolean {
  const { start, beforeEnd, afterEnd } = changedSpan(before, after);
  const slotOf = ({ id, clientId, date, time, status }: Session) => [id, clientId, date, time, status];
  return !sameValue(before.slice(start, beforeEnd).map(slotOf), after.slice(start, afterEnd).map(slotOf));
}

/**
 * Each restored session as the client knows it is compared with what has become of it by now: its edit may have given
 * way to another device's. The first of the changes tells of it. In the others, which may hold it too, it stands still.
 */
export function withRestored(
  changes: readonly UntoldChanges[],
  { known, loaded }: RestoredSessions,
  { sessions: now }: AppState,
): UntoldChanges[] {
  const isRestored = ({ id }: Session) => byId(known).get(id) !== byId(loaded).get(id);
  const showing = (state: AppState, sessions: readonly Session[]): AppState => ({
    ...state,
    sessions: [...state.sessions.filter((session) => !isRestored(session)), ...sessions.filter(isRestored)],
  });
  return changes.map((change, at) => ({
    ...change,
    before: showing(change.before, at === 0 ? known : now),
    after: showing(change.after, now),
  }));
}

/** Puts the changes into words and sends them. */
export function tellClients(
  untold: readonly UntoldChanges[],
  now: AppState,
  { notifyClients, notifyFreedSlots }: DataStore,
): void {
  const changes = untold.map((change, at) => {
    const later = [...untold.slice(at + 1).map(({ before }) => before), now];
    return {
      ...change,
      after: later.reduce((after, version) => withKept(change.before, after, version), change.after),
    };
  });
  const digests = changes.flatMap(({ before, after, today }) => buildClientDigests(before, after, today));
  const merged = [...groupBy(digests, ({ clientId }) => clientId)].map(([clientId, own]) => ({
    clientId,
    lines: own.flatMap(({ lines }) => lines),
  }));
  const slots = changes.flatMap(({ before, after, today }) => {
    // Somebody may have been given the time since.
    const freeNow = findFreedSlots(before, now, today);
    return findFreedSlots(before, after, today).filter((slot) => freeNow.some((other) => sameValue(other, slot)));
  });
  // A notice that may have arrived is not sent again: none is better than two.
  if (merged.length > 0) notifyClients?.(merged).catch(() => {});
  if (slots.length > 0) notifyFreedSlots?.(slots).catch(() => {});
}

/**
 * The server keeps a deleted session in which somebody has worked meanwhile, and a load brings it back. It was never
 * cancelled, and counts as it stands there: with its plan, and with the client's wish to cancel it still open.
 */
function withKept(before: AppState, after: AppState, later: AppState): AppState {
  const isKept = (id: string | null) =>
    id !== null && !byId(after.sessions).has(id) && byId(before.sessions).has(id) && byId(later.sessions).has(id);
  const kept = later.sessions.filter(({ id }) => isKept(id));
  if (kept.length === 0) return after;
  const orders = Object.entries(later.sessionExerciseOrders).filter(([id]) => isKept(id));
  return {
    ...after,
    sessions: after.sessions.concat(kept),
    sessionExerciseOrders: { ...after.sessionExerciseOrders, ...Object.fromEntries(orders) },
    sessionExerciseOverrides: after.sessionExerciseOverrides.concat(
      later.sessionExerciseOverrides.filter(({ sessionId }) => isKept(sessionId)),
    ),
    bookingRequests: updateEach(after.bookingRequests, (request) =>
      isKept(request.targetSessionId) ? (byId(later.bookingRequests).get(request.id) ?? request) : request,
    ),
  };
}

/** The server has cancelled their sessions, so no change of the coach's tells of the hours. */
export function offerHoursOfLeavers(state: AppState, today: LocalDate, { notifyFreedSlots }: Partial<DataStore>): void {
  const leavers = new Set(state.clients.flatMap(({ id, clientLeftAt }) => (clientLeftAt ? id : [])));
  const sessions = state.sessions.map((session) =>
    session.status === 'cancelled' && leavers.has(session.clientId)
      ? { ...session, status: 'planned' as const }
      : session,
  );
  const slots = findFreedSlots({ sessions }, state, today);
  if (slots.length > 0) notifyFreedSlots?.(slots).catch(() => {});
}
