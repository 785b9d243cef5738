/** One device erases or restores everything while another of the same coach is at work, or just starting. */
import { expect, test, vi } from 'vitest';
import { createId } from '@/core/ids/createId';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import { aClient, aNote } from '@/model/testing/samples';
import { backupText, parseBackupFile } from '@/persistence/local/backupFile';
import { seedTestBackend } from '../../../tools/seed/seedTestBackend';
import { answerLost, disturb, neverSent, overtakenBy, setUpApplication } from '../persistence/application';
import { aMomentLater, newDevice, onServer, watchLine } from './devices';
import { contentOf } from './everySlice';
import { launch, type Running } from './launch';

const app = setUpApplication();

/**
 * Opens the laptop alone. Nothing has run on the phone yet, so a test can pick the moment of its
 * start. The backup file and before come from the same laptop state, taken ahead of any reset, so
 * a restoration is complete when its counts equal those of before.
 */
async function twoDevices() {
  const { coach } = await seedTestBackend(app.backend(), { clients: 6, sessions: 60, sets: 200 });
  const [laptopDevice, phoneDevice] = [newDevice(coach), newDevice(coach)];
  const laptop = await launch(laptopDevice);
  const file = backupText(laptop.state(), coach.id);
  const restore = () => laptop.importState(parseBackupFile(file, coach.id).state);
  return { coach, laptop, laptopDevice, phoneDevice, restore, before: laptop.state() };
}

/**
 * Five list lengths stand for the whole document: [0, 0, 0, 0, 0] is what a reset leaves. Notes
 * are not among them, so a note added by a test does not disturb the comparison.
 */
const sizesOf = ({ clients, sessions, activeContracts, payments, workoutSets }: ReturnType<Running['state']>) =>
  [clients, sessions, activeContracts, payments, workoutSets].map((slice) => slice.length);
/**
 * The two calls run one after the other. Tests that expect another document afterwards still wait
 * for it with vi.waitUntil and do not rely on it being there when the poll resolves.
 */
const poll = (running: Running) => running.refreshBookingRequests().then(() => running.followOtherDevices(() => false));

test('a phone that starts in the middle of a restoration gets all of it', { timeout: 60_000 }, async () => {
  const { laptop, phoneDevice, restore, before } = await twoDevices();
  await laptop.resetAllData();
  let starting: Promise<Running> | undefined;
  // Gives the phone at most 1500 ms and then lets the interrupted request go on. If the start is
  // itself waiting for the restoration to end, awaiting it here without a limit would leave the
  // two waiting for each other. The promise is kept outside, to be awaited once the laptop has
  // saved.
  const startPhone = () => {
    starting = launch(phoneDevice);
    return Promise.race([starting, new Promise((resolve) => setTimeout(resolve, 1500))]);
  };
  disturb(/POST .*\/payments/, overtakenBy(startPhone));
  restore();
  await laptop.saved();
  const phone = await starting;
  // If the disturbed request never came, starting is still undefined, and so is phone; the
  // comparison then fails instead of passing unnoticed.
  expect(phone && sizesOf(phone.state())).toEqual(sizesOf(before));
});

test.each(['polls', 'saves'])('a phone whose start a reset has overtaken notices it as it %s', async (how) => {
  const { coach, laptop, phoneDevice } = await twoDevices();
  // The reset runs while the phone is reading its sessions, so what it has read by then may
  // already be erased on the server.
  disturb(/GET .*\/sessions/, overtakenBy(laptop.resetAllData));
  const phone = await launch(phoneDevice);
  if (how === 'polls') await poll(phone);
  else phone.addNote(aNote({ id: createId('n'), clientId: null }));
  await vi.waitUntil(() => phone.state().clients.length === 0, { timeout: 10_000 });
  // The phone has to finish its own saves before the server is read, or rows that it wrote back
  // late would be missed.
  await phone.saved();
  expect(sizesOf(await onServer(coach))).toEqual([0, 0, 0, 0, 0]);
});

test('a restoration that is broken off holds up others for a limited time, and its own device not at all', {
  timeout: 60_000,
}, async () => {
  const { coach, laptop, laptopDevice, phoneDevice, restore, before } = await twoDevices();
  await laptop.resetAllData();
  // The fault must be in place before restore, which starts the save without waiting for it. The
  // payments never leave the laptop, and their absence later marks the document as half restored.
  disturb(/POST .*\/payments/, neverSent);
  restore();
  await laptop.failedSave();
  laptop.close();
  // Moves the end of the hold to one second from now, so that the phone's start does not have to
  // sit out the full term. It then gets the document as the broken restoration left it, without
  // payments.
  await app.backend().sql(`update coaches set long_save_until = now() + interval '1 second' where id = $1`, [coach.id]);
  const phone = await launch(phoneDevice);
  expect(phone.state().payments).toEqual([]);

  // An hour is far beyond the test's timeout of 60 seconds, so the laptop can finish only if the
  // hold does not apply to the device that set it.
  await app.backend().sql(`update coaches set long_save_until = now() + interval '1 hour' where id = $1`, [coach.id]);
  await launch(laptopDevice);
  await poll(phone);
  await vi.waitUntil(() => phone.state().payments.length > 0, { timeout: 10_000 });
  expect(sizesOf(phone.state())).toEqual(sizesOf(before));
});

