/** The whole store with its actions on two devices of one coach, each of which does not see what the other does. */

import { describe, expect, test, vi } from 'vitest';
import { doubleRewards } from '@/app/shell/doubleRewards';
import { addDays, todayLocalDate } from '@/core/dates/localDate';
import { createId, randomUuid } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { requestVoid } from '@/core/rest/restRequest';
import { deletedClientStub } from '@/model/clients/clientRemoval';
import { uncoveredHeldSessions } from '@/model/money/charges/uncoveredSessions';
import { expiryAfterActivation } from '@/model/money/contracts/applyContractEvent';
import { sessionDeductedUnits } from '@/model/money/contracts/deductedUnits';
import { forgivenPayments, refundOffer } from '@/model/money/payments/closingPayments';
import type { AppState } from '@/model/records/appState';
import type { ClauseCode } from '@/model/regulation/clauseCodes';
import { toggleClause } from '@/model/regulation/clauseEditing';
import {
  aBookingRequest,
  aClaim,
  aClient,
  aContract,
  aGrant,
  aNote,
  anEntry,
  anEvent,
  anExecution,
  aPayment,
  aProgram,
  aRewardRule,
  aSession,
  aSet,
  aState,
  aWorkingRule,
} from '@/model/testing/samples';
import { setsOfSession } from '@/model/workouts/session/sessionSets';
import { insertBookingRequests } from '@/persistence/client/myBookings';
import { toPaymentClaimRow } from '@/persistence/rows/paymentRows';
import { toExerciseExecutionRow, toWorkoutSetRow } from '@/persistence/rows/workoutRows';
import { disturb, neverSent, overtakenBy, setUpApplication } from '../persistence/application';
import { storeRow } from '../support/everyTable';
import { aFullCard } from '../support/fullRecords';
import { application } from '../support/people';
import { call } from '../support/steps';
import { coachWith, newDevice, onServer } from './devices';
import { AT, BUILTIN_EXERCISE } from './everySlice';
import { launch, type Running } from './launch';

const app = setUpApplication();
const OTHER_EXERCISE = 'bi-deadlift';

/** One client, a package of ten and two planned sessions. */
async function gym(changes: (state: AppState) => Partial<AppState> = () => ({})) {
  // The ids are made before the records because contract, event and sessions refer to one another,
  // and the tests need them to name a session later.
  const [clientId, contractId, first, second] = [createId('c'), createId('ac'), createId('se'), createId('se')];
  const state = aState({
    clients: [aClient({ id: clientId })],
    activeContracts: [aContract({ id: contractId, clientId, serviceVariantId: null, expiryDate: '2999-01-01' })],
    contractEvents: [anEvent({ id: createId('ce'), contractId, type: 'contract_activated', createdAt: AT })],
    sessions: [aSession({ id: first, clientId }), aSession({ id: second, clientId, time: '12:00' })],
  });
  // changes receives the finished state, so it can use the new client's id, and what it returns
  // replaces whole lists: an empty activeContracts leaves the client without a package.
  const { coach, device } = await coachWith(app.backend(), { ...state, ...changes(state) });
  return { coach, device, clientId, contractId, first, second };
}

/**
 * Records an exercise and one set of it, in that order and under the same session. The new ids
 * mean that two devices doing this create two pairs of rows for what may be the same work.
 */
function recordSet({ addExerciseExecution, addWorkoutSet }: Running, sessionId: string) {
  addExerciseExecution(anExecution({ id: createId('ee'), sessionId, exerciseId: BUILTIN_EXERCISE }));
  addWorkoutSet(aSet({ id: createId('ws'), sessionId, exerciseId: BUILTIN_EXERCISE }));
}

/**
 * Writes the rows straight into the tables as recorded by the client. No device of the coach takes
 * part, so none of them knows of the set until it loads or refreshes.
 */
async function recordAsClient(coachId: string, sessionId: string) {
  const own = { sessionId, exerciseId: BUILTIN_EXERCISE, recordedBy: 'client' } as const;
  const execution = toExerciseExecutionRow(anExecution({ ...own, id: createId('ee') }), coachId);
  await storeRow(app.backend(), 'exercise_executions', execution);
  await storeRow(app.backend(), 'workout_sets', toWorkoutSetRow(aSet({ ...own, id: createId('ws') }), coachId));
}

