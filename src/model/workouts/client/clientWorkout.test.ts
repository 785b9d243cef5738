/*
 * Checks a client's own workout from composing it, through marking its sets, to the status, lists
 * and texts drawn from it. Most cases start from the shared `workout`, and the edits hand back a
 * new object or the very same one, so cases can't disturb each other. TODAY is passed in wherever
 * a status depends on the date, which keeps the results free of the real clock.
 */
import { expect, test } from 'vitest';
import { defined } from '@/core/fields';
import type { ClientWorkout, ClientWorkoutSet } from '@/model/records/clientWorkout';
import { anEntry, anExercise, aProgram } from '@/model/testing/samples';
import { clientWorkoutSourceLabel } from './clientWorkoutLabels';
import { clientWorkoutStatus, isClientWorkoutOver, nextDates, splitClientWorkouts } from './clientWorkoutStatus';
import * as texts from './clientWorkoutTexts';
import * as compose from './composeClientWorkout';
import * as conduct from './conductClientWorkout';

const TODAY = '2026-03-05';
const open = { reps: 10, done: false };
const done = { reps: 8, weight: 22.5, done: true, effort: 3 } as const;
const row = (id: string, ...sets: ClientWorkoutSet[]) => ({ id, exerciseId: 'e1', name: id, sets });
/**
 * Starts from an empty workout dated TODAY, so a case names only the fields it is about.
 */
const aWorkout = (fields: Partial<ClientWorkout>) => ({ ...compose.emptyClientWorkout('cw1', 'c1', TODAY), ...fields });
/**
 * Three states in one workout: `a` is begun, `b` is untouched and `c` has no sets at all.
 */
const workout = aWorkout({ exercises: [row('a', done, open), row('b', open), row('c')] });
const plank = { reps: 0, weight: 5, cardio: { durationSec: 45 } };
const treadmill = anExercise({ id: 'e2', name: 'Дорожка', kind: 'cardio' });

// 45 exercises of 35 sets are cut to 40 of 30, hence 1200 planned sets and 38 exercises beyond the
// two named. The empty name map makes each row fall back to the unnamed text.
test('a program day is cut to the limits, and a full workout takes no more', () => {
  let rows = 0;
  const day = { id: 'd1', name: '', exercises: Array.from({ length: 45 }, () => anEntry({ sets: 35 })) };
  const ids = { workoutId: 'cw1', newRowId: () => `r${rows++}` };
  const full = compose.clientWorkoutFromProgramDay(ids, 'c1', TODAY, aProgram(), day, new Map());
  expect(texts.summarizeClientWorkout(full)).toEqual({
    title: 'Упражнение, Упражнение +38',
    plannedSets: 1200,
    doneSets: 0,
  });
  // `toBe` asks for the same object, so a refused addition must not even make a copy.
  expect(compose.addClientWorkoutExercise(full, treadmill, 'new')).toBe(full);
  expect(compose.addClientWorkoutSet(full, 'r0')).toBe(full);
});

// Row `a` has a done set, `b` already stands at 1, nothing stands at 40, and `c` has no set 0. The
// edit to 0 repetitions and the mark of the missing set do rebuild the row, so sameness there
// depends on the rebuilt content being recognised as unchanged.
test.each([
  ['replacing a begun exercise', compose.replaceRowExercise(workout, 'a', treadmill)],
  ['a move to its own place', compose.moveClientWorkoutExercise(workout, 'b', 1)],
  ['a move beyond the list', compose.moveClientWorkoutExercise(workout, 'b', 40)],
  ['an edit to no repetitions', compose.editClientWorkoutSets(workout, 'a', 0, { reps: 0 })],
  ['a mark of a missing set', conduct.markClientWorkoutSet(workout, { rowId: 'c', index: 0 }, { reps: 5 })],
])('%s changes nothing', (_, result) => {
  expect(result).toBe(workout);
});

