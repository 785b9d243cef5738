/*
 * Runs the account actions against a store with a fake clock, checking what an import, a reset and
 * a slow load leave in the document.
 */
import { expect, it, vi } from 'vitest';
import { BUILTIN_EXERCISE_IDS } from '@/model/exercises/builtinExercises';
import { aClient, anExercise, aState } from '@/model/testing/samples';
import { after, pass, settledStore, withFakeClock } from '@/state/testing/runningStore';

withFakeClock();

it('keeps the catalogue through an import and through a reset', async () => {
  const { actions, state } = await settledStore(aState());
  actions.importState(aState({ clients: [aClient()], exercises: [anExercise()] }));
  // The built-in exercises plus the one from the import.
  expect(state().exercises).toHaveLength(BUILTIN_EXERCISE_IDS.size + 1);

  await actions.resetAllData();
  expect(state().clients).toEqual([]);
  expect(state().exercises).toHaveLength(BUILTIN_EXERCISE_IDS.size);
});

it('erases nothing while a backup waits for the newest rows', async () => {
  const newest = aState({ clients: [aClient({ name: 'Новая' })] });
  const load = vi.fn(async () => newest);
  const resetAll = vi.fn(async () => {});
  const { actions, state } = await settledStore(aState(), { load, resetAll, isOutdated: () => false });
  // Replaced after the store has settled, so only loads from here on take five seconds.
  load.mockImplementation(() => after(5000).then(() => newest));
  const backup = actions.loadNewest().then(state);
  const reset = actions.resetAllData();
  // At 4000 ms the load is still open, so the reset must be waiting; the next 2000 ms carry it
  // past 5000.
  await pass(4000);
  expect(resetAll).not.toHaveBeenCalled();
  await pass(2000);
  await reset;
  expect([(await backup).clients, state().clients]).toEqual([newest.clients, []]);
});