// Both laptops have an old view of the data. The stale one can still reach the server when it
// saves, the offline one sends its work later, and the outcome has to be the same.
describe.each([
  ['is stale', false],
  ['is offline', true],
])('while a laptop %s', (_, offline) => {
  // Without a package there is nothing to charge but the card, so the tests can see the balance of
  // the client himself. It also leaves no contract that would keep a deleted card in place.
  const withoutPackage = () => ({ activeContracts: [], contractEvents: [] });

  async function twoDevices(changes?: Parameters<typeof gym>[0]) {
    const made = await gym(changes);
    // The laptop loads before the phone does anything, which makes its view the old one in the
    // tests below.
    const laptop = await launch(made.device, { offline });
    const phone = await launch(newDevice(made.coach));
    const [card = aClient()] = phone.state().clients;
    // Starts one more device and returns its state. This checks what a fresh start makes of the
    // stored rows, including whatever the start puts right, and not just the rows themselves.
    const reloaded = async () => (await launch(newDevice(made.coach))).state();
    return { ...made, laptop, phone, card, reloaded };
  }

  test.each([
    ['a set', 'before'],
    ['a set', 'after'],
    ['a note', 'before'],
    ['a note', 'after'],
  ])('%s that is saved %s its card is deleted keeps the card', async (what, when) => {
    const { laptop, phone, card, first, coach } = await twoDevices(withoutPackage);
    // The phone saves first in either case, so swapping the roles decides whether the record or
    // the deletion reaches the server first. The one that deletes has not seen the record.
    const [worker, deleter] = when === 'before' ? [phone, laptop] : [laptop, phone];
    if (what === 'a set') recordSet(worker, first);
    else worker.addNote(aNote({ id: createId('n'), clientId: card.id }));
    await deleter.removeClient(card.id);
    await phone.saved();
    await laptop.saved();
    const stored = await onServer(coach);
    // The set or note is counted in one sum because each row records just one of them. When the
    // deletion came second, the laptop that deleted has to show the card again as well, and it is
    // told so by the notice checked below.
    for (const { clients, workoutSets, notes } of when === 'before' ? [stored, laptop.state()] : [stored])
      expect([clients.length, workoutSets.length + notes.length]).toEqual([1, 1]);
    if (when === 'before') expect(laptop.overtaken()[0]).toMatchObject({ deleted: true, record: { id: card.id } });
  });

  test('a card with nothing unseen under it is deleted', async () => {
    const { laptop, card, first, coach } = await twoDevices(withoutPackage);
    // The laptop deletes what it has recorded itself, so nothing under the card is unknown to it.
    // This is the counterpart of the test before: a deletion must not be held up by the records of
    // the device that asks for it.
    recordSet(laptop, first);
    laptop.addNote(aNote({ id: createId('n'), clientId: card.id }));
    if (!offline) await laptop.saved();
    await laptop.removeClient(card.id);
    await laptop.saved();
    expect(await onServer(coach)).toMatchObject({ clients: [], sessions: [], notes: [], workoutSets: [] });
  });

  test('a new package takes the payments as the phone has left them', async () => {
    const { laptop, phone, card, coach } = await twoDevices(({ clients: [client] }) => ({
      ...withoutPackage(),
      payments: [1000, 2000].map((amount) =>
        aPayment({ id: createId('pay'), clientId: client?.id ?? '', contractId: null, amount }),
      ),
    }));
    // The phone removes the payment of 1000 and raises the one of 2000 to 2500. The laptop still
    // sees both old amounts when it creates the package.
    for (const payment of phone.state().payments) {
      if (payment.amount === 1000) phone.deletePayment(payment.id);
      else phone.updatePayment({ ...payment, amount: 2500 });
    }
    await phone.saved();
    const contract = aContract({ id: createId('ac'), clientId: card.id, serviceVariantId: null });
    const event = anEvent({ id: createId('ce'), contractId: contract.id, type: 'contract_activated', createdAt: AT });
    // applyClientBalance gives the free payments to the new package. The laptop means two
    // payments, yet one has to arrive: 2500 with this contract. Neither may the deleted one return
    // nor the old amount of 2000.
    laptop.dispatch({ type: 'CREATE_CONTRACT', payload: { contract, event, applyClientBalance: true } });
    await laptop.saved();
    expect((await onServer(coach)).payments).toMatchObject([{ amount: 2500, contractId: contract.id }]);
  });

  test('a place has one reward, though both devices have set one', async () => {
    const { laptop, phone, reloaded } = await twoDevices();
    const rule = { kind: 'month_place', threshold: 1, reward: 'discount' } as const;
    // The phone's rule is the newer one by createdAt but is saved first. The later time of setting
    // has to decide, not the later save, so 15 percent stay and the 20 from the laptop go.
    phone.saveRewardRule({ ...rule, percent: 15, createdAt: '2026-03-05T09:00:00.000Z' });
    laptop.saveRewardRule({ ...rule, percent: 20, createdAt: '2026-03-05T08:00:00.000Z' });
    for (const device of [phone, laptop]) await device.saved();
    expect((await reloaded()).rewardRules).toMatchObject([{ percent: 15 }]);
  });

  test('a leave prolongs every package once, whichever device has entered it or sold the package', async () => {
    const { laptop, phone, card, reloaded } = await twoDevices(({ regulation, activeContracts }) => ({
      regulation: { ...regulation, enabledClauses: ['coach_leave_extends_expiry'] },
      activeContracts: activeContracts.map((it) => ({
        ...it,
        expiryDays: 9000,
        expiryDate: expiryAfterActivation(AT, 9000),
      })),
    }));
    const [inDays, terms] = [
      (days: number) => addDays(todayLocalDate(), days),
      { service: null, variant: null, sessions: 8, price: 24_000, expiryDays: 30, sessionType: 'personal' } as const,
    ];
    // The laptop sells a second package of 30 days before it enters the leave, and the phone does
    // not know of this package. Its own leave of two days therefore has to reach a package that it
    // has never seen.
    laptop.issueContract(card.id, terms, false, null);
    // Both devices enter the same five days, 10 to 14 with both ends counted, and the phone adds
    // two more, 20 to 21. Each package should gain 5 + 2 = 7 days; counting the shared leave twice
    // would make 12.
    for (const device of [phone, laptop]) device.addCoachLeavePeriod(inDays(10), inDays(14), '');
    phone.addCoachLeavePeriod(inDays(20), inDays(21), '');
    await phone.saved();
    await laptop.saved();
    // Two devices start at the same moment, and both find leaves and packages on the server.
    // Whatever they put right must be done once, so the dates are read after that by a third
    // start.
    await Promise.all([reloaded(), reloaded()]);
    const { activeContracts } = await reloaded();
    // Dates written as year, month and day sort as text in the order of time, so the 30-day
    // package comes before the one of 9000 days.
    expect(activeContracts.map(({ expiryDate }) => expiryDate).sort()).toEqual([
      inDays(30 + 5 + 2),
      addDays(expiryAfterActivation(AT, 9000) ?? '', 5 + 2),
    ]);
  });

  test.each([
    ['the phone', 0],
    ['the laptop', 1],
  ])('the days that two leaves share prolong a package once, though %s saves first', async (_, first) => {
    const { laptop, phone, coach, reloaded } = await twoDevices(({ regulation, activeContracts }) => ({
      regulation: { ...regulation, enabledClauses: ['coach_leave_extends_expiry'] },
      activeContracts: activeContracts.map((it) => ({
        ...it,
        expiryDays: 9000,
        expiryDate: expiryAfterActivation(AT, 9000),
      })),
    }));
    const inDays = (days: number) => addDays(todayLocalDate(), days);
    // The leaves cover days 10 to 14 and 12 to 18. Together that is 10 to 18, or nine days, hence
    // 9009. Adding up the two lengths of 5 and 7 would give twelve and count days 12 to 14 twice.
    phone.addCoachLeavePeriod(inDays(10), inDays(14), '');
    laptop.addCoachLeavePeriod(inDays(12), inDays(18), '');
    const devices = [phone, laptop];
    // Whichever device saves second has entered its leave without knowing the other, so both
    // orders are tried: the overlap has to be found from either side.
    for (const device of first === 0 ? devices : devices.reverse()) await device.saved();
    await reloaded();
    expect((await onServer(coach)).activeContracts).toMatchObject([{ expiryDate: expiryAfterActivation(AT, 9009) }]);
  });

  test('its pause keeps the days that the phone has added', async () => {
    const { laptop, phone, contractId, reloaded } = await twoDevices(({ activeContracts }) => ({
      activeContracts: activeContracts.map((it) => ({
        ...it,
        expiryDays: 9000,
        expiryDate: expiryAfterActivation(AT, 9000),
      })),
    }));
    phone.extendContractExpiry(contractId, 7);
    await phone.saved();
    // The laptop still has the date of 9000 days when it pauses the package. Its record carries
    // that old date along, but the coach changed the status there and not the date, so the seven
    // days have to remain.
    laptop.pauseContract(contractId);
    await laptop.saved();
    expect((await reloaded()).activeContracts).toMatchObject([
      { status: 'paused', expiryDate: expiryAfterActivation(AT, 9007) },
    ]);
  });

  // Each device charges a session to a client without a package, starting from the same old
  // balance. If the balance were stored as the device has it, the second save would write -1 over
  // -1. The charges have to add up to -2 and return to 0 when both sessions are deleted.
  test('two sessions held without a package, one here and one there, are both owed, and leave nothing when deleted', async () => {
    const { laptop, phone, first, second, coach, reloaded } = await twoDevices(withoutPackage);
    phone.mark(first, 'done');
    await phone.saved();
    laptop.mark(second, 'done');
    await laptop.saved();
    const next = await launch(newDevice(coach));
    expect(next.state().clients).toMatchObject([{ sessionsLeft: -2 }]);
    for (const id of [first, second]) next.deleteSession(id);
    await next.saved();
    expect(await reloaded()).toMatchObject({ clients: [{ sessionsLeft: 0 }], activeContracts: [] });
  });

  test.each(['forgives a debt', 'refunds a package'])('it %s as the phone did: that counts once', async (deed) => {
    const paid = deed === 'refunds a package' ? 10_000 : 0;
    const { laptop, phone, card, coach } = await twoDevices(({ activeContracts, clients }) => ({
      activeContracts: activeContracts.map((it) => ({ ...it, priceSnapshot: 10_000 })),
      payments: paid
        ? [aPayment({ id: createId('pay'), clientId: clients?.[0]?.id ?? '', contractId: null, amount: paid })]
        : [],
    }));
    // The phone does the deed and saves, then the laptop does the same from a state that does not
    // show it. Each takes the contract and the amounts from its own state, so the laptop's offer
    // is worked out as if nothing had happened.
    for (const device of [phone, laptop]) {
      const { activeContracts } = device.state();
      const [contract = aContract()] = activeContracts;
      if (paid) device.refundContract(contract, refundOffer(contract, device.state()));
      else
        for (const payment of forgivenPayments(card.id, 3000, device.state(), '2026-03-02', AT))
          device.addPayment(payment);
      await device.saved();
    }
    const { payments } = await onServer(coach);
    // Refunds and forgiven debts are payments of another kind, so the ordinary payment is left out
    // and exactly one must remain.
    expect(payments.filter(({ kind }) => kind !== 'payment')).toHaveLength(1);
  });

  test.each([
    ['goes on', false],
    ['is opened anew', true],
  ])(
    'it grants rewards as the phone did, and %s: each is granted once, and one that is used stays used',
    async (_, anew) => {
      const { laptop, phone, card, contractId, device, coach } = await twoDevices();
      const rule = aRewardRule({ id: createId('rr'), reward: 'gift' });
      // One device grants six rewards: two for points, one for a friend, two for months and one
      // for a year. The points reward may be granted twice in a row by one coach, while the same
      // two from the other device must not make four.
      for (const { grantPointsReward, grantFriendReward, grantPeriodRewards } of [phone, laptop]) {
        grantPointsReward(card.id, rule);
        grantPointsReward(card.id, rule);
        grantFriendReward(card.id, card.id, rule);
        for (const period of ['2025-11', '2025-12']) grantPeriodRewards('month', period, [{ clientId: card.id, rule }]);
        grantPeriodRewards('year', '2025', [{ clientId: card.id, rule }]);
      }
      // The phone uses its six grants on the package. The laptop has the same six as unused, and
      // they must not wipe out contractId when they arrive later.
      const used = phone.state().rewardGrants.map((grant) => ({ ...grant, contractId, appliedAt: AT }));
      phone.dispatch({ type: 'APPLY_REWARDS', payload: { grants: used, events: [] } });
      await phone.saved();
      // Closed without a save, the laptop has to send its grants from what the device has stored.
      if (anew) laptop.close();
      const { saved, state } = anew ? await launch(device) : laptop;
      await saved();
      for (const { rewardGrants } of anew ? [await onServer(coach), state()] : [await onServer(coach)])
        expect(rewardGrants.map((grant) => grant.contractId)).toEqual(Array(6).fill(contractId));
    },
  );

  test('it sells with the rewards that the phone has used: they stay with the first package while that stands', async () => {
    // One gift and one discount of 10 percent, both free when the two devices load, so that each
    // device believes it can spend them.
    const { laptop, phone, card, reloaded } = await twoDevices(({ clients: [client] }) => ({
      rewardGrants: (['gift', 'discount'] as const).map((reward) => {
        const percent = reward === 'discount' ? 10 : null;
        return aGrant({ id: createId('rg'), clientId: client?.id ?? '', reward, percent });
      }),
    }));
    const sold: string[] = [];
    // Both sell the same terms with the same two rewards. 1000 less 10 percent is 900, and the
    // gift makes nine sessions out of eight. The client was promised this twice, so both packages
    // keep their terms, though the grants can belong to one of them only.
    for (const device of [phone, laptop]) {
      const terms = { service: null, variant: null, sessions: 8, price: 1000, expiryDays: null } as const;
      device.issueContract(card.id, { ...terms, sessionType: 'personal' });
      sold.push(device.state().activeContracts.at(-1)?.id ?? '');
      await device.saved();
    }
    const [first = '', second = ''] = sold;
    // The laptop saved second and spent what was already spent, so it is the one where the coach
    // has to hear of it.
    await vi.waitFor(() => expect(doubleRewards(laptop.overtaken(), laptop.state())).toHaveLength(1));
    const { activeContracts } = await reloaded();
    for (const id of sold)
      expect(activeContracts).toContainEqual(expect.objectContaining({ id, priceSnapshot: 900, sessionsTotal: 9 }));

    // The rows run in this order and build on each other. At first nothing is cancelled and the
    // first package holds both grants; when it is cancelled they pass to the second; when that
    // goes too, they are free again.
    for (const [cancelled, holder] of [
      ['', first],
      [first, second],
      [second, null],
    ]) {
      if (cancelled) phone.cancelContract(cancelled);
      await phone.saved();
      // Loaded after the save, so that the phone goes into the next round with the holder as it
      // now stands on the server.
      await phone.loadNewest();
      expect((await reloaded()).rewardGrants.map(({ contractId }) => contractId)).toEqual([holder, holder]);
    }
  });

  test.each(['done', 'no_show'] as const)(
    'it marks a session as %s that the phone has moved: it was then',
    async (status) => {
      const { laptop, phone, first, reloaded } = await twoDevices();
      // Taken before the phone moves the session, and compared at the end: a session marked as
      // held or missed took place at the time that the marking device showed.
      const session = phone.state().sessions.find(({ id }) => id === first);
      phone.updateSession(aSession({ ...session, date: '2999-01-01', time: '18:00' }));
      await phone.saved();
      laptop.mark(first, status);
      await laptop.saved();
      const { date, time } = aSession(session);
      expect((await reloaded()).sessions).toContainEqual(expect.objectContaining({ id: first, status, date, time }));
    },
  );

  test('its edit of a card keeps the balance that the phone has counted', async () => {
    const { laptop, phone, card, first, coach } = await twoDevices(withoutPackage);
    phone.mark(first, 'done');
    await phone.saved();
    laptop.updateClient({ ...card, phone: '+7 000' });
    await laptop.saved();
    // The laptop's card still has the balance from before the charge and sends it along with the
    // phone number. The balance has to follow the charges, so one less than on that card is right.
    expect((await onServer(coach)).clients).toMatchObject([{ phone: '+7 000', sessionsLeft: card.sessionsLeft - 1 }]);
  });
});

