/*
 * Prepares the one document state that the sample actions are built from and applied to. It adds
 * rare records to the loaded document, opens the first coming workout and logs a set in it through
 * a throwaway store. The result gives both that state and the records themselves, so a sample can
 * name them without searching.
 */
import { nowInstant } from '@/core/dates/instant';
import { createId } from '@/core/ids/createId';
import { heldSessionsNewestFirst } from '@/model/sessions/heldSessions';
import {
  aClient,
  aContract,
  aFriendRequest,
  aGrant,
  aMeasurement,
  anAnalysis,
  aProgramPurchase,
  aRewardRule,
  aService,
  aVariant,
} from '@/model/testing/samples';
import type { Subject } from '../../section';
import { benchStore, comingSessions, found, nextSetOf, openingActions } from '../benchStore';

export type Stage = ReturnType<typeof createStage>;

/** The full document during a workout, with one of each rare record, so that every action finds something to change. */
export function createStage(subject: Subject) {
  const { today } = subject;
  const loaded = subject.document();
  // Two clients with a running package and a coming session are required. The first one's workout
  // is opened below; the second one's stays as planned.
  const [live, planned] = [found(comingSessions(loaded, today)[0]), found(comingSessions(loaded, today)[1])];
  const { clientId } = live;
  const now = nowInstant();
  const rare = {
    idleClient: aClient({
      id: createId('c'),
      status: 'archived',
      clientJoinedAt: now,
      healthNotesClientChangedAt: now,
    }),
    friend: aFriendRequest({ status: 'pending', clientId: null, resolvedAt: null }),
    pendingContract: aContract({ id: createId('ac'), clientId, status: 'pending' }),
    freeContract: aContract({ id: createId('ac'), clientId, status: 'completed', priceSnapshot: 0 }),
    unusedService: aService(),
    unusedVariant: aVariant(),
    rule: aRewardRule(),
    grant: aGrant({ clientId }),
    programPurchase: aProgramPurchase({ clientId }),
    analysis: anAnalysis({ clientId, addedBy: 'client' }),
    measurement: aMeasurement({ clientId, addedBy: 'client' }),
    override: { sessionId: live.id, programExerciseId: 'pe1', sets: 5 },
  };

  // Some lists are extended, while others, such as friend requests and reward rules, are replaced
  // and hold just the one record.
  const { getState, dispatch } = benchStore({
    ...loaded,
    clients: [...loaded.clients, rare.idleClient],
    friendRequests: [rare.friend],
    activeContracts: [...loaded.activeContracts, rare.pendingContract, rare.freeContract],
    services: [...loaded.services, rare.unusedService],
    serviceVariants: [...loaded.serviceVariants, rare.unusedVariant],
    rewardRules: [rare.rule],
    rewardGrants: [rare.grant],
    programPurchases: [rare.programPurchase],
    bodyCompositionAnalyses: [...loaded.bodyCompositionAnalyses, rare.analysis],
    bodyMeasurements: [...loaded.bodyMeasurements, rare.measurement],
    sessionExerciseOverrides: [rare.override],
    clientPolicyOverrides: [{ clientId, overriddenAt: now, cancellationWindowHours: 6 }],
  });
  dispatch(...openingActions(getState(), live));
  // Must follow the opening, because the next set is worked out from the session's first exercise.
  dispatch({ type: 'ADD_WORKOUT_SET', payload: nextSetOf(getState(), live.id) });

  const state = getState();
  // Index 20 is the twenty-first newest held session, so the client needs at least 21 with status
  // `done`.
  const held = found(heldSessionsNewestFirst(state.sessions, clientId).filter(({ status }) => status === 'done')[20]);
  return { ...rare, state, today, now, clientId, live, planned, held };
}

/** A list as a poll brings it: all of it new objects, and one record more. */
export function polled<T>(list: readonly T[], news: T): T[] {
  // Cloning matters because a merge can't then recognise unchanged records by identity and has to
  // compare their content.
  return structuredClone([...list, news]);
}
