/** A phone that slept, or had no line, sends in the evening what was typed on it in the morning. */
import { describe, expect, test, vi } from 'vitest';
import { overtakenNotices } from '@/app/shell/overtakenNotices';
import { nowInstant } from '@/core/dates/instant';
import { addDays, todayLocalDate } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { PAID_EARLIER } from '@/model/money/payments/paidEarlier';
import type { AppState } from '@/model/records/appState';
import type { ClauseCode } from '@/model/regulation/clauseCodes';
import { toggleClause } from '@/model/regulation/clauseEditing';
import { policyOfClient } from '@/model/regulation/effectivePolicy';
import {
  aBookingRequest,
  aClient,
  aContract,
  anEntry,
  anEvent,
  anExecution,
  aPayment,
  aProgram,
  aService,
  aSession,
  aSet,
  aState,
  aVariant,
} from '@/model/testing/samples';
import { insertBookingRequests } from '@/persistence/client/myBookings';
import { answerLost, disturb, type Fault, setUpApplication } from '../persistence/application';
import { coachWith, newDevice, onServer } from './devices';
import { AT, BUILTIN_EXERCISE } from './everySlice';
import { launch, type Running } from './launch';

const app = setUpApplication();

/**
 * The past time is worked out from the running clock once and then stays fixed, so whatever reads
 * Date.now() during the work gets one and the same instant. Timers and new Date() are not touched.
 * With hours = 9 a deed done now reads as done nine hours ago, which is how the tests put morning
 * before noon without waiting.
 */
async function hoursAgo<T>(hours: number, work: () => T): Promise<Awaited<T>> {
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() - hours * 3_600_000);
  try {
    // The await has to stand inside the try. If the promise were returned as it is, the finally
    // block would restore the clock as soon as the promise exists, and a launch handed in as work
    // would go on under the present time.
    return await work();
  } finally {
    clock.mockRestore();
  }
}

/**
 * One record of each kind that the deeds below touch, so that they can take the first of a list.
 * Ids are new on each call, which is why the deeds look them up in the state instead of knowing
 * them. The far expiry date keeps the package from ending by its date, except where a test sets
 * another date.
 */
function gym(): AppState {
  const [clientId, contractId, serviceId] = [createId('c'), createId('ac'), createId('svc')];
  // Two exercises with equal reps let a test see whether an edit of one has carried along the old
  // value of its neighbour.
  const exercises = [1, 2].map(() => anEntry({ id: createId('pe'), exerciseId: BUILTIN_EXERCISE, reps: '8' }));
  return aState({
    clients: [aClient({ id: clientId })],
    activeContracts: [aContract({ id: contractId, clientId, serviceVariantId: null, expiryDate: '2999-01-01' })],
    contractEvents: [anEvent({ id: createId('ce'), contractId, type: 'contract_activated', createdAt: AT })],
    payments: [aPayment({ id: createId('pay'), clientId, contractId: null, amount: 100 })],
    sessions: [aSession({ id: createId('se'), clientId, time: '10:00' })],
    programs: [
      aProgram({
        id: createId('p'),
        days: [{ id: createId('d'), name: 'День 1', exercises }],
        sale: { onSale: true, price: 900, text: '' },
      }),
    ],
    services: [aService({ id: serviceId })],
    serviceVariants: [aVariant({ id: createId('sv'), serviceId, price: 1000 })],
  });
}

/** What was paid has given the package its price. */
function pricedGym(): AppState {
  const state = gym();
  // Payment and package both say 100 here and the payment names the package, so a later change of
  // the amount has a price to take along: 300 in the payment has to end as 300 in priceSnapshot.
  const paid = { contractId: first(state.activeContracts), note: PAID_EARLIER };
  return {
    ...state,
    activeContracts: state.activeContracts.map((contract) => ({ ...contract, priceSnapshot: 100 })),
    payments: state.payments.map((payment) => ({ ...payment, ...paid })),
  };
}

