/** Two cards of one person, merged, deleted and brought back by a backup. */
import { expect, test, vi } from 'vitest';
import { nowInstant } from '@/core/dates/instant';
import { todayLocalDate } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { createMemoryStorage } from '@/core/storage/keyValueStorage';
import { refundOffer } from '@/model/money/payments/closingPayments';
import type { Client } from '@/model/records/client';
import { byId } from '@/model/slices/sliceIndex';
import {
  aClient,
  aContract,
  aGrant,
  aMeasurement,
  anEvent,
  anExecution,
  anExercise,
  aPayment,
  aProgram,
  aSession,
  aSet,
  aState,
} from '@/model/testing/samples';
import { createDeletedCardFiles } from '@/persistence/files/deletedCardFiles';
import { createMeasurementPhotoStorage } from '@/persistence/files/measurementPhotoStorage';
import { backupText, parseBackupFile } from '@/persistence/local/backupFile';
import { withKeptRecords } from '@/persistence/local/keptRecords';
import { restoreBackup } from '@/settings/data/restoreBackup';
import { authOf, setUpApplication } from '../persistence/application';
import { rowsNaming } from '../support/everyTable';
import { type Card, newBooking, newPackage, takeCard } from '../support/people';
import { add, call, day, must, read, storeFile } from '../support/steps';
import { books } from './books';
import { coachWith, newDevice, onServer } from './devices';
import { launch } from './launch';
import { wholeCoach } from './wholeCoach';

const app = setUpApplication();

/**
 * One file per card is put into each of these, so a card with its files shows up three times in
 * the lists compared below.
 */
const BUCKETS = ['payment-receipts', 'body-composition-pdfs', 'body-measurement-photos'];

/** Money and requests, and what no backup could bring back together with the card. */
const STAYING = new Set([
  ...['active_contracts', 'payments', 'payment_claims', 'booking_requests', 'join_requests', 'change_log', 'clients'],
  ...['client_accounts', 'client_announcements', 'client_polls', 'client_regulation_consents'],
  ...['client_regulation_versions', 'erased_rows', 'merged_cards', 'merged_rows', 'typing_times'],
]);

/**
 * `hers` is the card that a merge keeps, and `second` the one merged into it.
 */
type Name = 'hers' | 'second';
type Step = 'merge' | 'restore' | `delete ${Name}`;

