import { expect, it, vi } from 'vitest';
import { createMemoryStorage } from '@/core/storage/keyValueStorage';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { summarizeClientWorkout } from '@/model/workouts/client/clientWorkoutTexts';
import { markClientWorkoutSet } from '@/model/workouts/client/conductClientWorkout';
import { NewerWorkoutError } from '@/persistence/coach/clientWorkoutCalls';
import { createDraftKeeper } from './draftKeeper';

const sets = [0, 1, 2].map(() => ({ reps: 10, done: false }));
const workout: ClientWorkout = {
  id: 'cw1',
  clientId: 'c1',
  date: '2026-03-05',
  exercises: [{ id: 'r', exerciseId: 'e', name: 'Жим', sets }],
};
/**
 * Returns an edit for `change`, which applies it to the keeper's latest workout, so marks made one
 * after another add up.
 */
const mark = (index: number) => (now: ClientWorkout) => markClientWorkoutSet(now, { rowId: 'r', index }, { reps: 8 });

/**
 * Passing a storage that was used before plays a page opened again on the same device.
 */
function slowLine(storage = createMemoryStorage()) {
  const writes: { done: number; resolve(): void; reject(error: Error): void }[] = [];
  const send = (version: ClientWorkout) =>
    new Promise<ClientWorkout>((resolve, reject) => {
      // `done` is counted when the write goes out, so later marks do not change it: it tells what
      // that write carried.
      writes.push({ done: summarizeClientWorkout(version).doneSets, resolve: () => resolve(version), reject });
    });
  // Giving back the very same object means that there is no news.
  const load = async (known: ClientWorkout) => known;
  return { keeper: createDraftKeeper({ workout, storage, key: 'draft', send, load }), writes, storage };
}

it('quick marks go in two writes, the draft stays until the last one is accepted, and leaving waits for it', async () => {
  const { keeper, writes, storage } = slowLine();
  keeper.change(mark(0));
  keeper.change(mark(1));
  const settled = keeper.settle();
  // `settle` has set `closing` by now, so this third mark is ignored; the writes below carry 1 and
  // 2 sets, and no write carries 3.
  keeper.change(mark(2));
  writes[0]?.resolve();
  await vi.waitFor(() => expect(writes.map(({ done }) => done)).toEqual([1, 2]));
  // The first write is accepted, but the second mark is still on its way, so the draft has to
  // stay.
  expect(storage.getItem('draft')).not.toBeNull();
  writes[1]?.resolve();
  expect(await settled).toEqual(mark(1)(mark(0)(workout)));
  expect(storage.getItem('draft')).toBeNull();
});

