/*
 * Builds plans from defaults, program entries or done sets, and sums a plan up in the short fields
 * of an entry. Except for the cardio defaults and plans taken over as they are, sets pass through
 * `planOfSets`, which drops invalid ones.
 */
import { defined } from '@/core/fields';
import type { ProgramExercise } from '@/model/records/program';
import type { PlannedSet, SetPlan } from '@/model/records/setPlan';
import { parseDurationReps } from './cardio';
import { planOfSets } from './normalizePlan';
import { repsToPlan } from './repRange';

export const DEFAULT_REPS = 10;
const DEFAULT_SET_COUNT = 3;
const DEFAULT_REST_SEC = 60;

type PlanSummary = Pick<ProgramExercise, 'sets' | 'reps' | 'weight'>;

export function defaultExercisePlan(isCardio: boolean): SetPlan {
  return isCardio ? { sets: [{ reps: 0, cardio: {} }] } : planOfEqualSets(DEFAULT_SET_COUNT, { reps: DEFAULT_REPS });
}

export function newProgramEntry(id: string, exerciseId: string, isCardio: boolean): ProgramExercise {
  const plan = defaultExercisePlan(isCardio);
  return { id, exerciseId, ...planSummary(plan), plan, restSec: DEFAULT_REST_SEC, note: '' };
}

/**
 * The weight is that of the first set alone, even when later sets differ.
 */
export function planSummary({ sets }: SetPlan): PlanSummary {
  return defined({ sets: sets.length, reps: repsSpanText(sets, '-'), weight: sets[0]?.weight });
}

/** The repetitions that all sets share, else the fewest and the most; «0» without sets. */
export function repsSpanText(sets: readonly PlannedSet[], dash: string): string {
  if (sets.length === 0) return '0';
  const reps = sets.map((set) => set.reps);
  const fewest = Math.min(...reps);
  const most = Math.max(...reps);
  return fewest === most ? `${most}` : `${fewest}${dash}${most}`;
}

export function hasPlannedSets<T extends { readonly plan?: SetPlan }>(holder: T): holder is T & { plan: SetPlan } {
  return holder.plan !== undefined && holder.plan.sets.length > 0;
}

/** Plans again what was done. */
export function planFromWorkoutSets(sets: readonly PlannedSet[], isCardio: boolean): SetPlan {
  // A cardio plan keeps just the metrics: weight is left behind, and sets without cardio are
  // passed over. If none remains, the default plan steps in.
  const plan = isCardio
    ? { sets: sets.flatMap(({ cardio }) => (cardio ? { reps: 0, cardio } : [])) }
    : planOfSets(sets);
  return plan.sets.length > 0 ? plan : defaultExercisePlan(isCardio);
}

export function planFromProgramEntry(entry: ProgramExercise): SetPlan {
  // A plan without sets counts as no plan, and the entry's short fields are read instead.
  if (hasPlannedSets(entry)) return entry.plan;
  const reps = repsToPlan(entry.reps) ?? DEFAULT_REPS;
  // «45 сек» is no range, so the repetitions start as 10; the cardio value then makes normalizing
  // set them to 0.
  return planOfEqualSets(entry.sets, defined({ reps, weight: entry.weight, cardio: parseDurationReps(entry.reps) }));
}

/** At least one set, unless the set is not valid. */
export function planOfEqualSets(count: number, set: PlannedSet): SetPlan {
  // A count of 0 still gives one set.
  return planOfSets(Array.from({ length: Math.max(1, count) }, () => set));
}