/**
 * What a coach does on one running device. The factories below take the values and return the
 * deed, so a table row can say what happens while the record itself is looked up in the state of
 * the device at the moment the deed runs.
 */
type Deed = (device: Running) => void;
/**
 * An empty list gives an empty id instead of undefined, which spares the callers a check of their
 * own.
 */
const first = (records: readonly { readonly id: string }[]) => records[0]?.id ?? '';
/**
 * The whole card is handed over, the device's own copy of the other fields included. The row with
 * two fields depends on that: the phone's card with the new goal still has the old phone number,
 * which must not overwrite the one from the laptop.
 */
const writes =
  (fields: object): Deed =>
  ({ state, updateClient }) =>
    updateClient(aClient({ ...state().clients[0], ...fields }));
const takes =
  (amount: number): Deed =>
  ({ state, updatePayment }) =>
    updatePayment(aPayment({ ...state().payments[0], amount }));
const moves =
  (time: string): Deed =>
  ({ state, updateSession }) =>
    updateSession(aSession({ ...state().sessions[0], time }));
/**
 * Passes the id and the new status and leaves any change to the package to mark itself; the
 * expected sessionsLeft in the tables shows what came of it.
 */
const marks =
  (status: 'done' | 'no_show' | 'planned'): Deed =>
  ({ state, mark }) =>
    mark(state().sessions[0]?.id ?? '', status);
/** Of the two exercises; null leaves one as it is. */
const plans =
  (...reps: (string | null)[]): Deed =>
  ({ state, updateProgram }) => {
    const program = aProgram(state().programs[0]);
    // A rep that is null or not given falls back to what the entry has. From 8 and 8, plans(null,
    // '2') hands over 8 and 2, and plans('5') hands over 5 and 8, so the list sent is complete
    // although one entry was edited.
    const days = program.days.map((day) => ({
      ...day,
      exercises: day.exercises.map((entry, at) => ({ ...entry, reps: reps[at] ?? entry.reps })),
    }));
    updateProgram({ ...program, days });
  };

/**
 * Phone and laptop both set the goal of the same month, and neither has seen the other's. The
 * expected list has one entry, so two goals for one month have to end as one.
 */
const aims =
  (amount: number): Deed =>
  ({ setCoachMonthGoal }) =>
    setCoachMonthGoal('2026-03', amount);
/** In the first client's own conditions, which begin as a copy of the general ones. */
const agrees =
  (code: ClauseCode, on: boolean): Deed =>
  ({ state, setClientPolicyOverride }) => {
    const { clients, regulation, clientPolicyOverrides } = state();
    const clientId = first(clients);
    // The first switch for a client starts from the general conditions, so the override holds the
    // full list of clauses and not just the one that was switched. Two devices that do this apart
    // produce two full lists that have to be joined.
    const policy = policyOfClient(regulation, clientPolicyOverrides, clientId);
    setClientPolicyOverride({ clientId, overriddenAt: nowInstant(), ...toggleClause(policy, code, on) });
  };

/**
 * Expected shape for toMatchObject, which ignores fields that are not named but compares the
 * length of arrays: one program, one day, exactly two exercises.
 */
const planned = (first: string, second: string) => ({
  programs: [{ days: [{ exercises: [{ reps: first }, { reps: second }] }] }],
});
/**
 * Status and balance are checked as a pair, since a session marked as held and the charge for it
 * must arrive together. The package starts with ten sessions, so one held session leaves 9.
 */
const held = (status: string, sessionsLeft: number) => ({
  sessions: [{ status }],
  activeContracts: [{ sessionsLeft }],
});