describe.each([
  ['both online', false],
  ['one of them offline', true],
])('two devices edit different fields, %s', (_, offline) => {
  test.each([
    ['clients', { goal: 'бег' }, { phone: '+7 000' }],
    ['sessions', { comment: 'колено' }, { time: '18:00' }],
    ['notes', { text: 'позвонить' }, { done: true }],
    ['programs', { name: 'Сила' }, { durationWeeks: 4 }],
  ] as const)('of one record of %s: both edits stay', async (slice, one, other) => {
    // The slice is given by name, so one piece of code tries the same rule on four kinds of
    // records. The phone saves its field first, and the laptop then sends a record in which that
    // field is still old.
    const { coach, device } = await gym(() => ({
      notes: [aNote({ id: createId('n') })],
      programs: [aProgram({ id: createId('p') })],
    }));
    const laptop = await launch(device, { offline });
    const phone = await launch(newDevice(coach));
    const id = phone.state()[slice][0]?.id;
    const edit = ({ state, importState }: Running, changes: object) => {
      const records: readonly { readonly id: string }[] = state()[slice];
      // Replaces one record in the list and hands the whole state back, the way a general change
      // arrives, without going through an action made for a certain field.
      importState({ ...state(), [slice]: records.map((it) => (it.id === id ? { ...it, ...changes } : it)) });
    };
    edit(phone, one);
    await phone.saved();
    edit(laptop, other);
    await laptop.saved();
    expect((await onServer(coach))[slice]).toContainEqual(expect.objectContaining({ id, ...one, ...other }));
  });

  test('of two exercises of a program: both edits stay', async () => {
    const exercises = [1, 2].map(() => anEntry({ id: createId('pe'), exerciseId: BUILTIN_EXERCISE }));
    const days = [{ id: createId('d'), name: 'День 1', exercises }];
    const { coach, device } = await gym(() => ({ programs: [aProgram({ id: createId('p'), days })] }));
    const laptop = await launch(device, { offline });
    const phone = await launch(newDevice(coach));
    const edit = ({ state, updateProgram }: Running, at: number, reps: string) => {
      const [program = aProgram()] = state().programs;
      // The list is built from the exercises as they were at the start, so each device hands over
      // its neighbour's old value. From the phone comes 5 for the first, from the laptop 12 for
      // the second, and neither may cancel the other.
      const edited = exercises.map((entry, index) => (index === at ? { ...entry, reps } : entry));
      updateProgram({ ...program, days: days.map((day) => ({ ...day, exercises: edited })) });
    };
    edit(phone, 0, '5');
    await phone.saved();
    edit(laptop, 1, '12');
    await laptop.saved();
    expect((await onServer(coach)).programs[0]?.days[0]?.exercises).toMatchObject([{ reps: '5' }, { reps: '12' }]);
  });

  describe('of the list of a program', () => {
    const entry = (note: string) => anEntry({ id: createId('pe'), exerciseId: BUILTIN_EXERCISE, note });
    const day = (name: string, notes: string) => ({ id: createId('d'), name, exercises: [...notes].map(entry) });
    // Writes a program as short words: the name of a day and then the notes of its exercises in
    // order. Thus 1abc is day 1 with the exercises a, b and c, and a changed order shows at once.
    const outline = ({ programs }: AppState) =>
      programs.flatMap(({ days }) => days.map((one) => one.name + one.exercises.map(({ note }) => note).join('')));
    type Days = ReturnType<typeof aProgram>['days'];
    // Applies a change to the exercises of the first day and leaves the other days as they are.
    // The empty day is there for the types; the programs used here have a first day.
    const inFirst =
      (change: (entries: Days[number]['exercises']) => Days[number]['exercises']) =>
      ([first = day('', ''), ...others]: Days): Days => [{ ...first, exercises: change(first.exercises) }, ...others];

    // A new entry gets a new id on each call, so the x of the phone and the x of the laptop are
    // two exercises and both have to stay.
    const addEntry = inFirst((entries) => [...entries, entry('x')]);
    const addDay = (days: Days) => [...days, day('4', 'x')];
    const deleteFirstDay = (days: Days) => days.slice(1);

    // The first change is the phone's and is saved first, the second is made by the laptop on the
    // old list. Taking out b here and a there leaves c. An added x survives a new order: abcx and
    // cba give cbax. A deleted day returns whole if something was added to it, but stays deleted
    // if the other merely took something out.
    test.each<[string, (days: Days) => Days, (days: Days) => Days, string[]]>([
      ['both add an exercise', addEntry, addEntry, ['1abcxx', '2d', '3e']],
      ['both add a day', addDay, addDay, ['1abc', '2d', '3e', '4x', '4x']],
      [
        'each takes out an exercise',
        inFirst((entries) => entries.toSpliced(1, 1)),
        inFirst((entries) => entries.slice(1)),
        ['1c', '2d', '3e'],
      ],
      ['each deletes a day', (days) => days.toSpliced(1, 1), deleteFirstDay, ['3e']],
      [
        'one adds an exercise and the other sorts them',
        addEntry,
        inFirst((entries) => entries.toReversed()),
        ['1cbax', '2d', '3e'],
      ],
      ['one deletes the day to which the other adds an exercise', deleteFirstDay, addEntry, ['1abcx', '2d', '3e']],
      [
        'one deletes the day from which the other takes an exercise',
        deleteFirstDay,
        inFirst((entries) => entries.slice(1)),
        ['2d', '3e'],
      ],
    ])('%s', async (_, one, other, expected) => {
      // The ids of days and exercises are the same on both devices, which is what lets the two
      // lists be compared entry by entry rather than by place.
      const days = [day('1', 'abc'), day('2', 'd'), day('3', 'e')];
      const { coach, device } = await gym(() => ({ programs: [aProgram({ id: createId('p'), days })] }));
      const laptop = await launch(device, { offline });
      const phone = await launch(newDevice(coach));
      const edit = ({ state, updateProgram }: Running, change: (days: Days) => Days) => {
        const [program = aProgram()] = state().programs;
        updateProgram({ ...program, days: change(program.days) });
      };
      edit(phone, one);
      await phone.saved();
      edit(laptop, other);
      await laptop.saved();
      expect(outline(await onServer(coach))).toEqual(expected);
    });
  });

  test('of the list of conditions: each condition is as it was last switched', async () => {
    const { coach, device } = await gym(({ regulation }) => ({
      regulation: { ...regulation, enabledClauses: ['no_show', 'client_pause'] },
    }));
    const laptop = await launch(device, { offline });
    const phone = await launch(newDevice(coach));
    const toggle = ({ state, updateRegulation }: Running, code: ClauseCode, on: boolean) =>
      updateRegulation(toggleClause(state().regulation, code, on));
    // The laptop switches one clause before the phone does anything and another after the phone
    // has saved. Starting from no_show and client_pause, two are switched on and the two old ones
    // off, by different devices. The laptop's list still contains no_show, but it was not switched
    // there and so stays off.
    toggle(laptop, 'client_lateness', true);
    toggle(phone, 'prepaid_booking', true);
    toggle(phone, 'no_show', false);
    await phone.saved();
    toggle(laptop, 'client_pause', false);
    await laptop.saved();
    expect((await onServer(coach)).regulation.enabledClauses.toSorted()).toEqual([
      'client_lateness',
      'prepaid_booking',
    ]);
  });

  test('of a card that the other has deleted: it comes back whole', async () => {
    const whole = { goal: 'бег', healthNotes: 'колено', tags: ['утро'] };
    const { coach, device } = await coachWith(
      app.backend(),
      aState({ clients: [aClient({ id: createId('c'), ...whole })] }),
    );
    const laptop = await launch(device, { offline });
    const phone = await launch(newDevice(coach));
    const [card = aClient()] = phone.state().clients;
    await phone.removeClient(card.id);
    await phone.saved();
    // One field is edited, but the row is gone from the server. Sending that field alone would
    // bring back a card without goal, health notes and tags, so the whole card has to be sent.
    laptop.updateClient({ ...card, phone: '+7 000' });
    await laptop.saved();
    expect((await onServer(coach)).clients).toMatchObject([{ ...whole, phone: '+7 000' }]);
  });
});

// The correction is what the laptop changes by itself while loading, the decision is what the
// coach does on the phone; null means that he deletes the record. A correction may be stored
// beside a decision, but it must neither push one aside nor bring a deleted record back.
test.each([
  ['a package that the phone pauses', 'activeContracts', { expiryDate: '2999-01-08' }, { status: 'paused' }],
  ['a session that the phone holds', 'sessions', { contractId: `ac-${randomUuid()}` }, { status: 'done' }],
  ['a session that the phone deletes', 'sessions', { contractId: `ac-${randomUuid()}` }, null],
] as const)('what a load puts right by itself decides nothing: %s', async (_, slice, correction, decision) => {
  const { coach, device } = await gym();
  // Changes the first record of the list or takes it out, and works for both corrections and
  // decisions.
  const change = (state: AppState, changes: object | null) => {
    const [first, ...others]: readonly object[] = state[slice];
    return { ...state, [slice]: changes ? [{ ...first, ...changes }, ...others] : others };
  };
  const laptop = device.open();
  const corrected = change(await laptop.load(), correction);
  // Tells the page that the difference from what it has loaded is its own correction. Without this
  // note the changed record would look like something the coach has typed.
  laptop.noteCorrected(corrected);
  const phone = newDevice(coach).open();
  const after = change(await phone.load(), decision);
  await phone.save(after);
  await laptop.save(corrected);
  const [, ...others] = after[slice];
  // If the record still exists, it ends with the correction and the decision together. If the
  // phone has deleted it, the list stays as the phone has left it.
  const expected = decision ? [{ ...correction, ...decision }, ...others] : after[slice];
  expect((await onServer(coach))[slice]).toMatchObject(expected);
});

