/*
 * Checks the advice given before an exercise and the streaks behind it. Each case describes past
 * trainings, `afterTrainings` turns them into records, and the advice is asked for the planned
 * session that follows. Expected values are partial, so a case pins only the fields it is about.
 */
import { expect, test } from 'vitest';
import type { WorkoutSet } from '@/model/records/workout';
import { anEntry } from '@/model/testing/samples';
import { afterTrainings, TODAY, type Training } from '@/model/testing/trainings';
import { buildExerciseAdvice, progressionAdviceMap } from './exerciseAdvice';
import { loadStreakDetail, loadStreakForSession } from './loadStreak';

/**
 * One set done under plan entry `pe1`, the id `anEntry` has, so the history matches the plan
 * exactly.
 */
const once = (set: Partial<WorkoutSet>): Training => ({ sets: [set], execution: { programExerciseId: 'pe1' } });
/**
 * Three sets, as many as `anEntry` plans, so the exercise counts as finished. Empty sets take the
 * sample's 10 reps at effort 2.
 */
const finished = (last: Partial<WorkoutSet> = {}): Training => ({ sets: [{}, {}, last], session: { programId: 'p1' } });
const flawed = once({ weight: 80, techniqueStatus: 'issue' });
/**
 * The lower bound of the range, 10, is the target: 7 reps fall short of it, and the sample's 10
 * meet it.
 */
const advice = (trainings: Training[]) =>
  buildExerciseAdvice(afterTrainings(...trainings), TODAY, [anEntry({ reps: '10-12' })]).get('e1');

// Where weight can move, it moves by 2.5: 80 becomes 82.5 or 77.5. A weight of 2.5 drops to 0, and
// the advice turns to repetitions.
test.each<[Training[], object]>([
  [
    [once({ weight: 80, effort: 1 })],
    { kind: 'increase', suggestedWeight: 82.5, title: 'Попробуй увеличить вес', streak: null },
  ],
  [[once({ weight: 80, effort: 3 }), once({ weight: 80 })], { kind: 'increase', suggestedWeight: 80 }],
  [[once({ weight: 80, effort: 3, reps: 7 })], { kind: 'reduce', suggestedWeight: 77.5, suggestedReps: 10 }],
  [[once({ weight: 60, effort: 1, techniqueStatus: 'issue' })], { kind: 'reduce', suggestedWeight: 60 }],
  [[once({ effort: 3, reps: 7 })], { kind: 'adjustReps', title: 'Снизь количество повторений', repsRange: '10-12' }],
  [[once({ weight: 2.5, effort: 3, reps: 7 })], { kind: 'adjustReps', suggestedWeight: 0 }],
  [[once({ effort: 1 })], { kind: 'adjustReps', title: 'Попробуй больше повторений' }],
  [
    [finished()],
    { kind: 'keep', title: 'Начни с прошлой нагрузки', explanation: 'Прошлая тренировка выполнена полностью.' },
  ],
  [
    [finished(), finished(), finished()],
    { title: 'Сохрани текущую нагрузку', streak: { direction: 'stablePerformance', length: 3 } },
  ],
  [[finished(), finished({ reps: 8, effort: 3 }), finished()], { streak: null }],
  [
    [once({ weight: 80, effort: 1 }), flawed, flawed],
    {
      explanation: 'Несколько тренировок подряд целевые повторения не достигнуты.',
      streak: { length: 2, streakScore: 2 },
    },
  ],
])('advice (%#)', (trainings, expected) => {
  // Only the named fields are compared, so a row without `streak` says nothing about it.
  expect(advice(trainings)).toMatchObject(expected);
});

test('no advice without a history, and none on an assisted machine', () => {
  expect(advice([])).toBeUndefined();
  // All three have the same easy set, so only the kind of exercise can keep the last two out.
  const ids = ['e1', 'bi-assisted-pullup', 'bi-assisted-dip'];
  const state = afterTrainings(
    ...ids.map((exerciseId): Training => ({ execution: { exerciseId }, sets: [{ weight: 20, effort: 1 }] })),
  );
  expect([...progressionAdviceMap(state, TODAY, ids).keys()]).toEqual(['e1']);
});

test('the streak of a held session counts that session, and trusts another program less', () => {
  const hard = afterTrainings(flawed, flawed);
  const streak = (sessionId: string, programExerciseId: string, records = hard) =>
    loadStreakForSession(records, { sessionId, clientId: 'c1', exerciseId: 'e1', programExerciseId }, 'Жим');
  // Both flawed trainings ran under `pe1`. Asking with `pe9` finds the same history, but trusts it
  // at 0.35 instead of 0.5.
  expect(streak('se2', 'pe1')).toMatchObject({ direction: 'persistentDifficulty', avgHistoryTrust: 0.5 });
  expect(streak('se2', 'pe9')?.avgHistoryTrust).toBe(0.35);
  // At `se1` only one training has happened, which is no streak yet.
  expect(streak('se1', 'pe1')).toBeNull();
  expect(streak('today', 'pe1')).toBeNull();
  // Effort falls 3, 2, 1 at the same weight. The streak is 2 long, not 3, as the first, hard
  // training isn't part of it.
  const rising = afterTrainings(once({ weight: 80, effort: 3 }), once({ weight: 80 }), once({ weight: 80, effort: 1 }));
  expect(streak('se3', 'pe1', rising)).toMatchObject({ direction: 'progressionReady', length: 2 });
});

test('the texts of a streak', () => {
  // Russian plurals: 2 takes «тренировки», while 21 takes the singular «тренировка».
  expect(loadStreakDetail('persistentDifficulty', 2)).toBe('Снижение рекомендовано 2 тренировки подряд');
  expect(loadStreakDetail('stablePerformance', 21)).toBe('Рабочий вес подтверждён 21 тренировка подряд');
});