// The two ways to wake up take different paths. A page that stays open still has its edits in
// memory, while one that starts anew has to find them in what the device has stored.
describe.each(['stays open', 'starts anew'])('a phone that %s', (phoneDoes) => {
  // Columns: the phone's deed in the morning, the laptop's at noon, and what both must show in the
  // evening. Where the fields differ, both edits stay; where they meet, noon wins. A held session
  // is an exception: the move at noon is dropped and the hour stays 10:00, because it had already
  // taken place then.
  test.each<[string, Deed, Deed, object]>([
    ['a text', writes({ goal: 'утро' }), writes({ goal: 'день' }), { clients: [{ goal: 'день' }] }],
    ['two fields', writes({ goal: 'утро' }), writes({ phone: '1' }), { clients: [{ goal: 'утро', phone: '1' }] }],
    [
      'a payment, and the price that follows it',
      takes(200),
      takes(300),
      { payments: [{ amount: 300 }], activeContracts: [{ priceSnapshot: 300 }] },
    ],
    ['the goal of a month that had none', aims(100), aims(200), { coachMonthGoals: [{ amount: 200 }] }],
    ['an hour', moves('09:00'), moves('15:00'), { sessions: [{ time: '15:00' }] }],
    ['the plan of one exercise', plans('1', '1'), plans(null, '2'), planned('1', '2')],
    ['missed, then held', marks('no_show'), marks('done'), held('done', 9)],
    [
      'held, then moved: it was then',
      marks('done'),
      moves('15:00'),
      { ...held('done', 9), sessions: [{ time: '10:00' }] },
    ],
  ])('does not undo what the laptop wrote at noon: %s', async (_, inTheMorning, atNoon, expected) => {
    const { coach, device } = await coachWith(app.backend(), pricedGym());
    const phone = await launch(device, { offline: true });
    const laptop = await launch(newDevice(coach));
    // The phone types first but its edit arrives last, since the laptop saves before the phone
    // wakes. If the order of arrival decided, the morning would win in these rows; the time of
    // typing has to decide.
    await hoursAgo(9, () => inTheMorning(phone));
    await hoursAgo(3, () => atNoon(laptop));
    await laptop.saved();
    // The old page is closed before the same device is launched again, so that its edits can come
    // from the device's storage alone.
    if (phoneDoes === 'starts anew') phone.close();
    const awake = phoneDoes === 'starts anew' ? await launch(device) : phone;
    await awake.saved();
    // The phone has to take over the result as well. Were the server alone checked, a phone that
    // still showed its own morning value would go unnoticed.
    expect(awake.state()).toMatchObject(expected);
    expect(await onServer(coach)).toMatchObject(expected);
  });

  test.each([
    ['before', 9],
    ['after', 1],
  ])('adds to the first conditions of a client that the laptop has made, %s it', async (_, hours) => {
    const general = gym();
    // Both devices begin with no_show and client_pause. The phone adds prepaid_booking; the laptop
    // drops no_show and adds booking_lead_time. Joined switch by switch this gives client_pause,
    // prepaid_booking and booking_lead_time. The phone's list still has no_show, but nobody
    // switched it on there, so it must not come back.
    const regulation = { ...general.regulation, enabledClauses: ['no_show', 'client_pause'] };
    const { coach, device } = await coachWith(app.backend(), { ...general, regulation });
    const phone = await launch(device, { offline: true });
    const laptop = await launch(newDevice(coach));
    // The phone's deed runs first in both rows; the clock alone makes it earlier (9 hours ago) or
    // later (1 hour ago) than the laptop's at 3. The result has to be the same, as the two
    // switched different clauses.
    await hoursAgo(hours, () => agrees('prepaid_booking', true)(phone));
    await hoursAgo(3, () => {
      agrees('no_show', false)(laptop);
      agrees('booking_lead_time', true)(laptop);
    });
    await laptop.saved();
    if (phoneDoes === 'starts anew') phone.close();
    const awake = phoneDoes === 'starts anew' ? await launch(device) : phone;
    await awake.saved();
    const [own] = (await onServer(coach)).clientPolicyOverrides;
    expect(own?.enabledClauses?.toSorted()).toEqual(['booking_lead_time', 'client_pause', 'prepaid_booking']);
    // Nothing that was typed has been lost on either side, so there is nothing to tell the coach.
    expect(awake.overtaken()).toEqual([]);
  });
});