test('the coach is told whose payer the phone has given a payer of his own', async () => {
  const [irina, pavel, oleg] = [
    aClient({ id: createId('c') }),
    aClient({ id: createId('c') }),
    aClient({ id: createId('c') }),
  ];
  const { coach, device } = await coachWith(app.backend(), aState({ clients: [irina, pavel, oleg] }));
  const laptop = await launch(device, { offline: true });
  const phone = await launch(newDevice(coach));
  // The laptop makes the second client pay for the first, while the phone gives that second client
  // a payer of his own. Each edit is fine by itself, but together they would make a chain, in
  // which the payer is paid for by someone else.
  laptop.updateClient({ ...irina, payerClientId: pavel.id });
  phone.updateClient({ ...pavel, payerClientId: oleg.id });
  await phone.saved();
  await laptop.saved();
  // The first client's link is the one given up. The card itself is still there, so the notice
  // says deleted: false, and the coach can choose a payer again.
  await vi.waitFor(() => expect(laptop.overtaken()).toMatchObject([{ record: { id: irina.id }, deleted: false }]));
  // Clients without a payer add nothing to the list, so this also proves that one link alone is
  // left.
  expect(laptop.state().clients.flatMap((client) => client.payerClientId ?? [])).toEqual([oleg.id]);
});

test('a set that was pushed before the page was killed is not sent again over a correction', async () => {
  const { coach, device, first } = await gym();
  const page = device.open();
  const loaded = await page.load();
  const own = { sessionId: first, exerciseId: BUILTIN_EXERCISE };
  const facts = {
    exerciseExecutions: [anExecution({ ...own, id: createId('ee') })],
    workoutSets: [aSet({ ...own, id: createId('ws'), reps: 5 })],
  };
  // The device notes the set as unsaved, then the set is pushed to the server, then the page ends
  // before anything else is saved. The next start therefore finds a set in its notes that the
  // server already has.
  page.noteUnsaved({ ...loaded, ...facts });
  await page.workoutSets.pushCoachFacts(facts);
  page.closeAfter(0);

  const other = newDevice(coach).open();
  const seen = await other.load();
  // Another device corrects the reps from 5 to 8 in between. If the next start sent its noted set
  // again, the 5 would be back.
  await other.save({ ...seen, workoutSets: seen.workoutSets.map((set) => ({ ...set, reps: 8 })) });
  await launch(device);
  expect((await onServer(coach)).workoutSets).toMatchObject([{ reps: 8 }]);
});

// The tablet's view is old in both cases: one is online but has not loaded again, the other holds
// its work back until it is asked to save.
describe.each([
  ['has been open since the morning', false],
  ['is offline', true],
])('a tablet that %s', (_, offline) => {
  // Two different sessions take two of the ten and leave 8. The same session held on both devices
  // is one session and leaves 9, although each device has made a charge for it.
  test.each([
    ['another session', 'second', 8],
    ['the same session', 'first', 9],
  ] as const)('holds %s: each is charged once, and what the phone typed stays', async (_, held, sessionsLeft) => {
    const { coach, device, contractId, ...ids } = await gym();
    const tablet = await launch(device, { offline });
    const phone = await launch(newDevice(coach));
    // The phone changes three records before the tablet saves: the session, the card and the
    // package. The tablet's own mark touches the package as well and must leave the seven added
    // days alone.
    phone.mark(ids.first, 'done');
    phone.updateClient(aClient({ ...phone.state().clients[0], phone: '+7 000' }));
    phone.extendContractExpiry(contractId, 7);
    await phone.saved();
    tablet.mark(ids[held], 'done');
    await tablet.saved();

    // Two starts at the same moment check that putting the charges right is not done twice; the
    // count is read after both.
    await Promise.all([launch(newDevice(coach)), launch(newDevice(coach))]);
    expect(await onServer(coach)).toMatchObject({
      clients: [{ phone: '+7 000' }],
      activeContracts: [{ sessionsLeft, expiryDate: '2999-01-08' }],
    });
  });

  // The session was held on the phone, and the tablet still sees it as planned. Moving or deleting
  // it must not leave a held session without its charge or a charge without its session, so it
  // stays held with 9 left.
  test.each([
    ['moves', [{ status: 'done', time: '18:00' }], 9],
    ['deletes', [{ status: 'done' }], 9],
    ['holds and deletes', [{ status: 'done' }], 9],
  ])('%s a session that the phone has held: status and charge agree', async (deed, sessions, sessionsLeft) => {
    const { coach, device, first, second } = await gym();
    const tablet = await launch(device, { offline });
    const phone = await launch(newDevice(coach));
    phone.mark(first, 'done');
    await phone.saved();
    if (deed === 'holds and deletes') tablet.mark(first, 'done');
    // A tablet that holds and deletes passes through both lines, which gives it a charge and a
    // return of its own for a session that the phone has charged already.
    if (deed !== 'moves') tablet.deleteSession(first);
    else tablet.updateSession(aSession({ ...tablet.state().sessions.find(({ id }) => id === first), time: '18:00' }));
    // The phone has not touched the second session, so this deletion is an ordinary one and
    // succeeds. The expected list therefore has a single entry.
    tablet.deleteSession(second);
    await tablet.saved();

    await launch(newDevice(coach));
    expect(await onServer(coach)).toMatchObject({ sessions, activeContracts: [{ sessionsLeft }] });
  });

  // These are decisions about the outcome of the session, unlike a move or a deletion made in
  // ignorance, so the later one counts. Free of charge or missed gives the session back and makes
  // 10; a late cancellation that is charged keeps 9.
  test.each([
    ['cancels for free', 'cancelled', false, 10],
    ['cancels with a charge', 'cancelled', true, 9],
    ['marks as missed', 'no_show', undefined, 10],
  ] as const)('%s a session that the phone has held: that decides', async (_, status, lateCancelCharge, left) => {
    const { coach, device, first } = await gym();
    const tablet = await launch(device, { offline });
    const phone = await launch(newDevice(coach));
    phone.mark(first, 'done');
    await phone.saved();
    // The record still has the status from before the phone held the session, so the tablet does
    // not know that there is a charge to return.
    const stale = tablet.state().sessions.find(({ id }) => id === first);
    tablet.updateSession(aSession({ ...stale, status }), { lateCancelCharge });
    await tablet.saved();
    expect((await launch(newDevice(coach))).state().activeContracts).toMatchObject([{ sessionsLeft: left }]);
  });

  // When a package is cancelled, the sessions held on it lose their cover and wait for payment,
  // the one from the tablet too. After a refund the account was settled with the coach's consent,
  // so nothing is left open.
  test.each([
    ['it waits for payment with the one held before', false, ['first', 'second']],
    ['it stays paid for when there was a refund', true, []],
  ] as const)('holds a session while the phone cancels its package: %s', async (_, isRefunded, waiting) => {
    const { coach, device, contractId, ...ids } = await gym(({ clients: [client], activeContracts }) => ({
      activeContracts: activeContracts.map((it) => ({ ...it, priceSnapshot: 10_000 })),
      payments: [aPayment({ id: createId('pay'), clientId: client?.id ?? '', contractId: null, amount: 10_000 })],
    }));
    const phone = await launch(newDevice(coach));
    phone.mark(ids.first, 'done');
    await phone.saved();
    // The tablet starts after the first session was held and saved, so it knows of that one. What
    // it does not see is the cancellation that follows.
    const tablet = await launch(device, { offline });
    tablet.mark(ids.second, 'done');
    // Taken from the phone after the first session was charged, so that the refund is worked out
    // from what has really been used.
    const [contract = aContract()] = phone.state().activeContracts;
    if (isRefunded) phone.refundContract(contract, refundOffer(contract, phone.state()));
    phone.cancelContract(contractId);
    await phone.saved();
    await tablet.saved();

    await Promise.all([launch(newDevice(coach)), launch(newDevice(coach))]);
    const { sessions, contractEvents } = await onServer(coach);
    const uncovered = uncoveredHeldSessions(contract.clientId, '', sessions, contractEvents).map(({ id }) => id);
    // The names in the table become ids here, as the ids differ from run to run. Both sides are
    // sorted because the order has no meaning.
    expect(uncovered.sort()).toEqual(waiting.map((name) => ids[name]).sort());
  });

  test('holds by mistake and takes it back a session that the phone has held: it stays held', async () => {
    const { coach, device, first } = await gym();
    const tablet = await launch(device, { offline });
    const phone = await launch(newDevice(coach));
    phone.mark(first, 'done');
    await phone.saved();
    // Done and then planned again leaves the tablet where it began: it has taken back its own mark
    // and not the phone's. Sending its last status as it is would undo a session that was really
    // held.
    for (const status of ['done', 'planned'] as const) tablet.mark(first, status);
    await tablet.saved();
    await launch(newDevice(coach));
    const expected = { sessions: expect.arrayContaining([expect.objectContaining({ id: first, status: 'done' })]) };
    expect(await onServer(coach)).toMatchObject({ ...expected, activeContracts: [{ sessionsLeft: 9 }] });
  });

  test.each(['phone', 'client'])(
    'deletes two sessions: the one in which the %s has recorded since stays, with all its sets',
    async (who) => {
      const { coach, device, first, second } = await gym();
      // The client's set in the second session is stored before the device loads, so the tablet
      // knows of it and may delete it. What is recorded in the first session comes later and is
      // unknown to the tablet.
      await recordAsClient(coach.id, second);
      const morning = await launch(device);
      for (const id of [first, second]) recordSet(morning, id);
      await morning.saved();
      // The morning page belongs to the same device as the tablet, which therefore starts with
      // these sets, even without a line.
      morning.close();
      const tablet = await launch(device, { offline });
      const phone = await launch(newDevice(coach));
      if (who === 'phone') recordSet(phone, first);
      else await recordAsClient(coach.id, first);
      await phone.saved();
      tablet.deleteRecurringSessions([first, second]);
      await tablet.saved();

      // Two of each: the set from the morning and the one recorded since. The session must not
      // come back with the new set alone, while the second session goes with everything in it.
      const both = [{ sessionId: first }, { sessionId: first }];
      const expected = { sessions: [{ id: first }], exerciseExecutions: both, workoutSets: both };
      expect(await onServer(coach)).toMatchObject(expected);
      expect(tablet.state()).toMatchObject(expected);
      expect(tablet.overtaken()).toMatchObject([{ deleted: true, record: { id: first } }]);
    },
  );

  test('edits a held session that the phone has deleted: it comes back with its charge, its workout and its chat', async () => {
    const { coach, device, first, clientId } = await gym();
    // A row for the table itself, so the ids are turned into the form that the database uses.
    const question = { coach_id: coach.id, client_id: toDbId(clientId), session_id: toDbId(first), created_at: AT };
    await storeRow(app.backend(), 'workout_messages', { ...question, id: randomUuid(), author: 'client' });
    const morning = await launch(device);
    recordSet(morning, first);
    morning.mark(first, 'done');
    await morning.saved();
    morning.close();
    // The tablet starts with the session held, charged and with one set. After that the phone
    // deletes the session, which takes away the workout and returns the charge.
    const tablet = await launch(device, { offline });
    const phone = await launch(newDevice(coach));
    phone.deleteSession(first);
    await phone.saved();
    tablet.updateSession(aSession({ ...tablet.state().sessions.find(({ id }) => id === first), comment: 'колено' }));
    // Together with the set from the morning this makes two. The tablet has to bring back more
    // than the comment that was edited, or a held session would stand there without its charge and
    // its first set.
    tablet.addWorkoutSet(aSet({ id: createId('ws'), sessionId: first, exerciseId: BUILTIN_EXERCISE, setIndex: 1 }));
    await tablet.saved();

    // A further start is made for the online tablet alone. For the offline one the charge has to
    // be right straight after its own save.
    if (!offline) await launch(newDevice(coach));
    const { activeContracts, contractEvents, workoutSets, workoutMessages } = await onServer(coach);
    expect(workoutSets).toHaveLength(2);
    expect(workoutMessages).toMatchObject([{ sessionId: first }]);
    expect(activeContracts).toMatchObject([{ sessionsLeft: 9 }]);
    // The events of this session have to add up to one unit, whatever was charged, returned and
    // charged again in between.
    expect(sessionDeductedUnits(contractEvents, first)).toBe(1);
  });

  test('takes one set back and records another in a session that the phone has deleted: only the other is there', async () => {
    const { coach, device, first } = await gym();
    const morning = await launch(device);
    recordSet(morning, first);
    await morning.saved();
    morning.close();
    const tablet = await launch(device, { offline });
    const phone = await launch(newDevice(coach));
    phone.deleteSession(first);
    await phone.saved();
    // The tablet takes back the set from the morning before it records another. When the session
    // returns for the new set, the old one must not return with it, although the tablet knew it at
    // its start.
    await tablet.deleteWorkoutSet(tablet.state().workoutSets[0]?.id ?? '');
    tablet.addWorkoutSet(aSet({ id: createId('ws'), sessionId: first, exerciseId: BUILTIN_EXERCISE, reps: 8 }));
    await tablet.saved();
    expect((await onServer(coach)).workoutSets).toMatchObject([{ reps: 8 }]);
  });

  test('works on a card that the phone has merged: the work moves to the kept one', async () => {
    const [keptId, mergedId] = [createId('c'), createId('c')];
    const { coach, device } = await gym(({ clients }) => ({
      clients: [...clients, aClient({ id: keptId }), aClient({ id: mergedId })],
    }));
    const tablet = await launch(device, { offline });
    const phone = await launch(newDevice(coach));
    // The merge is done on the phone at once, while the tablet goes on using the id of the card
    // that no longer exists.
    await phone.mergeClients(keptId, mergedId);
    tablet.addPayment(aPayment({ id: createId('pay'), clientId: mergedId }));
    // The card itself is edited in the offline case only, and then the phone number has to appear
    // on the kept card. The payment is moved in both cases.
    if (offline) tablet.updateClient(aClient({ id: mergedId, phone: '+7 000' }));
    await tablet.saved();
    const { clients, payments } = await onServer(coach);
    expect(payments).toMatchObject([{ clientId: keptId }]);
    expect(clients.map(({ id }) => id)).not.toContain(mergedId);
    if (offline) expect(clients.find(({ id }) => id === keptId)?.phone).toBe('+7 000');
  });

  // The set needs its session, which the server no longer has. One save has to store both, without
  // the tablet being started again in between.
  test('records a set in a session that the phone has deleted: both are saved without a new start', async () => {
    const { coach, device, first } = await gym();
    const tablet = await launch(device, { offline });
    const phone = await launch(newDevice(coach));
    phone.deleteSession(first);
    await phone.saved();
    recordSet(tablet, first);
    await tablet.saved();
    expect((await onServer(coach)).workoutSets).toMatchObject([{ sessionId: first }]);
  });
});

