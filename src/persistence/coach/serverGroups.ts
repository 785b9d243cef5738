/** The coach's operations that go to the server at once, outside the save. */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { withoutReloadGuard } from '@/core/config/staleBuildGuard';
import type { RestSession } from '@/core/rest/restRequest';
import { callRpcVoid } from '@/core/rest/restRequest';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import type { RecordOf } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import {
  acceptFriendRequestRemote,
  declineFriendRequestRemote,
  listFriendRequests,
} from '@/persistence/friends/friendRequestCalls';
import type { BroadcastGroups } from '@/persistence/services/broadcasts';
import { loadClientChangeLog } from '@/persistence/services/changeLog';
import type { ServerGroups, SessionFacts } from '@/state/dataStore';
import {
  listBodyCompositionAnalyses,
  listBodyMeasurements,
  removeClientBodyCompositionAnalysis,
  removeClientBodyMeasurement,
  setBodyCompositionAnalysesSeenAt,
  setBodyMeasurementsSeenAt,
  updateClientBodyCompositionAnalysis,
  updateClientBodyMeasurement,
} from './bodyCalls';
import {
  confirmBookingRequests,
  listCoachBookingRequests,
  markBookingRequestCountered,
  markBookingRequestsDeclined,
} from './bookingCalls';
import {
  clearClientJoinedMark,
  clearClientLeftMark,
  clearHealthNotesChangedMark,
  listCards,
  loadClientUserIds,
  rpcMergeClients,
  saveClientHealthNotes,
} from './cardCalls';
import { deleteWorkoutSetRow, listClientFacts } from './clientFactCalls';
import { createClientWorkoutsGroup, listAllClientWorkouts } from './clientWorkoutCalls';
import {
  deleteBodyCompositionGoalRow,
  deleteExerciseGoalRow,
  listBodyCompositionGoals,
  listExerciseGoals,
  upsertBodyCompositionGoalRow,
  upsertExerciseGoalRow,
} from './goalCalls';
import {
  insertWorkoutMessage,
  listSessionWorkoutMessages,
  listWorkoutMessages,
  setWorkoutMessagesReadAt,
} from './messageCalls';
import {
  listCoachPackagePurchases,
  listCoachPaymentClaims,
  listCoachProgramPurchases,
  rpcConfirmPackagePurchase,
  rpcConfirmPaymentClaim,
  rpcRefundProgramPurchase,
  rpcRejectPackagePurchase,
  rpcRejectPaymentClaim,
} from './moneyCalls';
import { type OwnWork, otherDevicesCalls } from './otherDevicesCalls';
import type { Part, PolledSlice, WithRestored } from './restoredRecords';
import type { Loader, ReadSession, RowSource } from './tableReads';

/** What has to be done in step with the save. */
interface SaveShortcuts extends OwnWork {
  /**
   * Builds the groups of operations that the coach's store sends to the server without waiting for
   * the save. Calls read the session from `auth` when they run, many of them through `signed`.
   * Polled lists prepare a merge before asking and lay it over the answer, so that undelivered
   * backup records stay visible. Where an operation creates a record that the save also looks
   * after, or needs one on the server first, it goes through `shortcuts`. The broadcast code is
   * loaded on first use and then kept.
   */
  pushFacts(facts: SessionFacts, document?: SessionFacts): Promise<void>;
  pushSession(session: Session): Promise<void>;
  /** The save must know: the coach may take the record back before any save has seen it. */
  stored(collection: 'clients' | 'sessions' | 'payments', id: string): void;
  /** Called before a list is asked for. Lays a backup's records over the answer, which knows nothing of them. */
  awaitingRestore<Slice extends PolledSlice>(slice: Slice, asked?: Part<Slice>): WithRestored<Slice>;
}

/**
 * The coach id is fixed for the life of the result, so another coach needs new groups, whereas the
 * session is looked up anew through `auth`. Four members are left out of the return type, and the
 * caller has to supply them to have a full `ServerGroups`.
 */
