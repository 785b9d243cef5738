import type { CardioMetrics } from './setPlan';
import type { Instant, LocalDate } from './values';
import type { Effort } from './workout';

/** A workout that a client composes and runs himself. It is no session and no part of the coach's document. */
export interface ClientWorkout {
  readonly id: string;
  readonly clientId: string;
  readonly date: LocalDate;
  readonly exercises: readonly ClientWorkoutExercise[];
  readonly programId?: string;
  readonly dayId?: string;
  /** Written by the server alone, like `updatedAt`. */
  readonly createdAt?: Instant;
  readonly updatedAt?: Instant;
  readonly startedAt?: Instant;
  readonly completedAt?: Instant;
}

export interface ClientWorkoutExercise {
  readonly id: string;
  readonly exerciseId: string;
  /** As it was shown when the exercise was added. */
  readonly name: string;
  readonly sets: readonly ClientWorkoutSet[];
}

export interface ClientWorkoutSet {
  /** 0 for a cardio set. */
  readonly reps: number;
  readonly weight?: number;
  readonly done: boolean;
  readonly effort?: Effort;
  readonly cardio?: CardioMetrics;
}
