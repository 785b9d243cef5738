import type { BodyMetricKey } from './body';
import type { Instant, Money, Month } from './values';

/** One per month. */
export interface CoachMonthGoal {
  readonly month: Month;
  readonly amount: Money;
  readonly updatedAt: Instant;
}

/** One per client and metric. */
export interface BodyCompositionGoal {
  readonly clientId: string;
  readonly metric: BodyMetricKey;
  readonly value: number;
  readonly updatedAt: Instant;
}

/** `assist` is the help of a machine in kg: less is better. */
export const EXERCISE_GOAL_METRICS = ['weight', 'reps', 'assist'] as const;
export type ExerciseGoalMetric = (typeof EXERCISE_GOAL_METRICS)[number];

/** One per client and exercise. */
export interface ExerciseGoal {
  readonly clientId: string;
  readonly exerciseId: string;
  readonly metric: ExerciseGoalMetric;
  readonly value: number;
  readonly updatedAt: Instant;
}
