/*
 * Checks the edits of an exercise order and its grouping into supersets. Orders are written as
 * text: a space parts the elements and a plus joins the members of a superset, so `A+B C` is a
 * pair followed by a single exercise.
 */
import { expect, test } from 'vitest';
import * as edit from './orderEdits';
import { groupBySupersets, supersetIndexGroups, supersetRuns } from './supersetGroups';

const list = (text: string) => text.split(' ');

// Joining B onto D in `A+B C D` takes A along and appends both after D, giving `C D+A+B`.
// Positions count exercises: in `A+B C D`, position 1 falls inside the pair, so D lands behind it.
test.each([
  ['join', edit.joinIntoSuperset(list('A B C'), 'B', 'A'), 'A+B C'],
  ['join onto a member', edit.joinIntoSuperset(list('A+B C'), 'C', 'B'), 'A+B+C'],
  ['join within a superset', edit.joinIntoSuperset(list('A+B C'), 'A', 'B'), 'A+B C'],
  ['join brings the superset along', edit.joinIntoSuperset(list('A+B C D'), 'B', 'D'), 'C D+A+B'],
  ['join onto an unknown target loses nothing', edit.joinIntoSuperset(list('A B'), 'A', 'X'), 'A B'],
  ['remove a member', edit.removeFromSuperset(list('A+B+C'), 'B'), 'A+C'],
  ['remove leaves a plain one', edit.removeFromSuperset(list('A+B'), 'A'), 'B'],
  ['move out of a superset', edit.moveExerciseInOrder(list('A+B C'), 'A', 2), 'B C A'],
  ['move never splits a superset', edit.moveExerciseInOrder(list('A+B C D'), 'D', 1), 'A+B D C'],
  ['move is clamped', edit.moveExerciseInOrder(list('A B'), 'B', -4), 'B A'],
  ['move in a list truncates', edit.moveInList(list('A B C'), 'A', 1.9), 'B A C'],
  ['move in a list to no number', edit.moveInList(list('A B C'), 'C', Number.NaN), 'A B C'],
  ['rename', edit.renameInOrder(list('A+B AB'), 'B', 'X'), 'A+X AB'],
  ['reconcile', edit.reconcileExerciseOrder(list('A+B C'), list('C D')), 'C D'],
  ['reconcile keeps what is left of a superset', edit.reconcileExerciseOrder(list('A++B+C'), list('D C A')), 'A+C D'],
])('%s', (_, order, expected) => {
  expect(order).toEqual(list(expected));
});

test('a superset gathers its members in its own order, while runs move nothing', () => {
  const order = list('C+A B+X');
  // X is not among the ids, so B counts as single. The indexes follow the superset's order, C at 2
  // before A at 0.
  expect(supersetIndexGroups(order, list('A B C'))).toEqual([[2, 0]]);
  expect(groupBySupersets(list('a b c'), list('A B C'), order)).toEqual([list('c a'), ['b']]);
  expect(supersetRuns(order, list('A B C'))).toEqual([['A'], ['B'], ['C']]);
  // Y and Z are in no superset, and being neighbours does not join them.
  expect(supersetRuns(order, list('A C B Y Z'))).toEqual([list('A C'), ['B'], ['Y'], ['Z']]);
});