// The faults are used up in order, one for each matching request. In the first case the first
// mark_long_save loses its answer; in the second that call passes through and the next one loses
// it.
test.each([
  ['begins', [answerLost]],
  ['ends', [(send: () => Promise<Response>) => send(), answerLost]],
])(
  'a restoration that gets no answer as it %s goes on, and its device takes it for no other',
  {
    timeout: 60_000,
  },
  async (_, faults) => {
    const { coach, laptop, restore, before } = await twoDevices();
    await laptop.resetAllData();
    disturb(/mark_long_save/, ...faults);
    restore();
    await laptop.failedSave();
    // Watching starts after the failure, so only the continuation is recorded. A GET of the
    // sessions there would mean that the laptop loads the document again, as if another device had
    // replaced it.
    const line = watchLine();
    await poll(laptop);
    await laptop.saved();
    expect(line.requests.map(({ call }) => call)).not.toContain('GET sessions');
    expect(sizesOf(await onServer(coach))).toEqual(sizesOf(before));
  },
);

test.each(['open', 'offline', 'closed'])(
  'work on a phone that is %s brings back nothing of what a reset elsewhere has erased',
  { timeout: 60_000 },
  async (phoneIs) => {
    const { coach, laptop, phoneDevice, before } = await twoDevices();
    let phone = await launch(phoneDevice);
    if (phoneIs === 'offline') {
      // The phone has to run online once, so that the device holds something to start from when it
      // is launched offline.
      phone.close();
      await aMomentLater();
      phone = await launch(phoneDevice, { offline: true });
    }
    await laptop.resetAllData();
    // The session comes from before, since the laptop's own state is empty after the reset. The
    // phone thus works on a record that the server no longer has.
    const planned = before.sessions.find(({ status }) => status === 'planned');
    phone.mark(planned?.id ?? '', 'done');
    phone.addNote(aNote({ id: createId('n'), clientId: planned?.clientId ?? null }));
    // Closes without waiting for the save, so the edits may still be unsaved when the next start
    // meets the reset.
    if (phoneIs === 'closed') {
      phone.close();
      phone = await launch(phoneDevice);
    }
    await phone.saved();
    expect(sizesOf(await onServer(coach))).toEqual([0, 0, 0, 0, 0]);
    expect(sizesOf(phone.state())).toEqual([0, 0, 0, 0, 0]);

    // Dropping the erased work must not stop later saves: a new card arrives, and it is the only
    // client on the server.
    const card = aClient({ id: createId('c') });
    phone.addClient(card);
    await phone.saved();
    expect((await onServer(coach)).clients).toMatchObject([{ id: card.id }]);
  },
);

test('an open phone follows a reset and a restoration by its polls', { timeout: 60_000 }, async () => {
  const { laptop, phoneDevice, restore, before } = await twoDevices();
  const phone = await launch(phoneDevice);
  await laptop.resetAllData();
  await poll(phone);
  // The phone must be seen empty first. Otherwise the later wait for clients would be met at once
  // by the document it has held since its start.
  await vi.waitUntil(() => phone.state().clients.length === 0, { timeout: 10_000 });
  restore();
  await laptop.saved();
  await poll(phone);
  await vi.waitUntil(() => phone.state().clients.length > 0, { timeout: 10_000 });
  expect(sizesOf(phone.state())).toEqual(sizesOf(before));
});

test('an open laptop follows what the phone saves, by one load, and neither follows itself', async () => {
  const { laptop, phoneDevice } = await twoDevices();
  const phone = await launch(phoneDevice);
  const [card = aClient()] = phone.state().clients;
  phone.updateClient({ ...card, goal: 'марафон' });
  await phone.saved();
  await poll(laptop);
  await vi.waitUntil(() => laptop.state().clients.some(({ goal }) => goal === 'марафон'), { timeout: 10_000 });

  const line = watchLine();
  for (const page of [laptop, phone, laptop, phone]) {
    await page.saved();
    await poll(page);
  }
  // Four polls give four requests for digests and no other write: once both pages are level,
  // polling makes neither of them save anything.
  expect(line.writes().map(({ call }) => call)).toEqual(Array(4).fill('POST read_digests'));
});

test('a backup restored on a laptop that was opened earlier undoes what the phone has done since', async () => {
  const { coach, laptop, phoneDevice, restore, before } = await twoDevices();
  const phone = await launch(phoneDevice);
  const { clients, programs, serviceVariants } = phone.state();
  await phone.removeClient(clients[0]?.id ?? '');
  phone.deleteProgram(programs[0]?.id ?? '');
  for (const variant of serviceVariants) phone.updateServiceVariant({ ...variant, price: 99 });
  phone.addClient(aClient({ id: createId('c') }));
  await phone.saved();

  // Takes in the phone's deletions, prices and new card first. The restoration then has to undo
  // changes that the laptop knows of, with a file older than all of them.
  await laptop.loadNewest();
  restore();
  await laptop.saved();
  const stored = contentOf(normalizeAppState(await onServer(coach)));
  const expected = contentOf(before);
  // Passing the slice as the message names the list that differs when the comparison fails.
  for (const slice of ['clients', 'programs', 'serviceVariants', 'sessions']) {
    expect(stored[slice], slice).toEqual(expected[slice]);
  }
});
