import type { SetPlan } from './setPlan';
import type { Instant, Money } from './values';

export const PROGRAM_GOAL_TYPES = ['hypertrophy', 'strength', 'maintenance', 'fat_loss', 'rehab'] as const;
export type ProgramGoalType = (typeof PROGRAM_GOAL_TYPES)[number];

export interface Program {
  readonly id: string;
  readonly name: string;
  readonly goal: string;
  readonly durationWeeks: number;
  /** The client it was made for; null for a general program. */
  readonly clientId: string | null;
  /** Has no column: gone after a load from the cloud. */
  readonly goalType?: ProgramGoalType;
  readonly days: readonly ProgramDay[];
  readonly sale?: ProgramSale;
}

export interface ProgramSale {
  readonly onSale: boolean;
  readonly price: Money;
  readonly text: string;
}

export interface ProgramDay {
  readonly id: string;
  readonly name: string;
  readonly exercises: readonly ProgramExercise[];
}

export interface ProgramExercise {
  readonly id: string;
  readonly exerciseId: string;
  readonly sets: number;
  /** In words: "6-8", "12", "45 сек", "макс.". */
  readonly reps: string;
  readonly restSec: number;
  readonly weight?: number;
  readonly note: string;
  readonly plan?: SetPlan;
}

export interface ProgramAssignment {
  readonly id: string;
  readonly clientId: string;
  readonly programId: string;
  readonly assignedAt: Instant;
}