// The number in each row is the exercise's position after the edit, so `a` moved to 2 is looked
// for at 2. An added set copies the numbers of the last one but not its effort, and a row without
// sets starts at 10 repetitions. Marking 0 repetitions at 0 kg stores 1 repetition and no weight.
test.each([
  [compose.replaceRowExercise(workout, 'b', treadmill), 1, [{ reps: 0, cardio: {}, done: false }]],
  [compose.renameRowExercise(workout, 'a', treadmill), 0, [done, open]],
  [compose.moveClientWorkoutExercise(workout, 'a', 2), 2, [done, open]],
  [
    compose.addClientWorkoutSet(compose.removeClientWorkoutSet(workout, 'a', 1), 'a'),
    0,
    [done, { reps: 8, weight: 22.5, done: false }],
  ],
  [compose.addClientWorkoutSet(workout, 'c'), 2, [open]],
  [
    compose.editClientWorkoutSets(workout, 'a', 0, { reps: 5, drops: [{ reps: 2 }] }, true),
    0,
    [
      { reps: 5, done: true, effort: 3 },
      { reps: 5, done: false },
    ],
  ],
  [
    conduct.markClientWorkoutSet(workout, { rowId: 'b', index: 0 }, { reps: 0, weight: 0, effort: 1 }),
    1,
    [{ reps: 1, done: true, effort: 1 }],
  ],
  [
    compose.addClientWorkoutSet(
      conduct.markClientWorkoutSet(workout, { rowId: 'b', index: 0 }, { ...plank, effort: 2 }),
      'b',
    ),
    1,
    [
      { ...plank, done: true, effort: 2 },
      { ...plank, done: false },
    ],
  ],
])('the sets after an edit (%#)', (result, position, sets) => {
  // The strict comparison also fails on a key that is present but undefined, so absent weights,
  // times and efforts must be left out altogether.
  expect(result.exercises[position]?.sets).toStrictEqual(sets);
});

// A started workout stays partial even with all its sets done, until it has a completion time. The
// status only asks whether the two times are there, so 'then' will do for an instant.
test.each<[Partial<ClientWorkout>, string]>([
  [{}, 'today'],
  [{ date: '2026-03-06' }, 'planned'],
  [{ date: '2026-03-04' }, 'missed'],
  [{ exercises: [row('a', done)] }, 'done'],
  [{ exercises: [row('a', done, open)] }, 'partial'],
  [{ exercises: [row('a', done)], startedAt: 'then' }, 'partial'],
  [{ startedAt: 'then', completedAt: 'then' }, 'done'],
])('%j is %s', (fields, status) => {
  expect(clientWorkoutStatus(aWorkout(fields), TODAY)).toBe(status);
});

// Yesterday's started workout is over, while today's is still being written. One that was missed
// without a single mark is not over either, as nothing was begun.
test.each<[Partial<ClientWorkout>, boolean]>([
  [{ startedAt: 'then' }, false],
  [{ startedAt: 'then', date: '2026-03-04' }, true],
  [{ startedAt: 'then', completedAt: 'then' }, true],
  [{ date: '2026-03-04' }, false],
])('whether %j is over, for the coach to correct: %s', (fields, over) => {
  expect(isClientWorkoutOver(aWorkout({ exercises: [row('a', open)], ...fields }), TODAY)).toBe(over);
});

// The id 'taken back' matches no program in the list, so the label says that there was a program
// but can't name it.
test.each([
  [{ programId: 'p1' }, 'По программе «Сила»'],
  [{ programId: 'taken back' }, 'По программе'],
  [{}, 'Составил клиент'],
])('a workout of %j is called «%s»', (fields, label) => {
  expect(clientWorkoutSourceLabel(aWorkout(fields), [aProgram({ name: 'Сила' })])).toBe(label);
});

