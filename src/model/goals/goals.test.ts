/*
 * Pins down how lists of body, exercise and month goals are read, changed, merged and measured,
 * and how a failed save is worded. Each block spreads one valid goal and changes a field or two,
 * so a refusal can only come from the changed fields. The three kinds differ in what makes two
 * goals the same and in which of them wins a tie, and the cases keep those differences apart.
 * Where a list is compared with `toBe`, the identity of the array is part of the contract.
 */
import { describe, expect, it } from 'vitest';
import type { BodyCompositionGoal, ExerciseGoal } from '@/model/records/goal';
import { bodyGoalDirection, bodyGoalProgress, formatBodyGoalValue } from './bodyGoalProgress';
import {
  mergeBodyGoalsFromServer,
  normalizeBodyGoal,
  normalizeBodyGoals,
  withBodyGoal,
  withoutBodyGoal,
} from './bodyGoals';
import {
  exerciseGoalProgress,
  formatExerciseGoalValue,
  mergeExerciseGoalsFromServer,
  normalizeExerciseGoals,
  withExerciseGoal,
} from './exerciseGoals';
import { goalSaveErrorText } from './goalSaveErrorText';
import { monthGoalFor, monthGoalProgress, normalizeMonthGoals } from './monthGoals';

describe('body goals', () => {
  const fat: BodyCompositionGoal = { clientId: 'c1', metric: 'fatPercent', value: 20, updatedAt: '10:00' };
  // The same client with another metric is another key, so both goals may stand in one list.
  const weight: BodyCompositionGoal = { ...fat, metric: 'weightKg', value: 70 };

  // Values are rounded to one decimal, so 70.04 becomes 70. A fat percentage of 75 is refused, not
  // clamped, and a numeric string is not converted. The undefined comes from `?.` on a goal that
  // was refused as a whole.
  it.each([
    [{ value: 12.345 }, 12.3],
    [{ value: 70.04 }, 70],
    [{ value: 75 }, undefined],
    [{ value: '20' }, undefined],
    [{ metric: 'fatMassKg' }, undefined],
    [{ clientId: '' }, undefined],
  ])('reads %j as %s', (fields, value) => {
    expect(normalizeBodyGoal({ ...fat, ...fields })?.value).toBe(value);
  });

  it('loads the newest of a key in the place of the first, and the first on a tie', () => {
    const newer = { ...fat, value: 18, updatedAt: '11:00' };
    // `newer` (11:00) replaces `fat` (10:00) but takes its first place, ahead of `weight`. The
    // copy with 17 has the same 11:00, so it loses the tie, and null is skipped.
    expect(normalizeBodyGoals([fat, null, weight, newer, { ...newer, value: 17 }])).toEqual([newer, weight]);
  });

  it('moves a changed goal to the end', () => {
    expect(withBodyGoal([fat, weight], { ...fat, value: 15 })).toEqual([weight, { ...fat, value: 15 }]);
    expect(withoutBodyGoal([fat, weight], 'c1', 'fatPercent')).toEqual([weight]);
  });

  it('keeps the very list when nothing changes', () => {
    const goals = [fat, weight];
    // A refused value (99) and an unknown client both give back the array itself, so a caller can
    // tell by `===` that nothing changed. A merge with equal goals in another order does the same;
    // a goal absent from the server's list is dropped.
    expect(withBodyGoal(goals, { ...fat, value: 99 })).toBe(goals);
    expect(withoutBodyGoal(goals, 'c2', 'fatPercent')).toBe(goals);
    expect(mergeBodyGoalsFromServer(goals, [{ ...weight }, { ...fat }])).toBe(goals);
    expect(mergeBodyGoalsFromServer(goals, [weight])).toEqual([weight]);
  });

  // Fat always goes down and muscle up, even when the target is already passed: 25 from 20 is
  // still down, and reached with 0 remaining. Weight goes towards its target from wherever it is.
  // The remainder is rounded, as 80 - 72.3 is not exactly 7.7 in binary.
  it.each([
    ['fatPercent', 25, 20, 'down', true, 0],
    ['muscleMassKg', 30, 30, 'up', true, 0],
    ['weightKg', 80, 72.3, 'up', false, 7.7],
    ['weightKg', 70, 72.3, 'down', false, 2.3],
  ] as const)('%s to %s from %s goes %s', (key, target, current, direction, reached, remaining) => {
    expect(bodyGoalDirection(key, target, current)).toBe(direction);
    expect(bodyGoalProgress(key, target, current, direction)).toEqual({ reached, remaining });
  });

  it('writes whole values without a fraction', () => {
    // The groups of a number are joined by a no-break space, while an ordinary space stands before
    // the unit.
    expect([formatBodyGoalValue('weightKg', 70), formatBodyGoalValue('bmi', 22.5)]).toEqual(['70 кг', '22,5']);
    expect([formatExerciseGoalValue('reps', 1000), formatExerciseGoalValue('weight', 62.5)]).toEqual([
      '1\u00a0000 повт.',
      '62,5 кг',
    ]);
  });
});

