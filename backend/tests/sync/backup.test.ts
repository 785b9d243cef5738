/** A backup after a reset, through the whole store, on a line that is not to be trusted. */
import { expect, test, vi } from 'vitest';
import { todayLocalDate } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { isAddedByClient } from '@/model/body/bodyRecords';
import { clientHasNoHistory } from '@/model/clients/clientRemoval';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import type { AppState } from '@/model/records/appState';
import { without } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';
import { aClient, aProgram, aSession, aState } from '@/model/testing/samples';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { loadClientBundle } from '@/persistence/client/loadClientBundle';
import { backupText, parseBackupFile } from '@/persistence/local/backupFile';
import { withKeptRecords } from '@/persistence/local/keptRecords';
import { restoreBackup } from '@/settings/data/restoreBackup';
import { type AppActions, createAppActions } from '@/state/actions/appActions';
import { createAppStore } from '@/state/store/appStore';
import { seedTestBackend } from '../../../tools/seed/seedTestBackend';
import { answerLost, authOf, disturb, neverSent, setUpApplication } from '../persistence/application';
import { application, newBooking, newInvite, takeCard } from '../support/people';
import { add, call, day, insert, list, must, NOW, patch, read } from '../support/steps';
import { books } from './books';
import { coachWith, type Device, newDevice, onServer, watchLine } from './devices';
import { contentOf } from './everySlice';
import { wholeCoach } from './wholeCoach';

const app = setUpApplication();

/**
 * Opens a page on the device and waits until its store has loaded. Launching the same device again
 * stands for reopening the app there, while a new device has to get its data from the server. The
 * caller must `kill` the page before it opens the next one in its place, or two stores would work
 * at once.
 */
async function launch(device: Device) {
  const page = device.open();
  const store = createAppStore(page, { signOut: vi.fn(), refreshAfterUnauthorized: async () => true }, () => () => {});
  const stop = store.start();
  await vi.waitUntil(() => store.loadState.get().status === 'ready', { timeout: 20_000 });
  async function save() {
    // The retry asks for a save now, and the wait ends on whatever status follows 'saving'. The
    // status is returned rather than checked, because some tests expect 'error' here.
    store.saveStatus.get().retry();
    await vi.waitUntil(() => store.saveStatus.get().status !== 'saving', { timeout: 20_000 });
    return store.saveStatus.get().status;
  }
  function kill() {
    page.closeAfter(0);
    stop();
  }
  return { actions: createAppActions(store), state: store.getState, save, kill };
}

/**
 * Runs the nine refreshes side by side and fails if one of them rejects. Cards are not among them:
 * a test that expects a new client has to call `refreshCards` itself.
 */
function poll(actions: AppActions) {
  return Promise.all([
    actions.refreshBookingRequests(),
    actions.refreshPaymentClaims(),
    actions.refreshPackagePurchases(),
    actions.refreshProgramPurchases(),
    actions.refreshFriendRequests(),
    actions.refreshAllWorkoutMessages(),
    actions.refreshBodyMeasurements(),
    actions.refreshBodyCompositionGoals(),
    actions.refreshExerciseGoals(),
  ]);
}

