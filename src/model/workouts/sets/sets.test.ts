/*
 * Pins down how sets, plans and their texts are read, edited and shown, mostly at the edges:
 * rounding, bounds, empty plans and input that can't be read. Most cases are tables of input and
 * expected result. The functions are called directly, with sample entries and sets where a full
 * record is needed.
 */
import { expect, test } from 'vitest';
import { anEntry, aSet } from '@/model/testing/samples';
import { normalizeCardioMetrics, parseDurationReps } from './cardio';
import { applyEntryOverride } from './entryOverride';
import { normalizeExercisePlan, normalizePlannedSet } from './normalizePlan';
import { stepWeight, suggestDropSet, updatePlanSet } from './planEdits';
import { parseRepRange } from './repRange';
import { newProgramEntry, planFromProgramEntry, planFromWorkoutSets, planSummary } from './setPlans';
import { formatDurationText, formatSetCount, formatSetText } from './setTexts';

/**
 * Repeats one and the same object, which is enough here because the results are compared by value.
 */
const times = <T>(count: number, item: T) => Array.from({ length: count }, () => item);

// 0.4 rounds to no repetitions and 0.6 to one. An unreadable drop is skipped before the limit of
// five applies. A cardio object decides the kind of set even when its level is out of bounds:
// repetitions and drops go, the weight stays.
test.each([
  [{ reps: 0.4 }, null],
  [{ reps: '8' }, null],
  [{ reps: 0.6, weight: 0, drops: [{ reps: 0 }] }, { reps: 1 }],
  [
    { reps: 8, drops: [null, ...times(6, { reps: 5 })] },
    { reps: 8, drops: times(5, { reps: 5 }) },
  ],
  [
    { reps: 8, weight: 20, drops: [{ reps: 5 }], cardio: { level: 0 } },
    { reps: 0, weight: 20, cardio: {} },
  ],
])('the planned set %j is read as %j', (given, expected) => {
  // Strict, so that a key left behind with the value undefined fails too.
  expect(normalizePlannedSet(given)).toStrictEqual(expected);
});

test('a plan may be empty, but must have a list of sets', () => {
  expect(normalizeExercisePlan({ sets: [{ reps: 0 }] })).toEqual({ sets: [] });
  expect(normalizeExercisePlan({ sets: {} })).toBeUndefined();
});

test('cardio values are rounded first, then dropped outside their bounds', () => {
  expect(normalizeCardioMetrics({ inclinePct: -12, speedKmh: 12.34, distanceKm: 0.004 })).toEqual({ speedKmh: 12.3 });
  // `toEqual` tells -0 from 0, so rounding -0.04 has to end in a plain 0.
  expect(normalizeCardioMetrics({ inclinePct: -0.04, level: 100.4 })).toEqual({ inclinePct: 0, level: 100 });
  expect(normalizeCardioMetrics({ calories: 0 })).toBeUndefined();
});

// Each text is read both ways, and none of them may be both a time and a range. A range fails when
// it runs downwards, has spaces inside or starts at 0.
test.each([
  ['30 с', 30, null],
  [' 45Сек на сторону', 45, null],
  ['0 с', undefined, null],
  ['8', undefined, { min: 8, max: 8 }],
  [' 10-12 ', undefined, { min: 10, max: 12 }],
  ['10+', undefined, { min: 10, max: Number.POSITIVE_INFINITY }],
  ['12-8', undefined, null],
  ['8 - 12', undefined, null],
  ['0', undefined, null],
])('the repetitions «%s»', (text, seconds, range) => {
  expect(parseDurationReps(text)?.durationSec).toBe(seconds);
  expect(parseRepRange(text)).toEqual(range);
});