describe('exercise goals', () => {
  const goal: ExerciseGoal = { clientId: 'c1', exerciseId: 'e1', metric: 'weight', value: 20, updatedAt: '' };
  const reps: ExerciseGoal = { ...goal, metric: 'reps' };

  it('holds one goal for an exercise, whatever its metric', () => {
    // Unlike a body goal, the metric is no part of the key here: the goal in reps pushes out the
    // one in weight.
    expect(withExerciseGoal([goal], reps)).toEqual([reps]);
    expect(mergeExerciseGoalsFromServer([goal], [reps])).toEqual([reps]);
  });

  it('drops unknown metrics and values out of bounds', () => {
    // Zero is a valid target only for `assist` among these cases, where it means training without
    // help; a weight of 0 is refused.
    const noHelp = { ...goal, metric: 'assist', value: 0 };
    expect(normalizeExerciseGoals([{ ...goal, metric: 'time' }, { ...goal, value: 0 }, noHelp])).toEqual([noHelp]);
  });

  // With `assist` less is better, so the best of 35, 25 and 18 is 18, and the goal of 20 is
  // reached. For weight the best is the largest, 17.3, which leaves 2.7. With no results there is
  // no progress at all, hence null and not zero.
  it.each([
    ['assist', [35, 25, 18], { best: 18, reached: true, remaining: 0 }],
    ['assist', [35, 25], { best: 25, reached: false, remaining: 5 }],
    ['weight', [17.3, 15], { best: 17.3, reached: false, remaining: 2.7 }],
    ['reps', [], null],
  ] as const)('%s of 20 with %j', (metric, achieved, progress) => {
    expect(exerciseGoalProgress({ metric, value: 20 }, achieved)).toEqual(progress);
  });
});

describe('month goals', () => {
  const march = { month: '2026-03', amount: 100000, updatedAt: '' };

  it('loads valid goals, the last on a tie', () => {
    // Each row spoils one field of `march`: an impossible month, zero, a fraction, and one more
    // than the largest amount.
    const bad = [{ month: '2026-13' }, { amount: 0 }, { amount: 1.5 }, { amount: 100000001 }].map((fields) => ({
      ...march,
      ...fields,
    }));
    // Both March goals have an empty `updatedAt`, which is a tie, and here the last one wins:
    // 100000 over 5. Body goals settle a tie the other way.
    expect(normalizeMonthGoals([{ ...march, amount: 5 }, march, ...bad])).toEqual([march]);
    expect(monthGoalFor([march], '2026-03-31')).toBe(100000);
  });

  // The percentage may pass 100 (120000 of 100000 is 120), but the shortfall stops at 0. A future
  // month and a month without a goal give no row.
  it.each([
    ['2026-03', 80000, false, [{ pct: 80, short: 20000 }]],
    ['2026-03', 120000, false, [{ pct: 120, short: 0 }]],
    ['2026-03', 0, true, []],
    ['2026-04', 500, false, []],
  ])('%s with %s received, future: %s', (month, received, future, rows) => {
    expect(monthGoalProgress([march], [{ month, received, future }])).toMatchObject(rows);
  });
});

// The last case has a status of 400, which alone would read as a server failure; the database code
// beside it decides.
it.each([
  [new TypeError('Failed to fetch'), 'нет связи с сервером'],
  [Object.assign(new Error(), { status: 500 }), 'сбой сервера (HTTP 500)'],
  [{ status: 403 }, 'сервер отклонил запись'],
  [{ status: 400, pgCode: '42501' }, 'сервер отклонил запись'],
])('tells why a goal was not saved: %j', (error, reason) => {
  expect(goalSaveErrorText(error, 'сохранена')).toContain(`Цель не сохранена: ${reason}`);
});
