import { expect, it, vi } from 'vitest';
import { createMemoryStorage } from '@/core/storage/keyValueStorage';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { summarizeClientWorkout } from '@/model/workouts/client/clientWorkoutTexts';
import { markClientWorkoutSet } from '@/model/workouts/client/conductClientWorkout';
import { createDraftKeeper } from './draftKeeper';

const sets = [0, 1, 2].map(() => ({ reps: 10, done: false }));
const workout: ClientWorkout = {
  id: 'cw1',
  clientId: 'c1',
  date: '2026-03-05',
  exercises: [{ id: 'r', exerciseId: 'e', name: 'Жим', sets }],
};
const mark = (index: number) => (now: ClientWorkout) => markClientWorkoutSet(now, { rowId: 'r', index }, { reps: 8 });

function slowLine(storage = createMemoryStorage()) {
  const writes: { done: number; resolve(): void; reject(error: Error): void }[] = [];
  const send = (version: ClientWorkout) =>
    new Promise<void>((resolve, reject) => {
      writes.push({ done: summarizeClientWorkout(version).doneSets, resolve, reject });
    });
  return { keeper: createDraftKeeper({ workout, storage, key: 'draft', send }), writes, storage };
}

it('quick marks go in two writes, the draft stays until the last one is accepted, and leaving waits for it', async () => {
  const { keeper, writes, storage } = slowLine();
  keeper.change(mark(0));
  keeper.change(mark(1));
  const settled = keeper.settle();
  keeper.change(mark(2));
  writes[0]?.resolve();
  await vi.waitFor(() => expect(writes.map(({ done }) => done)).toEqual([1, 2]));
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
  vi.spyOn(storage, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  keeper.change(mark(1));
  expect(keeper.state.get().localCopyFailed).toBe(true);
  writes[1]?.resolve();
  await keeper.settle();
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
  expect(writes).toEqual([]);
});
