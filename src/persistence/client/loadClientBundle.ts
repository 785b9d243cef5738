/** All that a client's screens show, read in one wave. The server's row rules decide which rows he gets. */
import type { AuthSession } from '@/core/auth/authSession';
import { callRpc, type RestSession } from '@/core/rest/restRequest';
import { clientBodyAnalyses } from '@/model/body/bodyRecords';
import type { ClientBundle, ClientRewards, ShopCatalogue } from '@/model/client-app/clientBundle';
import { mergeBuiltinExercises } from '@/model/exercises/builtinOverlay';
import type { ClientUserAccount } from '@/model/profile/role';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { listBodyCompositionAnalyses, listBodyMeasurements } from '@/persistence/coach/bodyCalls';
import { listClientBookingRequests } from '@/persistence/coach/bookingCalls';
import {
  listActiveContracts,
  listAvailabilityRules,
  listClientProgramAssignments,
  listContractEvents,
  listServices,
  listServiceVariants,
  loadRegulation,
} from '@/persistence/coach/documentLoaders';
import { listBodyCompositionGoals, listExerciseGoals } from '@/persistence/coach/goalCalls';
import { listClientAnnouncements, listClientPolls, listWorkoutMessages } from '@/persistence/coach/messageCalls';
import {
  listClientPackagePurchases,
  listClientPaymentClaims,
  listClientProgramPurchases,
} from '@/persistence/coach/moneyCalls';
import { createExercisesRepository, createProgramsRepository } from '@/persistence/coach/tableRepositories';
import { listMyPolicyOverride, loadMyClientCard } from './myCard';
import { loadMyCoach } from './myCoach';
import { listMyPayments, listPairPackages, listPayerPackages, listProgramShop, loadMyRewards } from './myMoney';
import { listClientWorkouts } from './myOwnWorkouts';
import {
  listMyClientExerciseOrders,
  listMyExerciseExecutions,
  listMyExerciseSetups,
  listMySessionExerciseOrders,
  listMySessions,
  listMyWorkoutSets,
} from './myTraining';
import { listMyWards, listWardSessions } from './myWards';

type Part = keyof ClientBundle;

/**
 * Takes the place of the rewards when their read failed and no earlier bundle can supply them.
 * They count as switched off then, and `missing` tells this apart from a coach who has none. The
 * same object is handed out each time, so it must not be changed in place.
 */
const NO_REWARDS: ClientRewards = { enabled: false, rules: [], grants: [], offSale: [], shared: [] };
const NO_SHOP: ShopCatalogue = { services: [], variants: [] };

/**
 * Fails with the first read that fails, unless the application can do without that part. Such a part stays as it is
 * in `known`, and without that it is named as missing: an empty list would tell him that he has bought nothing.
 */
