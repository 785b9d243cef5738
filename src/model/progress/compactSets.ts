import type { PlannedSet } from '@/model/records/setPlan';
import type { WorkoutSet } from '@/model/records/workout';
import { isSetNotSkipped } from '@/model/workouts/session/sessionSets';

export const MOST_REPS_TO_ESTIMATE = 12;

/** What records need of a set. On an assisted machine the weight is the help. */
export type CompactSet = Omit<PlannedSet, 'cardio'>;

/** A set of a session or of an own workout. */
export type LoggedSet = PlannedSet & Pick<WorkoutSet, 'completionStatus'>;

/** How progress is measured: by weight, by repetitions alone, or by less and less help. */
export type ProgressKind = 'weight' | 'reps' | 'assist';

export function isCountableSet(set: LoggedSet): boolean {
  return isSetNotSkipped(set) && set.reps > 0 && !set.cardio;
}

export function compactSet({ reps, weight, drops }: PlannedSet): CompactSet {
  const set = weight === undefined ? { reps } : { reps, weight };
  return drops?.length ? { ...set, drops } : set;
}

/** Whether `a` is strictly better than `b`. */
export function compareSets(a: CompactSet, b: CompactSet, kind: ProgressKind): boolean {
  const heavierBy = (a.weight ?? 0) - (b.weight ?? 0);
  if (heavierBy === 0) return a.reps > b.reps;
  return kind === 'assist' ? heavierBy < 0 : heavierBy > 0;
}

/** The first of equal ones. */
export function bestSet(sets: readonly CompactSet[], kind: ProgressKind): CompactSet | null {
  let best: CompactSet | null = null;
  for (const set of sets) {
    // Help that was not written down is unknown, not none.
    if (kind === 'assist' && set.weight === undefined) continue;
    if (!best || compareSets(set, best, kind)) best = set;
  }
  return best;
}

/** By Epley's formula, to half a kilogram. */
export function estimateOneRepMax(sets: readonly CompactSet[]): number | null {
  let highest = 0;
  for (const { reps, weight = 0 } of sets) {
    if (reps < 1 || reps > MOST_REPS_TO_ESTIMATE) continue;
    // Multiplied before it is divided, so that an estimate just between two steps is exact and rounds up.
    highest = Math.max(highest, reps === 1 ? weight : (weight * (30 + reps)) / 30);
  }
  return highest > 0 ? Math.round(highest * 2) / 2 : null;
}

/** The line of a shown list on which the record mark belongs. */
export function findMatchingSetIndex(sets: readonly LoggedSet[], { reps, weight }: CompactSet): number {
  return sets.findIndex((set) => isSetNotSkipped(set) && !set.cardio && set.reps === reps && set.weight === weight);
}
