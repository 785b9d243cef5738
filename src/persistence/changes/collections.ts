/** The parts of the document that the coach edits, each seen as a list of records with a key. */
import { isKeyOf } from '@/core/narrow';
import { isAddedByClient } from '@/model/body/bodyRecords';
import type { AppState, ListSlice } from '@/model/records/appState';
import type { CoachWorkoutMemory } from '@/model/records/coachWorkout';
import type { AttentionSnoozeEntry } from '@/model/records/note';
import type { Regulation } from '@/model/records/regulation';
import type { AvailabilityRule } from '@/model/records/schedule';
import type { OrderKey } from '@/model/records/workout';
import { rulesOfWeekday } from '@/model/schedule/hours/workingDay';
import { memoized } from '@/model/slices/memoized';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { fromMapEntries, type MapEntry, mapEntries } from './mapEntries';

/**
 * `read` and `write` are two halves of one view: what `read` takes out of the state, `write` puts
 * back into a new state that shares everything else with the old one. Within a collection `keyOf`
 * has to be unique, because diffRecords pairs the old and the new version of a record by it, and
 * of two removed records with one key only the later would be reported.
 */
interface Collection<T extends object = object> {
  /**
   * Hands out the same objects for as long as the state is the same. diffRecords first compares by
   * identity, so a view that is built rather than stored has to be remembered between calls.
   */
  read(state: AppState): readonly T[];
  write(state: AppState, records: readonly T[]): AppState;
  keyOf(record: T): string;
  /** The client writes it, or a call of its own does: it is no edit for a save to carry. */
  isWrittenDirectly?(record: T): boolean;
}

/**
 * Made once, here, because each call of mapEntries starts a cache of its own: entries from two of
 * them would never be identical, even for the same map.
 */
export const orderEntries = mapEntries<readonly OrderKey[]>();
export const snoozeEntries = mapEntries<AttentionSnoozeEntry>();

const id = (record: { readonly id: string }) => record.id;
/**
 * For collections of which no record is the save's to carry: isDirectChange then holds for each
 * change in them, deletions included.
 */
const always = () => true;

const sessionExerciseOrders: Collection<MapEntry<readonly OrderKey[]>> = {
  read: (state) => orderEntries(state.sessionExerciseOrders),
  write: (state, entries) => ({ ...state, sessionExerciseOrders: fromMapEntries(entries) }),
  keyOf: id,
};

const attentionSnooze: Collection<MapEntry<AttentionSnoozeEntry>> = {
  read: (state) => snoozeEntries(state.attentionSnooze),
  write: (state, entries) => ({ ...state, attentionSnooze: fromMapEntries(entries) }),
  keyOf: id,
};

interface WorkingHours {
  readonly weekday: number;
  readonly rules: readonly AvailabilityRule[];
}

/**
 * There are seven records, weekdays 0 to 6, whatever the rules contain, so a change of hours is an
 * edit of a day and never a new or a deleted one. A new rules array yields seven new objects, of
 * which diffRecords drops those that still hold equal rules.
 */
export const hoursOfWeek = memoized((rules: readonly AvailabilityRule[]) =>
  Array.from({ length: 7 }, (_, weekday): WorkingHours => ({ weekday, rules: rulesOfWeekday(rules, weekday) })),
);

/** The intervals of a weekday are one value. Those of two devices together would be hours that the coach has never set. */
const workingHours: Collection<WorkingHours> = {
  read: (state) => hoursOfWeek(state.availabilityRules),
  // The days replace all rules at once: a weekday that is missing from `days` loses its hours.
  write: (state, days) => ({ ...state, availabilityRules: days.flatMap(({ rules }) => rules) }),
  keyOf: ({ weekday }) => `${weekday}`,
};

const regulation: Collection<Regulation> = {
  read: (state) => [state.regulation],
  // An empty list leaves the present record in place, so the state is never without one. Of
  // several, the first counts.
  write: (state, [record = state.regulation]) => ({ ...state, regulation: record }),
  keyOf: () => '',
};

/**
 * The keys become CollectionName, and their order is the order in which documentChanges reports.
 * No type is annotated, so that each entry keeps its own record type for CollectionRecord.
 */
