/*
 * Puts sessions in order of time, and merges them with the workouts clients did on their own into
 * one history. The merged list is sorted once, newest first, and then split at the present moment,
 * with the coming part turned round.
 */
import { toLocalDateString } from '@/core/dates/localDate';
import { toLocalTimeString } from '@/core/dates/timeOfDay';
import { OWN_WORKOUT_TIME } from '@/model/progress/performances';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Session } from '@/model/records/session';
import { memoized } from '@/model/slices/memoized';
import { byId } from '@/model/slices/sliceIndex';
import { heldSessionsNewestFirst } from './heldSessions';
import { compareByDateTime, type Moment } from './sessionOrder';
import { isHeldStatus } from './sessionStatus';

type HistoryItem =
  { readonly kind: 'session'; readonly session: Session } | { readonly kind: 'own'; readonly workout: ClientWorkout };

/**
 * `toSorted` makes a new list, so the slice keeps its own order.
 */
export const sessionsNewestFirst = memoized((sessions: readonly Session[]): readonly Session[] =>
  sessions.toSorted((a, b) => compareByDateTime(b, a)),
);

/** The held sessions of this session's client, oldest first. */
export function clientHeldSessionsInOrder(sessions: readonly Session[], sessionId: string): Session[] {
  // An id that is not in the slice gives an empty list. `toReversed` copies, because the held list
  // is memoized and reversing it in place would spoil it for other callers.
  const session = byId(sessions).get(sessionId);
  return session ? heldSessionsNewestFirst(sessions, session.clientId).toReversed() : [];
}

/**
 * What is past, newest first; then what is to come, soonest first. Past is also an own workout of today, and a session
 * that was held before its hour.
 */
export function mergedHistoryOrder(
  sessions: readonly Session[],
  ownWorkouts: readonly ClientWorkout[],
  now: Date,
): HistoryItem[] {
  // Text in the same form as a session's own date and time, so that `compareByDateTime` can take
  // it as a moment.
  const present = { date: toLocalDateString(now), time: toLocalTimeString(now) };
  const isPast = (item: HistoryItem) =>
    item.kind === 'own'
      ? item.workout.date <= present.date
      : isHeldStatus(item.session.status) || compareByDateTime(item.session, present) <= 0;
  const items = [
    ...sessions.map((session): HistoryItem => ({ kind: 'session', session })),
    ...ownWorkouts.map((workout): HistoryItem => ({ kind: 'own', workout })),
  ].sort((a, b) => compareByDateTime(momentOf(b), momentOf(a)));
  // With now at noon on 5 March, planned sessions of 3, 4, 6 and 8 March are sorted as 8, 6, 4, 3
  // and come out as 4, 3, 6, 8. `reverse` works in place, but on the fresh list from `filter`.
  return [...items.filter(isPast), ...items.filter((item) => !isPast(item)).reverse()];
}

/**
 * An own workout is placed by its date alone, so a fixed time stands in for its hour.
 */
function momentOf(item: HistoryItem): Moment {
  return item.kind === 'own' ? { date: item.workout.date, time: OWN_WORKOUT_TIME } : item.session;
}