export async function loadClientBundle(
  session: AuthSession,
  { coachId, clientId, selfName }: ClientUserAccount,
  email: string,
  known: ClientBundle | null,
): Promise<ClientBundle> {
  // Filled by the handlers in `optional` while the reads run, so it is complete only once `allOf`
  // has resolved.
  const missing: Part[] = [];
  // Turns a failed read into a value, so that `allOf` does not reject because of it. The caller
  // has already started the read. A read passed without this wrapper, such as the sessions or the
  // payments, fails the whole bundle.
  const optional = <Key extends Part>(part: Key, read: Promise<ClientBundle[Key]>, empty: ClientBundle[Key]) =>
    read.catch((error: unknown) => {
      // The name of the part is spelt out for the log: `programShop` becomes "program shop:".
      console.warn(`${part.replace(/[A-Z]/g, (capital) => ` ${capital.toLowerCase()}`)}:`, error);
      // A part that was missing last time holds only an empty value in `known`. Reusing it would
      // drop its name from `missing`, and the empty list would pass for real data, so the part is
      // named again.
      if (known && !known.missing.includes(part)) return known[part];
      missing.push(part);
      return empty;
    });
  // Keeps the records of this client alone: several of these reads are asked by the coach's id,
  // not by the client's. A failed read still rejects, and `optional` catches that only where it is
  // wrapped around the call.
  const own = async <T extends { readonly clientId: string }>(read: Promise<readonly T[]>) =>
    (await read).filter((record) => record.clientId === clientId);
  // Only a literal `true` switches a permission on; null or another answer leaves it off. A failed
  // call is not an answer and fails the load.
  const isOn = async (procedure: string) => (await callRpc(procedure, {}, session)) === true;

  // Started once and used twice below: as a part of its own, and to decide whether `wardSessions`
  // needs a request. When there are no wards, or their read fell back to the empty list, the
  // sessions are not asked for.
  const wards = optional('wards', listMyWards(session), []);
  // The reads start while this object is being built, before `allOf` waits for them. `coach` and
  // `library` each bring several fields, so they are taken out here and spread into the bundle
  // instead of staying nested. In `pairPackages` a contract found in both lists is kept once, from
  // the pair's list: contracts 7 and 8 of the pair with 8 and 9 of the payer give 7, 8 and 9.
  const { coach, library, ...parts } = await allOf({
    coach: loadMyCoach(session),
    client: loadMyClientCard(session).then((cards) => cards.find(({ id }) => id === clientId) ?? null),
    sessions: listMySessions(session),
    library: loadCoachPrograms(session, coachId),
    workoutSets: listMyWorkoutSets(session),
    exerciseExecutions: listMyExerciseExecutions(session),
    contracts: listActiveContracts(coachId, session),
    pairPackages: Promise.all([
      listPairPackages(session),
      // The known list holds those of both.
      optional('pairPackages', listPayerPackages(session), []).then((list) => list.filter(({ family }) => family)),
    ]).then(([ofPair, ofPayer]) => [
      ...ofPair,
      // Whoever trains with his own payer gets their package in both lists.
      ...ofPayer.filter(({ contractId }) => !ofPair.some((shared) => shared.contractId === contractId)),
    ]),
    payments: listMyPayments(session),
    contractEvents: listContractEvents(coachId, session),
    regulation: loadRegulation(coachId, session).then((regulation) => regulation ?? defaultRegulation()),
    overrides: listMyPolicyOverride(session),
    availabilityRules: listAvailabilityRules(coachId, session),
    bookingRequests: listClientBookingRequests(clientId, session),
    paymentClaims: own(listClientPaymentClaims(clientId, session)),
    bodyCompositionAnalyses: listBodyCompositionAnalyses(coachId, session).then((all) =>
      clientBodyAnalyses(all, clientId),
    ),
    bodyMeasurements: listBodyMeasurements(coachId, session).then((all) => clientBodyAnalyses(all, clientId)),
    bodyCompositionGoals: own(listBodyCompositionGoals(coachId, session)),
    exerciseGoals: own(listExerciseGoals(coachId, session)),
    workoutMessages: own(listWorkoutMessages(coachId, session)),
    announcements: own(listClientAnnouncements(clientId, session)),
    selfWorkoutsEnabled: isOn('my_self_workouts_enabled'),
    clientWorkouts: own(listClientWorkouts(session)),
    clientEditSetsEnabled: isOn('my_client_edit_sets_enabled'),
    clientEditExercisesEnabled: isOn('my_client_edit_exercises_enabled'),
    sessionExerciseOrders: loadExerciseOrders(session),
    wards,
    wardSessions: wards.then(({ length }) =>
      length > 0 ? optional('wardSessions', listWardSessions(session), []) : [],
    ),
    polls: optional('polls', own(listClientPolls(clientId, session)), []),
    rewards: optional('rewards', loadMyRewards(clientId, session), NO_REWARDS),
    exerciseSetups: optional('exerciseSetups', listMyExerciseSetups(clientId, session), []),
    shop: optional('shop', loadShop(session, coachId), NO_SHOP),
    packagePurchases: optional('packagePurchases', own(listClientPackagePurchases(clientId, session)), []),
    programAssignments: optional('programAssignments', own(listClientProgramAssignments(clientId, session)), []),
    programShop: optional('programShop', listProgramShop(session), []),
    programPurchases: optional('programPurchases', own(listClientProgramPurchases(clientId, session)), []),
  });
  return { ...coach, ...library, ...parts, coachUserId: coachId, selfName, email, missing };
}

/** The programs that the client may see, and the whole library of exercises. */
export async function loadCoachPrograms(
  session: AuthSession,
  coachId: string,
): Promise<Pick<ClientBundle, 'programs' | 'exercises'>> {
  // The repositories take a holder with a `current` session. This one keeps the given session for
  // both reads.
  const auth = { current: session };
  return allOf({
    programs: createProgramsRepository(auth, coachId).list(),
    exercises: createExercisesRepository(auth, coachId).list().then(mergeBuiltinExercises),
  });
}

/** Where the client has arranged a session himself, his order wins. */
async function loadExerciseOrders(session: RestSession): Promise<ClientBundle['sessionExerciseOrders']> {
  const [byCoach, byClient] = await Promise.all([
    listMySessionExerciseOrders(session),
    listMyClientExerciseOrders(session),
  ]);
  // For the same key the client's list replaces the coach's as a whole; nothing is merged. {a: [1,
  // 2], b: [3]} from the coach and {a: [2, 1]} from the client give {a: [2, 1], b: [3]}. With the
  // spreads swapped, the coach's order would win.
  return { ...byCoach, ...byClient };
}

/** All that the coach sells to the client, with today's prices. */
export function loadShops(session: RestSession, coachId: string): Promise<Pick<ClientBundle, 'shop' | 'programShop'>> {
  // Neither read has a fallback here, unlike in `loadClientBundle`: if one fails, the caller gets
  // the error and neither part.
  return allOf({ shop: loadShop(session, coachId), programShop: listProgramShop(session) });
}

async function loadShop(session: RestSession, coachId: string): Promise<ShopCatalogue> {
  // The variants are looked up by the services just read, so these two requests cannot run side by
  // side.
  const services = await listServices(coachId, session);
  return { services, variants: await listServiceVariants(services, session) };
}

/** `Promise.all` for promises that have names. */
async function allOf<Values extends object>(reads: { [Key in keyof Values]: Promise<Values[Key]> }): Promise<Values> {
  // Each promise is awaited next to its key, so a result keeps its name whatever order the reads
  // finish in. `Promise.all` rejects with the first failure and also handles later ones, so they
  // do not surface as unhandled rejections.
  const entries = Object.entries(reads).map(async ([key, read]) => [key, await read]);
  return Object.fromEntries(await Promise.all(entries));
}
