/*
 * Applies everything that happens to a session: adding, changing, deleting, running it live and
 * chatting in it. A change reaches well beyond the session list: the client's card balance moves
 * by the units that the session counts for, contract events are settled on the contracts, and
 * booking requests and the live workout are brought in line. The charge arrives with the action,
 * already prepared, and settle replays it against the current lists. All results are computed from
 * the state before the action, so the handlers combine them in one object.
 */
import { patched } from '@/core/fields';
import { mergeWorkoutChatMessages } from '@/model/chat/chatMessages';
import { hasNetDeduction } from '@/model/money/contracts/deductedUnits';
import { unitsOnCard } from '@/model/money/packages/cardBalance';
import type { ById, SessionCharge } from '@/model/records/action';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { ContractEvent } from '@/model/records/contract';
import type { WorkoutMessage } from '@/model/records/message';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session, SessionStatus } from '@/model/records/session';
import type { Instant } from '@/model/records/values';
import { withCancellationsGranted, withMoveGranted, withoutConsentTo } from '@/model/schedule/booking/requestStatus';
import { isSameTime } from '@/model/sessions/sessionOrder';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { amendById, appended, findById, replaceById, replacedAndAppended, updateEach } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import type { ContractLists } from './contractLedger';
import { adjustContractSessionsLeft, applyContractEventToLists } from './contractLedger';
import { type Changes, type Effects, UNCHANGED } from './effect';
import { removeSessions } from './sessionRemoval';

interface SeriesCharge {
  readonly contractReversals?: readonly ContractEvent[];
  readonly contractDeductions?: readonly ContractEvent[];
}

const ENDS_LIVE_WORKOUT: readonly SessionStatus[] = ['done', 'solo', 'cancelled'];

export const sessionEffects = {
  // New sessions stand first in the list. With duplicateDeduction set the client's card is left
  // alone, but the contract events of the charge are still settled.
  ADD_SESSION: (state, session: Session, charge: SessionCharge) => ({
    sessions: [session].concat(state.sessions),
    clients: charge.duplicateDeduction ? state.clients : countSession(state.clients, session),
    ...settle(state, asSeries(charge)),
  }),

  // The reversal gives the same order as adding them one by one: a and b added before s give b, a,
  // s. No contract events are settled here; only the client cards are counted.
  ADD_SESSIONS: (state, sessions: readonly Session[]) =>
    sessions.length === 0
      ? UNCHANGED
      : {
          sessions: sessions.toReversed().concat(state.sessions),
          clients: sessions.reduce(countSession, state.clients),
        },

  UPDATE_SESSION: (state, session: Session, charge: SessionCharge) => {
    const stored = findById(state.sessions, session.id);
    // Deleted meanwhile: nobody is charged for a session that is not there.
    if (!stored) return UNCHANGED;
    // The live workout ends only when the changed session is the live one. A live session saved
    // again with another status, such as planned, stays live.
    const endsLiveWorkout = state.activeWorkoutSessionId === session.id && ENDS_LIVE_WORKOUT.includes(session.status);
    // True when a session counted as held goes back to a status that is not. Its manually finished
    // exercises are then opened again.
    const isTakenBack = isHeldStatus(stored.status) && !isHeldStatus(session.status);
    return {
      sessions: replaceById(state.sessions, session),
      exerciseExecutions: isTakenBack ? withOpenExercises(state, session.id) : state.exerciseExecutions,
      clients: recountSession(state.clients, stored, session, charge),
      ...settle(state, asSeries(charge)),
      activeWorkoutSessionId: endsLiveWorkout ? null : state.activeWorkoutSessionId,
      bookingRequests: requestsAfterChange(state.bookingRequests, stored, session),
    };
  },

  DELETE_SESSION: (state, { id }: ById, charge: SessionCharge) => deleteSessions(state, [id], asSeries(charge)),

  DELETE_RECURRING_SESSIONS: (state, { ids }: { ids: readonly string[] }, charge: SeriesCharge) =>
    deleteSessions(state, ids, charge),

  // Only a planned session can go live, so a late start for a finished or deleted one is ignored.
  SET_ACTIVE_WORKOUT_SESSION: ({ sessions }, { sessionId }: { sessionId: string }) =>
    findById(sessions, sessionId)?.status === 'planned' ? { activeWorkoutSessionId: sessionId } : UNCHANGED,

  CLEAR_ACTIVE_WORKOUT_SESSION: () => ({ activeWorkoutSessionId: null }),

  // A message needs its session to exist, and an id that is already stored is not added again.
  ADD_WORKOUT_MESSAGE: ({ sessions, workoutMessages }, message: WorkoutMessage) =>
    findById(sessions, message.sessionId) && !findById(workoutMessages, message.id)
      ? { workoutMessages: appended(workoutMessages, [message]) }
      : UNCHANGED,

  // Messages that already have a readAt keep it, so the first reading time stands.
  MARK_WORKOUT_MESSAGES_READ: ({ workoutMessages }, { ids, readAt }: { ids: readonly string[]; readAt: Instant }) => {
    const read = new Set(ids);
    return {
      workoutMessages: updateEach(workoutMessages, (message) =>
        read.has(message.id) && !message.readAt ? { ...message, readAt } : message,
      ),
    };
  },

  MERGE_WORKOUT_MESSAGES: ({ workoutMessages, sessions }, incoming: readonly WorkoutMessage[]) => ({
    workoutMessages: mergeWorkoutChatMessages(workoutMessages, incoming, byId(sessions)),
  }),
} satisfies Effects;

