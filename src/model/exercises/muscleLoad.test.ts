/*
 * Checks how the sets of a plan are shared out among muscles, and when the remark about untrained
 * groups appears. A small library holds one exercise per muscle group with the group's name as its
 * id, so that a plan can be written as a record of names and sets. The first cases run one plan in
 * two orders, and the others change one detail of a single past workout at a time.
 */
import { expect, it } from 'vitest';
import type { Session } from '@/model/records/session';
import type { WorkoutSet } from '@/model/records/workout';
import { anExercise, aSession, aSet } from '@/model/testing/samples';
import {
  computeMuscleLoad,
  groupMusclesByLoad,
  musclesInLibrary,
  untrainedGroupsMessage,
  untrainedMuscleGroups,
} from './muscleLoad';

const musclesOf = musclesInLibrary(
  ['Грудь', 'Трицепс', 'Ноги', 'Спина'].map((muscleGroup) => anExercise({ id: muscleGroup, muscleGroup })),
);
const loadOf = (plan: Record<string, number>) =>
  computeMuscleLoad(
    Object.entries(plan).map(([exerciseId, sets]) => ({ exerciseId, sets })),
    musclesOf,
  );

it.each([
  { Грудь: 3, Трицепс: 2, Ноги: 4 },
  { Трицепс: 2, Ноги: 4, Грудь: 3 },
])('a muscle that is aimed at forgets where it only assists: %j', (plan) => {
  expect(groupMusclesByLoad(loadOf(plan), 'primary')).toEqual([
    { muscles: ['glutes', 'quads'], sets: 4, exerciseIds: ['Ноги'] },
    { muscles: ['chest'], sets: 3, exerciseIds: ['Грудь'] },
    { muscles: ['triceps'], sets: 2, exerciseIds: ['Трицепс'] },
  ]);
  // In the muscle table delts stand before hams, so this order comes from the sort by sets and not
  // from the table.
  expect(groupMusclesByLoad(loadOf(plan), 'secondary').map(({ muscles }) => muscles)).toEqual([['hams'], ['delts']]);
});

it.each<[string, Partial<Session>, Partial<WorkoutSet>, string | null]>([
  ['seven days before', {}, {}, 'Плечи и ноги без нагрузки. За прошлую неделю — тоже.'],
  ['eight days before', { date: '2026-03-02' }, {}, null],
  ['on the same day', { date: '2026-03-10' }, {}, null],
  ['not held', { status: 'no_show' }, {}, null],
  ['of another client', { clientId: 'other' }, {}, null],
  ['with skipped sets only', {}, { completionStatus: 'skipped' }, null],
])('a back workout %s, and a plan for the chest', (_, session, set, message) => {
  // The row's fields are spread last, so they override a held workout of 2026-03-03, exactly seven
  // days before the session.
  const past = aSession({ id: 'past', status: 'done', date: '2026-03-03', ...session });
  const sets = [aSet({ sessionId: 'past', exerciseId: 'Спина', ...set })];
  const names = untrainedMuscleGroups(loadOf({ Грудь: 3 }), aSession({ date: '2026-03-10' }), [past], sets, musclesOf);
  expect(untrainedGroupsMessage(names)).toBe(message);
});