test('everything comes back, through polls, cuts and closed pages', { timeout: 120_000 }, async () => {
  const { coach, regular } = await wholeCoach(app.backend());
  // The coach's values are emptied first, so the phone, gender and birth date that the page loads
  // can come from nowhere but the client's own entry. The check below wants them both on the card
  // and in `ownEntries`.
  await must(patch(coach, 'clients', toDbId(regular.card.id), { phone: '', gender: null, birth_date: null }));
  await call(regular, 'set_my_card', { p_phone: '+7 111', p_gender: 'male', p_birth_date: '1990-02-03' });
  const device = newDevice(coach);
  let page = await launch(device);
  await page.save();
  const original = page.state();
  const entered = { phone: '+7 111', gender: 'male', birthDate: '1990-02-03' };
  expect(original.clients).toContainEqual(expect.objectContaining({ ...entered, ownEntries: entered }));
  const file = backupText(original);
  await page.actions.resetAllData();
  // The client's list of cards is empty after the reset, which shows that the link to him is gone
  // too, and that the single card found at the end was brought back by the import.
  expect(await list(regular, 'my_client_card')).toEqual([]);

  // The import happens once, before the loop. From the second round on, the restored records have
  // to survive on the device, since the page that imported them has been closed and the server has
  // not yet received everything.
  page.actions.importState(parseBackupFile(file).state);
  // Each round cuts the line at one request and then reopens the page. With `neverSent` the server
  // has not seen the request; with `answerLost` it may have done the work while the page knows
  // nothing of it, so the repeat must not create duplicates. Five more cuts follow the first
  // fault, six in all.
  for (const [request, ...faults] of [
    [/POST .*restore_client_rows/, neverSent],
    [/POST .*restore_client_rows/, answerLost],
    [/POST .*exercise_executions/, neverSent],
    [/POST .*workout_messages/, answerLost],
  ] as const) {
    // The page's own first save must meet the cut as well as the one that is asked for.
    disturb(request, ...faults, ...Array.from({ length: 5 }, () => neverSent));
    // The poll runs while part of the import is still unsaved, so the server's answers lack
    // records that the page holds. The next check proves that such answers do not remove them.
    await poll(page.actions);
    expect(contentOf(page.state())).toEqual(contentOf(original));
    // An 'error' is the wanted result here: it confirms that the cut was really met. A save that
    // went through would mean that the pattern no longer matches a request, and that the round
    // tests nothing.
    expect(await page.save()).toBe('error');
    page.kill();
    // The cut has to be lifted before the next launch, which needs a working line in order to
    // load.
    vi.unstubAllGlobals();
    page = await launch(device);
  }
  expect(await page.save()).toBe('saved');
  page.kill();

  // The comparison reads the server's rows, not the page's state, so a record that was restored on
  // screen but not sent would fail it. `normalizeAppState` gives both sides the same form.
  expect(contentOf(normalizeAppState(await onServer(coach)))).toEqual(contentOf(original));
  // He sees his card again without redeeming another invite, so the restore has renewed his link
  // as well as the coach's records.
  expect(await list(regular, 'my_client_card')).toHaveLength(1);
});

test('a copy of one account is saved whole in another', async () => {
  const { coach } = await wholeCoach(app.backend());
  const page = await launch(newDevice(coach));
  await page.save();
  const original = page.state();
  page.kill();

  const other = await app.backend().signUp('coach');
  const elsewhere = await launch(newDevice(other));
  // The file is written with the id of the first coach and parsed with that of the second, which
  // is how the parser can tell that the copy comes from another account.
  elsewhere.actions.importState(parseBackupFile(backupText(original, coach.id), other.id).state);
  expect(await elsewhere.save()).toBe('saved');
  elsewhere.kill();
  const moved = normalizeAppState(await onServer(other));
  // These slices are compared by length, so the check finds lost or doubled records but says
  // nothing about changed ones.
  for (const slice of ['clients', 'sessions', 'workoutSets', 'activeContracts', 'programs'] as const) {
    expect(moved[slice], slice).toHaveLength(original[slice].length);
  }
  // In the new account each active program purchase is expected to appear as a payment whose note
  // begins with this word. With 10 payments and 2 active purchases in the original, the new
  // account must hold 12 payments, 2 of them such.
  const ofPrograms = moved.payments.filter(({ note }) => note.startsWith('Программа'));
  expect(ofPrograms).toHaveLength(original.programPurchases.filter(({ status }) => status === 'active').length);
  expect(moved.payments).toHaveLength(original.payments.length + ofPrograms.length);
});

