/*
 * Checks the way from logged workouts to records. Most cases are written as short text, one string
 * for a workout, and run through the real collecting and replaying, so a failure may come from
 * either step. Expected workouts are named se1, se2 and so on, in the order in which the trainings
 * are given. The last test feeds sets directly to the functions that find the line of a record.
 */
import { describe, expect, test } from 'vitest';
import { BUILTIN_EXERCISES } from '@/model/exercises/builtinExercises';
import type { ClientWorkout, ClientWorkoutSet } from '@/model/records/clientWorkout';
import { anExercise, aSet } from '@/model/testing/samples';
import { afterTrainings, type Training } from '@/model/testing/trainings';
import { type CompactSet, estimateOneRepMax, findMatchingSetIndex } from './compactSets';
import { computeExerciseProgress, recordBaselineAt, recordStateBefore, recordsSetInWorkout } from './exerciseProgress';
import { collectExercisePerformances, type ProgressLogInput } from './performances';
import { performanceTonnage, recordSetIndex, recordSetOf } from './recordState';

/**
 * What is passed as input wins over everything made from the trainings, the client and the day
 * included.
 */
const logOf = (trainings: Training[], input: Partial<ProgressLogInput> = {}) =>
  collectExercisePerformances({ ...afterTrainings(...trainings), clientId: 'c1', today: '2026-03-01', ...input });

/** «80x10 12»: ten repetitions with 80 kg, then twelve without a weight. */
const sets = (text: string): CompactSet[] =>
  text.split(' ').map((set) => {
    // «80x10» splits into 80 and 10, but «12» has one part only, which then means repetitions and
    // not a weight.
    const [first = 0, reps] = set.split('x').map(Number);
    return reps === undefined ? { reps: first } : { reps, weight: first };
  });

/**
 * All the workouts share one exercise, so a single progress comes out of them.
 */
function progressOf(workouts: string[], exerciseId = 'e1') {
  const [progress] = computeExerciseProgress(
    logOf(workouts.map((text) => ({ sets: sets(text), execution: { exerciseId } }))),
  );
  if (!progress) throw new Error('No progress');
  return progress;
}

describe('the log', () => {
  const own = (id: string, date: string, ...rows: ClientWorkoutSet[][]): ClientWorkout => ({
    id,
    clientId: 'c1',
    date,
    exercises: rows.map((rowSets, index) => ({
      id: `${index}`,
      exerciseId: 'e1',
      name: `Своё ${index}`,
      sets: rowSets,
    })),
  });
  const done = (reps: number) => ({ reps, done: true });

  // Zero repetitions and cardio leave «idle» with nothing that counts, «future» lies a day after
  // today, and «foreign» belongs to another client.
  test('holds every held session, and own workouts up to today in which something counts', () => {
    const clientWorkouts = [
      own('twice', '2026-03-01', [{ reps: 9, done: false }], [done(5)], [done(6)]),
      own('idle', '2026-03-01', [done(0), { ...done(5), cardio: {} }]),
      own('future', '2026-03-02', [done(5)]),
      { ...own('foreign', '2026-03-01', [done(5)]), clientId: 'c2' },
    ];
    const log = logOf(
      [
        {
          session: { time: '23:30' },
          sets: [
            { reps: 2, setIndex: 1 },
            { reps: 1, setIndex: 0 },
            { reps: 9, setIndex: 0, recordedBy: 'client' },
          ],
        },
        { sets: [{ completionStatus: 'skipped' }] },
      ],
      { clientWorkouts },
    );
    // The own workout comes after the session of 23:30 on the same day. The second session has
    // only a skipped set, yet it remains a workout, just without a performance.
    expect(log.workouts.map(({ id }) => id)).toEqual(['se1', 'twice', 'se2']);
    // The sets follow their setIndex, and the nine repetitions that the client recorded for an
    // index already taken are absent. The own workout is named after its second row, the first one
    // begun.
    expect(log.performances).toMatchObject([
      { source: 'coach', exerciseName: 'Упражнение', sets: sets('1 2') },
      { source: 'own', time: '24:00', exerciseName: 'Своё 1', sets: sets('5 6') },
    ]);
  });

  test('two dumbbells double the tonnage, unless the library names other equipment', () => {
    const id = BUILTIN_EXERCISES.find(({ equipment }) => equipment === 'Гантели')?.id ?? '';
    const trainings = [{ execution: { exerciseId: id, exerciseName: 'Старое имя' }, sets: sets('20x10') }];
    const [builtin] = logOf(trainings).performances;
    const [edited] = logOf(trainings, { exercises: [anExercise({ id })] }).performances;
    // 20 × 10 is 200 kg, doubled to 400 for the built-in pair. A library entry with the same id
    // replaces both the equipment and the stored name.
    expect([builtin, edited].map((item) => item && [item.exerciseName, performanceTonnage(item)])).toEqual([
      ['Старое имя', 400],
      ['Жим лёжа', 200],
    ]);
  });
});

// 100x5 gives 100 × 35 / 30 = 116.67, which rounds to 116.5, and 22.5x5 gives exactly 26.25, which
// rounds up to 26.5. A single repetition is its own maximum. In the last case 13 repetitions are
// too many to estimate from and the other set has no weight, so nothing is left.
test.each([
  ['100x5', 116.5],
  ['60x10 80x8', 101.5],
  ['60x10', 80],
  ['100x1', 100],
  ['22.5x5', 26.5],
  ['100x13 10', null],
])('the estimated maximum of %s is %s', (text, max) => {
  expect(estimateOneRepMax(sets(text))).toBe(max);
});