test('lists by date', () => {
  const on = (day: number, ...sets: ClientWorkoutSet[]) =>
    aWorkout({ id: `${day}`, date: `2026-03-0${day}`, exercises: [row('a', ...sets)] });
  // Day 6 lies ahead but all its sets are done, so it counts as past; day 4 is past with nothing
  // done. The input is out of order to show the sorting: upcoming days rise, past ones fall.
  const workouts = [
    on(7),
    on(2, { ...open, done: true }),
    on(3, done, open),
    on(4, open),
    on(6, { ...done, reps: 1 }),
    on(5),
  ];
  const { upcoming, past } = splitClientWorkouts(workouts, TODAY);
  expect([upcoming, past].map((list) => list.map(({ id }) => id).join(''))).toEqual(['57', '6432']);
  // Day 6 is later than the workout and is left out; days 5 and 4 have no done set, so the search
  // goes back to day 3 and takes only its done one.
  expect(conduct.lastDoneSetsInClientWorkouts(workouts, 'e1', workout)).toEqual([done]);
  // Clocks go back in much of Europe on 25 October 2026, and the days must still follow one
  // another without a repeat.
  expect(nextDates('2026-10-24', 3)).toEqual(['2026-10-24', '2026-10-25', '2026-10-26']);
});

// Later sets move by the difference between done and planned: 50 instead of 60 is 10 less, so 65
// and 70 become 55 and 60. Sets planned without weight take the one that was lifted. A set done
// without weight counts as zero, so 65 becomes 5.
test.each([
  [[60, 65, 70], 0, 50, [50, 55, 60]],
  [[60, 65, 70], 1, 70, [60, 70, 75]],
  [[undefined, undefined], 0, 22.5, [22.5, 22.5]],
  [[60, 65], 0, undefined, [undefined, 5]],
])('of sets planned with %j kg, number %i done with %s makes %j', (planned, index, weight, expected) => {
  const sets = planned.map((kilograms) => defined({ reps: 10, weight: kilograms, done: false }));
  const begun = conduct.markClientWorkoutSet(
    aWorkout({ exercises: [row('a', ...sets)] }),
    { rowId: 'a', index },
    { reps: 10, weight },
  );
  expect(begun.exercises[0]?.sets.map((set) => set.weight)).toEqual(expected);
});

// The correction from 22.5 to 25 adds 2.5 to the open 20. The done set at index 2 stops the shift,
// so the open 30 behind it stays.
test('a correction moves the open sets up to the next done one', () => {
  const sets = [done, { ...open, weight: 20 }, { ...done, weight: 30 }, { ...open, weight: 30 }];
  const position = { rowId: 'a', index: 0 };
  const corrected = conduct.markClientWorkoutSet(aWorkout({ exercises: [row('a', ...sets)] }), position, {
    reps: 8,
    weight: 25,
  });
  expect(corrected.exercises[0]?.sets.map((set) => set.weight)).toEqual([25, 22.5, 30, 30]);
});

// Row `c` has no open set and 'gone' is no row, so both fall back to the first open set in list
// order.
test.each([
  [undefined, 'a', 1],
  ['b', 'b', 0],
  ['c', 'a', 1],
  ['gone', 'a', 1],
])('with %s under way, the next set is that of %s', (underWay, rowId, index) => {
  expect(conduct.firstUndoneSet(workout, underWay)).toEqual({ rowId, index });
});

// Marking the first set with its planned 30 seconds must not turn the repetitions after it into
// times. Switching the second to 20 seconds does carry over to the third, and the first is left
// alone.
test('a plan of times and repetitions stays as it is when it is marked so, and follows a switch', () => {
  const sets = [{ reps: 0, cardio: { durationSec: 30 } }, { reps: 10 }, { reps: 12 }];
  const planned = aWorkout({ exercises: [row('a', ...sets.map((set) => ({ ...set, done: false })))] });
  const after = (index: number, values: { reps: number; cardio?: { durationSec: number } }) =>
    conduct
      .markClientWorkoutSet(planned, { rowId: 'a', index }, values)
      .exercises[0]?.sets.map(({ reps, cardio }) => cardio?.durationSec ?? `× ${reps}`);
  expect(after(0, { reps: 0, cardio: { durationSec: 30 } })).toEqual([30, '× 10', '× 12']);
  expect(after(1, { reps: 0, cardio: { durationSec: 20 } })).toEqual([30, 20, 20]);
});