test.for(['the same account', 'the same account after a reset', 'another account'])(
  'a backup brings back every balance and every history, into %s',
  { timeout: 120_000 },
  async (place) => {
    // Six clients leave room for the separate roles below: one who trains alone, one who is
    // refunded and one who buys again. The newcomer is added on top of them.
    const { coach, clients } = await seedTestBackend(app.backend(), { clients: 6, sessions: 120, sets: 1000 });
    const athlete = clients.find(({ card }) => card.selfWorkouts);
    if (!athlete) throw new Error('Nobody trains alone');
    const page = await launch(newDevice(coach));
    await page.save();
    const before = await books(page);
    const clientOwnWorkouts = (await page.actions.loadAllClientWorkouts?.()) ?? [];
    // An empty list would let the later comparison of solo workouts succeed without having tested
    // any.
    expect(clientOwnWorkouts).not.toEqual([]);
    // These workouts are loaded by a call of their own, so they are put into the state by hand
    // before the file is written.
    const file = backupText({ ...page.state(), clientOwnWorkouts }, coach.id);

    // A new client pays and trains, an old one buys a second package, another gets his money back, one trains alone.
    const { actions, state } = page;
    // Everything from here to `changed` happens after the file was written. The three variants
    // differ in how much of it may remain after the import.
    const newcomer = aClient({ id: createId('c'), name: 'Новая Клиентка' });
    actions.addClient(newcomer);
    const terms = { service: null, variant: null, sessions: 8, price: 24_000, expiryDays: null } as const;
    const payment = { amount: 24_000, method: 'cash' } as const;
    actions.issueContract(newcomer.id, { ...terms, sessionType: 'personal' }, false, payment);
    const session = aSession({ id: createId('se'), clientId: newcomer.id, date: todayLocalDate(), status: 'planned' });
    actions.addSession(session);
    actions.updateSession({ ...session, status: 'done' });
    const paid = state().payments.find(({ contractId, kind }) => contractId && kind === 'payment');
    // The buyer is neither the newcomer, the athlete nor the refunded client, so his second
    // package does not mix with their changes in the figures compared below.
    const buyer = state().clients.find(({ id }) => ![newcomer.id, athlete.card.id, paid?.clientId].includes(id));
    if (!paid?.contractId || !buyer) throw new Error('Nobody has paid for a package, or everybody');
    actions.issueContract(buyer.id, { ...terms, sessionType: 'personal' }, false, payment);
    // The refund copies the payment with its amount and contract, and changes the id and the kind.
    // It is entered before the contract is cancelled.
    actions.addPayment({ ...paid, id: createId('pay'), kind: 'refund' });
    actions.cancelContract(paid.contractId);
    expect(await page.save()).toBe('saved');
    const card = { coach_id: coach.id, client_id: toDbId(athlete.card.id) };
    // The athlete adds this workout himself, straight on the server and after the page's save, so
    // it does not pass through the coach's page.
    await add(athlete, 'client_workouts', { ...card, date: day(0) });
    const changed = await books(page);

    if (place === 'the same account after a reset') await actions.resetAllData();
    // Another account is a newly registered coach on a device of his own. In both other variants
    // the import goes into the page that is already open.
    const target = place === 'another account' ? await app.backend().signUp('coach') : coach;
    const restored = target === coach ? page : await launch(newDevice(target));
    // The file is merged with what the page holds at this moment, so records newer than the file
    // can stay. After a reset, or in a new account, there are none of these to keep.
    restored.actions.importState(withKeptRecords(parseBackupFile(file, target.id).state, restored.state()));
    expect(await restored.save()).toBe('saved');
    page.kill();
    restored.kill();

    // A new device shows what was really saved, without help from anything stored on the earlier
    // ones.
    const after = await launch(newDevice(target));
    // Where no reset has come between, the new packages stay with all that hangs on them, and so does his workout.
    const { [newcomer.name]: hers, [buyer.name]: theirs, [athlete.card.name]: his } = changed;
    // The athlete is expected with his old figures, except for `alone`, which includes the workout
    // added since the backup.
    const trained = { ...before[athlete.card.name], alone: his?.alone };
    const kept = { [newcomer.name]: hers, [buyer.name]: theirs, [athlete.card.name]: trained };
    // For the two other places the condition is false, spreading it adds nothing, and the books
    // must equal `before`. The refunded client is not in `kept`, so even in the same account his
    // figures return to those before the refund.
    expect(await books(after)).toEqual({ ...before, ...(place === 'the same account' && kept) });
    after.kill();
  },
);

