import { expect, it } from 'vitest';
import { BUILTIN_EXERCISE_IDS } from '@/model/exercises/builtinExercises';
import { aClient, anExercise, aState } from '@/model/testing/samples';
import { settledStore, withFakeClock } from '@/state/testing/runningStore';

withFakeClock();

it('keeps the catalogue through an import and through a reset', async () => {
  const { actions, state } = await settledStore(aState());
  actions.importState(aState({ clients: [aClient()], exercises: [anExercise()] }));
  expect(state().exercises).toHaveLength(BUILTIN_EXERCISE_IDS.size + 1);

  await actions.resetAllData();
  expect(state().clients).toEqual([]);
  expect(state().exercises).toHaveLength(BUILTIN_EXERCISE_IDS.size);
});
