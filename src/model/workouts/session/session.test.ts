/*
 * Pins down how the rows that coach and client write for one session are merged, ordered, judged
 * and reported. The table tests pass partial rows straight to the functions for executions; the
 * volume and report tests first turn short trainings into records with `afterTrainings` and read
 * the result for a session such as `se1`. Expected values are worked out by hand from the sample
 * defaults, among them exercise `e1` and 10 repetitions a set, so a change to the samples shifts
 * many of the numbers here.
 */
import { describe, expect, test } from 'vitest';
import type { ExerciseExecution, TrainingReminder, WorkoutSet } from '@/model/records/workout';
import { aClient, anEntry, anExecution, anExercise, aProgram, aSession, aSet } from '@/model/testing/samples';
import { afterTrainings, type Training } from '@/model/testing/trainings';
import { dedupeExecutions, executionStatus, exerciseInPlaceOf, orderedSessionExecutions } from './executions';
import { exerciseOutcome, withClientEdits } from './exerciseOutcome';
import { pendingTrainingReminders } from './reminders';
import { buildSessionReport, sessionHistory } from './sessionReport';
import { sessionVolumeMetrics } from './volume';

type Rows = Partial<ExerciseExecution>[];
/**
 * The id and the exercise number are the row's position. The row is spread last, so a case can
 * still force two rows onto the same number.
 */
const executions = (rows: Rows) =>
  rows.map((row, index) => anExecution({ id: `${index}`, exerciseIndex: index, ...row }));
/**
 * One string checks both which rows are left and their order: '2 1' is the third row, then the
 * second.
 */
const ids = (rows: readonly { id: string }[]) => rows.map(({ id }) => id).join(' ');
/**
 * Every slot holds the same object, which is enough where only the number of planned sets counts.
 */
const planOf = (count: number) => ({ sets: Array(count).fill({ reps: 10 }) });
const skipped = { completionStatus: 'skipped' } as const;
const aReminder = (fields: Partial<TrainingReminder>): TrainingReminder => ({
  id: 'tr',
  sessionId: 'se1',
  scope: 'session',
  type: 'once',
  text: 'Колено',
  createdAt: '',
  ...fields,
});

// Priority is 2 for active, 1 for taken out and 0 for undecided, and a tie keeps the earlier row.
// In the first case row 2 replaces row 0 under the same Map key. The key keeps its first position,
// so the result is '2 1', not '1 2'. A row without a program entry takes over the entry of its
// group only when there is exactly one: beside 'a' alone it is a duplicate, beside 'a' and 'b' it
// stays a third execution.
test.each<[string, Rows, string]>([
  [
    'the active one wins, in the place of the first',
    [{ activeInWorkout: false }, { exerciseId: 'e2' }, { activeInWorkout: true }],
    '2 1',
  ],
  ['one taken out wins over an undecided one', [{}, { activeInWorkout: false }], '1'],
  ['the sides never merge', [{}, { recordedBy: 'client' }], '0 1'],
  ['no entry joins the only entry', [{}, { programExerciseId: 'a' }], '0'],
  ['no entry joins neither of two', [{}, { programExerciseId: 'a' }, { programExerciseId: 'b' }], '0 1 2'],
])('duplicates: %s', (_, rows, expected) => {
  expect(ids(dedupeExecutions(executions(rows)))).toBe(expected);
});

const substitute = { exerciseId: 'e2', substitutedForExerciseId: 'e1' };
// An undecided row gives way to anyone's substitute, an active one only to the client's. The row
// planned anew has taken the first position in `dedupeExecutions`, but sorting by its own number 2
// moves it behind row 1. In the last case the joined key is flattened to places 0 and 1, and row
// 0, which isn't named, gets place 2.
test.each<[string, Rows, string[], string]>([
  ['a substitute hides an undecided one', [{}, substitute], [], '1'],
  ['the coach brought it back', [{ activeInWorkout: true }, substitute], [], '0 1'],
  [
    "the client's substitute hides it still",
    [{ activeInWorkout: true }, { ...substitute, recordedBy: 'client' }],
    [],
    '1',
  ],
  [
    "at the same number the coach's comes first",
    [{ exerciseId: 'e2', exerciseIndex: 0, recordedBy: 'client' }, { exerciseIndex: 0 }],
    [],
    '1 0',
  ],
  [
    'one that was planned anew stands in its new place',
    [{ activeInWorkout: false }, { exerciseId: 'e2' }, { activeInWorkout: true }],
    [],
    '1 2',
  ],
  ['unordered ones go last', [{}, { exerciseId: 'e2' }, { exerciseId: 'e3' }], ['execution:2+execution:1'], '2 1 0'],
])('shown exercises: %s', (_, rows, order, expected) => {
  // With an empty order every row gets place 0, so the exercise numbers alone decide.
  expect(ids(orderedSessionExecutions(executions(rows), 'se1', order))).toBe(expected);
});