test('what clients have asked for and were granted after the backup stays granted', async () => {
  const card = aClient({ id: createId('c'), shopEnabled: true });
  // Two planned sessions on different days: the client will ask to move the first and to cancel
  // the second.
  const [moved, cancelled] = [5, 6].map((offset) =>
    aSession({ id: createId('se'), clientId: card.id, date: day(offset), time: '09:00', status: 'planned' }),
  );
  const { coach, device } = await coachWith(
    app.backend(),
    aState({ clients: [card], sessions: [moved, cancelled].flatMap((session) => session ?? []) }),
  );
  // The card was saved by the coach's device, so the client takes that existing card instead of
  // getting a new one.
  const names = { coach_id: coach.id, client_id: toDbId(card.id) };
  const client = { ...(await takeCard(app.backend(), coach, names)), card: names };
  const [friend, newcomer] = [await app.backend().signUp('client'), await app.backend().signUp('client')];
  const page = await launch(device);
  const { actions, state } = page;
  const terms = { service: null, variant: null, sessions: 8, price: 14_000, expiryDays: null } as const;
  actions.issueContract(card.id, { ...terms, sessionType: 'personal' }, false, null);
  await page.save();

  await add(client, 'payment_claims', { ...names, amount: 15_000, paid_on: day(0) });
  // Three kinds of request follow: a new hour on day 4, a move of the first session to day 7 at
  // 12:00, and a cancellation of the second. Each ends differently in the calendar.
  await newBooking(client, { requested_date: day(4) });
  const another = { kind: 'reschedule', requested_date: day(7), requested_time: '12:00' };
  await newBooking(client, { ...another, target_session_id: toDbId(moved?.id ?? '') });
  const none = { kind: 'cancel', requested_date: null, requested_time: null };
  await newBooking(client, { ...none, target_session_id: toDbId(cancelled?.id ?? '') });
  await call(friend, 'friend_request', application(await call(client, 'friend_code')));
  await poll(actions);
  // The file is taken after the poll and before any answer, so it holds every request as pending.
  // Importing it later must not reopen what is granted in the next lines.
  const file = backupText(state(), coach.id);

  for (const { id } of state().paymentClaims) await actions.confirmPaymentClaim(id);
  for (const { id } of state().bookingRequests) await actions.confirmBookingRequest(id);
  for (const { id } of state().friendRequests) await actions.acceptFriendRequest(id);
  // The confirmed booking is found by its date, since day 4 belongs to none of the other sessions.
  // Marking it done uses up one session of the package.
  const booked = state().sessions.find(({ date }) => date === day(4));
  actions.updateSession(aSession({ ...booked, status: 'done' }));
  const program = aProgram({ id: createId('p'), sale: { onSale: true, price: 900, text: '' } });
  actions.addProgram(program);
  await page.save();
  // This invite names no card, so redeeming it adds a client. Together with the first card and the
  // accepted friend that makes the three awaited below.
  await call(newcomer, 'redeem_invite', application(await newInvite(coach), { p_name: 'Олег Ким' }));
  await actions.refreshCards();
  await vi.waitUntil(() => state().clients.length === 3);
  const bought = { program_id: toDbId(program.id), program_name: program.name, price: 900 };
  await add(client, 'program_purchases', { ...names, ...bought });
  await poll(actions);
  // One line of date, time and status per session, sorted, so the comparison ignores ids and the
  // order of the records.
  const calendar = () =>
    state()
      .sessions.map(({ date, time, status }) => `${date} ${time} ${status}`)
      .sort();
  const granted = { books: await books(page), calendar: calendar(), programs: state().programs };
  // The claim of 15,000 less the package of 14,000 and the program of 900 leaves 100, and one
  // session done out of 8 leaves 7. The exact figures prove that everything was granted before the
  // import is tried.
  expect(granted.books).toMatchObject({ [card.name]: { paid: 15_000, money: 100, sessions: 7 } });

  // The ids of clients with an account are asked for just before the import and handed to the
  // merge, along with the page's present state.
  const accountIds = await actions.loadAccountClientIds?.();
  actions.importState(withKeptRecords(parseBackupFile(file, coach.id).state, state(), accountIds));
  // The merged state must be right on the page before any save. The new device below then checks
  // that the save has not changed it.
  expect({ books: await books(page), calendar: calendar(), programs: state().programs }).toEqual(granted);
  expect(await page.save()).toBe('saved');
  page.kill();
  const next = await launch(newDevice(coach));
  expect(await books(next)).toEqual(granted.books);
  next.kill();
  // Both were linked after the file was written, so the file knows nothing of their cards, and yet
  // each must still find exactly one.
  for (const joined of [friend, newcomer]) expect(await list(joined, 'my_client_card')).toHaveLength(1);
});