// After the steps come the cards that must still exist and those that still have their files. A
// backup brings records back but no files: in the second row both cards live again and the storage
// is empty. In the first row deleting the kept card also takes the files of the merged one, while
// in the third the cards are parted before the deletion, so the second keeps its own.
test.for<[Step[], living: Name[], withFiles: Name[]]>([
  [['merge', 'delete hers'], [], []],
  [['merge', 'delete hers', 'restore'], ['hers', 'second'], []],
  [['merge', 'restore', 'delete hers'], ['second'], ['second']],
  [['merge', 'restore', 'delete second'], ['hers'], ['hers']],
  [['delete second', 'restore', 'merge'], ['hers'], ['hers']],
  [['delete hers', 'restore', 'merge', 'delete hers'], [], []],
])('%j', { timeout: 60_000 }, async ([steps, living, withFiles]) => {
  // The clients are picked by position, the third to the sixth. The partner and the ward are only
  // checked for, so that the seed is known to hold a pair and a family whose books can be
  // disturbed.
  const { coach, clients } = await wholeCoach(app.backend());
  const [, , hers, partner, second, ward] = clients;
  if (!hers || !partner || !second || !ward) throw new Error('The seed has no pair or no family');
  // Only one of two cards with a login can be merged.
  await app.backend().sql('delete from client_accounts where user_id = $1', [second.id]);
  const ids = { hers: hers.card.id, second: second.card.id };
  // Two cards in three buckets make six files. The path leaves out the bucket, so the three files
  // of one card have the same path.
  const files = Object.entries(ids).flatMap(([name, id]) =>
    BUCKETS.map((bucket) => ({ name, path: `${coach.id}/${toDbId(id)}/client/file.jpg`, bucket })),
  );
  for (const { bucket, path } of files) await must(storeFile(coach, `${bucket}/${path}`));

  const page = await launch(newDevice(coach));
  // Reckoned before any step, as the measure for everybody's books at the end.
  const before = await books({ actions: page, state: page.state });
  // These workouts are loaded separately and put into the backup beside the page's state.
  const clientOwnWorkouts = (await page.loadAllClientWorkouts?.()) ?? [];
  const backup = backupText({ ...page.state(), clientOwnWorkouts }, coach.id);
  const cardFiles = createDeletedCardFiles(authOf(coach), createMemoryStorage());

  // Each step is saved and its files removed before the next begins, so the steps meet a settled
  // server and not one another's unfinished work.
  for (const step of steps) {
    if (step === 'merge') await page.mergeClients(ids.hers, ids.second);
    else if (step === 'restore') page.importState(parseBackupFile(backup, coach.id).state);
    else {
      // Looked up in the present state, so that a card restored or changed by an earlier step is
      // taken as it is now. It must be announced to `cardFiles` before `removeClient`, after which
      // the state no longer has it.
      const card = byId(page.state().clients).get(step === 'delete hers' ? ids.hers : ids.second);
      if (card) cardFiles.expect(card);
      await page.removeClient(card?.id ?? '');
    }
    await page.saved();
    await cardFiles.remove();
  }

  // A device without a copy of its own, so the books below are reckoned from what the server has.
  const next = await launch(newDevice(coach));
  const after = await books({ actions: next, state: next.state });
  // Drops the two cards by name and keeps everybody else. Whatever the steps, the books of the
  // others must not move.
  const others = ({ [hers.card.name]: _hers, [second.card.name]: _second, ...rest }: typeof before) => rest;
  expect(others(after)).toEqual(others(before));
  // Only when both cards live again can their books be what they were. This holds for the second
  // row, where the backup follows the deletion of the merged card.
  if (living.length === 2) expect(after).toEqual(before);
  const stored = await app.filesOf(coach);
  // The expected paths, three equal ones for each card listed. With an empty list the storage must
  // have nothing left for this coach.
  const left = files.filter(({ name }) => withFiles.some((one) => one === name)).map(({ path }) => path);
  expect(stored).toEqual(left.sort());
  // A card may be gone by deletion or by merging. In both cases its id may remain only in the
  // tables of `STAYING`; a row in any other table fails the test with the name of that table.
  for (const name of ['hers', 'second'] as const) {
    const tables = Object.keys(await rowsNaming(app.backend(), toDbId(ids[name])));
    if (!living.includes(name)) expect(tables.filter((table) => !STAYING.has(table))).toEqual([]);
  }
});

test('a merged card comes back beside the package that was sold to the other, with the session held on it', async () => {
  const [old, exercise, program] = [
    aClient({ id: createId('c') }),
    anExercise({ id: createId('e') }),
    aProgram({ id: createId('p') }),
  ];
  // Dated today and still planned, so that it can be held after the merge and charged to the
  // buyer's package.
  const session = aSession({ id: createId('se'), clientId: old.id, date: todayLocalDate(), status: 'planned' });
  const { coach, device } = await coachWith(
    app.backend(),
    aState({
      clients: [old],
      exercises: [exercise],
      programs: [program],
      programAssignments: [{ id: createId('cpa'), clientId: old.id, programId: program.id, assignedAt: nowInstant() }],
      sessions: [session],
      exerciseExecutions: [anExecution({ id: createId('ee'), sessionId: session.id, exerciseId: exercise.id })],
    }),
  );
  const page = await launch(device);
  // Taken before the buyer exists, so the file knows neither her card nor the package, and has the
  // session as a planned one of the old card.
  const file = backupText(page.state(), coach.id);

  const buyer = aClient({ id: createId('c'), name: 'Buyer' });
  page.addClient(buyer);
  const terms = { service: null, variant: null, sessions: 8, price: 24_000, expiryDays: null } as const;
  page.issueContract(buyer.id, { ...terms, sessionType: 'personal' }, false, { amount: 24_000, method: 'cash' });
  await page.saved();
  // The first id is the card that stays. The session of the old card becomes the buyer's, which
  // lets her package pay for it.
  await page.mergeClients(buyer.id, old.id);
  page.addWorkoutSet(aSet({ id: createId('ws'), sessionId: session.id, exerciseId: exercise.id }));
  page.mark(session.id, 'done');
  await page.saved();
  const { [buyer.name]: hers } = await books({ actions: page, state: page.state });
  // One of the 8 sessions is held, so 7 are left, with the one set that was noted.
  expect(hers).toMatchObject({ sessions: 7, held: 1, sets: 1 });

  // The file alone would know nothing of the sale. `withKeptRecords` gets the present state as
  // well, so that the package and the session charged to it survive the import.
  page.importState(withKeptRecords(parseBackupFile(file, coach.id).state, page.state()));
  await page.saved();
  const next = await launch(newDevice(coach));
  // The old card returns without a held session: it stays with the buyer, whose package was
  // charged, and her books are the same as before the import.
  expect(await books({ actions: next, state: next.state })).toMatchObject({
    [buyer.name]: hers,
    [old.name]: { held: 0 },
  });
  // The assignment was not bound to the package, so it goes back to the card that had it in the
  // file.
  expect(next.state().programAssignments).toMatchObject([{ clientId: old.id }]);
});

