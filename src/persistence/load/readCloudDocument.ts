/*
 * Reads a coach's whole document from the server and puts it together as one application state.
 * The reads run in two groups, each in parallel; the second begins when the first is complete,
 * because service variants and workouts are looked up by the services and sessions found there. A
 * single failed read fails the load, except for a few lists that become empty when access to them
 * is forbidden. Beside the state go facts that it cannot show by itself, which later steps of the
 * load and the saving rely on.
 */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { isForbidden } from '@/core/rest/failureKinds';
import type { RestSession } from '@/core/rest/restRequest';
import { mergeBuiltinExercises } from '@/model/exercises/builtinOverlay';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { listBodyCompositionAnalyses, listBodyMeasurements } from '@/persistence/coach/bodyCalls';
import { listCoachBookingRequests } from '@/persistence/coach/bookingCalls';
import {
  listActiveContracts,
  listAttentionSnooze,
  listAvailabilityRules,
  listClientPolicyOverrides,
  listCoachEvents,
  listCoachLeavePeriods,
  listCoachMonthGoals,
  listCoachWorkouts,
  listContractEvents,
  listExerciseSetups,
  listPayments,
  listProgramAssignments,
  listRewardGrants,
  listRewardRules,
  listServices,
  listServiceVariants,
  listSessionExerciseOrders,
  listSessionExerciseOverrides,
  listTrainingReminders,
  loadCoachWorkoutMemory,
  loadRegulation,
} from '@/persistence/coach/documentLoaders';
import { listBodyCompositionGoals, listExerciseGoals } from '@/persistence/coach/goalCalls';
import { listWorkoutMessages } from '@/persistence/coach/messageCalls';
import {
  listCoachPackagePurchases,
  listCoachPaymentClaims,
  listCoachProgramPurchases,
} from '@/persistence/coach/moneyCalls';
import { selectCoachRows } from '@/persistence/coach/tableReads';
import { listFriendRequests } from '@/persistence/friends/friendRequestCalls';
import { fromClientRow } from '@/persistence/rows/clientRows';
import { asId, numberIfAny } from '@/persistence/rows/columns';
import type { CloudDocument } from '@/persistence/save/cloudState';
import type { DataStore } from '@/state/dataStore';
import { readWorkouts } from './readWorkouts';

type Repositories = Pick<DataStore, 'exercises' | 'programs' | 'notes' | 'sessions'>;

export interface LoadedDocument extends CloudDocument {
  /** How many held sessions the stored balance of a card has counted. */
  readonly countedOnCards: ReadonlyMap<string, number | undefined>;
}