// The file still has the session as planned. The client then goes to another coach, and importing
// the file must not occupy that hour again.
test('the hours of a client who has left stay free', async () => {
  const card = aClient({ id: createId('c') });
  const session = aSession({ id: createId('se'), clientId: card.id, date: day(5), status: 'planned' });
  const { coach, device } = await coachWith(app.backend(), aState({ clients: [card], sessions: [session] }));
  const client = await takeCard(app.backend(), coach, { coach_id: coach.id, client_id: toDbId(card.id) });
  const file = backupText((await launch(device)).state(), coach.id);
  await call(client, 'switch_coach', application(await newInvite(await app.backend().signUp('coach'))));

  const page = await launch(device);
  // The coach's page acknowledges the change on this card before the import, so the merge runs on
  // a state where the notice is already dealt with.
  await page.actions.acknowledgeClientJoined(card.id);
  page.actions.importState(withKeptRecords(parseBackupFile(file, coach.id).state, page.state()));
  expect(await page.save()).toBe('saved');
  page.kill();
  // The card itself comes back, but its session must be cancelled on the server, although the file
  // says planned.
  expect(await onServer(coach)).toMatchObject({ clients: [{ id: card.id }], sessions: [{ status: 'cancelled' }] });
});

test.for([
  'deleted clients',
  'deleted sessions',
  'merged clients',
  'merged clients, deleted since,',
  'merged clients, since a reset,',
] as const)(
  '%s that come back read like before, a client also on his own phone',
  { timeout: 120_000 },
  async (lost) => {
    const { coach, clients, regular } = await wholeCoach(app.backend());
    // Loads each client's bundle with his own credentials, so it shows what the server lets him
    // see. The coach's page could look right while a client's own view has lost something.
    const phones = () =>
      Promise.all(
        clients.map((client) => {
          const { id, card, email } = client;
          const account = { id, coachId: coach.id, clientId: card.id, status: 'active', selfName: null };
          return loadClientBundle(authOf(client).current, account, email, null);
        }),
      );
    const device = newDevice(coach);
    const page = await launch(device);
    await page.save();
    const original = page.state();
    const clientOwnWorkouts = (await page.actions.loadAllClientWorkouts?.()) ?? [];
    const file = backupText({ ...original, clientOwnWorkouts }, coach.id);
    // The books, the clients' views and the friend code are all read before the loss, as they
    // cannot be obtained afterwards.
    const [before, onPhones, friendCode] = [await books(page), await phones(), await call(regular, 'friend_code')];
    expect(onPhones[0]?.workoutMessages).not.toEqual([]);

    if (lost.startsWith('merged')) {
      // The first card without an account is the one to keep, and the linked client's card is
      // merged into it. The restore then has to separate the two again and give the account back
      // to its own card.
      const linked = new Set((await read(coach, 'client_accounts')).map((account) => account['client_id']));
      const kept = original.clients.find(({ id }) => !linked.has(toDbId(id)));
      await page.actions.mergeClients(kept?.id ?? '', regular.card.id);
      if (lost === 'merged clients, deleted since,') await page.actions.removeClient(kept?.id ?? '');
      if (lost === 'merged clients, since a reset,') await page.actions.resetAllData();
    } else {
      // One loop serves two variants: it deletes every session, or removes those clients who have
      // some history. Clients without history are passed over.
      for (const { id } of original[lost === 'deleted sessions' ? 'sessions' : 'clients']) {
        if (lost === 'deleted sessions') page.actions.deleteSession(id);
        else if (!clientHasNoHistory(id, original)) await page.actions.removeClient(id);
      }
    }
    expect(await page.save()).toBe('saved');
    page.kill();
    const restored = await launch(device);
    // Here the file is imported as it is, without `withKeptRecords`: the file alone decides what
    // the page holds.
    restored.actions.importState(parseBackupFile(file, coach.id).state);
    expect(await restored.save()).toBe('saved');
    restored.kill();

    const after = await launch(newDevice(coach));
    expect(await books(after)).toEqual(before);
    const [now, then] = [contentOf(after.state()), contentOf(original)];
    // Messages are compared in all five variants. For deleted sessions only they and the books are
    // checked, while the other variants must match the original in the whole content.
    expect(now['workoutMessages']).toEqual(then['workoutMessages']);
    if (lost !== 'deleted sessions') {
      expect(now).toEqual(then);
      // A reset erases announcements and polls.
      if (lost === 'merged clients, since a reset,') expect(await call(regular, 'friend_code')).toBe(friendCode);
      else expect(await phones()).toEqual(onPhones);
    }
    after.kill();
  },
);

