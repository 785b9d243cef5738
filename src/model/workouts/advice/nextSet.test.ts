/*
 * Pins down the set recommendation: which rule wins, the exact confidence, the reasons behind it,
 * and the limits for fatigue, rest, tempo and weight comparison. Most cases start from an 80 kg
 * set with 10 planned reps and change only the fields that matter. The tables sit on both sides of
 * a threshold, so moving a limit or turning a strict comparison into an inclusive one fails a row.
 */
import { expect, test } from 'vitest';
import type { WorkoutSet } from '@/model/records/workout';
import { aSet } from '@/model/testing/samples';
import { recommendNextSet, type SetRecommendationInput } from './nextSet';
import { historyTrustOf, weightClassOf } from './weightClass';

type Input = Partial<SetRecommendationInput>;
const set = (fields?: Partial<WorkoutSet>) => aSet({ weight: 80, ...fields });
/**
 * The input is spread last, so a case can replace any default, even currentSet. The
 * bodyweight-style row needs this to get round the 80 kg that set fills in.
 */
const verdict = (current: Partial<WorkoutSet>, input: Input = {}) =>
  recommendNextSet({
    currentSet: set(current),
    plannedReps: 10,
    completedSetsCount: 1,
    isFreeWorkout: false,
    ...input,
  });
const after80 = { previousComparableSet: set() };
const allDone = { plannedSets: 4, completedSetsCount: 4 };

test.each<[Partial<WorkoutSet>, Input, string, number, string]>([
  [{ techniqueStatus: 'issue', effort: 1, reps: 30 }, allDone, 'reduceWeight', 1, 'techniqueIssue'],
  [{ reps: 21 }, allDone, 'keepWeight', 0, 'suspiciousSetData'],
  [{ weight: 161 }, after80, 'keepWeight', 0, 'suspiciousSetData'],
  [{ weight: 160, reps: 20 }, after80, 'keepWeight', 1 / 6, 'currentRepsOk'],
  [{ reps: 12 }, { ...allDone, plannedRepsMax: 12 }, 'finishExercise', 1, 'plannedSetsCompleted'],
  [{ reps: 12 }, { ...allDone, plannedRepsMax: 12, isFreeWorkout: true }, 'increaseWeight', 0.9, 'exceededPlanMax'],
  [{}, { plannedRepsMax: Number.POSITIVE_INFINITY }, 'keepWeight', 1 / 6, 'currentRepsOk'],
  [{ effort: 1 }, {}, 'increaseWeight', 0.5, 'currentEffortEasy currentRepsOk'],
  [{ effort: 3, reps: 8 }, {}, 'reduceWeight', 0.5, 'currentEffortHard currentRepsShort'],
  [{ effort: 1, weight: 82.5 }, after80, 'increaseWeight', 0.921875, 'historyEffortImproved historyRepsOk'],
  [{ effort: 1 }, after80, 'increaseWeight', 1, 'historyEffortImproved historyRepsOk'],
  [{ effort: 3, reps: 9 }, after80, 'reduceWeight', 1, 'historyEffortWorsened historyRepsDeclined'],
  [{}, after80, 'keepWeight', 0.5, 'historyRepsOk'],
  [{ restActual: 200 }, { ...after80, restPlannedSec: 90 }, 'keepWeight', 1 / 3, 'historyRepsOk restExceeded'],
  [{}, { currentSet: aSet(), previousComparableSet: aSet() }, 'keepWeight', 0.5, 'historyRepsOk'],
])('%j with %j: %s', (current, input, type, confidence, reasons) => {
  const { decision, explanation } = verdict(current, input);
  expect(decision.type).toBe(type);
  expect(decision.confidence).toBeCloseTo(confidence, 9);
  // A priority verdict has an empty breakdown and names its one reason. A scored verdict lists its
  // entries, so their order is checked too.
  expect(explanation.priorityReason ?? explanation.scoreBreakdown.map(({ reason }) => reason).join(' ')).toBe(reasons);
});

test('warnings and what stands behind a verdict', () => {
  // The easy effort gives 2.5 up and the missing reps 2 down. The lead of 0.5 keeps the weight,
  // and the contradiction shows as a warning.
  expect(verdict({ effort: 1, reps: 8 }).decision).toMatchObject({
    type: 'keepWeight',
    warningCode: 'inconsistentEffortAndReps',
  });
  expect(verdict({ reps: 21 }, after80)).toMatchObject({
    decision: { warningCode: 'suspiciousSetData' },
    explanation: { mode: 'priority', weightClass: 'same', quality: 0, clarity: 1 },
  });
  // 96 kg is 1.2 times 80 kg, too far apart to compare, so the current set is scored against the
  // plan.
  expect(verdict({ weight: 96 }, after80).explanation).toMatchObject({ mode: 'fallback', historyTrust: 0 });
});

test('fatigue counts against the first set that was done, and a lead of just the margin decides', () => {
  // The skipped set has 1 rep. If it served as the baseline, the 8 reps of the current set would
  // look like a gain and repsTrend would be lost.
  const currentExerciseSets = [set({ reps: 1, completionStatus: 'skipped' }), set(), set({ techniqueStatus: 'issue' })];
  const input = { currentExerciseSets, plannedReps: 8, restPlannedSec: 90 };
  const { decision, explanation } = verdict({ reps: 8, effort: 3, restActual: 121 }, input);
  expect(explanation.fatigueSignals).toEqual(['repsTrend', 'effortTrend', 'techniqueTrend']);
  // Down: 1.5 for hard effort, 3 × 0.3 for fatigue and 0.2 for rest, 2.6 in all. Up: 1 for the
  // planned reps. The lead is exactly the margin.
  expect(explanation.reduceScore - explanation.increaseScore).toBeCloseTo(1.6);
  expect(decision.type).toBe('reduceWeight');
  // At 85 kg after sets of 80 kg, one signal is left of the three.
  expect(verdict({ reps: 8, effort: 3, weight: 85 }, input).explanation.fatigueScore).toBe(1);
});

// The limits belong to the milder status: 120 s is 4/3 of the plan and still ok, 180 s is double
// and still elevated. For tempo, 24 s and 36 s, a fifth either way from 30 s, are stable. Zero
// counts as not measured.
test.each([
  [0, 0, 'unknown', 'unknown'],
  [120, 36, 'ok', 'stable'],
  [121, 37, 'elevated', 'slowing'],
  [180, 24, 'elevated', 'stable'],
  [181, 23, 'exceeded', 'faster'],
])('a rest of %s s for 90, a set of %s s after one of 30', (restActual, durationActual, restStatus, tempoStatus) => {
  const input = { restPlannedSec: 90, currentExerciseSets: [set({ durationActual: 30 })] };
  expect(verdict({ restActual, durationActual }, input).explanation).toMatchObject({ restStatus, tempoStatus });
});

// Both near rows lose five times their relative difference: 3.125 % leaves 0.84375, and 10 %
// leaves 0.5.
test.each([
  [undefined, undefined, 'bodyweight', 1],
  [80, undefined, 'different', 0],
  [0, 0, 'different', 0],
  [82.5, 80, 'nearHigher', 0.84375],
  [72, 80, 'nearLower', 0.5],
  [2.4, 2, 'different', 0],
])('%s kg after %s kg', (current, earlier, weightClass, trust) => {
  expect([weightClassOf(current, earlier), historyTrustOf(current, earlier)]).toEqual([weightClass, trust]);
});