// The first word chooses how the coach restores, the second on which card the client's claim and
// booking are made: on his own before the merge, or on the kept one after it. All of it must end
// on his own card.
test.for([
  ['at once', 'since'],
  ['by the next poll', 'before'],
])(
  'a client whose card comes back takes along what he has written, paid and booked since the merge, as is shown %s, if asked for %s it',
  async ([shown, asked]) => {
    const [kept, merged] = [
      aClient({ id: createId('c'), name: 'Kept' }),
      aClient({ id: createId('c'), name: 'Merged' }),
    ];
    const contract = aContract({ id: createId('ac'), clientId: merged.id, priceSnapshot: 99 });
    const friend = aClient({ id: createId('c') });
    // Here the merged client is the second member of somebody else's package, so parting the cards
    // must also mend `pairClientId`, and not only the owner.
    const shared = aContract({ id: createId('ac'), clientId: friend.id, pairClientId: merged.id });
    // An event can name the pair member too; the last expectation checks that this reference comes
    // back as well.
    const named = { type: 'contract_pair_member_changed', pairClientId: merged.id } as const;
    const log = [
      anEvent({ id: createId('ce'), contractId: contract.id, type: 'contract_activated' }),
      anEvent({ id: createId('ce'), contractId: shared.id, ...named }),
    ];
    const { coach, device } = await coachWith(
      app.backend(),
      aState({ clients: [kept, merged, friend], activeContracts: [contract, shared], contractEvents: log }),
    );
    const card = { coach_id: coach.id, client_id: toDbId(merged.id) };
    // Gives the client a login on the merged card. The calls made as `client` are his own writing,
    // which the coach's page does not send.
    const client = { ...(await takeCard(app.backend(), coach, card)), card };
    await call(client, 'set_my_health_notes', { p_text: 'грыжа L5' });
    await call(client, 'set_my_card', { p_phone: '7', p_gender: 'male', p_birth_date: '1990-01-01' });
    const variant_id = await newPackage(coach, { price: 900 });
    const page = await launch(device);
    // One switch on each card. After the parting, each must be found only on the card that had it.
    await page.setClientSwitches(merged.id, { shopEnabled: true });
    await page.setClientSwitches(kept.id, { selfWorkouts: true });
    // The card is a parameter because the client writes under the one he has at the moment: the
    // merged card before the merge, the kept one after it.
    const askOn = async (present: Card) => {
      await add(client, 'payment_claims', { ...present, amount: 999, paid_on: day(0) });
      await newBooking({ ...client, card: present }, { created_at: nowInstant() });
    };
    if (asked === 'before') await askOn(card);
    // With 'before', the claim and the booking are on the server by now, but the page has not
    // refreshed them yet.
    const file = backupText(page.state(), coach.id);

    await page.mergeClients(kept.id, merged.id);
    const keptCard = { coach_id: coach.id, client_id: toDbId(kept.id) };
    if (asked === 'since') await askOn(keptCard);
    // The phone changes from 7 to 8 while he is on the kept card. At the end 8 must stand on his
    // own card, and the kept one must not have it.
    await call(client, 'set_my_card', { p_phone: '8', p_gender: 'male', p_birth_date: '1990-01-01' });
    const created_at = nowInstant();
    await add(client, 'body_measurements', {
      ...keptCard,
      measured_on: day(0),
      weight_kg: 80,
      added_by: 'client',
      created_at,
    });
    await add(client, 'package_purchases', { ...keptCard, variant_id });
    // The page learns of the client's requests only by refreshing. Without this the first elements
    // below would be missing, and the confirmations would be called with an empty id.
    await Promise.all([page.refreshPaymentClaims(), page.refreshBookingRequests(), page.refreshPackagePurchases()]);
    const [claim, request] = [page.state().paymentClaims[0], page.state().bookingRequests[0]];
    await page.confirmPaymentClaim(claim?.id ?? '');
    await page.confirmBookingRequest(request?.id ?? '');
    await page.confirmPackagePurchase(page.state().packagePurchases[0]?.id ?? '');
    // What the coach has sold him without his asking, alone and with somebody else, and what was paid ahead.
    const terms = { service: null, variant: null, sessions: 8, price: 24_000, expiryDays: null } as const;
    // Sold to the kept card, though it is the merged client who is behind it now. The page for the
    // friend below names him as the pair member in the same way.
    page.issueContract(kept.id, { ...terms, sessionType: 'personal' }, false, { amount: 24_000, method: 'cash' });
    page.issueContract(friend.id, { ...terms, sessionType: 'pair', pairClientId: kept.id }, false, null);
    page.addPayment(aPayment({ id: createId('pay'), clientId: kept.id, contractId: null, createdAt: nowInstant() }));
    // Only this package was paid with 24 000, so the sum is enough to find its contract.
    const contractId = page.state().payments.find(({ amount }) => amount === terms.price)?.contractId ?? null;
    const bonus = { kind: 'pair', reward: 'bonus', amount: 100 } as const;
    const grant = aGrant({ id: createId('rg'), clientId: kept.id, contractId, ...bonus });
    page.dispatch({ type: 'GRANT_REWARDS', payload: { grants: [grant] } });
    // Everything must be on the server before the restore, which has to sort out records made
    // under the kept card.
    await page.saved();

    const backup = parseBackupFile(file, coach.id);
    // The whole restore, after which the page must show the result without further waiting.
    if (shown === 'at once') await restoreBackup(backup, page, page.state, authOf(coach));
    else {
      // Only the state is imported and saved here. What the server then moves to the returned card
      // reaches the page by following the other devices, so the test waits until a payment shows
      // the new owner.
      page.importState(withKeptRecords(backup.state, page.state()));
      await page.saved();
      await page.refreshBookingRequests();
      page.followOtherDevices(() => false);
      await vi.waitUntil(() => page.state().payments[0]?.clientId === merged.id, { timeout: 5000 });
    }
    const { clients, activeContracts, payments, contractEvents, sessions, rewardGrants, ...others } = page.state();
    const cards = byId(clients);
    // Compared in full: nothing that the client wrote during the merge may be left on the kept
    // card, only its own switch.
    expect(cards.get(kept.id)).toEqual({ ...kept, selfWorkouts: true });
    expect(cards.get(merged.id)).toMatchObject({ healthNotes: 'грыжа L5', phone: '8', shopEnabled: true });
    const requests = [others.paymentClaims, others.bookingRequests, others.packagePurchases, others.bodyMeasurements];
    // Exactly one record of each kind is expected, which also shows that none was doubled by the
    // restore.
    for (const records of [rewardGrants, sessions, ...requests])
      expect(records).toMatchObject([{ clientId: merged.id }]);
    // The cash for the package, the payment ahead, and one from the confirmed requests.
    expect(payments.map(({ clientId }) => clientId)).toEqual([merged.id, merged.id, merged.id]);
    // Each contract becomes "owner,member", with nothing after the comma when there is no pair.
    // Three are his alone: the one he had, the one he asked to buy and the one sold to him. Two
    // are the friend's with him as the member. Sorting both sides makes the order irrelevant.
    const members = activeContracts.map(({ clientId, pairClientId }) => [clientId, pairClientId ?? ''].join());
    const pair = `${friend.id},${merged.id}`;
    expect(members.sort()).toEqual([...Array(3).fill(`${merged.id},`), pair, pair].sort());
    expect(contractEvents.flatMap(({ pairClientId }) => pairClientId ?? [])).toEqual([merged.id]);
  },
);