/** As it was before half of what clients have entered, and before any answer of the coach. */
function earlier(state: AppState): AppState {
  // Keeps the records at even positions: of five, the first, third and fifth remain, and a single
  // record stays.
  const half = <T>(records: readonly T[]) => records.filter((_, at) => at % 2 === 0);
  const unanswered = { status: 'pending', resolvedAt: null } as const;
  // Records of the coach stay whole. Of those by clients every second one is dropped, and the rest
  // get the value in `edit`, so a later import must both add what is missing and correct what
  // differs.
  const byClients = <T extends object>(records: readonly T[], isHis: (record: T) => boolean, edit: Partial<T>) => [
    ...without(records, isHis),
    ...half(records.filter(isHis)).map((record) => ({ ...record, ...edit })),
  ];
  // The goals of an archived card are frozen.
  const isOpen = ({ clientId }: { clientId: string }) => byId(state.clients).get(clientId)?.status !== 'archived';
  // A message keeps its `readAt` only if the coach wrote it. On a client's message it would mean
  // that the coach had already read it, which belongs to the later time.
  return {
    ...state,
    workoutMessages: half(state.workoutMessages).map(({ readAt, ...message }) =>
      readAt && message.author === 'coach' ? { ...message, readAt } : message,
    ),
    bookingRequests: half(state.bookingRequests).map((request) => ({ ...request, ...unanswered, sessionId: null })),
    paymentClaims: half(state.paymentClaims).map((claim) => ({ ...claim, ...unanswered })),
    packagePurchases: half(state.packagePurchases).map((purchase) => ({
      ...purchase,
      ...unanswered,
      contractId: null,
    })),
    programPurchases: half(state.programPurchases),
    friendRequests: half(state.friendRequests).map((request) => ({ ...request, ...unanswered, clientId: null })),
    bodyMeasurements: byClients(state.bodyMeasurements, isAddedByClient, { waistCm: 1 }),
    bodyCompositionAnalyses: byClients(state.bodyCompositionAnalyses, isAddedByClient, { weightKg: 1 }),
    workoutSets: byClients(state.workoutSets, isRecordedByClient, { reps: 1 }),
    exerciseExecutions: byClients(state.exerciseExecutions, isRecordedByClient, { note: 'раньше' }),
    bodyCompositionGoals: byClients(state.bodyCompositionGoals, isOpen, {}),
    exerciseGoals: byClients(state.exerciseGoals, isOpen, {}),
    clientOwnWorkouts: half(state.clientOwnWorkouts),
  };
}

// The older copy is imported first, so the newer one meets records that exist already with other
// values. The result must be the newer copy exactly, neither a mixture nor a doubling of the two.
test.for(['a reset', 'the deletion of the clients'])(
  'after %s, an older copy and then a newer one give exactly the newer',
  { timeout: 120_000 },
  async (loss) => {
    const { coach } = await wholeCoach(app.backend());
    const device = newDevice(coach);
    let page = await launch(device);
    await page.save();
    const clientOwnWorkouts = (await page.actions.loadAllClientWorkouts?.()) ?? [];
    const original = { ...page.state(), clientOwnWorkouts };
    const [older, newer] = [earlier(original), original].map((state) => backupText(state, coach.id));

    if (loss === 'a reset') await page.actions.resetAllData();
    else {
      // Clients without history stay in place in this variant, so the import also meets cards that
      // were not deleted.
      const known = original.clients.filter(({ id }) => !clientHasNoHistory(id, original));
      for (const { id } of known) await page.actions.removeClient(id);
    }
    expect(await page.save()).toBe('saved');
    // Every file gets its own import, poll and relaunch, so the second import starts from what the
    // first one left on the server and on the device.
    for (const file of [older, newer]) {
      await restoreBackup(parseBackupFile(file ?? '', coach.id), page.actions, page.state, authOf(coach));
      await poll(page.actions);
      // After a reset the save must finish before the page closes. In the other variant the page
      // is closed without waiting, and whatever is still unsaved has to be sent by the relaunched
      // page.
      if (loss === 'a reset') expect(await page.save()).toBe('saved');
      page.kill();
      page = await launch(device);
      expect(await page.save()).toBe('saved');
    }
    // The solo workouts are loaded again from the server, because `original` also holds them
    // outside the ordinary page state.
    const restored = { ...page.state(), clientOwnWorkouts: (await page.actions.loadAllClientWorkouts?.()) ?? [] };
    page.kill();
    expect(contentOf(restored)).toEqual(contentOf(original));
  },
);

