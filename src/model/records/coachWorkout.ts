/*
 * Describes the coach's own workout and what is remembered between such workouts. The document
 * keeps a client session's executions, sets, order and overrides in slices of their own; here they
 * are nested in the workout, so replacing the workout replaces them too.
 */
import type { ExerciseSetup } from './exercise';
import type { ExerciseGoal } from './goal';
import type { Session } from './session';
import type { Instant } from './values';
import type { ExerciseExecution, OrderKey, SessionExerciseOverride, TrainingReminder, WorkoutSet } from './workout';

export const COACH_WORKOUT_STATUSES = ['planned', 'done', 'cancelled'] as const;
type CoachWorkoutStatus = (typeof COACH_WORKOUT_STATUSES)[number];

/** The coach's own workout: a session without a client or a package, which carries its exercises and sets itself. */
export interface CoachWorkout extends Omit<Session, 'clientId' | 'contractId' | 'fromPastCoach' | 'fromNotebook'> {
  readonly status: CoachWorkoutStatus;
  readonly startedAt?: Instant;
  readonly completedAt?: Instant;
  readonly executions: readonly ExerciseExecution[];
  readonly sets: readonly WorkoutSet[];
  readonly exerciseOrder: readonly OrderKey[];
  readonly overrides: readonly SessionExerciseOverride[];
}

/**
 * The document holds a single memory, for the coach himself, so setups and goals need no
 * `clientId`.
 */
export interface CoachWorkoutMemory {
  readonly setups: readonly Omit<ExerciseSetup, 'clientId'>[];
  readonly reminders: readonly TrainingReminder[];
  readonly goals: readonly Omit<ExerciseGoal, 'clientId'>[];
}
