/*
 * Edits plans and the numbers in them without changing what was passed in: each edit of a plan
 * returns a new one, or the same object when the new values are not valid. Weights are rounded to
 * two decimals, and one that is not above 0 becomes undefined.
 */
import { roundTo } from '@/core/arithmetic';
import { defined } from '@/core/fields';
import type { DropSet, PlannedSet, SetPlan } from '@/model/records/setPlan';
import { normalizePlannedSet, positiveWeight } from './normalizePlan';
import { DEFAULT_REPS } from './setPlans';

const DROP_SHARE = 0.75;

export function appendPlanSet({ sets }: SetPlan): SetPlan {
  // Copies the last set, weight and drops included; an empty plan starts with the default
  // repetitions.
  return { sets: [...sets, { ...(sets.at(-1) ?? { reps: DEFAULT_REPS }) }] };
}

export function removePlanSet({ sets }: SetPlan, index: number): SetPlan {
  return { sets: sets.filter((_, position) => position !== index) };
}

export function updatePlanSet(plan: SetPlan, index: number, values: PlannedSet, applyToFollowing = false): SetPlan {
  const next = normalizePlannedSet(values);
  if (!next) return plan;
  const isReplaced = (position: number) => position === index || (applyToFollowing && position > index);
  return { sets: plan.sets.map((set, position) => (isReplaced(position) ? next : set)) };
}

/** A quarter lighter, and at least a kilogram. */
export function suggestDropSet({ reps, weight = 0 }: DropSet): DropSet {
  // The smaller of both steps wins: 20 kg gives min(15, 19) = 15, 2 kg gives min(2, 1) = 1, and 1
  // kg gives 0, which leaves no weight.
  return defined({ reps, weight: positiveWeight(Math.min(Math.round(weight * DROP_SHARE), roundWeight(weight - 1))) });
}

/** Stepping down to 0 takes the weight away. */
export function stepWeight(weight: number | null | undefined, step: number): number | undefined {
  return positiveWeight(roundWeight((weight ?? 0) + step));
}

export function stepReps(reps: number, step: number): number {
  return Math.max(1, Math.round(reps + step));
}

export function roundWeight(kilograms: number): number {
  return roundTo(kilograms, 2);
}
