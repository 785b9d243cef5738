/*
 * Checks the wording of records, gains and trends together with the metrics behind them, and the
 * records reported for a finished session. Most cases write trainings as short text lines, with
 * weight before repetitions, or repetitions alone where there is no weight. The session cases
 * build full trainings instead and ask for the records of one session by its id.
 */
import { assert, expect, it } from 'vitest';
import { trainingLog } from '@/model/testing/progress';
import { anExercise } from '@/model/testing/samples';
import { afterTrainings } from '@/model/testing/trainings';
import { sessionRecordsSummary } from './postWorkoutRecords';
import {
  isGoalMetricOf,
  metricSeries,
  metricsForProgress,
  primaryMetricKey,
  RECORD_METRICS,
  recentChange,
} from './recordMetrics';
import { formatMetricValue, progressTrend, recordGainText, recordValueText, trendText } from './recordTexts';

/**
 * The two trainings are 56 days apart, and the later one is returned as the performance under
 * test.
 */
function twice(exerciseId: string, before: string, now: string) {
  const [progress] = trainingLog(`2026-01-05 ${exerciseId} ${before}`, `2026-03-02 ${exerciseId} ${now}`).list;
  const latest = progress?.performances[1];
  assert(progress && latest);
  return { progress, latest };
}

// Gain and trend answer different questions. 80 × 7 after 80 × 5 gains two repetitions while the
// weight trend stays at 0. 75 × 6 is lighter than 80 × 1, but its estimate of 90 beats 80, so the
// record is one of strength. A second set of 100 × 5 raises the volume from 500 to 1000 and
// nothing else.
it.each([
  ['bi-squat', '80x5', '82.5x5', '82,5 кг × 5', '+2,5 кг', '+2,5 кг'],
  ['bi-squat', '80x5', '80x7', '80 кг × 7', '+2 повт.', '0 кг'],
  ['bi-squat', '80x1', '75x6', '≈90 кг на раз', '+10 кг', '0 кг'],
  ['bi-squat', '100x5', '100x5 100x5', '1\u00a0000 кг за тренировку', '+500 кг', '0 кг'],
  ['bi-pullup', '8', '8 6', '14 повт. за тренировку', '+6 повт.', '0 повт.'],
  ['bi-assisted-pullup', '32.3x8', '22.3x8', 'помощь 22,3 кг × 8', '−10 кг', '−10 кг'],
])('%s from %s to %s', (exerciseId, before, now, value, gain, trend) => {
  const { progress, latest } = twice(exerciseId, before, now);
  expect([recordValueText(progress, latest), recordGainText(progress, latest), progressTrend(progress)?.text]).toEqual([
    value,
    gain,
    trend,
  ]);
});

it('the first weight leaves the curve, the records and the goal in repetitions as they were', () => {
  const lines = ['2026-01-05 e1 8', '2026-01-12 e1 9 8', '2026-01-19 e1 9 9', '2026-01-26 e1 5x3 12'];
  const [progress] = trainingLog(...lines).list;
  // The first training beats nothing and is no record, so the records start with the second
  // training and the skipped entry is that one.
  const [, third, fourth] = progress?.records ?? [];
  assert(progress && third && fourth);
  expect([recordValueText(progress, third), recordGainText(progress, third)]).toEqual([
    '18 повт. за тренировку',
    '+1 повт.',
  ]);
  expect([recordValueText(progress, fourth), recordGainText(progress, fourth)]).toEqual(['5 кг × 3', '+5 кг']);
  // The only weighted performance does not turn the curve to kilograms; each point is the set with
  // the most repetitions, 12 in the last training rather than the 3 done with weight.
  expect(metricSeries(progress, primaryMetricKey(progress)).map(({ value }) => value)).toEqual([8, 9, 9, 12]);
  expect([progressTrend(progress)?.text, isGoalMetricOf(progress, 'reps')]).toEqual(['+4 повт.', true]);

  const [back] = trainingLog(...lines, '2026-02-02 e1 13').list;
  const latest = back?.records.at(-1);
  assert(back && latest);
  expect([recordValueText(back, latest), recordGainText(back, latest)]).toEqual(['13 повт.', '+1 повт.']);

  const [early] = trainingLog('2026-01-05 e1 8', '2026-01-12 e1 5x3', '2026-01-19 e1 9').list;
  expect(early && primaryMetricKey(early)).toBe('reps');

  // A second weighted training switches the trend to kilograms. Performances without weight have
  // no value there, so it runs from 5 to 7.5, while the goal in repetitions still holds.
  const [weighted] = trainingLog(...lines, '2026-02-02 e1 7.5x3').list;
  assert(weighted);
  expect([progressTrend(weighted)?.text, isGoalMetricOf(weighted, 'reps')]).toEqual(['+2,5 кг', true]);
  expect(isGoalMetricOf(twice('e1', '5x3', '12').progress, 'reps')).toBe(false);
});