export function createServerGroups(
  auth: AuthSessionRef,
  coachId: string,
  storage: KeyValueStorage,
  shortcuts: SaveShortcuts,
  rowSource: RowSource,
): Omit<ServerGroups, 'resetAll' | 'isReplaced' | 'isOutdated' | 'deleteAccount'> {
  /** Gives a call the session of the moment as its last argument. */
  const signed =
    <Args extends unknown[], R>(call: (...args: [...Args, RestSession]) => R) =>
    (...args: Args) =>
      call(...args, auth.current);
  // Stays undefined until a load has succeeded. A failed load assigns nothing, so the next
  // broadcast tries again.
  let loadedBroadcasts: BroadcastGroups | undefined;
  /**
   * What is said to many clients needs a connection anyway: its code comes when there is something to say. It is kept,
   * because a page that is being closed gets no code any more, not even what it has.
   */
  const broadcasts = async () => {
    // The groups get `auth` itself and not `auth.current`: they are kept for later calls, and a
    // session taken now could be out of date by then.
    loadedBroadcasts ??= (
      await withoutReloadGuard(() => import('@/persistence/services/broadcasts'))
    ).createBroadcastGroups(auth, coachId);
    return loadedBroadcasts;
  };
  // Copies the session of the moment and adds the row source, through which `selectCoachRows` can
  // get a plain list with fewer bytes. It is a function because a copy made once would keep an old
  // session. Calls that pass `auth.current` directly offer no row source.
  const pollSession = (): ReadSession => ({ ...auth.current, rowSource });
  // Makes the `listAll` of a group. The slice name picks the collection whose restored records are
  // laid over the answer, so it must belong to the same records as the loader; the types hold the
  // two together.
  const listed = <Slice extends PolledSlice>(slice: Slice, list: Loader<RecordOf<Slice>>) => ({
    async listAll() {
      // Must stand before the request. Suppose a backup brought record X: the server reads its
      // list without X, and the save delivers X while the answer is under way. Asked only
      // afterwards, X would no longer count as unsaved, and the list would lose it until the next
      // poll.
      const withRestored = shortcuts.awaitingRestore(slice);
      return withRestored(await list(coachId, pollSession()));
    },
  });

  // The answer covers one session, so the merges are narrowed to that session too. If a backup
  // left ten sets undelivered and three belong to this session, those three may be laid over the
  // answer; without the narrowing the other seven would appear among this session's sets.
  async function clientFactsOf(sessionId: string): Promise<SessionFacts> {
    const withRestoredSets = shortcuts.awaitingRestore('workoutSets', (all) => setRowsOfSession(all, sessionId));
    const withRestoredExecutions = shortcuts.awaitingRestore('exerciseExecutions', (all) =>
      executionsOfSession(all, sessionId),
    );
    // One call brings both kinds of facts, so both merges have to be prepared above it, not just
    // the first.
    const { workoutSets, exerciseExecutions } = await listClientFacts(coachId, sessionId, auth.current);
    return {
      workoutSets: withRestoredSets(workoutSets),
      exerciseExecutions: withRestoredExecutions(exerciseExecutions),
    };
  }

  return {
    // The loader is awaited inside each call, so building the groups does not fetch the broadcast
    // code.
    notifyClients: async (digests) => (await broadcasts()).notifyClients(digests),
    notifyFreedSlots: async (slots) => (await broadcasts()).notifyFreedSlots(slots),
    announcements: { send: async (...args) => (await broadcasts()).announcements.send(...args) },
    polls: {
      send: async (...args) => (await broadcasts()).polls.send(...args),
      // Listing polls needs the broadcast code as well, so this too may be the call that loads it.
      list: async () => (await broadcasts()).polls.list(),
    },
    bookings: {
      ...listed('bookingRequests', listCoachBookingRequests),
      async confirm(bookings, resolvedAt) {
        await confirmBookingRequests(bookings, resolvedAt, coachId, auth.current);
        // Reached only when the confirmation has succeeded. A failure throws on the line above,
        // and the save is not told of sessions that the server may not have.
        for (const { session } of bookings) shortcuts.stored('sessions', session.id);
      },
      decline: signed(markBookingRequestsDeclined),
      counter: signed(markBookingRequestCountered),
    },
    paymentClaims: {
      ...listed('paymentClaims', listCoachPaymentClaims),
      async confirm(claimId, contractId) {
        const payment = await rpcConfirmPaymentClaim(claimId, contractId, auth.current);
        // The payment's id is known only from the server's answer, which is why this call is
        // written out and not made with `signed`.
        shortcuts.stored('payments', payment.id);
        return payment;
      },
      reject: signed(rpcRejectPaymentClaim),
    },
    packagePurchases: {
      ...listed('packagePurchases', listCoachPackagePurchases),
      confirm: signed(rpcConfirmPackagePurchase),
      reject: signed(rpcRejectPackagePurchase),
    },
    programPurchases: {
      ...listed('programPurchases', listCoachProgramPurchases),
      refund: signed(rpcRefundProgramPurchase),
    },
    friendRequests: {
      ...listed('friendRequests', listFriendRequests),
      async accept(requestId) {
        const clientId = await acceptFriendRequestRemote(requestId, auth.current);
        // The answer may carry no client id. Then there is no card to report to the save, and the
        // caller gets the empty result as it is.
        if (clientId) shortcuts.stored('clients', clientId);
        return clientId;
      },
      decline: signed(declineFriendRequestRemote),
    },
    workoutMessages: {
      ...listed('workoutMessages', listWorkoutMessages),
      async send(message, session) {
        // The message's row points to its session, which may so far exist on this device alone. So
        // the session goes first, and if that push fails, the message is not sent.
        await shortcuts.pushSession(session);
        await insertWorkoutMessage(message, coachId, auth.current);
      },
      markRead: signed(setWorkoutMessagesReadAt),
      listForSession: signed(listSessionWorkoutMessages),
    },
    clientHealth: { save: signed(saveClientHealthNotes), acknowledge: signed(clearHealthNotesChangedMark) },
    clientMerge: {
      // `signed` puts the session last, but here `switches` comes after it, so the arguments are
      // placed by hand.
      merge: (keepId, mergeId, switches) => rpcMergeClients(keepId, mergeId, auth.current, switches),
      // Only the keys of the loaded map are used. Each call loads it anew, so the set shows the
      // state at that time and does not follow later changes.
      accountClientIds: async () => new Set((await loadClientUserIds(auth, coachId)).keys()),
    },
    clientJoined: {
      // Cards are polled without `listed`, so no restored records are laid over this answer.
      listAll: () => listCards(coachId, pollSession()),
      acknowledge: signed(clearClientJoinedMark),
      acknowledgeLeft: signed(clearClientLeftMark),
    },
    bodyCompositionGoals: {
      ...listed('bodyCompositionGoals', listBodyCompositionGoals),
      // The coach id stands between the goal and the session. The caller does not supply it, so
      // `signed` alone would not do.
      save: (goal) => upsertBodyCompositionGoalRow(goal, coachId, auth.current),
      remove: signed(deleteBodyCompositionGoalRow),
    },
    exerciseGoals: {
      ...listed('exerciseGoals', listExerciseGoals),
      save: (goal) => upsertExerciseGoalRow(goal, coachId, auth.current),
      remove: signed(deleteExerciseGoalRow),
    },
    workoutSets: {
      removeClientSet: signed(deleteWorkoutSetRow),
      listClientFacts: clientFactsOf,
      ...otherDevicesCalls(auth, coachId, shortcuts),
      pushCoachFacts: shortcuts.pushFacts,
    },
    bodyComposition: {
      ...listed('bodyCompositionAnalyses', listBodyCompositionAnalyses),
      updateClientAnalysis: signed(updateClientBodyCompositionAnalysis),
      removeClientAnalysis: signed(removeClientBodyCompositionAnalysis),
      markSeen: signed(setBodyCompositionAnalysesSeenAt),
    },
    bodyMeasurements: {
      ...listed('bodyMeasurements', listBodyMeasurements),
      updateClientMeasurement: signed(updateClientBodyMeasurement),
      removeClientMeasurement: signed(removeClientBodyMeasurement),
      markSeen: signed(setBodyMeasurementsSeenAt),
    },
    partner: { auth, storage },
    usage: { bump: (day, counts) => callRpcVoid('usage_bump', { p_day: day, p_counts: counts }, auth.current) },
    changeLog: { listForClient: (clientId, beforeId) => loadClientChangeLog(clientId, beforeId, auth.current) },
    clientWorkouts: { ...listed('clientOwnWorkouts', listAllClientWorkouts), ...createClientWorkoutsGroup(auth) },
  };
}