// With two merges the card that took his records is itself merged into a third, so they have to
// find their way back through both.
test.for([
  ['one merge', 1],
  ['two merges', 2],
] as const)(
  'what a client was sold before %s is his again when an older copy parts the cards, and a newer one keeps it so',
  async ([, merges]) => {
    const [sold, kept, last, friend] = ['Sold', 'Kept', 'Last', 'Friend'].map((name) =>
      aClient({ id: createId('c'), name }),
    ) as [Client, Client, Client, Client];
    // A payment and a bonus without a contract: nothing but the client on them tells whose they
    // are.
    const advance = aPayment({ id: createId('pay'), clientId: sold.id, contractId: null, amount: 5000 });
    const bonus = aGrant({ id: createId('rg'), clientId: sold.id, kind: 'pair', reward: 'bonus', amount: 100 });
    const { coach, device } = await coachWith(
      app.backend(),
      aState({ clients: [sold, kept, last, friend], payments: [advance], rewardGrants: [bonus] }),
    );
    const page = await launch(device);
    const terms = { service: null, variant: null, sessions: 8, price: 24_000, expiryDays: null } as const;
    const paid = { amount: 24_000, method: 'cash' } as const;
    page.issueContract(sold.id, { ...terms, sessionType: 'personal' }, false, paid);
    await page.saved();
    // The older copy ends here, with the first package sold and nothing refunded, held or sold
    // again.
    const older = backupText(page.state(), coach.id);

    // The default only satisfies the type; the package sold above is the one that is found.
    const [refunded = aContract()] = page.state().activeContracts;
    // From here the server knows more than the older copy. Restoring that copy must part the cards
    // without bringing the refunded package back to life.
    page.refundContract(refunded, refundOffer(refunded, page.state()));
    page.cancelContract(refunded.id);
    page.issueContract(sold.id, { ...terms, sessionType: 'personal' }, false, paid);
    // The refunded contract may still be in the list, so the new one is found by not being it.
    const contractId = page.state().activeContracts.find(({ id }) => id !== refunded.id)?.id ?? null;
    // The bonus is now bound to the second package, whereas the older copy has it without a
    // contract.
    page.dispatch({ type: 'APPLY_REWARDS', payload: { grants: [{ ...bonus, contractId }], events: [] } });
    const session = aSession({ id: createId('se'), clientId: sold.id, date: todayLocalDate(), status: 'planned' });
    page.addSession(session);
    page.mark(session.id, 'done');
    page.issueContract(friend.id, { ...terms, sessionType: 'pair', pairClientId: sold.id }, false, null);
    await page.saved();
    // Read through a new device, so the comparison is with the server and not with what the page
    // shows.
    const stored = async () => {
      const { clients, activeContracts, payments, rewardGrants, sessions } = await onServer(coach);
      return { clients, activeContracts, payments, rewardGrants, sessions };
    };
    const before = await stored();
    // Makes sure that the session was charged to the second package, since the comparisons below
    // rest on this state.
    expect(before.sessions).toMatchObject([{ status: 'done', contractId }]);
    const newer = backupText(page.state(), coach.id);

    // `sold` goes into `kept`, and in the second case `kept` goes on into `last`.
    await page.mergeClients(kept.id, sold.id);
    if (merges === 2) await page.mergeClients(last.id, kept.id);
    // The order matters: the older copy parts the cards, and the newer one is then restored over
    // cards already parted. After each, the server must have what it had before the merge,
    // including what was sold after the older copy was made.
    for (const file of [older, newer]) {
      await restoreBackup(parseBackupFile(file, coach.id), page, page.state, authOf(coach));
      await page.saved();
      expect(await stored()).toEqual(before);
    }
  },
);