it('numbers keep the digits of their metric, and less help is good', () => {
  // 79.96 rounds to 80 but is not whole, so it keeps its decimal.
  expect([80, 80.25, 79.96].map((kg) => formatMetricValue(RECORD_METRICS.weight, kg))).toEqual(['80', '80,3', '80,0']);
  expect(trendText(RECORD_METRICS.assist, -2.5)).toEqual({ text: '▼ 2,5 кг', good: true });
  expect(trendText(RECORD_METRICS.weight, -2.5).good).toBe(false);
});

it('no maximum is estimated from a long set', () => {
  const { progress } = twice('bi-squat', '40x10', '50x15');
  expect(metricsForProgress(progress).map(({ key }) => key)).toEqual(['weight', 'reps', 'tonnage']);
});

// Exactly 30 days ago still counts as recent. On 4 February nothing is older than that, and on 2
// April both trainings are, so one side of the comparison is empty.
it.each([
  ['2026-02-04', null],
  ['2026-04-01', 5],
  ['2026-04-02', null],
])('on %s the last 30 days have added %s', (today, change) => {
  expect(recentChange(twice('bi-squat', '80x5', '85x5').progress, 'weight', today)).toBe(change);
});

it('a session’s records are celebrated, but never a first result', () => {
  const execution = { exerciseId: 'bi-assisted-pullup', exerciseName: 'Гравитрон' };
  const { sessions, exerciseExecutions, workoutSets } = afterTrainings(
    { execution, sets: [{ weight: 30, reps: 8 }] },
    { execution, sets: [{ weight: 25, reps: 8 }] },
    {
      execution,
      sets: [
        { weight: 25, reps: 8 },
        { weight: 25, reps: 6 },
      ],
    },
  );
  const recordsOf = (id: string) => sessionRecordsSummary(id, sessions, exerciseExecutions, workoutSets);
  expect(recordsOf('se1')).toEqual([]);
  expect(recordsOf('se2')).toMatchObject([
    { exerciseName: 'Гравитрон', label: 'Меньше помощи', headline: '25 кг', assist: true },
  ]);
  // The best set equals the previous one, so only the total counts: 8 + 6 against 8. Such a record
  // is not marked as less help, although the exercise is assisted.
  expect(recordsOf('se3')).toMatchObject([
    { label: 'Рекорд объёма', value: '2 подх.', headline: '14 повт.', assist: false },
  ]);
});

// Each set counts 20 × 10 twice, once per dumbbell, so two sets make 800 against 400 before.
it('the volume of a workout with two dumbbells counts both, also in an exercise of the coach’s own', () => {
  const sets = [{ weight: 20, reps: 10 }];
  const { sessions, exerciseExecutions, workoutSets } = afterTrainings({ sets }, { sets: [...sets, ...sets] });
  const library = [anExercise({ name: 'Тяга гантелей', equipment: 'Гантели' })];
  expect(sessionRecordsSummary('se2', sessions, exerciseExecutions, workoutSets, library)).toMatchObject([
    { label: 'Рекорд объёма', headline: '800 кг' },
  ]);
});
