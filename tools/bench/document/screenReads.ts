/*
 * Runs the same rule functions that the screens call and returns their results in plain arrays, so
 * that the reading can be timed without any drawing. Each exported function stands for one screen
 * or a part of one, and the larger ones are put together from the smaller: the day reads balances
 * and slots, the workout reads advice and records. All of them take the state as an argument and
 * keep nothing between calls. The current date and time come in through `now`, so a read does not
 * depend on the clock.
 */
import { addDays, splitLocalDate } from '@/core/dates/localDate';
import { monthStartOf, shiftMonthStart } from '@/core/dates/weeksAndMonths';
import { unreadClientMessages } from '@/model/chat/chatMessages';
import { clientAccountMoves } from '@/model/money/balance/accountMoves';
import { clientBalanceSummary } from '@/model/money/balance/balanceSummary';
import { familyPayerIdOf } from '@/model/money/sharing/familyLinks';
import { computeExerciseProgress, recordBaselineAt } from '@/model/progress/exerciseProgress';
import { collectExercisePerformances } from '@/model/progress/performances';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { coachBusyIntervals } from '@/model/schedule/slots/busyIntervals';
import { daySlots } from '@/model/schedule/slots/daySlots';
import { monthDayStates } from '@/model/schedule/slots/dayStates';
import { daysSinceLastHeldSession, nextClientSession } from '@/model/sessions/nextSessions';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { progressionAdviceMap } from '@/model/workouts/advice/exerciseAdvice';
import { recommendNextSet } from '@/model/workouts/advice/nextSet';
import { previousSetAtIndex, previousSetsForExercise } from '@/model/workouts/history/previousSets';
import { orderedSessionExecutions } from '@/model/workouts/session/executions';
import { performedSets } from '@/model/workouts/session/sessionSets';
import type { Subject } from '../section';

// What the screens ask the rules, without drawing it.

type Now = Pick<Subject, 'today' | 'time'>;

/**
 * The date is passed as both ends of the range, so busy times are gathered for this one day only.
 */
export function readDaySlots(state: AppState, date: string, { today, time }: Now) {
  const busy = coachBusyIntervals(state.sessions, state.coachLeavePeriods, date, date, state.coachEvents);
  return daySlots(date, state.availabilityRules, busy, today, time);
}

/**
 * Busy times are gathered once for the whole month and then shared by its days, instead of once
 * per day.
 */
export function readMonth(state: AppState, { today, time }: Now) {
  const { year, month } = splitLocalDate(today);
  // The last day is found as the day before the next month's start, which needs no table of month
  // lengths. For 14 February 2025 the pair is 1 February and 1 March less one day, so 28 February.
  const [first, last] = [monthStartOf(today), addDays(shiftMonthStart(today, 1), -1)];
  const busy = coachBusyIntervals(state.sessions, state.coachLeavePeriods, first, last, state.coachEvents);
  return monthDayStates(year, month, state.availabilityRules, busy, today, time);
}

/** The day's sessions with their clients' balances and unread messages, and its free times. */
export function readDay(state: AppState, date: string, now: Now) {
  // Asks once per session and not once per client: a client with two sessions on this date has the
  // balance read twice.
  const sessions = sessionsOnDate(state.sessions, date).map((session) => [
    readBalance(state, session.clientId, now),
    unreadClientMessages(state.workoutMessages, session),
  ]);
  return [sessions, readDaySlots(state, date, now)];
}

export function readMoney(state: AppState, clientId: string, now: Now) {
  return [readBalance(state, clientId, now), clientAccountMoves(clientId, state)];
}

/**
 * Makes three reads for every client, two of which are given the full list of sessions, so the
 * work grows with the number of clients.
 */
export function readClientList(state: AppState, now: Now) {
  return state.clients.map((client) => [
    readBalance(state, client.id, now),
    nextClientSession(state.sessions, client.id, now.today),
    daysSinceLastHeldSession(state.sessions, client, now.today),
  ]);
}

/**
 * Takes in all the client's performances, not just the exercises of one workout. The client and
 * the date are laid over a shallow copy of the state, because the collector takes everything in
 * one object.
 */
export function readRecords(state: AppState, clientId: string, { today }: Now) {
  return computeExerciseProgress(collectExercisePerformances({ ...state, clientId, today }));
}

/** For each exercise of the workout: last time's sets, the advice from the history, and the verdict on the last set. */
export function readAdvice(state: AppState, { id: sessionId, clientId }: Session) {
  // The saved order may be missing for a session, in which case undefined is passed on.
  const executions = orderedSessionExecutions(
    state.exerciseExecutions,
    sessionId,
    state.sessionExerciseOrders[sessionId],
  );
  const exerciseIds = executions.map(({ exerciseId }) => exerciseId);
  const verdicts = exerciseIds.map((exerciseId) => {
    const exercise = { sessionId, clientId, exerciseId };
    const done = performedSets(state.workoutSets, sessionId, exerciseId);
    // Undefined when no set of this exercise has been performed yet. The verdict is then undefined
    // too, and the recommendation is not computed.
    const currentSet = done.at(-1);
    // The last set is judged against the ones before it and against the set at the same index last
    // time. With three sets done, the third is the current one, the first two are passed as the
    // exercise's sets, and the count is 3 because it includes the current one.
    const verdict =
      currentSet &&
      recommendNextSet({
        currentSet,
        previousComparableSet: previousSetAtIndex(state, exercise, currentSet.setIndex),
        currentExerciseSets: done.slice(0, -1),
        completedSetsCount: done.length,
        isFreeWorkout: false,
      });
    return [previousSetsForExercise(state, exercise), verdict];
  });
  // The advice from the history is asked once for all the exercises together, while the verdicts
  // above are worked out one exercise at a time.
  return [verdicts, progressionAdviceMap(state, { sessionId, clientId }, exerciseIds)];
}

/** The running workout: the advice, and the records that its sets have to beat. */
export function readWorkout(state: AppState, session: Session, now: Now) {
  // The baseline is taken at the session's own date and time, not at the present moment, so a
  // workout opened later is still compared with what stood when it began.
  const baselines = readRecords(state, session.clientId, now).map((progress) =>
    recordBaselineAt(progress, session.date, session.time),
  );
  return [readAdvice(state, session), baselines];
}

/**
 * The payer is looked up among all clients, because within a family the balance may hang on
 * another client's account.
 */
function readBalance(state: AppState, clientId: string, { today }: Now) {
  return clientBalanceSummary(clientId, today, state, familyPayerIdOf(state.clients, clientId));
}
