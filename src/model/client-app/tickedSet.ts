import { patched } from '@/core/fields';
import type { PlannedSet } from '@/model/records/setPlan';
import type { WorkoutSet } from '@/model/records/workout';
import { nextSetInitialValues } from '@/model/workouts/console/consoleRows';
import { type ClientPlanExercise, plannedSetAt } from './sessionPlan';

/**
 * What a client's tick stores: the set as it is planned. Where the plan names no weight and one was lifted in this
 * workout, the tick repeats the last set, but no drop that isn't planned. `done` is what was done of the exercise.
 */
export function tickedSet(row: ClientPlanExercise, setIndex: number, done: readonly WorkoutSet[]): PlannedSet {
  const planned = plannedSetAt(row, setIndex);
  if (planned.weight !== undefined) return planned;
  const sets = Array.from({ length: Math.max(row.sets, setIndex + 1) }, (_, place) => plannedSetAt(row, place));
  const repeated = nextSetInitialValues({ sets }, done, setIndex, true);
  if (repeated.weight === undefined) return planned;
  return planned.drops ? repeated : patched(repeated, { drops: undefined });
}
