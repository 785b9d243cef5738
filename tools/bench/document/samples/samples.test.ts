/*
 * Checks, on a generated document of usual size, that each sample action really changes the stage
 * it was built for.
 */
import { expect, test } from 'vitest';
import { appReducer } from '@/state/appReducer';
import { generateCoach } from '../../../seed/generateCoach';
import { USUAL_SIZE } from '../../../seed/sizes';
import { loadedDocument } from '../../loadedDocument';
import { changesNothing, oneOfEach } from './oneOfEach';
import { createStage } from './stage';

test('the bench has an action of every kind, and each changes the document', () => {
  const now = { today: '2026-03-05', time: '12:30' };
  const document = loadedDocument(generateCoach({ ...now, ...USUAL_SIZE }).state);
  const stage = createStage({ ...now, scenes: [], small: true, document: () => document });
  // The reducer hands back the same object when it changes nothing, so identity is enough here.
  const idle = Object.values(oneOfEach(stage)).filter((action) => appReducer(stage.state, action) === stage.state);
  // Comparing type names makes a failure list the kinds that did nothing.
  expect(idle.filter((action) => !changesNothing(action)).map(({ type }) => type)).toEqual([]);
});