test.each(['saved', 'cut off and opened anew'])(
  "a session goes with the client's sets that the coach has just seen arrive: %s",
  async (end) => {
    const { coach, device, first, second } = await gym();
    const tablet = await launch(device);
    await recordAsClient(coach.id, first);
    // The tablet fetches the client's sets before it deletes the session. The coach has seen them,
    // so they are no reason to keep it, unlike sets that arrive unnoticed.
    await tablet.refreshClientFacts(first);
    tablet.deleteSession(first);
    if (end === 'saved') await tablet.saved();
    else {
      // The request to delete does not reach the server, and the page is closed. The next start
      // has to know not just that the session was deleted but also that the client's sets had been
      // seen.
      disturb(/delete_sessions/, neverSent);
      await tablet.failedSave();
      tablet.close();
      await launch(device);
    }
    expect((await onServer(coach)).sessions).toMatchObject([{ id: second }]);
  },
);

describe('one workout on a phone and a tablet', () => {
  // Two open devices in one session. Neither hears of the other by itself here: refreshCoachRows
  // is the step with which one picks up what the other has saved, so the order of saves and
  // refreshes is the story of each test.
  async function together() {
    const { coach, device, first } = await gym();
    const tabletDevice = newDevice(coach);
    const [phone, tablet] = [await launch(device), await launch(tabletDevice)];
    const own = { sessionId: first, exerciseId: BUILTIN_EXERCISE };
    // Adds a set without an exercise row of its own, so the exercise has to be there already
    // unless the test is about its absence.
    const mark = (on: Running, setIndex: number, fields = {}) =>
      on.addWorkoutSet(aSet({ ...own, id: createId('ws'), setIndex, ...fields }));
    const indexes = ({ workoutSets }: AppState) => setsOfSession(workoutSets, first).map((set) => set.setIndex);
    return { coach, phone, tablet, tabletDevice, first, mark, indexes };
  }

  test('each follows what the other records, corrects and deletes', async () => {
    const { coach, phone, tablet, first, mark, indexes } = await together();
    recordSet(phone, first);
    await phone.saved();
    const recorded = phone.state();
    await phone.refreshCoachRows(first);
    // Compared by identity: a refresh that brings nothing new must return the very same state, so
    // that nothing is drawn or saved anew.
    expect(phone.state()).toBe(recorded);
    await tablet.refreshCoachRows(first);
    // Saving after the refresh checks that the tablet does not send the phone's rows back as its
    // own; one set is still stored.
    await tablet.saved();
    expect(indexes(await onServer(coach))).toEqual([0]);
    mark(tablet, 1);
    await tablet.saved();
    await phone.refreshCoachRows(first);
    expect([phone, tablet].map((on) => indexes(on.state()))).toEqual([
      [0, 1],
      [0, 1],
    ]);

    const [one = aSet(), two = aSet()] = phone.state().workoutSets;
    await phone.deleteWorkoutSet(one.id);
    phone.updateWorkoutSet({ ...two, reps: 7 });
    // The phone has deleted one set and corrected the other, and has saved neither. The refresh
    // reads the old rows from the server and must not put them over what is still waiting to be
    // sent.
    await phone.refreshCoachRows(first);
    expect(phone.state().workoutSets).toMatchObject([{ reps: 7 }]);
    await phone.saved();
    await tablet.refreshCoachRows(first);
    expect(tablet.state().workoutSets).toMatchObject([{ reps: 7 }]);
    mark(tablet, 2);
    await tablet.saved();
    const { workoutSets, exerciseExecutions } = await onServer(coach);
    // The correction to 7 and the tablet's new set with 10 remain, and the exercise has one row
    // although both devices worked on it.
    expect([workoutSets.map(({ reps }) => reps), exerciseExecutions.length]).toEqual([[7, 10], 1]);
  });

  test('a set that both recorded before they met is one, unless the numbers differ', async () => {
    const { phone, tablet, first, mark, indexes } = await together();
    // Both record the set at place 0 with the same numbers, then at place 1 with 8 and 9 reps. The
    // first pair is one set typed twice, the second pair shows two different ones.
    for (const on of [phone, tablet]) recordSet(on, first);
    mark(phone, 1, { reps: 8 });
    mark(tablet, 1, { reps: 9 });
    await Promise.all([phone.saved(), tablet.saved()]);
    for (const on of [phone, tablet]) {
      await on.refreshCoachRows(first);
      // The four rows all stay in the state; it is setsOfSession that shows the equal pair as one.
      // Nothing is deleted on a guess, and the order of places reads 0, 1, 1.
      expect(on.state().workoutSets).toHaveLength(4);
      expect(indexes(on.state())).toEqual([0, 1, 1]);
    }
  });

  test.each(['after', 'before'])(
    'a mark that is saved %s the tablet takes its exercise out keeps that',
    async (when) => {
      const { coach, phone, tablet, first, mark, indexes } = await together();
      recordSet(phone, first);
      await phone.saved();
      await tablet.refreshCoachRows(first);
      // The tablet has seen the mark at place 0 but not this one. When it takes the exercise out,
      // it can mean the first mark only.
      mark(phone, 1);
      if (when === 'before') await phone.saved();
      else phone.loseLine();
      tablet.deleteExerciseExecution(tablet.state().exerciseExecutions[0]?.id ?? '');
      await tablet.saved();
      await phone.saved();
      // The phone comes round twice because the tablet's turn may change something that the phone
      // has to pick up. After that all three views have to agree.
      for (const on of [phone, tablet, phone]) {
        await on.refreshCoachRows(first);
        await on.saved();
      }
      for (const state of [phone.state(), tablet.state(), await onServer(coach)]) {
        // The seen mark is gone and the unseen one remains, with exactly one exercise row to stand
        // under. None would hide the mark, two would show the exercise twice.
        expect([indexes(state), state.exerciseExecutions.length]).toEqual([[1], 1]);
      }
    },
  );

  /** Both show an exercise without a mark. */
  async function begun() {
    // Prepares an exercise without sets on both devices, saved and seen by both, so that the tests
    // can begin with the removal of something empty.
    const both = await together();
    const { phone, tablet, first } = both;
    phone.addExerciseExecution(anExecution({ id: createId('ee'), sessionId: first, exerciseId: BUILTIN_EXERCISE }));
    await phone.saved();
    await tablet.refreshCoachRows(first);
    await tablet.saved();
    return both;
  }
  const takesOut = (on: Running) => on.deleteExerciseExecution(on.state().exerciseExecutions[0]?.id ?? '');
  const putsAnotherIn = (on: Running) => {
    const [old = anExecution()] = on.state().exerciseExecutions;
    // The new exercise gets a new id and comes with the id of the one it replaces, so to the
    // server this is a removal and an addition, not an edit.
    on.selectSessionExercise({ ...old, id: createId('ee'), exerciseId: OTHER_EXERCISE }, old.id);
  };
  const exercisesOf = (rows: readonly { readonly exerciseId: string }[]) => rows.map((row) => row.exerciseId).sort();

  test.each([
    ['takes their exercise out', takesOut, [BUILTIN_EXERCISE]],
    ['puts another in its place', putsAnotherIn, [BUILTIN_EXERCISE, OTHER_EXERCISE]],
  ])('saved marks stay when a tablet without a line %s and is opened anew', async (_, changes, exercises) => {
    const { coach, phone, tablet, tabletDevice, first, mark, indexes } = await begun();
    tablet.loseLine();
    // The tablet has no line, so it still sees an empty exercise and takes it out without knowing
    // that three sets now hang on it.
    for (const index of [0, 1, 2]) mark(phone, index);
    await phone.saved();
    changes(tablet);
    tablet.close();
    // The removal is sent by this start, from what the device has stored. It must give way to the
    // saved marks, while another exercise that was put there still arrives.
    const again = await launch(tabletDevice);
    await phone.refreshCoachRows(first);
    await phone.saved();
    for (const state of [again.state(), phone.state(), await onServer(coach)])
      expect([indexes(state), exercisesOf(state.exerciseExecutions)]).toEqual([[0, 1, 2], exercises]);
  });

  test('a mark made without a line and one of the exercise that the tablet has put there meanwhile both stay', async () => {
    const { coach, phone, tablet, first, mark } = await begun();
    phone.loseLine();
    mark(phone, 0);
    // The phone has a set of an exercise that the tablet replaces, and both sets have place 0.
    // They belong to different exercises, so neither is a copy of the other and both have to stay,
    // each with its exercise.
    putsAnotherIn(tablet);
    mark(tablet, 0, { exerciseId: OTHER_EXERCISE });
    await tablet.saved();
    await phone.saved();
    for (const on of [phone, tablet, phone]) {
      await on.refreshCoachRows(first);
      await on.saved();
    }
    for (const { workoutSets, exerciseExecutions } of [phone.state(), tablet.state(), await onServer(coach)])
      for (const rows of [workoutSets, exerciseExecutions])
        expect(exercisesOf(rows)).toEqual([BUILTIN_EXERCISE, OTHER_EXERCISE]);
  });

  test('a mark whose exercise was taken out is shown, though its phone was closed before it heard of that', async () => {
    const { coach, phone, tablet, mark, indexes } = await begun();
    phone.loseLine();
    mark(phone, 0);
    takesOut(tablet);
    await tablet.saved();
    // The phone saves its mark without having heard of the removal, and is closed before a refresh
    // could tell it. The mark is then stored without its exercise, so a device that starts later
    // has to show the exercise for it.
    await phone.saved();
    phone.close();
    const { state } = await launch(newDevice(coach));
    expect([indexes(state()), exercisesOf(state().exerciseExecutions)]).toEqual([[0], [BUILTIN_EXERCISE]]);
  });

  test.each(['follows the workout', 'is just opened'])(
    'an exercise that the phone is saving stands once on a tablet that %s',
    async (does) => {
      const { coach, phone, tablet, tabletDevice, first, mark } = await together();
      recordSet(phone, first);
      await phone.saved();
      await tablet.refreshCoachRows(first);
      const own = { sessionId: first, exerciseId: OTHER_EXERCISE };
      phone.addExerciseExecution(anExecution({ ...own, id: createId('ee'), exerciseIndex: 1, note: 'Колено' }));
      // The phone has the new exercise and its mark, but has not saved them yet. The save is set
      // off below, right between two reads of the tablet.
      mark(phone, 0, own);

      // The tablet reads the exercises before the phone has saved them, and the marks after that.
      const exercisesRead = new Promise<void>((resolve) => {
        // Lets the request go through and reports when it has been answered. Using finally means
        // that a failed read ends the waiting too, and the test does not hang.
        disturb(/GET .*exercise_executions/, (send) => send().finally(resolve));
      });
      // Holds back the reading of the sets until the phone has saved. The tablet then gets a mark
      // whose exercise was not in the list it read just before, and must not make up a second row
      // for it.
      disturb(
        /GET .*workout_sets/,
        overtakenBy(() => exercisesRead.then(phone.saved)),
      );
      if (does === 'follows the workout') await tablet.refreshCoachRows(first);
      else tablet.close();
      const shown = does === 'follows the workout' ? tablet : await launch(tabletDevice);
      await shown.saved();
      // Two exercises in all. The second has the phone's note, which shows that it is the phone's
      // own row and not one that the tablet has created for the mark.
      for (const { exerciseExecutions } of [shown.state(), await onServer(coach)])
        expect(exerciseExecutions).toMatchObject([{ exerciseId: BUILTIN_EXERCISE }, { ...own, note: 'Колено' }]);
    },
  );

  test('what the phone has held is held on the tablet', async () => {
    const { phone, tablet, first } = await together();
    phone.mark(first, 'done');
    await phone.saved();
    await tablet.refreshCoachRows(first);
    // The status is not part of what the refresh waits for, so the test waits until it has
    // arrived.
    await vi.waitUntil(() => tablet.state().sessions.some(({ id, status }) => id === first && status === 'done'));
    expect(tablet.state().activeContracts).toMatchObject([{ sessionsLeft: 9 }]);
  });
});