// Only the coach's rows are followed. In the second case `e1` is out, so its substitute `e2`
// becomes a candidate; `e2` is out as well, which leads on to `e3`. When no candidate is in the
// workout, the exercise asked for is returned.
test.each<[string, Rows, string]>([
  ['itself, with nothing of the coach', [{ recordedBy: 'client' }], 'e1'],
  [
    'the last of two substitutes',
    [
      { activeInWorkout: false },
      { recordedBy: 'client' },
      { exerciseId: 'e2', substitutedForExerciseId: 'e1', activeInWorkout: false },
      { exerciseId: 'e3', substitutedForExerciseId: 'e2', activeInWorkout: true },
    ],
    'e3',
  ],
  [
    'itself once it is back',
    [{ activeInWorkout: true }, { exerciseId: 'e2', substitutedForExerciseId: 'e1', activeInWorkout: true }],
    'e1',
  ],
])('in the place of an exercise stands %s', (_, rows, expected) => {
  expect(exerciseInPlaceOf('e1', executions(rows))).toBe(expected);
});

// The cases also fix the order of the checks: a substitute comes before a skip, a skip before
// completion by hand, and that before any counting. Without a planned number even five sets leave
// the exercise in progress, and a set of `e2` doesn't help `e1` to its three.
test.each<[Partial<ExerciseExecution>, Partial<WorkoutSet>[], number | undefined, string]>([
  [{}, [skipped, skipped], 2, 'not_started'],
  [{}, [{}, {}, {}], 3, 'completed'],
  [{}, [{}, {}, { exerciseId: 'e2' }], 3, 'in_progress'],
  [{}, [{}, {}, {}, {}, {}], undefined, 'in_progress'],
  [{ completedManually: true }, [], 3, 'completed'],
  [{ completedManually: true, skippedReason: 'client' }, [], 3, 'skipped'],
  [{ ...substitute, skippedReason: 'client' }, [], 3, 'substituted'],
])('status of %j with %j of %s', (execution, sets, planned, expected) => {
  const done = sets.map((set, setIndex) => aSet({ setIndex, ...set }));
  expect(executionStatus(anExecution(execution), done, planned)).toBe(expected);
});

describe('volume', () => {
  // Naming `e1` as paired makes each of its weights count twice in all the volumes below.
  const volume = (...sets: Partial<WorkoutSet>[]) =>
    sessionVolumeMetrics(afterTrainings({ sets }), 'se1', new Set(['e1']));

  test('drops count in the tonnage but not in the repetitions, dumbbells twice', () => {
    // 2 × (20 × 10 + 15 × 8) = 640. The 8 repetitions of the drop stay out of the total of 10, and
    // the skipped set adds neither load nor a completed set.
    const metrics = volume({ weight: 20, drops: [{ reps: 8, weight: 15 }] }, { weight: 90, ...skipped });
    expect(metrics).toMatchObject({ totalLoadVolume: 640, totalReps: 10, totalCompletedSets: 1 });
  });

  test('a set without weight leaves its exercise without a load, but not the session', () => {
    // The session keeps the 2 × 20 × 10 = 400 of the weighted set, while the exercise has no load
    // of its own because one of its sets has no weight. That one weighted set is also enough for
    // it not to pass as bodyweight.
    expect(volume({ weight: 20, effort: 1 }, {})).toMatchObject({
      totalLoadVolume: 400,
      exercises: [{ loadVolume: null, isBodyweight: false, avgEffort: 1.5 }],
    });
    // With no weight anywhere the total is null, not 0.
    expect(volume({})).toMatchObject({ totalLoadVolume: null, exercises: [{ isBodyweight: true }] });
  });

  test("a set that both sides recorded counts once, as the coach's", () => {
    // The first two sets share index 0, and the coach's 20 displaces the client's 50. The third
    // has no counterpart and counts: 2 × 20 × 10 + 2 × 5 × 10 = 500.
    const metrics = volume(
      { weight: 50, recordedBy: 'client' },
      { weight: 20, setIndex: 0 },
      { weight: 5, recordedBy: 'client' },
    );
    expect(metrics).toMatchObject({ totalLoadVolume: 500, totalCompletedSets: 2 });
  });
});

