/**
 * Models a plan as an array of sets, where a set may nest its own drop sets or its cardio
 * measurements; everything is readonly, so a change means building a new plan.
 */
export interface SetPlan {
  readonly sets: readonly PlannedSet[];
}

/** A cardio set has `cardio`, 0 repetitions and no drops. */
export interface PlannedSet {
  readonly reps: number;
  readonly weight?: number;
  readonly drops?: readonly DropSet[];
  readonly cardio?: CardioMetrics;
}

export interface DropSet {
  readonly reps: number;
  readonly weight?: number;
}

export interface CardioMetrics {
  readonly durationSec?: number;
  readonly level?: number;
  readonly speedKmh?: number;
  readonly inclinePct?: number;
  readonly distanceKm?: number;
  readonly calories?: number;
}