// The first workout is never a record, as it has nothing to beat. In the third case 90x8 is
// lighter than 100x1 but has the higher estimate, 114 against 100, and two sets of 50x10 then
// bring 1000 kg against 720. The tenths add up to slightly different sums in floating point when
// their order changes, which must not pass for more volume. On the assisted machine 30 repetitions
// without a noted weight can win on volume only.
test.each([
  ['e1', ['80x10', '80x10'], 'weight', [], 'se1'],
  ['e1', ['80x10', '85x10 85x10', '85x11'], 'weight', ['weight', 'weight'], 'se3'],
  ['e1', ['100x1', '90x8', '50x10 50x10'], 'weight', ['strength', 'volume'], 'se1'],
  ['e1', ['0.3x1 0.2x1 0.1x1', '0.1x1 0.2x1 0.3x1'], 'weight', [], 'se1'],
  ['e1', ['10', '12', '8 8'], 'reps', ['weight', 'volume'], 'se2'],
  ['e1', ['10', '12', '8 8', '5x3', '5x3 5x3'], 'weight', ['weight', 'volume', 'weight', 'volume'], 'se4'],
  ['e1', ['10', '5x3', '9', '11', '6 7', '5x3', '20'], 'weight', ['weight', 'weight', 'volume'], 'se2'],
  ['e1', ['10', '5x3', '9', '11'], 'weight', ['weight', 'weight'], 'se4'],
  ['e1', ['5x3', '10', '12'], 'weight', [], 'se1'],
  ['bi-assisted-pullup', ['20x8', '25x8', '0x1', '30'], 'assist', ['weight', 'volume'], 'se3'],
])('records of %s in %j', (exerciseId, workouts, kind, types, best) => {
  const progress = progressOf(workouts, exerciseId);
  expect(progress.kind).toBe(kind);
  expect(progress.records.map((record) => progress.recordTypes.get(record))).toEqual(types);
  // After 10 and 5x3, workouts without weight still compete in repetitions, so 11 becomes the
  // best. A second workout with weight ends that, and a later 20 sets nothing.
  expect(progress.best?.workoutId).toBe(best);
});

test('what stood before a workout, and what the workout set', () => {
  const progress = progressOf(['100x1', '70x3 90x8', '120x1']);
  // The three values may come from different workouts: the heaviest set is from the first, while
  // the estimate, 90 × 38 / 30 = 114, and the volume, 210 + 720 = 930, are from the second.
  const before = { set: { reps: 1, weight: 100 }, max: 114, volume: 930 };
  expect(recordBaselineAt(progress, '2026-03-01', '10:00')).toBeNull();
  expect(recordBaselineAt(progress, '2026-03-03', '10:00')).toEqual({
    ...before,
    kind: 'weight',
    performance: progress.performances[0],
  });
  expect(progress.best && recordStateBefore(progress, progress.best)).toEqual(before);
  // The second workout beats both the estimate and the volume of the first, but an exercise gets
  // one record for a workout, and here it is strength.
  expect(recordsSetInWorkout([progress], 'se2')).toMatchObject([{ type: 'strength', set: { reps: 8, weight: 90 } }]);
  expect(recordsSetInWorkout([progress], 'se1')).toEqual([]);
});

// The text before is split at spaces, so each part is a workout of its own. While a single workout
// with weight follows bare repetitions, a running set without weight is held against repetitions
// alone, and 5x12 counts as 12. A second weighted workout, or a history that begins with weight,
// leaves only the baseline by weight.
test.each([
  ['10 5x12', '11', { reps: 12 }],
  ['10 5x12', '2.5x9', { reps: 12, weight: 5 }],
  ['10 5x12 5x13', '11', { reps: 13, weight: 5 }],
  ['5x12 13', '14', { reps: 12, weight: 5 }],
])('after %s, a running %s has to beat %j', (before, running, set) => {
  const withWeight = running.includes('x');
  expect(recordBaselineAt(progressOf(before.split(' ')), '2026-03-09', '10:00', withWeight)?.set).toEqual(set);
});

test('the record mark finds its line', () => {
  const baseline = { set: { reps: 10, weight: 80 }, max: 106.5, volume: 800 };
  const skipped = aSet({ weight: 200, completionStatus: 'skipped' });
  // Lines that are empty or skipped are passed over but keep their place in the count, and of two
  // equal sets the first gets the mark.
  expect(recordSetIndex([undefined, skipped, ...sets('85x5 85x5')], baseline, 'weight')).toBe(2);
  // With a pair each set is 600 kg, so the second one takes the sum past 800. Without it the same
  // two sets reach only 600 in all, and no line is marked.
  expect(recordSetIndex([...sets('30x10 30x10'), null], baseline, 'weight', true)).toBe(1);
  expect(recordSetIndex(sets('30x10 30x10'), baseline, 'weight')).toBe(-1);
  expect(recordSetIndex(sets('85x5'), null, 'weight')).toBe(-1);
  // 79.9 and 80 are one estimate once rounded.
  expect(recordSetOf(sets('68.5x5 60x10'), 'strength', 'weight')?.reps).toBe(5);
  // Ten repetitions without a weight are no match for ten with 200 kg.
  expect(findMatchingSetIndex([skipped, ...sets('10 200x10')], { reps: 10, weight: 200 })).toBe(2);
});