const inDays = (days: number) => addDays(todayLocalDate(), days);
const ofPackage =
  (change: (device: Running, contractId: string) => void): Deed =>
  (device) =>
    change(device, first(device.state().activeContracts));

// The laptop closes the package by itself at its start, because the date has passed. That is no
// decision of the coach, so what the coach did earlier on the phone has to win, though it arrives
// later. Prolonged by 14 days, a package that ended yesterday runs to day 13 from today.
test.each<[string, string, Deed, object]>([
  [
    'stays open',
    'prolonged',
    ofPackage((phone, id) => phone.extendContractExpiry(id, 14)),
    { status: 'active', expiryDate: inDays(13) },
  ],
  ['starts anew', 'paused', ofPackage((phone, id) => phone.pauseContract(id)), { status: 'paused' }],
  ['starts anew', 'ended', ofPackage((phone, id) => phone.completeContract(id)), { completionReason: 'manual' }],
])(
  'a phone that %s has %s a package before the laptop closed it for its date',
  async (phoneDoes, _, edits, expected) => {
    // Sold 31 days ago for 30 days, the package ended yesterday. The dates of the contract and of
    // its event have to agree with that.
    const soldAt = `${inDays(-31)}T09:00:00.000Z`;
    const { regulation, activeContracts, contractEvents, ...rest } = gym();
    const { coach, device } = await coachWith(app.backend(), {
      ...rest,
      regulation: { ...regulation, enabledClauses: ['package_expiry_grace'] },
      activeContracts: activeContracts.map((it) => ({
        ...it,
        activatedAt: soldAt,
        expiryDays: 30,
        expiryDate: inDays(-1),
      })),
      contractEvents: contractEvents.map((it) => ({ ...it, createdAt: soldAt })),
    });
    const phone = await launch(device, { offline: true });
    await hoursAgo(9, () => edits(phone));
    const laptop = await launch(newDevice(coach));
    // Checks the premise: the start alone has closed the package. Otherwise the phone's edit would
    // meet no closure and the rest would prove nothing.
    expect(laptop.state().activeContracts).toMatchObject([{ status: 'completed', completionReason: 'expired' }]);
    await laptop.saved();
    if (phoneDoes === 'starts anew') phone.close();
    const awake = phoneDoes === 'starts anew' ? await launch(device) : phone;
    await awake.saved();
    expect(awake.state().activeContracts).toMatchObject([expected]);
    expect(overtakenNotices(awake.overtaken(), awake.state())).toEqual([]);

    // The log is read before another device starts. That start must neither close the package
    // again nor add an event of its own, so its events have to equal the log exactly.
    const { contractEvents: log } = await onServer(coach);
    const next = await launch(newDevice(coach));
    expect(next.state().activeContracts).toMatchObject([expected]);
    expect(next.state().contractEvents).toEqual(log);
  },
);

/**
 * removeClient returns something to wait for, while a deed returns nothing; void drops it, and the
 * saved() that follows in the tests does the waiting.
 */
const deletesClient: Deed = (device) => void device.removeClient(first(device.state().clients));
const deletesPayment: Deed = (device) => device.deletePayment(first(device.state().payments));
const deletesSession: Deed = (device) => device.deleteSession(first(device.state().sessions));
const deletesProgram: Deed = (device) => device.deleteProgram(first(device.state().programs));
const deletesService: Deed = (device) => device.removeService(first(device.state().services));
/**
 * Dispatches the contract together with its activation event under one contract id, so the laptop
 * has a second package that the phone knows nothing of when it deletes the client.
 */
const sells: Deed = ({ state, dispatch }) => {
  const clientId = first(state().clients);
  const contract = aContract({ id: createId('ac'), clientId, serviceVariantId: null, expiryDate: '2999-01-01' });
  const event = anEvent({ id: createId('ce'), contractId: contract.id, type: 'contract_activated', createdAt: AT });
  dispatch({ type: 'CREATE_CONTRACT', payload: { contract, event } });
};
const isPaid: Deed = ({ state, addPayment }) =>
  addPayment(aPayment({ id: createId('pay'), clientId: first(state().clients), contractId: null, amount: 500 }));
