import type { DropSet } from '@/model/records/setPlan';
import type { Effort, WorkoutSet } from '@/model/records/workout';
import { roundWeight } from '@/model/workouts/sets/planEdits';

export const WEIGHT_STEP_KG = 2.5;

const STEP_AFTER: Readonly<Record<Effort, number>> = { 1: WEIGHT_STEP_KG, 2: 0, 3: -WEIGHT_STEP_KG };

/** A step up after an easy set, a step down after one at the limit. */
export function suggestNextSetByEffort(set: Pick<WorkoutSet, 'reps' | 'weight' | 'effort'>, reps = set.reps): DropSet {
  if (set.weight === undefined) return { reps };
  return { reps, weight: Math.max(0, roundWeight(set.weight + STEP_AFTER[set.effort])) };
}
