import type { Instant } from './values';

export const EXERCISE_DIFFICULTIES = ['beginner', 'intermediate', 'advanced'] as const;
export type ExerciseDifficulty = (typeof EXERCISE_DIFFICULTIES)[number];

export const EXERCISE_SOURCES = ['builtin', 'custom'] as const;
type ExerciseSource = (typeof EXERCISE_SOURCES)[number];

export interface Exercise {
  readonly id: string;
  readonly name: string;
  readonly muscleGroup: string;
  readonly equipment: string;
  readonly difficulty: ExerciseDifficulty;
  readonly description: string;
  readonly source: ExerciseSource;
  readonly isBodyweight: boolean;
  readonly videoUrl?: string;
  readonly photoPath?: string;
  readonly hidden?: true;
  readonly kind?: 'cardio';
  /** A built-in exercise whose catalogue fields the coach has edited. */
  readonly customized?: true;
}

/** How a machine is set for a client: one per client and exercise. */
export interface ExerciseSetup {
  readonly clientId: string;
  readonly exerciseId: string;
  readonly setup: string;
  readonly updatedAt: Instant;
}
