/*
 * Pins down how a client's sessions and own workouts are listed and counted, and how a program
 * moves on from day to day. The cases lean on a fixed today, a program of two days and a maker of
 * own workouts, and spell out the fields that decide the result.
 */
import { expect, it } from 'vitest';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Session } from '@/model/records/session';
import { aBundle } from '@/model/testing/clientBundle';
import { aProgram, aProgramPurchase, aSession, aSet } from '@/model/testing/samples';
import { nextProgramDayIndex, programsByAssignmentOrder, runningProgramWorkout } from './clientPrograms';
import { clientAttendanceSummary, clientWorkoutLists, missingFactNote, sessionViewKind } from './workoutLists';

const TODAY = '2026-03-05';
const program = aProgram({ days: ['d1', 'd2'].map((id) => ({ id, name: id, exercises: [] })) });
const row = { id: 'row', exerciseId: 'e1', name: 'Присед' };
const own = (fields: Partial<ClientWorkout>): ClientWorkout => ({
  id: 'own',
  clientId: 'c1',
  date: TODAY,
  exercises: [],
  programId: 'p1',
  ...fields,
});

it("on one date the coach's sessions come before own workouts, in both lists", () => {
  const sessions = [
    aSession({ id: 'tomorrow', date: '2026-03-06' }),
    aSession({ id: 'cancelled', status: 'cancelled' }),
    aSession({ id: 'held', status: 'done' }),
  ];
  const clientWorkouts = [own({}), own({ id: 'finished', completedAt: `${TODAY}T09:00:00Z` })];
  const { upcoming, past } = clientWorkoutLists(aBundle({ sessions, clientWorkouts }), 'c1', TODAY);
  expect(upcoming.map(({ id }) => id)).toEqual(['cancelled', 'own', 'tomorrow']);
  // The past runs latest first, yet the coach's session still leads on a shared date: reversing
  // one merged list would put 'finished' before 'held'.
  expect(past.map(({ id }) => id)).toEqual(['held', 'finished']);
});

it.each<[Partial<Session>, boolean, string | null, string | null]>([
  [{ status: 'planned' }, true, 'plan', null],
  [{ status: 'solo', programId: 'p1', dayId: 'd1' }, true, 'plan', null],
  [{ status: 'solo' }, true, 'fact', null],
  [{ status: 'solo' }, false, 'fact', 'Подходы не отмечены'],
  [{ status: 'done' }, false, 'fact', 'Тренер не записал, что делали'],
  [{ status: 'no_show' }, false, null, null],
  [{ status: 'cancelled' }, false, null, null],
])('a past session %o, with sets: %s, opens %s and says %s', (fields, hasSets, view, note) => {
  const records = aBundle({ programs: [program], sessions: [aSession(fields)], workoutSets: hasSets ? [aSet()] : [] });
  // With today moved to April, even the planned and the cancelled session have their day behind
  // them and land in the past.
  const [item] = clientWorkoutLists(records, 'c1', '2026-04-01').past;
  // For an absent item or one of another kind the left side is false, which fails the comparison.
  expect(item?.kind === 'coach' && [sessionViewKind(item.row), missingFactNote(item.row)]).toEqual([view, note]);
});

it('the last 30 days end today and leave out the day 30 days ago', () => {
  // Counted back from 5 March, 3 February is 30 days ago and drops out, while 4 February is 29 and
  // stays. The session of 6 March is still ahead: it adds to totalDone, but not to the 30 days or
  // to lastSessionDaysAgo.
  const dates = ['2026-02-03', '2026-02-04', '2026-03-04', '2026-03-06'];
  const sessions = dates.map((date) => aSession({ id: date, date, status: 'solo' }));
  expect(clientAttendanceSummary(sessions, 'c1', TODAY)).toEqual({
    totalDone: 4,
    last30Days: 2,
    lastSessionDaysAgo: 1,
  });
});

// The number is an index into the program's days: 0 for d1, 1 for d2. In the third case the dates
// are equal and the workout without createdAt counts as later, so d1 was last and 1 follows; the
// other order would wrap round to 0. A started workout with no set done is passed over, while one
// done set is enough to move on.
it.each<[string, ClientWorkout[], number]>([
  ['nothing done', [], 0],
  ['after the last day', [own({ dayId: 'd2' }), own({ dayId: 'd1', date: '2026-03-01' })], 0],
  [
    'one not yet read back is the latest',
    [own({ dayId: 'd1' }), own({ dayId: 'd2', createdAt: `${TODAY}T09:00:00Z` })],
    1,
  ],
  [
    'after one that he only looked at',
    [own({ dayId: 'd1', date: '2026-03-01' }), own({ dayId: 'd2', startedAt: `${TODAY}T09:00:00Z` })],
    1,
  ],
  [
    'after one that he left unfinished',
    [own({ dayId: 'd1', startedAt: `${TODAY}T09:00:00Z`, exercises: [{ ...row, sets: [{ reps: 10, done: true }] }] })],
    1,
  ],
  ['its day is gone', [own({ dayId: 'gone' })], 0],
])('the next day of a program: %s', (_, workouts, index) => {
  expect(nextProgramDayIndex(program, workouts)).toBe(index);
});

it.each<[string, ClientWorkout, boolean]>([
  ['begun today', own({ dayId: 'd1', startedAt: `${TODAY}T09:00:00Z` }), true],
  ['finished', own({ dayId: 'd1', startedAt: `${TODAY}T09:00:00Z`, completedAt: `${TODAY}T10:00:00Z` }), false],
  ['left on an earlier day', own({ dayId: 'd1', date: '2026-03-04', startedAt: '2026-03-04T09:00:00Z' }), false],
  ['of a day that is gone', own({ dayId: 'gone', startedAt: `${TODAY}T09:00:00Z` }), false],
])('a workout %s still runs: %o', (_, workout, runs) => {
  expect(runningProgramWorkout(program, [workout], TODAY)).toBe(runs ? workout : undefined);
});

it('a program stands once, where it first reached him; a refunded one does not', () => {
  const bought = (programId: string, createdAt: string) => aProgramPurchase({ programId, createdAt, status: 'active' });
  // p2 was assigned in January and bought in March, so January puts it ahead of p1. p3 has the
  // earliest date and would lead the list but for its refund.
  const listed = programsByAssignmentOrder({
    programs: ['p1', 'p2', 'p3'].map((id) => aProgram({ id })),
    programAssignments: [{ id: 'a', clientId: 'c1', programId: 'p2', assignedAt: '2026-01-01' }],
    programPurchases: [
      bought('p1', '2026-02-01'),
      bought('p2', '2026-03-01'),
      { ...bought('p3', '2025-01-01'), status: 'refunded' },
    ],
  });
  expect(listed.map(({ id }) => id)).toEqual(['p2', 'p1']);
});
