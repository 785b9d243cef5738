/*
 * Pins down two promises of namedSets: how a set's place is counted, and that sets are grouped by
 * exercise. Both tests build a state with afterTrainings and look only at session se1.
 */
import { expect, it } from 'vitest';
import { afterTrainings } from '@/model/testing/trainings';
import { namedSets } from './namedSets';

it('numbers what was done as the report does, whatever indexes deleted sets have left free', () => {
  // Index 2 is free and the set with index 3 was skipped. The skipped one still takes place 1, so
  // the last set is at 2, neither 1 nor 3.
  const state = afterTrainings({
    sets: [{ setIndex: 1 }, { setIndex: 3, completionStatus: 'skipped' }, { setIndex: 4 }],
  });
  const named = namedSets({ ...state, clientWorkouts: [] }, 'se1');
  expect(named.map(({ set, place }) => [set.id, place])).toEqual([
    ['ws1-0', 0],
    ['ws1-2', 2],
  ]);
});

it("keeps an exercise's sets together where coach and client have given two the same number", () => {
  const planned = afterTrainings({ sets: [{}, {}] });
  const added = afterTrainings({ sets: [{}, {}], execution: { id: 'hers', exerciseId: 'e2', recordedBy: 'client' } });
  // The client's additions go first in both lists, so merely keeping the input order would not
  // give e1 before e2.
  const workoutSets = [...added.workoutSets.map((set) => ({ ...set, id: `${set.id} added` })), ...planned.workoutSets];
  const exerciseExecutions = [...added.exerciseExecutions, ...planned.exerciseExecutions];
  const named = namedSets({ ...planned, exerciseExecutions, workoutSets, clientWorkouts: [] }, 'se1');
  expect(named.map(({ set }) => set.exerciseId)).toEqual(['e1', 'e1', 'e2', 'e2']);
});