/** The end of a workout has finished its exercises. What is still to do of them is offered again, as after any load. */
function withOpenExercises({ exerciseExecutions }: AppState, sessionId: string) {
  // Rows without the manual mark are left out, so only those that really change are replaced.
  const finished = executionsOfSession(exerciseExecutions, sessionId).filter((row) => row.completedManually);
  return replacedAndAppended(
    exerciseExecutions,
    finished.map((row) => [row, patched(row, { completedManually: undefined })]),
    [],
  );
}

function requestsAfterChange(requests: readonly BookingRequest[], stored: Session, session: Session) {
  // When the session passes to another client, consent tied to it is withdrawn first, and the
  // steps below work on that result.
  const inForce = stored.clientId === session.clientId ? requests : withoutConsentTo(requests, session.id);
  // Cancellation is looked at before the time: a session cancelled and moved in one change counts
  // as cancelled, not as a granted move.
  if (session.status === 'cancelled') return withCancellationsGranted(inForce, new Set([session.id]));
  return isSameTime(stored, session) ? inForce : withMoveGranted(inForce, session);
}

function deleteSessions(state: AppState, ids: readonly string[], charge: SeriesCharge): Changes {
  const doomed = new Set(ids);
  // The records are read from the state, not taken from the ids, so an unknown id gives no units
  // back and a repeated id gives them back once.
  const sessions = state.sessions.filter((session) => doomed.has(session.id));
  return {
    ...removeSessions(state, doomed),
    clients: sessions.reduce(uncountSession, state.clients),
    ...settle(state, charge),
  };
}

/**
 * Brings the charge of one session into the list form that settle takes. The session's own
 * deduction stands before the partner's, and settle applies them in that order.
 */
function asSeries({ contractReversal, contractDeduction, partnerDeduction }: SessionCharge): SeriesCharge {
  return {
    contractReversals: contractReversal ? [contractReversal] : [],
    contractDeductions: [contractDeduction, partnerDeduction].filter((event) => event !== undefined),
  };
}

/** Reversals come first: the deduction that follows may need the unit that they give back. */
function settle(state: AppState, { contractReversals = [], contractDeductions = [] }: SeriesCharge): ContractLists {
  let lists: ContractLists = { activeContracts: state.activeContracts, contractEvents: state.contractEvents };
  const reversed = new Set<string>();
  for (const reversal of contractReversals) {
    // A reversal tied to a session is skipped when that session has no net deduction left, or a
    // repeated one would give the unit back twice. The check reads the lists as changed so far, so
    // earlier reversals of the same run count too. A reversal without a sessionId is applied
    // without this check.
    if (reversal.sessionId !== undefined && !hasNetDeduction(lists.contractEvents, reversal.sessionId)) continue;
    lists = applyContractEventToLists(lists, reversal);
    reversed.add(reversal.contractId);
  }
  for (const deduction of contractDeductions) {
    // A deduction takes over when a reversal on the same contract was really applied in this run;
    // a skipped reversal does not open that way. Other deductions go through the ordinary path
    // with its before and after comparison.
    const takesOver = reversed.has(deduction.contractId);
    lists = takesOver
      ? deductWhateverTheStatus(lists, deduction)
      : applyContractEventToLists(lists, deduction, (before, after) => after !== before);
  }
  return lists;
}

/** The partner's session takes over the charge of a pair slot, also on a package that has been paused or closed since. */
function deductWhateverTheStatus(lists: ContractLists, deduction: ContractEvent): ContractLists {
  const { contractId } = deduction;
  const status = findById(lists.activeContracts, contractId)?.status;
  if (!status) return lists;
  // The contract is made active just for the charge, then gets its former status back. A paused
  // one goes paused, active, charged, paused, and ends paused whatever status the charge itself
  // left on it. A contract that is not found leaves the lists as they were.
  const opened = { ...lists, activeContracts: amendById(lists.activeContracts, contractId, { status: 'active' }) };
  const charged = applyContractEventToLists(opened, deduction);
  return { ...charged, activeContracts: amendById(charged.activeContracts, contractId, { status }) };
}

function countSession(clients: readonly Client[], session: Session): readonly Client[] {
  return adjustContractSessionsLeft(clients, session.clientId, -unitsOnCard(session));
}

function uncountSession(clients: readonly Client[], session: Session): readonly Client[] {
  return adjustContractSessionsLeft(clients, session.clientId, unitsOnCard(session));
}

function recountSession(
  clients: readonly Client[],
  stored: Session,
  session: Session,
  charge: SessionCharge,
): readonly Client[] {
  // With a new client the old one gets the stored units back and the new one pays for the changed
  // session, since a single difference could not serve two cards.
  if (stored.clientId !== session.clientId) return countSession(uncountSession(clients, stored), session);
  if (charge.duplicateDeduction) return clients;
  // Only the difference is booked: a session that counted 1 unit and now counts 0 gives 1 back,
  // and one that goes from 1 to 2 takes 1 more.
  return adjustContractSessionsLeft(clients, session.clientId, unitsOnCard(stored) - unitsOnCard(session));
}