test("the client's marks outlast the exercise that the coach takes out before he sees them", async () => {
  const { coach, device, first } = await gym();
  const tablet = await launch(device);
  const own = { sessionId: first, exerciseId: BUILTIN_EXERCISE };
  const mark = aSet({ ...own, id: createId('ws'), recordedBy: 'client' });
  // Stores a set without an exercise row, as it is left when the coach has removed the exercise
  // and the client's mark arrives afterwards.
  await storeRow(app.backend(), 'workout_sets', toWorkoutSetRow(mark, coach.id));
  // Fetched twice: the first time the tablet has to supply the exercise for the mark, the second
  // time it must not supply another.
  for (let pull = 0; pull < 2; pull++) await tablet.refreshClientFacts(first);
  await tablet.saved();
  const { workoutSets, exerciseExecutions } = await onServer(coach);
  expect([workoutSets, exerciseExecutions]).toMatchObject([[{ recordedBy: 'client' }], [own]]);
});

test.each([
  ['after the phone has held a session', () => ({ activeContracts: [], contractEvents: [] })],
  ['and leaves its package behind', undefined],
])('a card is removed %s: a set recorded between the next start and its save stays', async (_, changes) => {
  const { coach, device, first, second } = await gym(changes);
  const laptop = await launch(device);
  const phone = await launch(newDevice(coach));
  // Two reasons why the removal leaves something behind: a session held on the phone without a
  // package, or the package itself. Both have to behave alike at the next start.
  if (changes) phone.mark(first, 'done');
  await phone.saved();
  await laptop.removeClient(laptop.state().clients[0]?.id ?? '');
  laptop.close();
  const page = device.open();
  // The page has loaded its state and the removal is still to be sent. The phone's set is stored
  // after this load and before the save, so the page cannot know of it and must not delete it.
  const opened = await page.load();
  recordSet(phone, second);
  await phone.saved();
  await page.save(opened);
  expect((await onServer(coach)).workoutSets).toMatchObject([{ sessionId: second }]);
});