// Each case is a state of the two cards in which the copy of the united card arrives. Except with
// two accounts, restoring it must lead back to the united state.
test.for(['apart', 'merged the other way', 'of which the kept one is deleted', 'each with an account'] as const)(
  'a copy from after a merge is restored over the two cards %s',
  async (now) => {
    const kept = aClient({ id: createId('c'), name: 'Kept' });
    // Sessions left on the merged card, so that `stored` also shows where this number ends up
    // after a merge.
    const merged = aClient({ id: createId('c'), name: 'Merged', sessionsLeft: 2 });
    const contract = aContract({ id: createId('ac'), clientId: merged.id });
    const { coach, device } = await coachWith(
      app.backend(),
      aState({
        clients: [kept, merged],
        activeContracts: [contract],
        contractEvents: [anEvent({ id: createId('ce'), contractId: contract.id, type: 'contract_activated' })],
        payments: [
          aPayment({ id: createId('pay'), clientId: merged.id, contractId: contract.id }),
          aPayment({ id: createId('pay'), clientId: kept.id, contractId: null }),
        ],
        sessions: [aSession({ id: createId('se'), clientId: merged.id, date: day(3), status: 'planned' })],
      }),
    );
    const signIn = ({ id }: typeof kept) =>
      takeCard(app.backend(), coach, { coach_id: coach.id, client_id: toDbId(id) });
    // The cards are cut down to the fields that a merge is about, and the accounts are read from
    // their table, as the state does not give them here.
    const stored = async () => {
      const { clients, activeContracts, payments, sessions } = await onServer(coach);
      const accounts = (await read(coach, 'client_accounts')).map((account) => account['client_id']);
      const cards = clients.map(({ id, sessionsLeft, mergedIds }) => ({ id, sessionsLeft, mergedIds }));
      return { cards, activeContracts, payments, sessions, accounts };
    };
    // Signed in before the merge, so the account has to follow the client to the kept card and
    // back.
    await signIn(merged);
    const page = await launch(device);
    const restore = async (file: string) => {
      await restoreBackup(parseBackupFile(file, coach.id), page, page.state, authOf(coach));
      await page.saved();
    };
    // The first copy has two cards, `file` below has one. The test first goes back to the former
    // to part them, and then restores the latter.
    const apart = backupText(page.state(), coach.id);
    await page.mergeClients(kept.id, merged.id);
    await page.saved();
    const united = await stored();
    const file = backupText(page.state(), coach.id);

    // Puts the cards apart in every case; the lines below then lead to the state named in the
    // title.
    await restore(apart);
    if (now === 'merged the other way') await page.mergeClients(merged.id, kept.id);
    if (now === 'of which the kept one is deleted') await page.removeClient(kept.id);
    if (now === 'each with an account') await signIn(kept);
    await page.saved();
    // Who of two clients owns what is known only now.
    const expected = now === 'each with an account' ? await stored() : united;
    // With an account on each card the merge is not repeated, and the restore must leave what it
    // finds; in the other cases it must unite the cards again.
    await restore(file);
    expect(await stored()).toEqual(expected);
  },
);

