/** What the device keeps, in both forms of its copy, and how that meets what other devices and tabs have done. */
import { describe, expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import type { AppState } from '@/model/records/appState';
import { aClient, anExecution, aSession, aState, aWorkingRule } from '@/model/testing/samples';
import { removeSessions } from '@/state/reducer/sessionRemoval';
import { setUpApplication } from '../persistence/application';
import { aMomentLater, coachWith, type Device, newDevice, onServer, watchLine } from './devices';
import { AT, contentOf, everySlice, household, joined, withSets } from './everySlice';
import { launch } from './launch';

/**
 * Runs devices, pages and tabs against a real backend and compares three things: what a page
 * loads, what the device still holds, and what the server ends up with. Most tests start from a
 * seeded coach, stash edits on a page that is offline, cut off or closed, then let a new page of
 * the same device load and save. The first group runs twice, because a small document is copied
 * into the key-value items and a large one into a database. Stashing is not awaited, so a short
 * pause comes before a test looks at what the device has written.
 */
const app = setUpApplication();
/**
 * Added to the sample document, this many sets push the copy out of the items and into the
 * database; `start` checks that it does.
 */
const LARGE = 1500;

const withNote = (state: AppState, text: string): AppState => ({
  ...state,
  notes: [
    ...state.notes,
    { id: createId('n'), kind: 'note', text, done: false, clientId: null, dueDate: null, createdAt: AT },
  ],
});
const withPhone = (state: AppState, phone: string) => ({
  ...state,
  clients: state.clients.map((card) => ({ ...card, phone })),
});
/**
 * Sorted, so that expectations don't depend on the order in which notes were merged. Capitals come
 * first: 'Звонок 1' stands before 'вторая' and 'первая'.
 */
const noteTexts = (state?: AppState) => state?.notes.map(({ text }) => text).sort();
/**
 * Gives an empty string when no key contains the name, and the tests use that as the sign that the
 * entry is absent.
 */
const keyOf = (device: Device, name: string) => [...device.items.keys()].find((key) => key.includes(name)) ?? '';
/**
 * A device that has no such database yet counts as one without pieces, so the size can be compared
 * with 0.
 */
const copyPieces = (device: Device) =>
  [...device.databases].find(([name]) => name.includes('offline-copy'))?.[1] ?? new Map<string, string>();

/**
 * Opens a new page and reads nothing but the copy on the device. A missing copy throws here, so
 * that a test doesn't go on with an empty state.
 */
async function offlinePage(device: Device) {
  const page = device.open();
  const copy = await page.loadOffline();
  if (!copy) throw new Error('No offline copy');
  return { page, state: normalizeAppState(copy.state) };
}

/** The next start with a connection: gives what the server holds after its first save. */
async function backOnline(device: Device, coach: Parameters<typeof onServer>[0]) {
  const page = device.open();
  const state = await page.load();
  await page.save(state);
  const stored = await onServer(coach);
  // Every test that comes back online also checks here that the load gave exactly what the server
  // holds after the save. An edit that shows up on only one side fails at this line.
  expect(contentOf(state)).toEqual(contentOf(stored));
  return stored;
}

describe.each([
  ['a small document', 0],
  ['a large document', LARGE],
])('%s', (_, sets) => {
  // Each call seeds a new coach with a device and an open page. The returned document is the one
  // with the added sets, so counts must be compared with it and not with the state passed in.
  async function start(state = joined(household()(1))) {
    const document = withSets(state, sets);
    const started = await coachWith(app.backend(), document);
    await aMomentLater();
    // With 0 added sets the snapshot key exists, so both sides are false. With 1500 the key is
    // absent and both are true. Without this check the second run could silently test the same
    // form of the copy as the first.
    expect(keyOf(started.device, 'unsaved-snapshot') === '').toBe(sets > 0);
    return { ...started, document };
  }

  test('a set marked in the offline copy is kept, although the console has tried to push it', async () => {
    const { coach, device } = await start();
    const { page, state } = await offlinePage(device);
    // The signal is aborted beforehand, so the load fails and the page has nothing but its offline
    // copy to work with.
    await expect(page.load(AbortSignal.abort())).rejects.toThrow();
    const marked = withSets(state, 1);
    page.stashUnsaved(marked);
    // The slice is the one set just marked. Trying to push it must not make the device forget it,
    // because the next start still has to find it.
    await page.workoutSets.pushCoachFacts({ workoutSets: marked.workoutSets.slice(-1), exerciseExecutions: [] });
    await aMomentLater();
    expect((await backOnline(device, coach)).workoutSets).toHaveLength(marked.workoutSets.length);
  });

  test('edits and deletions of several offline starts reach the server, and are announced once', async () => {
    const { before, after } = everySlice();
    const { coach, device, document } = await start(before);
    // The document's sets from the third on are carried over. Without them the edit would also
    // delete the 1500 sets of the large document, and its copy would no longer be a large one.
    const edited = { ...after, workoutSets: [...after.workoutSets, ...document.workoutSets.slice(2)] };

    const first = await offlinePage(device);
    expect(first.state).toEqual(document);
    first.page.stashUnsaved(edited);
    await aMomentLater();
    const second = await offlinePage(device);
    // The second offline start has to build on the first one's edits, or stashing its own state
    // would lose them.
    expect(second.state).toEqual(edited);
    const last = withNote(second.state, 'вечером');
    second.page.stashUnsaved(last);
    // Closed right after stashing, with no pause: the last edit has to be kept by what
    // `stashUnsaved` does at once.
    second.page.closeAfter(0);

    const page = device.open();
    const state = await page.load();
    expect(contentOf(state)).toEqual(contentOf(last));
    const restored = { at: expect.any(String), sessions: expect.arrayContaining([...document.sessions]) };
    // The two calls run in order. The first takes the news of the restored edits, the second finds
    // it gone.
    expect([page.takeRestoredUnsaved(), page.takeRestoredUnsaved()]).toEqual([restored, null]);
    await page.save(state);
    expect(contentOf(await onServer(coach))).toEqual(contentOf(last));
    const next = device.open();
    await next.load();
    // Once the edits are saved, a later start has nothing left to announce.
    expect(next.takeRestoredUnsaved()).toBeNull();
  });

  test('a page that is closed between any two writes loses no stashed edit and brings back no deleted one', async () => {
    const { coach, device, document } = await start();
    // The page gets 0 writes, then 1, then 2, until a round ends with the page still open. So the
    // loop covers each point at which the work could break off, however many writes that takes.
    for (let writes = 0, closed = true; closed; writes++) {
      const page = device.open();
      const loaded = await page.load();
      // Each round removes the note of the round before and adds its own: round 3 deletes 'запись
      // 2' and writes 'запись 3'. One comparison thus shows both a lost edit and a deletion
      // undone.
      const edited = withNote({ ...loaded, notes: [] }, `запись ${writes}`);
      page.stashUnsaved(edited);
      page.closeAfter(writes);
      // The save of a closed page may never settle, so the round waits for it no longer than 300
      // ms.
      await Promise.race([page.save(edited), new Promise((resolve) => setTimeout(resolve, 300))]);
      await aMomentLater();
      closed = page.isClosed();
      // The copy is checked before going online, because `backOnline` loads and saves and so
      // changes what the device holds.
      expect(noteTexts((await offlinePage(device)).state), `offline, ${writes}`).toEqual([`запись ${writes}`]);
      expect(noteTexts(await backOnline(device, coach)), `online, ${writes}`).toEqual([`запись ${writes}`]);
      // Lets the writes of the page that has just saved finish before the next round opens another
      // one on the same device.
      await aMomentLater();
    }
    // Only notes were edited, so no interrupted round may have cost the document a set.
    expect((await onServer(coach)).workoutSets).toHaveLength(document.workoutSets.length);
  });

  test.each([
    ['saved one by one', 13, true],
    ['of a day without a connection', 300, false],
  ])('marks %s are all there after the page was killed', async (_, marks, online) => {
    const { coach, device, page, document } = await start();
    let state = document;
    // In the last round the first mark of the series is removed again: with 13 marks
    // `toSpliced(-13, 1)` drops the oldest of the 13 and 12 remain. The copy has to follow a
    // deletion at some distance from its newest entry, not only additions at the end.
    for (let mark = 1; mark <= marks; mark++) {
      state = withSets(state, 1);
      // A mistaken one is taken back.
      if (mark === marks) state = { ...state, workoutSets: state.workoutSets.toSpliced(-marks, 1) };
      page.stashUnsaved(state);
      if (online) await page.save(state);
      // There is no pause after the last mark, so the page is closed while that mark is as fresh
      // as it can be.
      if (mark < marks) await aMomentLater();
    }
    page.closeAfter(0);
    expect(contentOf((await offlinePage(device)).state)).toEqual(contentOf(state));
    expect(contentOf(await backOnline(device, coach))).toEqual(contentOf(state));
  });

  test.each(['deletes', 'records'])(
    'a set outlives the deletion of its session; the offline device %s',
    async (role) => {
      const { coach, device, document } = await start();
      // One of the two devices removes the first session and the other records a set, each without
      // knowing of the other. The roles are swapped between the runs, so that the deletion reaches
      // the server once before the set and once after it.
      const remove = (state: AppState) => ({
        ...state,
        ...removeSessions(state, new Set([document.sessions[0]?.id ?? ''])),
      });
      const record = (state: AppState) => withSets(state, 1);
      const tablet = await offlinePage(device);
      // The tablet only stashes. Its change reaches the server in `backOnline`, after the phone
      // has saved the opposite one.
      tablet.page.stashUnsaved((role === 'deletes' ? remove : record)(tablet.state));
      await aMomentLater();
      const phone = newDevice(coach).open();
      await phone.save((role === 'deletes' ? record : remove)(await phone.load()));

      const stored = await backOnline(device, coach);
      expect(stored.sessions).toEqual(document.sessions);
      // The new set brings back the session and also the sets it had before: the total is the old
      // one plus 1 in both runs.
      expect(stored.workoutSets).toHaveLength(document.workoutSets.length + 1);
    },
  );

  test('an edit stashed while a load runs is in its answer, and a load that was replaced changes nothing', async () => {
    const { coach, device } = await start();
    const { page, state } = await offlinePage(device);
    // The second load replaces this one. The handler is attached at once, so the expected
    // rejection is caught whenever it comes.
    const replaced = page.load().catch(() => 'given up');
    const loading = page.load();
    // Stashed after the load has begun and before it is awaited, so the answer has to take in an
    // edit that was unknown when the request started.
    page.stashUnsaved(withNote(state, 'во время загрузки'));
    const loaded = await loading;
    expect(await replaced).toBe('given up');
    await page.save(loaded);
    expect(noteTexts(await onServer(coach))).toEqual(['Звонок 1', 'во время загрузки']);
  });

  describe('a second tab is opened while the first has not saved', () => {
    // Both tabs belong to one device. The first stashes a phone number and a superfluous note, and
    // the second loads them from there, so both hold the same unsaved edit. `corrected` then gives
    // the state in which one tab replaces the number and deletes the note.
    async function twoTabs() {
      const { coach, device, page: first, document } = await start();
      const typed = withNote(withPhone(document, '+7 111'), 'лишняя');
      first.stashUnsaved(typed);
      const second = device.open();
      const corrected = (state: AppState) => ({
        ...withPhone(state, '+7 222'),
        notes: state.notes.filter(({ text }) => text !== 'лишняя'),
      });
      return {
        coach,
        device,
        corrected,
        first: { ...first, state: typed },
        second: { ...second, state: await second.load() },
      };
    }

    test.each([
      ['first', 'second', 'before'],
      ['first', 'second', 'after'],
      ['second', 'first', 'before'],
      ['second', 'first', 'after'],
      ['first', 'second', 'never'],
    ] as const)('what the %s corrects stays so; the %s saves: %s', async (editor, other, when) => {
      const { coach, device, corrected, ...tabs } = await twoTabs();
      // Saves the state from before the correction. It still has '+7 111' and the superfluous
      // note, and may bring neither of them back.
      const saveOther = () => tabs[other].save(tabs[other].state);
      if (when === 'before') await saveOther();
      await tabs[editor].save(corrected(tabs[editor].state));
      if (when === 'after') await saveOther();
      // The server is read first, then the device starts again. The second look shows whether
      // edits left behind by either tab undo the correction later. The list pattern also fixes the
      // length, so exactly one note may remain.
      for (const stored of [await onServer(coach), await backOnline(device, coach)]) {
        expect(stored).toMatchObject({ notes: [{ text: 'Звонок 1' }], clients: [{ phone: '+7 222' }] });
      }
    });

    test('when the first is closed, the second saves its edits', async () => {
      const { coach, first, second } = await twoTabs();
      // The first tab is gone without having saved, so its note and number reach the server only
      // through the second, which has loaded them.
      first.closeAfter(0);
      await second.save(second.state);
      expect(await onServer(coach)).toMatchObject({ notes: { length: 2 }, clients: [{ phone: '+7 111' }] });
    });

    test('a balance that the second has moved is saved without the old phone', async () => {
      const { coach, corrected, first, second } = await twoTabs();
      // The card changes only its balance but still carries the old number. Saving has to merge by
      // field: '+7 222' from the first tab and -1 from the second.
      const counted = { ...second.state, clients: second.state.clients.map((card) => ({ ...card, sessionsLeft: -1 })) };
      second.stashUnsaved(counted);
      await first.save(corrected(first.state));
      await second.save(counted);
      expect((await onServer(coach)).clients).toMatchObject([{ phone: '+7 222', sessionsLeft: -1 }]);
    });
  });

  test('an edit stashed while a save runs stays unsaved', async () => {
    const { coach, device, page, document } = await start();
    const saved = withNote(document, 'первая');
    const saving = page.save(saved);
    // The running save knows only 'первая'. When it succeeds it may confirm just that state, or
    // 'вторая' would be dropped from the unsaved edits.
    page.stashUnsaved(withNote(saved, 'вторая'));
    await saving;
    expect(noteTexts(await backOnline(device, coach))).toEqual(['Звонок 1', 'вторая', 'первая']);
  });

  test('what has arrived without an answer does not hide offline what another device has changed since', async () => {
    const { coach, device, page, document } = await start();
    const line = watchLine();
    // The request reaches the server and only its answer is lost. The save rejects, and the device
    // has to go on treating '+7 111' as unsaved.
    line.cut = { at: 0, how: 'before the answer' };
    await expect(page.save(withPhone(document, '+7 111'))).rejects.toThrow();
    line.restore();

    async function openAgain() {
      const next = device.open();
      const state = await next.load();
      // Equal in content to what was loaded, but another object, so a comparison by identity would
      // take it for a change.
      next.noteCorrected({ ...state });
      await aMomentLater();
      await next.save(state);
      return state;
    }
    const state = await openAgain();
    // After loading and saving again nothing is left to send. An edit still kept here would later
    // cover the number set by the other device.
    expect(keyOf(device, 'unsaved-edits')).toBe('');
    await newDevice(coach).open().save(withPhone(state, '+7 222'));
    await openAgain();
    // The copy must show the newer '+7 222', although this device once sent '+7 111' and never
    // heard that it had arrived.
    expect((await offlinePage(device)).state.clients).toMatchObject([{ phone: '+7 222' }]);
  });

  test('signing out leaves nothing of the document on the device', async () => {
    const { device, page, document } = await start();
    await page.save(withNote(document, 'последняя'));
    page.forgetLocal();
    await aMomentLater();
    expect(device.open().hasOfflineCopy()).toBe(false);
    // Keys about reminders may stay. The databases may stay too, but without a single entry in
    // them.
    expect([...device.items.keys()].filter((key) => !key.includes('reminders'))).toEqual([]);
    expect([...device.databases.values()].flatMap((texts) => [...texts.keys()])).toEqual([]);
  });
});

test('the copy moves to the database when the document grows, changes piece by piece there, and comes back', async () => {
  const small = joined(household()(1));
  const { device, page } = await coachWith(app.backend(), small);
  // 6000 added sets, four times what is enough for the database form.
  const large = withSets(small, 4 * LARGE);
  page.stashUnsaved(large);
  await aMomentLater();
  expect(keyOf(device, 'unsaved-snapshot')).toBe('');
  // Only small entries may remain beside the database, so the items together have to stay under
  // 2000 characters.
  expect([...device.items.values()].join().length).toBeLessThan(2000);

  const before = new Set(copyPieces(device).keys());
  // Removing the set at index 3000 moves all later ones up by one. If pieces were cut by position
  // alone, everything after it would have to be written anew; at most three new pieces are
  // allowed.
  const edited = { ...large, workoutSets: large.workoutSets.toSpliced(3000, 1) };
  page.stashUnsaved(edited);
  await aMomentLater();
  expect([...copyPieces(device).keys()].filter((key) => !before.has(key)).length).toBeLessThanOrEqual(3);
  expect((await offlinePage(device)).state).toEqual(edited);

  page.stashUnsaved(small);
  await page.save(small);
  await aMomentLater();
  // Back in the small form no piece may stay behind, and the snapshot is marked as confirmed
  // because the same state has just been saved.
  expect(copyPieces(device).size).toBe(0);
  expect(JSON.parse(device.items.get(keyOf(device, 'unsaved-snapshot')) ?? '')).toMatchObject({
    confirmed: true,
    state: small,
  });
});

test('an import too large for the storage survives a closed page, and so does an edit made after it', async () => {
  const small = joined(household()(1));
  const { coach, device, page } = await coachWith(app.backend(), small);
  // Lowers the limit of this device's storage, so that the import with its 3000 added sets doesn't
  // fit.
  device.limits.storageLength = 300_000;
  const planned = small.sessions.map((it) => ({ ...it, id: createId('se'), status: 'planned' as const }));
  const imported = { ...withSets(small, 2 * LARGE), sessions: [...small.sessions, ...planned] };
  const line = watchLine();
  // The line breaks only after the import has begun to arrive, so the device can't tell from the
  // rejected save what the server has.
  line.cut = { at: 1, how: 'before the answer' };
  await expect(page.save(imported)).rejects.toThrow();
  const edited = { ...withNote(imported, 'после импорта'), workoutSets: imported.workoutSets.slice(0, -1) };
  page.stashUnsaved(edited);
  page.closeAfter(0);
  line.restore();
  const next = device.open();
  const { sessions } = await next.load();
  // Compared by identity: the announcement has to carry the very list that was loaded. The
  // imported sessions then don't look like a difference to be told to the clients.
  expect(next.takeRestoredUnsaved()?.sessions, 'no news for the clients').toBe(sessions);
  expect(contentOf(await backOnline(device, coach))).toEqual(contentOf(edited));
});

test('a snapshot without a list of changes is laid over the load whole; mirrors stand in only for a lost one', async () => {
  const state = joined(household()(1));
  const { coach, device } = await coachWith(app.backend(), state);
  const snapshotKey = keyOf(device, 'unsaved-snapshot');
  // Everything the device keeps apart from the snapshot. Loading with these alone plays the case
  // in which the snapshot is lost.
  const mirrors = new Map([...device.items].filter(([key]) => key !== snapshotKey));
  // Each load runs on a new device that holds just the given items, so no earlier load can
  // influence the next.
  const loadWith = (items: Iterable<[string, string]>) => {
    const other = newDevice(coach);
    for (const [key, text] of items) other.items.set(key, text);
    return other.open().load();
  };

  const snapshot = JSON.stringify({ seq: 1, savedAt: AT, state: withPhone(state, '+7 222') });
  expect((await loadWith([[snapshotKey, snapshot]])).clients).toMatchObject([{ phone: '+7 222' }]);

  // The rows are deleted directly on the server, without any device having taken part.
  await app.backend().sql('delete from payments where coach_id = $1', [coach.id]);
  await app.backend().sql('delete from training_reminders where coach_id = $1', [coach.id]);
  // With the snapshot present the server's deletions count. With the mirrors alone the payments
  // come back from them but the reminders don't, and after a reset of the coach's data the mirrors
  // bring back nothing.
  expect(await loadWith(device.items)).toMatchObject({ payments: [], trainingReminders: [] });
  expect(await loadWith(mirrors)).toMatchObject({ payments: state.payments, trainingReminders: [] });
  await coach.rpc('reset_coach_data', {});
  expect(await loadWith(mirrors)).toMatchObject({ payments: [], activeContracts: [], clientPolicyOverrides: [] });
});

test('unsaved edits in their older form, with one time for a whole record, are still taken in', async () => {
  const state = joined(household()(1));
  const { coach, device, page } = await coachWith(app.backend(), state);
  const [[card], [contract], [payment]] = [state.clients, state.activeContracts, state.payments];
  // The records are whole, but not all of each may be taken over. The card's goal counts and its
  // balance of 5 doesn't, because of `keepsBalance`; the contract's 7 does, because of `recount`.
  // A record of null is a deletion.
  const edits = [
    { collection: 'clients', key: card?.id, record: { ...card, goal: 'бег', sessionsLeft: 5 }, keepsBalance: true },
    { collection: 'activeContracts', key: contract?.id, record: { ...contract, sessionsLeft: 7 }, recount: true },
    { collection: 'payments', key: payment?.id, record: null },
  ].map((edit) => ({ ...edit, madeAt: 1 }));
  const outbox = { writer: 'older', seq: 1, savedAt: AT, edits };
  // Saved before the old edits are put on the device. The contract's edit still has the former
  // expiry date, which must not replace '2999-01-01'.
  await page.save({
    ...state,
    activeContracts: state.activeContracts.map((it) => ({ ...it, expiryDate: '2999-01-01' })),
  });
  device.items.set(`kestrova:unsaved-edits:v1::v2::${coach.id}`, JSON.stringify([outbox]));
  expect(await backOnline(device, coach)).toMatchObject({
    clients: [{ goal: 'бег', sessionsLeft: card?.sessionsLeft }],
    activeContracts: [{ sessionsLeft: 7, expiryDate: '2999-01-01' }],
    payments: [],
  });
});

test('a reminder that an older version kept on the device alone is taken in once', async () => {
  const state = joined(household()(1));
  const { coach } = await coachWith(app.backend(), { ...state, trainingReminders: [] });
  const device = newDevice(coach);
  // Belongs to a session that is in no document. It has to be left out, like the null in the
  // stored list, without spoiling the valid reminders beside it.
  const lost = { ...state.trainingReminders[0], id: createId('tr'), sessionId: createId('se') };
  device.items.set(
    `kestrova:workout-v1::${coach.id}`,
    JSON.stringify({ trainingReminders: [...state.trainingReminders, lost, null] }),
  );
  expect((await backOnline(device, coach)).trainingReminders).toEqual(state.trainingReminders);

  // The kept list has been taken in once. After the rows are deleted on the server, another start
  // must not bring them back.
  await app.backend().sql('delete from training_reminders where coach_id = $1', [coach.id]);
  expect((await backOnline(device, coach)).trainingReminders).toEqual([]);
});

test('working hours that an older version has kept interval by interval are saved', async () => {
  const [kept, deleted] = [
    aWorkingRule({ id: createId('av'), endTime: '13:00' }),
    aWorkingRule({ id: createId('av'), startTime: '14:00' }),
  ];
  const { coach } = await coachWith(app.backend(), aState({ availabilityRules: [kept, deleted] }));
  const device = newDevice(coach);
  const seq = Date.now();
  // Here each edit says when it was made, per changed field. One interval grows from 13:00 to
  // 21:00 and the one from 14:00 goes; both have to be applied, because otherwise two overlapping
  // intervals would remain.
  const edits = [
    { key: kept.id, record: { ...kept, endTime: '21:00' }, changed: { endTime: seq } },
    { key: deleted.id, record: null, changed: { '': seq } },
  ].map((edit) => ({ ...edit, collection: 'availabilityRules' }));
  const outbox = { writer: 'older', seq, savedAt: AT, resets: 0, edits };
  device.items.set(`kestrova:unsaved-edits:v1::v2::${coach.id}`, JSON.stringify([outbox]));
  expect((await backOnline(device, coach)).availabilityRules).toMatchObject([{ startTime: '09:00', endTime: '21:00' }]);
});

test('a message written in the offline copy brings its session along, and leaves one that is there as the laptop has it', async () => {
  const clientId = createId('c');
  const known = aSession({ id: createId('se'), clientId, status: 'planned', time: '10:00' });
  const deleted = { ...known, id: createId('se'), time: '14:00' };
  const document = aState({
    clients: [aClient({ id: clientId })],
    sessions: [known, deleted],
    exerciseExecutions: [anExecution({ id: createId('ee'), sessionId: deleted.id, exerciseId: 'bi-squat' })],
  });
  const { coach, device } = await coachWith(app.backend(), document);
  // Starts from the copy alone, so the phone doesn't learn that the laptop then moves one session
  // and deletes the other.
  const phone = await launch(device, { offline: true });
  const laptop = await launch(newDevice(coach));
  laptop.updateSession({ ...known, status: 'done', time: '12:00' });
  laptop.deleteSession(deleted.id);
  await laptop.saved();

  const planned = { ...known, id: createId('se'), time: '18:00' };
  phone.addSession(planned);
  // Covers the three cases: a session changed elsewhere, one deleted elsewhere, and one that
  // exists only on the phone.
  for (const { id: sessionId } of [known, deleted, planned])
    await phone.sendWorkoutMessage({ sessionId, body: 'До встречи' });
  // Read before the phone saves, so the sessions must have come along with the messages. The
  // second reading shows that the save afterwards changes none of it.
  const sent = await onServer(coach);
  await phone.saved();
  for (const { sessions, workoutMessages, exerciseExecutions } of [sent, await onServer(coach)]) {
    // The deleted session returns with its exercise: 3 messages and 1 execution.
    expect([workoutMessages.length, exerciseExecutions.length]).toEqual([3, 1]);
    const hours = sessions.map(({ status, time }) => `${status} ${time}`).sort();
    expect(hours).toEqual(['done 12:00', 'planned 14:00', 'planned 18:00']);
  }
});