/** All that the server holds of a coach, and nothing of the device. Cards and sessions come before what names them. */
export async function readCloudDocument(
  repositories: Repositories,
  coachId: string,
  auth: AuthSessionRef,
  signal: AbortSignal,
): Promise<LoadedDocument> {
  // The session is taken from `auth` at each call, so the second group goes out with the one that
  // is current by then, not with that of the start.
  const read = <T>(loader: (coachId: string, session: RestSession) => Promise<T>) => loader(coachId, auth.current);

  // A save writes a session before its charge. Read the other way round, no charge is seen without its status.
  const contractEvents = read(listContractEvents);
  // The request for sessions is made only once the contract events have arrived, while the other
  // reads of this group run alongside. If the events fail, this promise fails too.
  const sessions = contractEvents.then(() => repositories.sessions.list());
  // The raw card rows are split off because they are needed twice, for the clients and for the
  // counted sessions, and must not end up in the state themselves.
  const { cardRows, ...first } = await allFields({
    cardRows: selectCoachRows('clients', coachId, 'order=id.asc', auth.current),
    exercises: repositories.exercises.list(),
    programs: repositories.programs.list(),
    notes: repositories.notes.list(),
    sessions,
    services: read(listServices),
    activeContracts: read(listActiveContracts),
    contractEvents,
    attentionSnooze: read(listAttentionSnooze),
    coachWorkouts: read(listCoachWorkouts),
    coachWorkoutMemory: read(loadCoachWorkoutMemory),
  });
  // A load given up during the first group ends here, before the many requests of the second are
  // sent.
  signal.throwIfAborted();

  const { workouts, regulation, ...second } = await allFields({
    serviceVariants: listServiceVariants(first.services, auth.current),
    sessionExerciseOrders: read(listSessionExerciseOrders),
    sessionExerciseOverrides: read(listSessionExerciseOverrides),
    payments: read(listPayments),
    regulation: read(loadRegulation),
    clientPolicyOverrides: read(listClientPolicyOverrides),
    coachLeavePeriods: read(listCoachLeavePeriods),
    coachMonthGoals: read(listCoachMonthGoals),
    coachEvents: read(listCoachEvents),
    programAssignments: read(listProgramAssignments),
    rewardRules: read(listRewardRules),
    rewardGrants: read(listRewardGrants),
    availabilityRules: read(listAvailabilityRules),
    bookingRequests: read(listCoachBookingRequests),
    paymentClaims: read(listCoachPaymentClaims),
    packagePurchases: orEmpty(read(listCoachPackagePurchases), 'package purchases:'),
    programPurchases: orEmpty(read(listCoachProgramPurchases), 'program purchases:'),
    friendRequests: orEmpty(read(listFriendRequests)),
    bodyCompositionAnalyses: read(listBodyCompositionAnalyses),
    bodyCompositionGoals: read(listBodyCompositionGoals),
    exerciseGoals: read(listExerciseGoals),
    bodyMeasurements: read(listBodyMeasurements),
    workoutMessages: read(listWorkoutMessages),
    trainingReminders: read(listTrainingReminders),
    exerciseSetups: orEmpty(read(listExerciseSetups), 'exercise setups:'),
    workouts: readWorkouts(first.sessions, coachId, auth, signal),
  });

  // The order matters: `exercises` has to follow the spread of `first`, or the plain server list
  // would overwrite the one merged with the built-in exercises. The last three fields are not read
  // from the server and start empty.
  const state = {
    ...first,
    clients: cardRows.map(fromClientRow),
    ...second,
    ...workouts,
    exercises: mergeBuiltinExercises(first.exercises),
    regulation: regulation ?? defaultRegulation(),
    clientOwnWorkouts: [],
    activeWorkoutSessionId: null,
    recommendationEvents: [],
  };
  // Needed to undo the count in a stored balance: with 5 left and 3 counted, the card had 8 before
  // its sessions, and 4 held ones in the merged state leave 4. Without a count the stored balance
  // stays as it is.
  const countedOnCards = new Map(cardRows.map((row) => [asId('c', row['id']), numberIfAny(row['sessions_held'])]));
  // The exercises go out a second time without the built-in ones merged in, and `hasRegulation`
  // tells a stored regulation from the default that the state holds in its place.
  return { state, exercises: first.exercises, hasRegulation: regulation !== null, countedOnCards };
}

/** The coach can work without these where he may not read them. What only did not arrive is still there. */
function orEmpty<T>(list: Promise<readonly T[]>, label?: string): Promise<readonly T[]> {
  return list.catch((error: unknown) => {
    // Any other failure must fail the load: an empty list in its place would look as if the coach
    // had no such records.
    if (!isForbidden(error)) throw error;
    if (label) console.error(label, error);
    return [];
  });
}

/**
 * Awaits a record of promises and returns their values under the same names. The promises are
 * already running when they come in, so nothing here sets their order, and the first to fail
 * rejects the whole.
 */
async function allFields<Fields extends Record<string, Promise<unknown>>>(fields: Fields) {
  const entries = await Promise.all(Object.entries(fields).map(async ([name, value]) => [name, await value]));
  // `Object.fromEntries` loses which type belongs to which name; the annotation gives it back.
  const answers: { [Name in keyof Fields]: Awaited<Fields[Name]> } = Object.fromEntries(entries);
  return answers;
}
