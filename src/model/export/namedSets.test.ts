import { expect, it } from 'vitest';
import { afterTrainings } from '@/model/testing/trainings';
import { namedSets } from './namedSets';

it('numbers what was done as the report does, whatever indexes deleted sets have left free', () => {
  const state = afterTrainings({
    sets: [{ setIndex: 1 }, { setIndex: 3, completionStatus: 'skipped' }, { setIndex: 4 }],
  });
  const named = namedSets({ ...state, clientWorkouts: [] }, 'se1');
  expect(named.map(({ set, place }) => [set.id, place])).toEqual([
    ['ws1-0', 0],
    ['ws1-2', 2],
  ]);
});