it('a draft that a full storage could not replace does not come back over newer marks', async () => {
  const { keeper, writes, storage } = slowLine();
  keeper.change(mark(0));
  writes[0]?.reject(new Error('no connection'));
  expect(await keeper.settle()).toBeNull();
  // From here on the storage still holds the draft with one mark, but cannot take a newer one.
  vi.spyOn(storage, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  keeper.change(mark(1));
  expect(keeper.state.get().localCopyFailed).toBe(true);
  // The first one may have arrived: it is settled before the second.
  writes[1]?.resolve();
  await vi.waitFor(() => expect(writes).toHaveLength(3));
  writes[2]?.resolve();
  await keeper.settle();
  // One set that fails, the same version again, then both marks. The repeat comes from the keeper
  // settling what may have arrived before it sends anything newer.
  expect(writes.map(({ done }) => done)).toEqual([1, 1, 2]);
  // A new keeper on the same storage finds nothing to restore: after the last write the old draft
  // was removed, though it could not be overwritten.
  expect(slowLine(storage).keeper.state.get().problem).toBeNull();
});

it.each([
  [JSON.stringify(mark(0)(workout)), 'restored'],
  [JSON.stringify({ ...workout, clientId: 'other' }), null],
  [JSON.stringify(workout).replace('"reps":10', '"reps":null'), null],
  ['{', null],
])('the stored draft %s: %s', (draft, problem) => {
  const { keeper, writes } = slowLine(createMemoryStorage({ draft }));
  expect(keeper.state.get().problem).toBe(problem);
  // Even a restored draft is not sent on opening; it waits for a retry or a new change.
  expect(writes).toEqual([]);
});

/** Any number of phones on one server, which knows the workout by its versions. */
function twoPhones() {
  const server: { workout: ClientWorkout | null } = { workout: { ...workout, updatedAt: '0' } };
  const store = (next: ClientWorkout) => {
    // Each accepted write raises the version by one, from '0' to '1' and so on, and this is what
    // exposes a write made on an older one.
    server.workout = { ...next, updatedAt: `${Number(next.updatedAt) + 1}` };
    return server.workout;
  };
  function phone(storage = createMemoryStorage()) {
    // `arrives: false` loses the request before the server stores it; `answers: false` loses only
    // the answer, after it is stored. The phone sees an error both times.
    const line = { answers: true, arrives: true };
    const keeper = createDraftKeeper({
      workout: { ...workout, updatedAt: '0' },
      storage,
      key: 'draft',
      async send(edited) {
        if (!line.arrives) throw new TypeError('offline');
        // A deleted workout has no version to conflict with, so a write to it is accepted and
        // brings the workout back.
        if (server.workout && server.workout.updatedAt !== edited.updatedAt)
          throw new NewerWorkoutError(server.workout);
        const stored = store(edited);
        if (!line.answers) throw new TypeError('no answer');
        return stored;
      },
      load: async (known) => (server.workout?.updatedAt === known.updatedAt ? known : server.workout),
    });
    return { keeper, line, storage, reps: () => repsDone(keeper.state.get().workout) };
  }
  return { server, phone, onServer: () => server.workout && repsDone(server.workout) };
}

/**
 * Gives one number per set, with 0 for a set that is not done: '8 9 0' means two marked sets and
 * an open third.
 */
const repsDone = ({ exercises }: ClientWorkout) =>
  exercises.flatMap((row) => row.sets.map((set) => (set.done ? set.reps : 0))).join(' ');
const markAs = (index: number, reps: number) => (now: ClientWorkout) =>
  markClientWorkoutSet(now, { rowId: 'r', index }, { reps });

it('what two phones mark stands once on both', async () => {
  const { phone, onServer } = twoPhones();
  const [first, second] = [phone(), phone()];
  first.keeper.change(markAs(0, 8));
  await first.keeper.settle();
  // The second phone still has version '0' while the server has '1', so its write is rejected and
  // its marks are laid over the stored ones.
  second.keeper.change(markAs(0, 8));
  second.keeper.change(markAs(1, 9));
  await second.keeper.settle();
  expect([onServer(), second.reps()]).toEqual(['8 9 0', '8 9 0']);
  await first.keeper.refresh();
  expect(first.reps()).toBe('8 9 0');
});

it('a mark whose answer was lost and that is corrected then is still one set, also after the page was closed', async () => {
  const { phone, onServer } = twoPhones();
  const first = phone();
  // The server stores the 8, but the phone takes the write as failed and keeps it as sent without
  // an answer.
  first.line.answers = false;
  first.keeper.change(markAs(0, 8));
  await first.keeper.settle();
  first.line.arrives = false;
  // The correction to 7 stays on the device: the keeper first repeats the unanswered 8, and that
  // does not get through now.
  first.keeper.change(markAs(0, 7));
  await first.keeper.settle();
  const second = phone();
  await second.keeper.refresh();
  second.keeper.change(markAs(1, 5));
  await second.keeper.settle();
  expect(onServer()).toBe('8 5 0');

  const reopened = phone(first.storage);
  expect(reopened.keeper.state.get().problem).toBe('restored');
  // The server's version contains the 8 that this phone had sent, so the 8 becomes the base of the
  // merge. The 7 then counts as a correction of it, while the 5 from the other phone is kept.
  await reopened.keeper.refresh();
  reopened.keeper.retry();
  await reopened.keeper.settle();
  expect([reopened.reps(), onServer()]).toEqual(['7 5 0', '7 5 0']);
});

it('a workout deleted on another phone is told of, unless this one has marks: they go once the line is back', async () => {
  const { phone, server, onServer } = twoPhones();
  const [idle, busy] = [phone(), phone()];
  busy.line.arrives = false;
  busy.keeper.change(markAs(0, 8));
  await busy.keeper.settle();
  server.workout = null;
  // The idle phone has nothing unsent and reports the deletion. The busy one tries to send its
  // mark, fails, and answers 'done' because it still holds it.
  expect(await Promise.all([idle, busy].map(({ keeper }) => keeper.refresh()))).toEqual(['deleted', 'done']);
  busy.line.arrives = true;
  // The earlier failure left a write without an answer, so this refresh sends it by itself, with
  // no `retry`.
  await busy.keeper.refresh();
  expect([onServer(), busy.keeper.state.get().problem]).toEqual(['8 0 0', null]);
});