test.each([
  ['timed', { reps: 0, weight: 20, cardio: { durationSec: 30 } }],
  ['done with a nought too many', { reps: 8, weight: 200 }],
])('a set that was %s by mistake gives the later ones their own numbers back', (_, slip) => {
  const numbers = [20, 60, 60].map((weight, index) => ({ reps: 8 - index, weight }));
  const planned = aWorkout({ exercises: [row('a', ...numbers.map((set) => ({ ...set, done: false })))] });
  const first = { rowId: 'a', index: 0 };
  const slipped = conduct.markClientWorkoutSet(planned, first, slip);
  // Passing `planned` as the workout before the slip measures the correction from the plan: 25
  // instead of 20 is 5 more, so both 60s become 65, and their 7 and 6 repetitions return.
  const corrected = conduct.markClientWorkoutSet(slipped, first, { reps: 8, weight: 25 }, planned);
  expect(corrected.exercises[0]?.sets).toEqual([
    { reps: 8, weight: 25, done: true },
    { reps: 7, weight: 65, done: false },
    { reps: 6, weight: 65, done: false },
  ]);
});

// In order: a new mark with sets left, a correction, and a new mark that was the last; only the
// first calls for rest.
test('rest follows a new mark while something is left', () => {
  const finished = aWorkout({ exercises: [row('a', done)] });
  expect([
    conduct.restAfterMark(false, workout),
    conduct.restAfterMark(true, workout),
    conduct.restAfterMark(false, finished),
  ]).toEqual([true, false, false]);
});

test('times; a workout never ends before its start', () => {
  const started = conduct.startClientWorkout(workout, '2020-03-05T08:40:00.000Z');
  // The finishing time is 40 minutes before the start, so the start is stored as the end too.
  expect(conduct.completeClientWorkout(started, '2020-03-05T08:00:00.000Z').completedAt).toBe(started.startedAt);
  // The expected clock times are an hour ahead of the UTC instants, so they hold for a zone at
  // UTC+1 in March.
  expect(texts.clientWorkoutTimes(started)).toEqual({ start: '5 марта, 09:40', end: null, duration: null });
  // 44 minutes and 40 seconds round to 45 minutes.
  expect(texts.clientWorkoutTimes(conduct.completeClientWorkout(started, '2020-03-05T09:24:40.000Z')).duration).toBe(
    '45 мин',
  );
  // Closed two days later, it still shows its end, but a span above 12 hours gives no duration.
  const closedLater = conduct.completeClientWorkout(started, '2020-03-07T09:24:40.000Z');
  expect(texts.clientWorkoutTimes(closedLater)).toMatchObject({ end: '7 марта, 10:24', duration: null });
});

test('texts', () => {
  const named = aWorkout({ exercises: ['Жим', ' ', 'Тяга', 'Присед'].map((name) => row(name, open)) });
  expect([named, aWorkout({})].map((item) => texts.summarizeClientWorkout(item).title)).toEqual([
    'Жим, Упражнение +2',
    'Без упражнений',
  ]);
  // An empty `cardio` object still makes a cardio set, so the last one is not written as
  // repetitions.
  expect([done, open, { ...plank, done: true }, { ...open, cardio: {} }].map(texts.formatClientWorkoutSet)).toEqual([
    '22,5 кг × 8',
    'без веса × 10',
    '5 кг · 45 с',
    'кардио',
  ]);
  expect(texts.clientWorkoutRowAsPlanExercise(row('a', done, open))).toMatchObject({
    reps: '8–10',
    weight: 22.5,
    targetReps: 10,
  });
  expect([named, workout].map(texts.validateClientWorkout)).toEqual([
    null,
    'У каждого упражнения нужен хотя бы один подход.',
  ]);
});