const addsDay: Deed = ({ state, updateProgram }) => {
  const program = aProgram(state().programs[0]);
  updateProgram({ ...program, days: [...program.days, { id: createId('d'), name: 'День 2', exercises: [] }] });
};
const givesProgram: Deed = ({ state, assignClientProgram }) =>
  assignClientProgram(first(state().clients), first(state().programs));
const prices: Deed = ({ state, updateServiceVariant }) =>
  updateServiceVariant(aVariant({ ...state().serviceVariants[0], price: 2000 }));

describe.each(['lost its line', 'stays open', 'starts anew'])('a deletion on a phone that %s', (phoneDoes) => {
  // Plays one deletion from beginning to end: prepare, delete on the phone at nine hours ago, type
  // on the laptop at three hours ago, save the laptop, then wake the phone. The optional before
  // deed is done and saved on the phone's own device first, so the phone knows of it when it
  // deletes.
  async function deleteInTheMorning(deletes: Deed, typeAtNoon: Deed, before: Deed = () => {}) {
    const { coach, device } = await coachWith(app.backend(), gym());
    const desk = await launch(device);
    before(desk);
    await desk.saved();
    desk.close();
    // All that was stored long ago.
    await app.backend().sql('delete from typing_times where coach_id = $1', [coach.id]);
    // The phone is launched an hour before it deletes, so that it has loaded before its own deed
    // by the clock too. The one that lost its line starts online and is cut off in the next step;
    // the other two are offline from the start.
    const phone = await hoursAgo(10, () => launch(device, { offline: phoneDoes !== 'lost its line' }));
    phone.loseLine();
    const laptop = await launch(newDevice(coach));
    await hoursAgo(9, () => deletes(phone));
    await hoursAgo(3, () => typeAtNoon(laptop));
    await laptop.saved();
    if (phoneDoes === 'starts anew') phone.close();
    const awake = phoneDoes === 'starts anew' ? await launch(device) : phone;
    await awake.saved();
    return { coach, awake };
  }

  const card = { clients: [{ status: 'active' }], sessions: [{ status: 'planned' }] };
  // Expected lists count as well: two empty objects are the old package or payment plus the one
  // from the laptop. In these rows the deletion gives way as a whole, so the day that was added
  // stands beside the old day with both its exercises.
  test.each<[string, Deed, Deed, object]>([
    ['a client, and a package that was sold', deletesClient, sells, { ...card, activeContracts: [{}, {}] }],
    ['a client, and a payment', deletesClient, isPaid, { ...card, payments: [{}, {}] }],
    ['a client, and his session', deletesClient, marks('done'), held('done', 9)],
    ['a payment', deletesPayment, takes(300), { payments: [{ amount: 300 }] }],
    ['a session', deletesSession, moves('15:00'), { sessions: [{ time: '15:00' }] }],
    ['a program, and a new day', deletesProgram, addsDay, { programs: [{ days: [{ exercises: [{}, {}] }, {}] }] }],
    [
      'a program, and a client who is given it',
      deletesProgram,
      givesProgram,
      { programs: [{ sale: { onSale: true } }], programAssignments: [{}] },
    ],
    ['the plan of an exercise', deletesProgram, plans('5'), planned('5', '8')],
    ['a price', deletesService, prices, { services: [{}], serviceVariants: [{ price: 2000 }] }],
  ])('leaves what the laptop typed later: %s', async (_, deletes, types, expected) => {
    const { coach, awake } = await deleteInTheMorning(deletes, types);
    expect(await onServer(coach)).toMatchObject(expected);
    // Waits, because the notice need not be there as soon as the save is done. One deletion that
    // gave way makes one notice, however many records came back with it.
    await vi.waitFor(() => expect(awake.overtaken()).toHaveLength(1));
    expect(awake.state()).toMatchObject(expected);
  });

  test('gives back no charge of a session that stays', async () => {
    const comments: Deed = ({ state, updateSession }) =>
      updateSession(aSession({ ...state().sessions[0], comment: 'Колено' }));
    // The session is held and charged before the phone deletes it, so the package stands at 9.
    // Deleting it would return the charge and make 10; as the laptop's comment keeps the session,
    // the charge has to stay too.
    const { coach, awake } = await deleteInTheMorning(deletesSession, comments, marks('done'));
    expect(await onServer(coach)).toMatchObject(held('done', 9));
    await vi.waitFor(() => expect(awake.state()).toMatchObject(held('done', 9)));
  });

  test('stands where the laptop has typed something else', async () => {
    const deletesAll: Deed = (device) => {
      for (const deletes of [deletesPayment, deletesProgram, deletesService, deletesClient]) deletes(device);
    };
    const adds: Deed = ({ addProgram }) => addProgram(aProgram({ id: createId('p'), name: 'Новая', days: [] }));
    const { coach } = await deleteInTheMorning(deletesAll, adds);
    // The session was not deleted by a deed of its own: it goes with its client. The client's row
    // remains with the status deleted, and the program typed on the laptop is the one left in the
    // list.
    expect(await onServer(coach)).toMatchObject({
      clients: [{ status: 'deleted' }],
      programs: [{ name: 'Новая' }],
      ...{ sessions: [], payments: [], services: [], serviceVariants: [] },
    });
  });
});