test('what a client has changed or deleted himself since the backup stays so', async () => {
  const card = aClient({ id: createId('c') });
  const session = aSession({ id: createId('se'), clientId: card.id });
  const { coach, device } = await coachWith(app.backend(), aState({ clients: [card], sessions: [session] }));
  const names = { coach_id: coach.id, client_id: toDbId(card.id) };
  const client = await takeCard(app.backend(), coach, names);
  const measured = { ...names, measured_on: day(0), added_by: 'client' };
  // Two identical measurements are added, so that one can be changed and the other deleted, and
  // the outcome of each is plain from the single record left.
  const [changed, deleted] = [
    await add(client, 'body_measurements', measured),
    await add(client, 'body_measurements', measured),
  ];
  const goal = { ...names, key: `${names.client_id}:fat_percent`, metric: 'fat_percent', value: 20, updated_at: NOW };
  await must(insert(client, 'body_composition_goals', goal));
  const claim = await add(client, 'payment_claims', { ...names, amount: 900, paid_on: day(0) });
  const page = await launch(device);
  // The file holds both measurements, the goal and the claim as they were entered. All that
  // follows happens after it.
  const backup = parseBackupFile(backupText(page.state(), coach.id), coach.id);

  const gone = [`body_measurements?id=eq.${deleted}`, `payment_claims?id=eq.${claim}`];
  for (const row of [...gone, `body_composition_goals?key=eq.${goal.key}`]) await must(client.rest('DELETE', row));
  await must(patch(coach, 'body_measurements', changed, { waist_cm: 71 }));
  // The page learns of the deletions and the change before the import, so its state and the file
  // now disagree.
  await poll(page.actions);
  await restoreBackup(backup, page.actions, page.state, authOf(coach));
  expect(await page.save()).toBe('saved');
  page.kill();
  // Arrays must match in length here: one measurement means that the deleted one has not returned,
  // and 71 that the file's older row, which had no waist, has not replaced it. The goal and the
  // claim must stay gone too.
  expect(await onServer(coach)).toMatchObject({
    bodyMeasurements: [{ waistCm: 71 }],
    bodyCompositionGoals: [],
    paymentClaims: [],
  });
});

test('what a poll brings is never written, and an accepted offer from a backup makes one session', async () => {
  const { coach, regular } = await wholeCoach(app.backend());
  const device = newDevice(coach);
  const page = await launch(device);
  await page.save();
  const client = { ...regular, card: { coach_id: coach.id, client_id: toDbId(regular.card.id) } };
  // Both bookings ask for the same hour. The first is confirmed by the coach on the page, while
  // the second goes through a counter-offer that the client accepts on the server.
  const [confirmed, accepted] = [await newBooking(client), await newBooking(client)];
  await must(
    patch(coach, 'booking_requests', accepted, { status: 'countered', counter_date: day(4), counter_time: '05:00' }),
  );
  // The client's acceptance leaves a request with no session yet on the coach's page.
  await call(client, 'accept_counter_offer', { p_request: accepted });

  await poll(page.actions);
  await page.actions.confirmBookingRequest(`br-${confirmed}`);
  // Watching starts after the confirmation, so its own request is not counted. The save that
  // follows may call `make_rows` but must send no other write, or polled records would be written
  // back to the server.
  const line = watchLine();
  await page.save();
  expect(line.writes().filter(({ call }) => call !== 'POST make_rows')).toEqual([]);

  const file = backupText(page.state());
  await page.actions.resetAllData();
  page.actions.importState(parseBackupFile(file).state);
  await page.save();
  page.kill();
  const reopened = await launch(device);
  // The session for the accepted offer appears some time after the launch, so the test waits until
  // the new page has more sessions than the closed one, whose state can still be read.
  await vi.waitUntil(() => reopened.state().sessions.length > page.state().sessions.length, { timeout: 10_000 });
  await reopened.save();
  reopened.kill();
  // The session bears the id of its request. Exactly one row at 05:00 shows that the import, the
  // save and the reopening together have not made a second.
  expect(await read(coach, 'sessions?time=eq.05:00')).toMatchObject([{ id: accepted }]);
  expect(await read(coach, `booking_requests?id=eq.${accepted}`)).toMatchObject([{ status: 'confirmed' }]);
});