// A payment is the history. With it, the card is deleted before the photo is added; without it,
// the photo comes first and the phone deletes the card without having seen it.
test.for([
  ['goes with a card that is deleted already', true],
  ['keeps a card that had no history, and stays', false],
] as const)('a body photo that the tablet adds, unaware, %s', async ([, hasHistory]) => {
  const card = aClient({ id: createId('c') });
  const payments = hasHistory ? [aPayment({ id: createId('pay'), clientId: card.id, contractId: null })] : [];
  const { coach, device } = await coachWith(app.backend(), aState({ clients: [card], payments }));
  // Both are running before anything happens, so the tablet still shows the card after the phone
  // has deleted it.
  const [phone, tablet] = [await launch(device), await launch(newDevice(coach))];
  const cardFiles = createDeletedCardFiles(authOf(coach), createMemoryStorage());

  // The files are announced before the card goes, and the removal itself waits until the end of
  // the test.
  async function deleteCard() {
    cardFiles.expect(card);
    await phone.removeClient(card.id);
    await phone.saved();
  }
  if (hasHistory) await deleteCard();
  const id = createId('bm');
  const photos = createMeasurementPhotoStorage(authOf(coach), coach.id);
  // The file is stored before its record exists, and the path it gets is what the record refers
  // to.
  const front = await photos.upload(card.id, id, 'front', new Blob(['photo'], { type: 'image/jpeg' }));
  tablet.addBodyMeasurement(card.id, aMeasurement({ photoFrontPath: front }), id);
  await tablet.saved();
  if (!hasHistory) await deleteCard();
  // Runs after the upload in both cases, so it must remove a file that arrived after the card was
  // deleted, and spare the one whose card has stayed.
  await cardFiles.remove();

  expect((await onServer(coach)).bodyMeasurements).toHaveLength(hasHistory ? 0 : 1);
  // Record and file share one fate: both are gone, or both are there.
  expect(await app.filesOf(coach)).toEqual(hasHistory ? [] : [front]);
});