describe('the report', () => {
  const session = { programId: 'p1', dayId: 'd1' };
  // The trainings become `se1`, `se2` and `se3`. Only the first and the last belong to day `d1`,
  // so `se3` is compared with `se1` although `se2` lies between them. The override lowers the
  // planned sets of `se3` from 3 to 2.
  const state = {
    ...afterTrainings(
      { session, sets: [{ weight: 40 }] },
      { sets: [{}] },
      { session, sets: [{ weight: 45 }, { weight: 45, reps: 5 }, skipped] },
    ),
    clients: [aClient()],
    exercises: [anExercise()],
    programs: [aProgram({ days: [{ id: 'd1', name: 'Верх', exercises: [anEntry()] }] })],
    sessionExerciseOverrides: [{ sessionId: 'se3', programExerciseId: 'pe1', sets: 2 }],
    trainingReminders: [
      aReminder({ sessionId: 'se3', type: 'permanent', acknowledgedAt: 'then' }),
      aReminder({ sessionId: 'se3', scope: 'exercise', exerciseId: 'e1' }),
    ],
  };

  test('judges by the overridden plan and compares with the same program day', () => {
    // An unknown session to compare with falls back to the comparable one. The volume is 45 × 10 +
    // 45 × 5 = 675, which is 275 more than the 400 of `se1`. Two performed sets meet the
    // overridden plan, though they would fall short of the original three; the skipped set is
    // still listed.
    expect(buildSessionReport(state, 'se3', { compareSessionId: 'deleted' })).toMatchObject({
      clientName: 'Анна Смирнова',
      dayName: 'Верх',
      totalVolume: 675,
      totalSets: 2,
      sessionReminders: [{ status: 'deactivated' }],
      exercises: [
        {
          status: 'completed',
          plannedEntry: { sets: 2 },
          originalEntry: { sets: 3 },
          sets: { length: 3 },
          reminders: [{ status: 'active' }],
        },
      ],
      volumeDelta: { prevSessionId: 'se1', loadVolumeDelta: 275, totalRepsDirection: 'increase' },
    });
  });

  test('compares with any chosen earlier session', () => {
    expect(sessionHistory(state, 'se3')).toMatchObject([
      { dayName: null, loadVolume: null },
      { dayName: 'Верх', loadVolume: 400 },
    ]);
    // A session chosen by hand wins over the one of the same day. Its only set has no weight, so
    // the loads can't be compared, but the set counts can: 2 - 1 = 1.
    const delta = buildSessionReport(state, 'se3', { compareSessionId: 'se2' })?.volumeDelta;
    expect(delta).toMatchObject({ loadVolumeDirection: 'no_data', totalSetsDelta: 1 });
  });

  test('measures a replacement by its own plan', () => {
    // Entry `pe1` belongs to `e1`, while this execution is of `e2`. An entry must match in both
    // ids, so none is found.
    const execution = { ...substitute, exerciseId: 'e2', programExerciseId: 'pe1', plan: { sets: [{ reps: 1 }] } };
    const replaced = { ...state, ...afterTrainings({ session, execution, sets: [{}] }) };
    expect(buildSessionReport(replaced, 'se1')?.exercises[0]).not.toHaveProperty('plannedEntry');
  });

  test.each([
    ['taken out again', { activeInWorkout: false }, []],
    [
      'replaced by the client',
      { activeInWorkout: true },
      [anExecution({ id: 'own', sessionId: 'se1', ...substitute, exerciseId: 'e2', recordedBy: 'client' })],
    ],
  ])('leaves out what was %s, unless it has sets or a note', (_, execution, others) => {
    // Gives the ids of the executions that stay in the report, for a training with these sets and
    // this note.
    const reported = (sets: object[], note = '') => {
      const { exerciseExecutions, ...records } = afterTrainings({ execution: { ...execution, note }, sets });
      const report = buildSessionReport({ ...records, exerciseExecutions: [...exerciseExecutions, ...others] }, 'se1');
      return report?.exercises.map(({ execution: { id } }) => id);
    };
    // Only the second case has a row of the client. It stays in the report without any sets,
    // because nothing has replaced it.
    const [own] = others;
    expect(reported([])).toEqual(own ? ['own'] : []);
    expect(reported([{}])).toContain('ee1');
    expect(reported([], 'Болит колено')).toContain('ee1');
  });

  test('names what is gone', () => {
    expect(buildSessionReport(afterTrainings({ execution: substitute, sets: [] }), 'se1')).toMatchObject({
      clientName: 'Клиент удалён',
      compareSession: null,
      exercises: [{ exerciseName: 'Упражнение удалено', substitutedForExerciseName: 'Упражнение удалено' }],
    });
  });

  test.each([
    ['05T11:05', '05T10:00', 65],
    ['05T10:00', '05T14:00', 240],
    ['05T10:00', '05T14:30', null],
    ['05T23:30', '06T00:10', null],
  ])('sets at %s and %s last %s minutes', (first, second, minutes) => {
    // A date and time without an offset is read as local time, so the case around midnight crosses
    // a local day in whatever zone the tests run. The limit of 240 minutes itself still counts,
    // and the order of the sets doesn't matter.
    const sets = [first, second].map((moment) => ({ completedAt: new Date(`2026-03-${moment}`).toISOString() }));
    expect(buildSessionReport(afterTrainings({ sets }), 'se1')?.durationMinutes).toBe(minutes);
  });
});

