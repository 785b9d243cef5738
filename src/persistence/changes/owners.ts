/** What hangs on what: a row can't be without its owners. It goes when they are deleted, or brings them back. */
import { COLLECTION_NAMES, type CollectionName, type CollectionRecord } from './collections';

/**
 * The collections whose records others can depend on. A field that names anything else, such as an
 * exercise or a day, can only be null below.
 */
export type OwnerName = 'clients' | 'sessions' | 'programs' | 'services' | 'serviceVariants' | 'activeContracts';

/** For every field that names another record. Null: the row can be without that one, though never without its client. */
type Owners<T> = {
  /**
   * Field and type are tested as a pair: a `clientId` that is surely a string must be 'clients',
   * while one that may be missing, as in programs, is free to be null. `id` itself does not match
   * the pattern, which wants a capital I.
   */
  readonly [Field in Extract<keyof T, `${string}Id`>]: [Field, T[Field]] extends ['clientId', string]
    ? 'clients'
    : OwnerName | null;
};

/**
 * `as const` keeps the literal 'clients'. Widened to string, it would not fit Owners.
 */
const OF_CLIENT = { clientId: 'clients' } as const;
const OF_SESSION = { sessionId: 'sessions' } as const;

/**
 * A new collection, or a new field ending in "Id", does not compile until it is decided here
 * whether the row depends on it. For sessionExerciseOrders the type asks for nothing, since a map
 * entry has only `id` and `value`, but its `id` is that of the session and so is named by hand. A
 * contract event hangs on its contract alone, and the contract's `lastEventId` is null, so the two
 * do not own each other.
 */
const OWNERS: { readonly [Name in CollectionName]: Owners<CollectionRecord<Name>> } = {
  clients: { programId: null, payerClientId: null },
  exercises: {},
  programs: { clientId: null },
  notes: OF_CLIENT,
  sessions: { ...OF_CLIENT, programId: null, dayId: null, contractId: null, recurrenceGroupId: null },
  exerciseExecutions: { ...OF_SESSION, exerciseId: null, programExerciseId: null, substitutedForExerciseId: null },
  workoutSets: { ...OF_SESSION, exerciseId: null },
  sessionExerciseOverrides: { ...OF_SESSION, programExerciseId: null },
  sessionExerciseOrders: { id: 'sessions' },
  trainingReminders: { ...OF_SESSION, exerciseId: null },
  workoutMessages: { ...OF_CLIENT, ...OF_SESSION, exerciseId: null },
  coachLeavePeriods: {},
  coachEvents: { recurrenceGroupId: null, sharedId: null },
  coachWorkouts: { programId: null, dayId: null, recurrenceGroupId: null },
  'coachWorkoutMemory.setups': { exerciseId: null },
  'coachWorkoutMemory.reminders': { sessionId: null, exerciseId: null },
  'coachWorkoutMemory.goals': { exerciseId: null },
  coachMonthGoals: {},
  workingHours: {},
  availabilityRules: {},
  regulation: {},
  clientPolicyOverrides: OF_CLIENT,
  attentionSnooze: {},
  services: {},
  serviceVariants: { ...OF_CLIENT, serviceId: 'services' },
  activeContracts: { ...OF_CLIENT, pairClientId: 'clients', serviceVariantId: 'serviceVariants', lastEventId: null },
  contractEvents: { contractId: 'activeContracts', sessionId: null, deletedSessionId: null, pairClientId: null },
  payments: { ...OF_CLIENT, contractId: null },
  rewardRules: {},
  rewardGrants: { ...OF_CLIENT, ruleId: null, contractId: null },
  exerciseSetups: { ...OF_CLIENT, exerciseId: null },
  programAssignments: { ...OF_CLIENT, programId: 'programs' },
  bodyCompositionAnalyses: OF_CLIENT,
  bodyMeasurements: OF_CLIENT,
  bodyCompositionGoals: OF_CLIENT,
  exerciseGoals: { ...OF_CLIENT, exerciseId: null },
  bookingRequests: { ...OF_CLIENT, targetSessionId: null, sessionId: null, sharedWithSessionId: null },
  paymentClaims: OF_CLIENT,
  packagePurchases: { ...OF_CLIENT, variantId: null, contractId: null },
  programPurchases: { ...OF_CLIENT, programId: null },
  friendRequests: { clientId: null, referrerClientId: null },
  clientOwnWorkouts: { ...OF_CLIENT, programId: null, dayId: null },
};

/**
 * Worked out once, with the null fields dropped: payments keeps only ['clientId', 'clients'], and
 * activeContracts keeps its client, its pair client and its variant.
 */
const OWNER_FIELDS = new Map(
  COLLECTION_NAMES.map((name) => [
    name,
    Object.entries<OwnerName | null>(OWNERS[name]).flatMap(([field, owner]): [string, OwnerName][] =>
      owner ? [[field, owner]] : [],
    ),
  ]),
);

export function ownerFields(collection: CollectionName): readonly (readonly [field: string, owner: OwnerName])[] {
  // `availabilityRules` is not among COLLECTION_NAMES and so has no entry in the map. It gets the
  // empty list, which agrees with what OWNERS says of it.
  return OWNER_FIELDS.get(collection) ?? [];
}