/** The page stands still until the phone wakes up. */
const sleptThrough: Fault = async (send) => {
  // The request goes through first, so the server has stored the rows before the phone is told of
  // a failure. The phone cannot know this and has to send them again.
  await send();
  // From here the clock stands an hour later until the test restores the mocks, as it would for a
  // page that slept while its request was on the way.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000);
  throw new TypeError('Load failed');
};

describe.each([
  ['stays open', answerLost],
  ['starts anew', answerLost],
  ['sleeps through it', sleptThrough],
])('after a lost answer, a phone that %s', (phoneDoes, fault) => {
  const books: Deed = ({ state, addSession }) =>
    addSession(aSession({ id: createId('se'), clientId: first(state().clients) }));

  // Columns: what the phone enters, the request whose answer gets lost, how the laptop corrects
  // the record, and what must be stored in the end. The correction is the difficulty: sending the
  // record again must neither double it nor put the old values back.
  test.each<[string, Deed, RegExp, Deed, object]>([
    [
      'enters no payment again that was corrected',
      isPaid,
      /POST .*payments/,
      takes(50),
      { payments: [{ amount: 50 }] },
    ],
    ['plans no session again that was held', books, /POST .*sessions/, marks('done'), held('done', 9)],
  ])('%s', async (_, enters, request, corrects, expected) => {
    const { coach, device } = await coachWith(app.backend(), { ...gym(), payments: [], sessions: [] });
    const phone = await hoursAgo(10, () => launch(device));
    await hoursAgo(9, () => enters(phone));
    // The fault has to be in place before the phone's save is awaited, otherwise the answer would
    // arrive and nothing would be left to repeat.
    disturb(request, fault);
    await phone.failedSave();
    // Ends the clock that sleptThrough has set forward. Without this the laptop's correction would
    // be typed under the same shifted hour.
    vi.restoreAllMocks();
    // Keeps the phone from repeating its request before the laptop has loaded the record and
    // corrected it.
    phone.loseLine();
    const laptop = await launch(newDevice(coach));
    corrects(laptop);
    await laptop.saved();
    if (phoneDoes === 'starts anew') phone.close();
    const awake = phoneDoes === 'starts anew' ? await launch(device) : phone;
    await awake.saved();
    expect(await onServer(coach)).toMatchObject(expected);
  });
});