// Completion by hand changes nothing here: two of three sets remain a part, and a skipped set
// alone remains nothing. Without a plan the planned number is 0, so a single set is enough.
test.each<[string, Training, string | object]>([
  [
    'part of the plan',
    { sets: [{}, {}], execution: { plan: planOf(3), completedManually: true } },
    { done: 2, planned: 3 },
  ],
  ['all of it', { sets: [{}, {}], execution: { plan: planOf(2) } }, 'completed'],
  ['something without a plan', { sets: [{}] }, 'completed'],
  ['nothing', { sets: [skipped], execution: { completedManually: true } }, 'not_started'],
])('a workout that is over says the same on every device: %s', (_, training, outcome) => {
  const exercises = buildSessionReport(afterTrainings(training), 'se1')?.exercises ?? [];
  expect(withClientEdits(exercises).map((one) => exerciseOutcome(one, true))).toEqual([outcome]);
});

test("the client's edit of the plan is no second exercise with the same sets", () => {
  const byClient = { recordedBy: 'client' } as const;
  const state = afterTrainings({ sets: [{}, {}], execution: { plan: planOf(2) } });
  // The coach has a row for `e1`, which makes 'more' an edit of it. He has none for `e2`, so
  // 'added' is an exercise of its own.
  const edits = [
    anExecution({ id: 'more', sessionId: 'se1', plan: planOf(3), ...byClient }),
    anExecution({ id: 'added', sessionId: 'se1', exerciseId: 'e2', ...byClient }),
  ];
  const report = buildSessionReport({ ...state, exerciseExecutions: [...state.exerciseExecutions, ...edits] }, 'se1');
  const shown = withClientEdits(report?.exercises ?? []);
  expect(shown.map(({ exercise, clientEdit }) => [exercise.execution.id, clientEdit?.execution.id])).toEqual([
    ['ee1', 'more'],
    ['added', undefined],
  ]);
  // The client's plan of 3 sets is the measure, not the coach's 2, which would have made the
  // exercise completed.
  expect(shown.map((one) => exerciseOutcome(one, true))).toEqual([{ done: 2, planned: 3 }, 'not_started']);
});

test("pending reminders come from the client's earlier sessions that were not cancelled", () => {
  const current = aSession({ id: 'now' });
  const sessions = [
    current,
    aSession({ id: 'same-moment' }),
    aSession({ id: 'later', time: '10:01' }),
    aSession({ id: 'cancelled', status: 'cancelled' }),
    aSession({ id: 'foreign', clientId: 'c2' }),
  ];
  // Each reminder bears the id of its session, so the result names the sessions that were let
  // through.
  const reminders = sessions.map(({ id }) => aReminder({ id, sessionId: id }));
  // Only the acknowledgement keeps this one out: its session passes every other condition.
  reminders.push(aReminder({ sessionId: 'same-moment', acknowledgedAt: 'then' }));
  expect(ids(pendingTrainingReminders(reminders, sessions, current))).toBe('same-moment');
});