test('a deleted card keeps only what its money needs, whatever a phone goes on typing there', async () => {
  const [bare, payer] = [aClient({ id: createId('c') }), aClient({ id: createId('c') })];
  const full = aFullCard(payer.id);
  const cards = [bare, full];
  // A payment for each of the two cards is why they cannot vanish altogether: the money has to
  // remain attached to someone.
  const payments = cards.map(({ id }) => aPayment({ id: createId('pay'), clientId: id }));
  const { coach, device } = await coachWith(app.backend(), aState({ clients: [payer, ...cards], payments }));
  const phone = await launch(newDevice(coach));
  const laptop = await launch(device);
  for (const { id } of cards) await laptop.removeClient(id);
  await laptop.saved();
  // Kept by id, so the comparison does not depend on the order in which the server returns the
  // cards.
  const stored = async () => new Map((await onServer(coach)).clients.map((card) => [card.id, card]));
  const { mergedIds } = full;
  // The payer is unchanged. The other two are cut down to the stub, and the full one also keeps
  // mergedIds, the ids of the cards that were merged into it.
  const left = [payer, deletedClientStub(bare), { ...deletedClientStub(full), mergedIds }];
  expect(await stored()).toEqual(new Map(left.map((card) => [card.id, card])));

  const { id, name, initials, color, joinedAt, sessionsLeft, status } = bare;
  // The phone fills the card that was bare with everything a card can have, while the values that
  // a stub keeps stay as they were. The server has to drop the rest, or personal details would
  // return to a deleted card.
  const typed = { ...full, id, name, initials, color, joinedAt, sessionsLeft, status, mergedIds: undefined };
  phone.updateClient(typed);
  await phone.saved();
  expect(await stored()).toEqual(new Map(left.map((card) => [card.id, card])));
});

test('a card that is removed after its last held session stays for what the phone has booked', async () => {
  // Without a package the charge for the held session lies on the card itself. The laptop takes
  // that away by deleting the session, so the card has no reason of its own left to stay.
  const { coach, device, first } = await gym(() => ({ activeContracts: [], contractEvents: [] }));
  const laptop = await launch(device);
  laptop.mark(first, 'done');
  await laptop.saved();
  const phone = await launch(newDevice(coach));
  const [{ id: clientId } = aClient()] = phone.state().clients;
  const booked = aSession({ id: createId('se'), clientId, time: '20:00' });
  phone.addSession(booked);
  // The laptop loaded before this booking and has not seen it. The removal of the client therefore
  // must not take it along, while the held session that the laptop did delete is gone.
  await phone.saved();
  laptop.deleteSession(first);
  await laptop.removeClient(clientId);
  await laptop.saved();
  const { sessions } = await onServer(coach);
  expect(sessions).toContainEqual(expect.objectContaining({ id: booked.id }));
  expect(sessions).not.toContainEqual(expect.objectContaining({ id: first }));
});

test.each(['goes on', 'is opened anew'])(
  'a charge that arrives after its session was deleted is given back: the tablet %s',
  async (then) => {
    const { coach, device, first, second } = await gym();
    const tablet = await launch(device);
    const phone = await launch(newDevice(coach));
    tablet.mark(first, 'done');
    // The session is stored as held, but the request with the charge does not get out. The charge
    // waits on the tablet while the phone deletes the session.
    disturb(/POST .*contract_events/, neverSent);
    await tablet.failedSave();
    phone.deleteSession(first);
    await phone.saved();
    if (then === 'is opened anew') tablet.close();
    // The charge now reaches a package whose session no longer exists, either from the open page
    // or from the next start.
    await (then === 'goes on' ? tablet.saved() : launch(device));

    // Both starts may find the orphaned charge at the same time. It has to be returned once: 10 is
    // right, 11 would mean that each of them had returned it.
    await Promise.all([launch(newDevice(coach)), launch(newDevice(coach))]);
    const expected = { sessions: [{ id: second }], activeContracts: [{ sessionsLeft: 10 }] };
    expect(await onServer(coach)).toMatchObject(expected);
  },
);

test.each([
  ['deleted', 10],
  ['removed with its client', 9],
  ['unknown to a backup', 10],
])('a held session that is %s goes, and leaves %i on the package', async (how, sessionsLeft) => {
  const { coach, device, first } = await gym();
  const tablet = await launch(device);
  // Taken before the session is held, and without sessions. Restoring it removes the session in a
  // way that is not a deletion by hand, and the charge has to be returned all the same.
  const backup = { ...tablet.state(), sessions: [] };
  tablet.mark(first, 'done');
  await tablet.saved();
  // With the client gone the session disappears too, but it had been held, so its charge stays and
  // leaves 9. A deletion or the backup says that the session was not there, so all ten are left.
  if (how === 'deleted') tablet.deleteSession(first);
  else if (how === 'unknown to a backup') tablet.importState(backup);
  else await tablet.removeClient(backup.clients[0]?.id ?? '');
  await tablet.saved();
  const { sessions, activeContracts } = (await launch(newDevice(coach))).state();
  expect(sessions.map(({ id }) => id)).not.toContain(first);
  expect(activeContracts).toMatchObject([{ sessionsLeft }]);
});

test.each([
  ['its package', undefined, { activeContracts: [{ sessionsLeft: 9 }] }],
  ['the card', () => ({ activeContracts: [], contractEvents: [] }), { clients: [{ sessionsLeft: -1 }] }],
])('a held session that outlasts its deletion is still charged to %s', async (_, changes, charged) => {
  const { coach, device, first } = await gym(changes);
  const tablet = await launch(device);
  tablet.mark(first, 'done');
  await tablet.saved();
  // The client records a set after the tablet has saved. This unseen set keeps the session, and
  // with it the charge: 9 on the package, or -1 on the card if there is none.
  await recordAsClient(coach.id, first);
  tablet.deleteSession(first);
  await tablet.saved();
  for (const state of [tablet.state(), await onServer(coach)]) expect(state).toMatchObject(charged);
});

test('a session that outlasts its deletion is back also while the server refuses something else', async () => {
  const { coach, device, first } = await gym();
  const tablet = await launch(device);
  await recordAsClient(coach.id, first);
  // The code 23514 is PostgreSQL's violation of a check constraint, a refusal that sending again
  // does not cure. It is given for the note twice, so the save as a whole fails.
  const refused = async () => Response.json({ code: '23514' }, { status: 400 });
  disturb(/POST .*\/notes/, refused, refused);
  tablet.addNote(aNote({ id: createId('n') }));
  tablet.deleteSession(first);
  await tablet.failedSave();
  // The save has failed because of the note, yet the session that the server kept has to reappear.
  // It comes after the failure, hence the waiting with a longer limit.
  await vi.waitUntil(() => tablet.state().sessions.some(({ id }) => id === first), { timeout: 10_000 });
});

test('a set recorded in one offline tab outlives the deletion of its session in another', async () => {
  const { coach, device, first } = await gym();
  const [one, other] = [await launch(device, { offline: true }), await launch(device, { offline: true })];
  recordSet(one, first);
  other.deleteSession(first);
  // The tab with the set does not save at all. Both tabs share the storage of one device, so the
  // save of the other has to take the set into account before the session is deleted.
  await other.saved();
  expect((await onServer(coach)).workoutSets).toMatchObject([{ sessionId: first }]);
});

test('what one tab does for a client whom another has deleted does not hold up a third', async () => {
  const { coach, device } = await gym(() => ({ activeContracts: [], contractEvents: [] }));
  const [one, other] = [device.open(), device.open()];
  const state = await one.load();
  // The second tab has deleted the client and the session on the server. The first one has loaded
  // before that and notes a charge for them as unsaved.
  await other.save({ ...(await other.load()), clients: [], sessions: [] });
  one.noteUnsaved({
    ...state,
    clients: state.clients.map((card) => ({ ...card, sessionsLeft: -1 })),
    sessions: state.sessions.map((session, at) => (at === 0 ? { ...session, status: 'done' } : session)),
  });
  const third = device.open();
  // The third tab finds these notes in the shared storage. They belong to records that no longer
  // exist, so its save must neither fail over them nor bring the client back.
  await third.save(await third.load());
  expect(await onServer(coach)).toMatchObject({ clients: [], sessions: [] });
});

test('a price that two devices enter is paid once', async () => {
  const { coach, device } = await gym(({ activeContracts }) => ({
    activeContracts: activeContracts.map((contract) => ({ ...contract, priceSnapshot: 0 })),
  }));
  const devices = [await launch(device), await launch(newDevice(coach))];
  // Both devices are cut off first, so that neither can learn of the other's price before it
  // enters its own.
  for (const { loseLine } of devices) loseLine();
  for (const { state, setContractPrice } of devices)
    for (const contract of state().activeContracts) setContractPrice(contract, 2500);
  for (const { saved } of devices) await saved();
  expect((await onServer(coach)).payments).toMatchObject([{ amount: 2500 }]);
});

test('a session held in two offline tabs is charged once at the next offline start', async () => {
  const { device, first } = await gym();
  const tabs = [await launch(device, { offline: true }), await launch(device, { offline: true })];
  // Each tab charges the session in its own copy of the state. The next start joins the two from
  // the device's storage, without the server to settle it, and the events of the session still
  // have to add up to one unit.
  for (const tab of tabs) tab.mark(first, 'done');
  const next = await launch(device, { offline: true });
  expect(sessionDeductedUnits(next.state().contractEvents, first)).toBe(1);
});

test.each(['saved', 'closed'])('a booking and a claim that are confirmed, deleted and %s stay deleted', async (end) => {
  const { coach, client, clientId } = await app.people();
  const request = aBookingRequest({ id: createId('br'), clientId, kind: 'book', targetSessionId: null });
  const claim = aClaim({ id: createId('pcl'), clientId });
  await insertBookingRequests([request], coach.id, client);
  // The claim is sent under the client's own sign-in, as the booking request is, so that the
  // coach's tablet finds both as something to be answered.
  await requestVoid('payment_claims', client, {
    method: 'POST',
    body: JSON.stringify(toPaymentClaimRow(claim, coach.id)),
  });
  const device = newDevice(coach);
  const tablet = await launch(device);
  await tablet.confirmBookingRequest(request.id);
  // What the yes has created is deleted straight away, perhaps before it was saved. The request
  // and the claim stay confirmed, and this must not be taken as a reason to create the session and
  // the payment again.
  tablet.deleteSession(tablet.state().sessions[0]?.id ?? 'none');
  await tablet.confirmPaymentClaim(claim.id);
  tablet.deletePayment(tablet.state().payments[0]?.id ?? 'none');
  if (end === 'closed') tablet.close();
  // When the page is closed instead of saved, the start has to carry out the same deletions from
  // the device's storage.
  await (end === 'closed' ? launch(device) : tablet.saved());

  const confirmed = [{ status: 'confirmed' }];
  const expected = { sessions: [], payments: [], bookingRequests: confirmed, paymentClaims: confirmed };
  expect(await onServer(coach)).toMatchObject(expected);
});

