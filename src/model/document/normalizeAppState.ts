/*
 * Builds the state slice by slice: lists of records go through the repairs of `normalizeRecords`,
 * slices with a normalizer of their own go through `repaired`, and others are only brought to a
 * list or a map. Contracts, contract events and sessions are prepared first, because the
 * attribution of sessions needs all three and the active workout is looked up in its result. The
 * assembled state passes through `legacyBalanceContracts` last.
 */
import { isRecord } from '@/core/narrow';
import { normalizeBodyGoals } from '@/model/goals/bodyGoals';
import { normalizeExerciseGoals } from '@/model/goals/exerciseGoals';
import { normalizeMonthGoals } from '@/model/goals/monthGoals';
import { attributeSessionsToDeductedContracts, legacyBalanceContracts } from '@/model/money/contracts/loadRepairs';
import { normalizeFamilyLinks } from '@/model/money/sharing/familyLinks';
import type { AppState } from '@/model/records/appState';
import { normalizePolicyClauses } from '@/model/regulation/clauseCodes';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { normalizeRewardGrants, normalizeRewardRules } from '@/model/rewards/rewardRecords';
import { updateEach } from '@/model/slices/listEdits';
import { normalizeCoachWorkoutMemory, normalizeCoachWorkouts } from '@/model/workouts/coach/normalizeCoachWorkouts';
import { normalizeExerciseSetups } from '@/model/workouts/exerciseSetups';
import { createEmptyAppState } from './emptyState';
import {
  normalizeClient,
  normalizeContract,
  normalizeExecution,
  normalizeExercise,
  normalizeProgram,
  normalizeRecommendationEvent,
  normalizeService,
  normalizeSession,
  normalizeSet,
  normalizeVariant,
  repaired,
} from './normalizeRecords';
import type { StoredDocument } from './storedDocument';
import { asList } from './storedDocument';

/**
 * Makes a valid document of whatever the server, the device or a backup file gave. A second run changes nothing, and
 * a record that needed no repair keeps its identity: the save tells by identity what it has to look at.
 *
 * Fails only on damaged own workouts of the coach, with a message for him.
 */
export function normalizeAppState(document: StoredDocument): AppState {
  // A document may lack this slice, so `asList` comes before the repair. The repaired list is used
  // twice, for the attribution of sessions and in the state itself, so both work with the same
  // contracts.
  const activeContracts = updateEach(asList(document.activeContracts), normalizeContract);
  const contractEvents = asList(document.contractEvents);
  // Sessions are repaired one by one before they are attributed, so the attribution does not meet
  // raw records. The list it returns is the one that goes into the state.
  const sessions = attributeSessionsToDeductedContracts(
    updateEach(asList(document.sessions), normalizeSession),
    contractEvents,
    activeContracts,
  );
  // If the document names no active workout, this can still match a session that has no id, as
  // undefined equals undefined. That is why the id is tested again below. A session that is found
  // but no longer planned, such as one already done, gives null as well.
  const live = sessions.find(({ id }) => id === document.activeWorkoutSessionId);

  // The order of the spreads matters: the empty state fills in slices that the document lacks, the
  // document covers it, and the slices named here cover both. A slice not named, such as `notes`,
  // is taken from the document as it stands, so a new slice needs a line here to be repaired. The
  // regulation is layered the same way: with only a cancellation window of 12 stored, the other
  // rules come from the defaults. Old balances are turned into packages after the clients are
  // repaired, when a balance that was no number has already become 0.
  return legacyBalanceContracts({
    ...createEmptyAppState(),
    ...document,
    clients: normalizeFamilyLinks(updateEach(document.clients, normalizeClient)),
    exercises: updateEach(asList(document.exercises), normalizeExercise),
    programs: updateEach(asList(document.programs), normalizeProgram),
    sessions,
    exerciseExecutions: updateEach(asList(document.exerciseExecutions), normalizeExecution),
    workoutSets: updateEach(asList(document.workoutSets), normalizeSet),
    trainingReminders: asList(document.trainingReminders),
    coachWorkouts: repaired(document.coachWorkouts, normalizeCoachWorkouts),
    coachWorkoutMemory: repaired(document.coachWorkoutMemory, normalizeCoachWorkoutMemory),
    regulation: repaired(document.regulation, (stored) =>
      normalizePolicyClauses({ ...defaultRegulation(), ...stored }),
    ),
    clientPolicyOverrides: updateEach(asList(document.clientPolicyOverrides), (override) =>
      repaired(override, () => normalizePolicyClauses(override)),
    ),
    services: updateEach(asList(document.services), normalizeService),
    serviceVariants: updateEach(asList(document.serviceVariants), normalizeVariant),
    activeContracts,
    contractEvents,
    payments: asList(document.payments),
    sessionExerciseOrders: asMap(document.sessionExerciseOrders),
    sessionExerciseOverrides: asList(document.sessionExerciseOverrides),
    activeWorkoutSessionId: live?.id && live.status === 'planned' ? live.id : null,
    coachLeavePeriods: asList(document.coachLeavePeriods),
    coachMonthGoals: repaired(document.coachMonthGoals, normalizeMonthGoals),
    exerciseSetups: repaired(document.exerciseSetups, normalizeExerciseSetups),
    coachEvents: asList(document.coachEvents),
    programAssignments: asList(document.programAssignments),
    rewardRules: repaired(document.rewardRules, normalizeRewardRules),
    rewardGrants: repaired(document.rewardGrants, normalizeRewardGrants),
    availabilityRules: asList(document.availabilityRules),
    bookingRequests: asList(document.bookingRequests),
    paymentClaims: asList(document.paymentClaims),
    packagePurchases: asList(document.packagePurchases),
    programPurchases: asList(document.programPurchases),
    friendRequests: asList(document.friendRequests),
    clientOwnWorkouts: asList(document.clientOwnWorkouts),
    bodyCompositionAnalyses: asList(document.bodyCompositionAnalyses),
    bodyCompositionGoals: repaired(document.bodyCompositionGoals, normalizeBodyGoals),
    exerciseGoals: repaired(document.exerciseGoals, normalizeExerciseGoals),
    bodyMeasurements: asList(document.bodyMeasurements),
    workoutMessages: asList(document.workoutMessages),
    attentionSnooze: asMap(document.attentionSnooze),
    recommendationEvents: updateEach(asList(document.recommendationEvents), normalizeRecommendationEvent),
  });
}

/**
 * Tests the map but not the values in it. A proper map is returned as the same object, so only a
 * missing or odd one is replaced by a new empty map.
 */
function asMap<V>(value: Readonly<Record<string, V>> | undefined): Readonly<Record<string, V>> {
  return isRecord(value) ? value : {};
}
