import { defined } from '@/core/fields';
import { isFiniteNumber, isRecord, listOf } from '@/core/narrow';
import type { DropSet, PlannedSet, SetPlan } from '@/model/records/setPlan';
import { normalizeCardioMetrics } from './cardio';

const MAX_DROP_SETS = 5;

export function normalizeExercisePlan(value: unknown): SetPlan | undefined {
  return isRecord(value) && Array.isArray(value['sets']) ? planOfSets(value['sets']) : undefined;
}

/** The plan of those among the sets that are valid; it may be empty. */
export function planOfSets(sets: readonly unknown[]): SetPlan {
  // Every load brings a plan with each execution: the usual set takes the shortest way.
  return { sets: sets.map(normalizePlannedSet).filter((set) => set !== null) };
}

export function normalizePlannedSet(value: unknown): PlannedSet | null {
  if (!isRecord(value)) return null;
  if (isRecord(value['cardio'])) {
    const cardio = normalizeCardioMetrics(value['cardio']) ?? {};
    return defined({ reps: 0, weight: positiveWeight(value['weight']), cardio });
  }
  const load = normalizeLoad(value);
  const drops = value['drops'] ? normalizeDropSets(value['drops']) : undefined;
  return load && drops ? { ...load, drops } : load;
}

export function normalizeDropSets(value: unknown): readonly DropSet[] | undefined {
  const drops = listOf(value).flatMap((drop) => normalizeLoad(drop) ?? []);
  return drops.length > 0 ? drops.slice(0, MAX_DROP_SETS) : undefined;
}

/** No weight is stored as none, never as 0. */
export function positiveWeight(value: unknown): number | undefined {
  return isFiniteNumber(value) && value > 0 ? value : undefined;
}

function normalizeLoad(value: unknown): DropSet | null {
  if (!isRecord(value) || !isFiniteNumber(value['reps'])) return null;
  const reps = Math.round(value['reps']);
  if (reps < 1) return null;
  const weight = positiveWeight(value['weight']);
  return weight === undefined ? { reps } : { reps, weight };
}