test('what a phone changes after a lost answer arrives, and takes along nothing that was corrected', async () => {
  const { coach, device } = await coachWith(app.backend(), { ...gym(), payments: [] });
  const phone = await hoursAgo(10, () => launch(device));
  await hoursAgo(9, () => isPaid(phone));
  disturb(/POST .*payments/, answerLost);
  await phone.failedSave();
  phone.loseLine();
  const laptop = await hoursAgo(8, () => launch(newDevice(coach)));
  await hoursAgo(7, () => takes(50)(laptop));
  await laptop.saved();
  const contractId = first(phone.state().activeContracts);
  // The phone still shows 500 and hands over the whole payment, of which the package alone is new.
  // The server has 50 from the laptop, so the right outcome is 50 with the package: the 500 was
  // not typed again.
  phone.updatePayment(aPayment({ ...phone.state().payments[0], contractId }));
  await phone.saved();
  expect(await onServer(coach)).toMatchObject({ payments: [{ amount: 50, contractId }] });
});

test('a mark that waited on a phone whose clock is ten minutes fast was made when it was made; one from a backup stays', async () => {
  const { coach, device } = await coachWith(app.backend(), gym());
  const phone = await launch(device, { offline: true });
  // The set was made 15 minutes ago and the clock is 10 minutes fast, so the phone writes down a
  // time that is 5 minutes ago. After saving, the stored time has to be 15 minutes ago again.
  const [madeAt, error] = [Date.now() - 900_000, 600_000];
  const own = { sessionId: first(phone.state().sessions), exerciseId: BUILTIN_EXERCISE };
  phone.addExerciseExecution(anExecution({ ...own, id: createId('ee') }));
  phone.addWorkoutSet(aSet({ ...own, id: createId('ws'), completedAt: new Date(madeAt + error).toISOString() }));
  phone.addWorkoutSet(aSet({ ...own, id: createId('ws'), setIndex: 1 }));
  // Kept before the global is replaced; the replacement calls it, and a call to fetch by name
  // would run into itself.
  const send = fetch;
  // Raises the number after p_now by ten minutes, so the server is told the time as this phone
  // sees it. Compared with the server's own time that shows how far the clock is off.
  const byItsClock = (body: unknown) =>
    typeof body === 'string' ? body.replace(/(?<="p_now":)\d+/, (now) => `${Number(now) + error}`) : null;
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => send(url, { ...init, body: byItsClock(init.body) }));
  await phone.saved();
  const [mark, old] = (await onServer(coach)).workoutSets.toSorted((a, b) => a.setIndex - b.setIndex);
  // Rounded to whole minutes, so that the time the test itself takes does not count, while ten
  // minutes of error would.
  expect(Math.round((Date.parse(mark?.completedAt ?? '') - madeAt) / 60_000)).toBe(0);
  // The second set has a completedAt that was not read from this phone's clock just now, so it
  // must not be moved by the ten minutes.
  expect(Date.parse(old?.completedAt ?? '')).toBe(Date.parse(aSet().completedAt));
});

test('it does not undo the hour that the coach has agreed on with a client at noon', async () => {
  const { coach, client, clientId } = await app.people();
  const session = aSession({ id: createId('se'), clientId, date: '2999-01-05', time: '10:00' });
  const device = newDevice(coach);
  const page = device.open();
  // The session is stored through a plain page, without the store around it, so that the phone has
  // it at its start and can move it offline.
  await page.save({ ...(await page.load()), sessions: [session] });
  const phone = await launch(device, { offline: true });
  await hoursAgo(9, () => moves('09:00')(phone));

  const wish = {
    kind: 'reschedule',
    targetSessionId: session.id,
    date: session.date,
    time: '15:00',
  } as const;
  const request = aBookingRequest({ id: createId('br'), clientId, ...wish });
  await insertBookingRequests([request], coach.id, client);
  const laptop = await launch(newDevice(coach));
  // Saying yes moves the session to 15:00 on the laptop. This is newer than the phone's 09:00 of
  // nine hours ago, although the phone saves last.
  await laptop.confirmBookingRequest(request.id);
  await laptop.saved();
  await phone.saved();
  expect((await onServer(coach)).sessions).toMatchObject([{ time: '15:00' }]);
});