test.each(['goes on', 'is opened anew'])(
  'what a yes has made stays as the laptop has left it: the phone %s later, and a tablet says yes again',
  async (how) => {
    const { coach, client, clientId } = await app.people();
    const request = aBookingRequest({ id: createId('br'), clientId });
    await insertBookingRequests([request], coach.id, client);
    await storeRow(
      app.backend(),
      'payment_claims',
      toPaymentClaimRow(aClaim({ id: createId('pcl'), clientId }), coach.id),
    );
    const friend = await app.backend().signUp('client');
    // A second client signs up and asks to join with the code of the first. Accepting that creates
    // a card, so the coach ends up with two clients to edit.
    await call(friend, 'friend_request', application(await call(client, 'friend_code')));
    const device = newDevice(coach);
    const [phone, tablet] = [await launch(device), await launch(newDevice(coach))];
    // Says yes to whatever this device still shows as open, one after another. The tablet loaded
    // before the phone answered, so its list still has everything and it repeats each yes.
    async function sayYes({ state, acceptFriendRequest, confirmBookingRequest, confirmPaymentClaim }: Running) {
      for (const { id } of state().friendRequests) await acceptFriendRequest(id);
      for (const { id } of state().bookingRequests) await confirmBookingRequest(id);
      for (const { id } of state().paymentClaims) await confirmPaymentClaim(id);
    }
    await sayYes(phone);
    // The phone is cut off right after its yes, so what it still has to send arrives after the
    // laptop's edits.
    phone.loseLine();
    if (how === 'is opened anew') phone.close();

    const laptop = await launch(newDevice(coach));
    const { clients, sessions, payments } = laptop.state();
    // The laptop edits each record that the yes has made: two cards, one session and one payment.
    // A repeated yes and the phone's late save would both write the first version of them again,
    // and neither may do so.
    for (const { id } of clients) laptop.updateClient({ id, goal: 'Марафон' });
    for (const session of sessions) laptop.updateSession({ ...session, time: '07:00' });
    for (const payment of payments) laptop.updatePayment({ ...payment, amount: 4500 });
    await laptop.saved();
    await sayYes(tablet);
    await tablet.saved();
    await (how === 'is opened anew' ? launch(device) : phone.saved());
    expect(await onServer(coach)).toMatchObject({
      clients: [{ goal: 'Марафон' }, { goal: 'Марафон' }],
      sessions: [{ time: '07:00' }],
      payments: [{ amount: 4500 }],
    });
  },
);

test('what the phone has granted is there on the laptop once its lists tell of it, by one load', async () => {
  const { coach, client, clientId } = await app.people();
  const request = aBookingRequest({ id: createId('br'), clientId, kind: 'book', targetSessionId: null });
  const claim = aClaim({ id: createId('pcl'), clientId });
  await insertBookingRequests([request], coach.id, client);
  await storeRow(app.backend(), 'payment_claims', toPaymentClaimRow(claim, coach.id));
  const [phone, laptop] = [await launch(newDevice(coach)), await launch(newDevice(coach))];
  await phone.confirmBookingRequest(request.id);
  await phone.confirmPaymentClaim(claim.id);
  await phone.saved();

  // The laptop first fetches its lists and then follows them. The lists show requests as confirmed
  // whose session and payment it does not have, which is how it notices that another device was at
  // work.
  async function poll() {
    await Promise.all([laptop.refreshBookingRequests(), laptop.refreshPaymentClaims()]);
    laptop.followOtherDevices(() => false);
  }
  await poll();
  await laptop.saved();
  expect(laptop.state()).toMatchObject({ sessions: [{ clientId }], payments: [{ clientId }] });
  const { clients } = laptop.state();
  // A second poll finds nothing new. That the clients are the same object proves that the state
  // was not loaded again.
  await poll();
  await laptop.saved();
  expect(laptop.state().clients).toBe(clients);
});

test('an unsaved charge of the package made of an old balance does not double that package', async () => {
  // The card has a balance of 5 from before there were packages, and the start turns it into a
  // package. The device does so again at the next start, as nothing was saved.
  const { device, first } = await gym(({ clients }) => ({
    clients: [aClient({ ...clients[0], sessionsLeft: 5 })],
    activeContracts: [],
    contractEvents: [],
  }));
  const morning = await launch(device);
  morning.mark(first, 'done');
  morning.close();
  // One package with 4 left: the noted charge has to find the package made anew. Otherwise there
  // would be a second package, or the charge would be lost and 5 remain.
  expect((await launch(device)).state().activeContracts).toMatchObject([{ sessionsLeft: 4 }]);
});

test('a reset asked for in the middle of a save leaves nothing, on the server or on the device', async () => {
  const { coach, device, first, second } = await gym();
  const tablet = await launch(device);
  let reset: Promise<void> | undefined;
  async function interrupt() {
    // The promise is kept and not awaited here, so the request that was interrupted can go on. The
    // mark that follows is typed after the reset was asked for and has to disappear as well.
    reset = tablet.resetAllData();
    tablet.mark(second, 'done');
  }
  disturb(/POST .*update_rows/, overtakenBy(interrupt));
  tablet.mark(first, 'done');
  tablet.saveNow();
  // The save begins on its own time, so the test first waits until the interruption has happened
  // and then for the reset itself.
  await vi.waitUntil(() => reset !== undefined);
  await reset;
  await tablet.saved();
  const nothing = { clients: [], sessions: [], activeContracts: [] };
  expect(await onServer(coach)).toMatchObject(nothing);
  // An offline start has nothing but the device's storage to read from, which shows that nothing
  // was left there either.
  expect((await launch(device, { offline: true })).state()).toMatchObject(nothing);
});

test('a backup with ids that the server cannot store is turned down, and a record without its time is saved', async () => {
  const { coach, device } = await gym();
  const tablet = await launch(device);
  const before = tablet.state();
  expect(() => tablet.importState(aState({ clients: [aClient({ id: 'c1' })] }))).toThrow('нельзя сохранить');
  // Checked by identity: a backup that is turned down must not have changed a part of the state
  // before it threw.
  expect(tablet.state()).toBe(before);

  const note = { id: createId('n'), kind: 'note', text: 'из старой копии', done: false, createdAt: '' } as const;
  tablet.importState({ ...before, notes: [{ ...note, clientId: null, dueDate: null }] });
  await tablet.saved();
  expect((await onServer(coach)).notes).toMatchObject([note]);
});

describe('working hours of two devices', () => {
  const [morning, evening] = [
    { start: '09:00', end: '13:00' },
    { start: '14:00', end: '21:00' },
  ];
  // One stretch from 09:00 to 21:00. With the break from 13:00 to 14:00 the same day is stored as
  // two rules, morning and evening, so setting a day may change how many rows it has.
  const day = { start: morning.start, end: evening.end, slotDurationMinutes: 60, breaks: [] };
  const withLunch = { ...day, breaks: [{ start: morning.end, end: evening.start }] };
  const ruleOf = ({ start, end }: typeof morning) =>
    aWorkingRule({ id: createId('av'), weekday: 5, startTime: start, endTime: end });

  test('a day that is set off has no hours, though another device has just added some', async () => {
    const { coach, device } = await gym(() => ({ availabilityRules: [ruleOf(day)] }));
    const [laptop, phone] = [await launch(device), await launch(newDevice(coach))];
    phone.setWorkingDay(5, withLunch);
    phone.setWorkingDay(1, day);
    await phone.saved();
    // The laptop knows one rule for day 5, while the phone has replaced it with two. Setting the
    // day off has to clear the day and not just the row that the laptop has seen; day 1 shows that
    // other days are left alone.
    laptop.setWorkingDay(5, null);
    await laptop.saved();
    expect((await onServer(coach)).availabilityRules).toMatchObject([{ weekday: 1 }]);
  });

  test.each(['phone', 'laptop'])(
    'set offline, the later ones of a day stand when the %s connects first',
    async (first) => {
      const { coach, device } = await gym(() => ({ availabilityRules: [ruleOf(morning), ruleOf(evening)] }));
      const other = newDevice(coach);
      // Each device is started once with a line, so that it has something stored to start from
      // without one.
      for (const one of [device, other]) (await launch(one)).close();
      const phone = await launch(other, { offline: true });
      // The phone's hours are set ten minutes in the past. It switches the day off and on again,
      // which replaces the two known rules with a new one, and is closed before the clock is put
      // right.
      const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() - 600_000);
      phone.setWorkingDay(5, null);
      phone.setWorkingDay(5, day);
      phone.close();
      clock.mockRestore();
      const laptop = await launch(device, { offline: true });
      // Typed later than the phone's, so these hours have to stand whichever device connects
      // first: two rules with slots of 45 minutes, and nothing left of the phone's single stretch.
      laptop.setWorkingDay(5, { ...withLunch, slotDurationMinutes: 45 });
      laptop.close();

      const devices = first === 'phone' ? [other, device] : [device, other];
      for (const one of devices) await launch(one);
      const expected = [morning, evening].map(({ start, end }) => ({
        startTime: start,
        endTime: end,
        slotDurationMinutes: 45,
      }));
      expect((await onServer(coach)).availabilityRules).toMatchObject(expected);
      // Both devices are started once more, since the one that connected first could not have
      // known the final result at that time.
      for (const one of devices) expect((await launch(one)).state().availabilityRules).toMatchObject(expected);
    },
  );
});