const TYPED_COLLECTIONS = {
  clients: slice('clients', id),
  exercises: slice('exercises', id),
  programs: slice('programs', id),
  notes: slice('notes', id),
  sessions: slice('sessions', id),
  exerciseExecutions: slice('exerciseExecutions', id, isRecordedByClient),
  workoutSets: slice('workoutSets', id, isRecordedByClient),
  trainingReminders: slice('trainingReminders', id),
  coachLeavePeriods: slice('coachLeavePeriods', id),
  coachEvents: slice('coachEvents', id),
  coachWorkouts: slice('coachWorkouts', id),
  rewardRules: slice('rewardRules', id),
  rewardGrants: slice('rewardGrants', id),
  workingHours,
  // Only for edits that an older version has kept.
  availabilityRules: slice('availabilityRules', id),
  bodyCompositionAnalyses: slice('bodyCompositionAnalyses', id, isAddedByClient),
  bodyMeasurements: slice('bodyMeasurements', id, isAddedByClient),
  services: slice('services', id),
  serviceVariants: slice('serviceVariants', id),
  activeContracts: slice('activeContracts', id),
  contractEvents: slice('contractEvents', id),
  payments: slice('payments', id),
  clientPolicyOverrides: slice('clientPolicyOverrides', (override) => override.clientId),
  coachMonthGoals: slice('coachMonthGoals', (goal) => goal.month),
  exerciseSetups: slice('exerciseSetups', (setup) => `${setup.clientId}:${setup.exerciseId}`),
  programAssignments: slice('programAssignments', ({ clientId, programId }) => `${clientId}:${programId}`),
  sessionExerciseOverrides: slice('sessionExerciseOverrides', (edit) => `${edit.sessionId}:${edit.programExerciseId}`),
  'coachWorkoutMemory.setups': memoryPart('setups', (setup) => setup.exerciseId),
  'coachWorkoutMemory.reminders': memoryPart('reminders', id),
  'coachWorkoutMemory.goals': memoryPart('goals', (goal) => goal.exerciseId),
  sessionExerciseOrders,
  attentionSnooze,
  regulation,
  bodyCompositionGoals: slice('bodyCompositionGoals', (goal) => `${goal.clientId}:${goal.metric}`, always),
  exerciseGoals: slice('exerciseGoals', (goal) => `${goal.clientId}:${goal.exerciseId}`, always),
  workoutMessages: slice('workoutMessages', id, always),
  bookingRequests: slice('bookingRequests', id, always),
  paymentClaims: slice('paymentClaims', id, always),
  packagePurchases: slice('packagePurchases', id, always),
  programPurchases: slice('programPurchases', id, always),
  friendRequests: slice('friendRequests', id, always),
  clientOwnWorkouts: slice('clientOwnWorkouts', id, always),
};

export type CollectionName = keyof typeof TYPED_COLLECTIONS;
/**
 * The element type of what `read` returns: for 'regulation' it is Regulation, for 'workingHours'
 * the record of one weekday.
 */
export type CollectionRecord<Name extends CollectionName> = ReturnType<
  (typeof TYPED_COLLECTIONS)[Name]['read']
>[number];

/**
 * Seen from outside, a record of any collection is a plain object. The assignment type-checks
 * because the members of Collection are declared as methods. As function properties they would be
 * rejected under strictFunctionTypes.
 */
export const COLLECTIONS: Readonly<Record<CollectionName, Collection>> = TYPED_COLLECTIONS;

/**
 * `availabilityRules` is the same part of the state as `workingHours`, so with both of them in the
 * list one change of hours would be reported twice.
 */
export const COLLECTION_NAMES: readonly CollectionName[] = Object.keys(COLLECTIONS)
  .filter(isCollectionName)
  .filter((name) => name !== 'availabilityRules');

/**
 * Accepts 'availabilityRules' as well, though COLLECTION_NAMES leaves it out.
 */
export function isCollectionName(value: unknown): value is CollectionName {
  return isKeyOf(COLLECTIONS, value);
}

/** Names one record among those of all collections. */
export function recordAddress(collection: CollectionName, key: string): string {
  // No collection name contains a space, so the first one ends the name: "exerciseSetups c-1:e-1"
  // is the key "c-1:e-1" in exerciseSetups.
  return `${collection} ${key}`;
}

function slice<Name extends ListSlice>(
  name: Name,
  keyOf: (record: AppState[Name][number]) => string,
  isWrittenDirectly?: (record: AppState[Name][number]) => boolean,
): Collection<AppState[Name][number]> {
  // Spreading undefined adds nothing: without the third argument the collection has no
  // `isWrittenDirectly`, and isDirectChange answers false for it.
  return {
    read: (state) => state[name],
    write: (state, records) => ({ ...state, [name]: records }),
    keyOf,
    ...(isWrittenDirectly && { isWrittenDirectly }),
  };
}

function memoryPart<Part extends keyof CoachWorkoutMemory>(
  part: Part,
  keyOf: (record: CoachWorkoutMemory[Part][number]) => string,
): Collection<CoachWorkoutMemory[Part][number]> {
  return {
    read: (state) => state.coachWorkoutMemory[part],
    // Both levels are copied, so the other two parts keep their arrays, and diffRecords is done
    // with those at its first comparison.
    write: (state, records) => ({ ...state, coachWorkoutMemory: { ...state.coachWorkoutMemory, [part]: records } }),
    keyOf,
  };
}