// The middle of a range is rounded down, so «8-11» gives 9. «макс.» can't be read and falls back
// to 10, and its empty plan is ignored. Cases without a count rely on the three sets of the sample
// entry.
test.each([
  [{ reps: '8-12', weight: 40 }, times(3, { reps: 10, weight: 40 })],
  [{ reps: '8-11', sets: 0 }, [{ reps: 9 }]],
  [{ reps: '6+', sets: 1 }, [{ reps: 6 }]],
  [{ reps: 'макс.', sets: 1, plan: { sets: [] } }, [{ reps: 10 }]],
  [{ reps: '45 сек' }, times(3, { reps: 0, cardio: { durationSec: 45 } })],
  [{ plan: { sets: [{ reps: 5 }] } }, [{ reps: 5 }]],
])('the plan of the entry %j', (entry, sets) => {
  expect(planFromProgramEntry(anEntry(entry))).toStrictEqual({ sets });
});

test('plans from defaults and from done sets, and their summary', () => {
  expect(newProgramEntry('pe', 'e', false)).toMatchObject({ sets: 3, reps: '10', restSec: 60, note: '' });
  expect(newProgramEntry('pe', 'e', true)).toMatchObject({ sets: 1, reps: '0' });
  const done = [aSet({ reps: 12, weight: 40 }), aSet({ reps: 8 })];
  expect(planFromWorkoutSets(done, false)).toEqual({ sets: [{ reps: 12, weight: 40 }, { reps: 8 }] });
  // Neither done set has cardio values, so the default cardio plan is expected.
  expect(planFromWorkoutSets(done, true)).toEqual({ sets: [{ reps: 0, cardio: {} }] });
  expect(planSummary({ sets: done })).toEqual({ sets: 2, reps: '8-12', weight: 40 });
});

test('an edit reaches the following sets only when asked, and an invalid one none', () => {
  const plan = { sets: times(3, { reps: 10 }) };
  expect(updatePlanSet(plan, 1, { reps: 5 }).sets.map((set) => set.reps)).toEqual([10, 5, 10]);
  expect(updatePlanSet(plan, 1, { reps: 5 }, true).sets.map((set) => set.reps)).toEqual([10, 5, 5]);
  // Compares identity: an invalid edit has to hand back the very same plan, not an equal copy.
  expect(updatePlanSet(plan, 1, { reps: 0 }, true)).toBe(plan);
});

test('weights of drops and steps', () => {
  expect([20, 2, 1].map((weight) => suggestDropSet({ reps: 8, weight }).weight)).toEqual([15, 1, undefined]);
  // The comparison is exact, so 13.6 also checks that the step is rounded. A missing weight counts
  // as 0 before the step.
  expect([stepWeight(16.1, -2.5), stepWeight(2.5, -2.5), stepWeight(null, 1)]).toEqual([13.6, undefined, 1]);
});

test('an override changes neither the weight of an entry nor, with 0, its rest', () => {
  // The weight of 50 is there to be ignored, since an override passes on only sets, repetitions,
  // note and rest.
  const override = { sessionId: 'se1', programExerciseId: 'pe1', sets: 5, restSec: 0, weight: 50 };
  expect(applyEntryOverride(anEntry(), override)).toEqual(anEntry({ sets: 5 }));
});

// The cardio values are given out of order on purpose of the check: the text follows the order of
// the metrics table, with the weight first. An incline of 0 is still shown, because only undefined
// is left out. The counts cover 11 and 112, which take the plural of many although they end in 1
// and 2.
test.each([
  [formatSetText({ reps: 10, weight: 82.5, drops: [{ reps: 8 }] }), '82,5 × 10 ↘ × 8'],
  [formatSetText({ reps: 0, cardio: {} }), 'кардио'],
  [formatSetText({ reps: 0 }), 'кардио'],
  [
    formatSetText({ reps: 0, weight: 2.5, cardio: { distanceKm: 1.5, inclinePct: 0, durationSec: 90 } }),
    '2,5 кг · 1 мин 30 с · 0 % · 1,5 км',
  ],
  [formatDurationText(45), '45 с'],
  [formatDurationText(119.6), '2 мин'],
  [[1, 3, 11, 21, 112].map(formatSetCount).join(), '1 подход,3 подхода,11 подходов,21 подход,112 подходов'],
])('%s', (text, expected) => {
  expect(text).toBe(expected);
});
