import type { DropSet } from '@/model/records/setPlan';
import type { Effort, WorkoutSet } from '@/model/records/workout';
import { roundWeight } from '@/model/workouts/sets/planEdits';
import type { NextSetDecisionType } from './nextSet';

export const WEIGHT_STEP_KG = 2.5;

const STEP_AFTER: Readonly<Record<Effort, number>> = { 1: WEIGHT_STEP_KG, 2: 0, 3: -WEIGHT_STEP_KG };

/** A step up after an easy set, a step down after one at the limit, and never a step against the verdict. */
export function suggestNextSetByEffort(
  { weight, effort, ...set }: Pick<WorkoutSet, 'reps' | 'weight' | 'effort'>,
  verdict: NextSetDecisionType | null,
  reps = set.reps,
): DropSet {
  if (weight === undefined) return { reps };
  const step = STEP_AFTER[effort];
  const isAgainst = (verdict === 'reduceWeight' && step > 0) || (verdict === 'increaseWeight' && step < 0);
  return { reps, weight: isAgainst ? weight : Math.max(0, roundWeight(weight + step)) };
}
