import type { CardioMetrics, DropSet, SetPlan } from './setPlan';
import type { Instant } from './values';

/** One exercise inside a session, as the coach planned or conducted it, or as the client recorded it. */
export interface ExerciseExecution {
  readonly id: string;
  readonly sessionId: string;
  readonly exerciseId: string;
  readonly exerciseIndex: number;
  /** Shown when the exercise no longer exists. Has no column. */
  readonly exerciseName?: string;
  readonly note?: string;
  readonly plan?: SetPlan;
  readonly programExerciseId?: string;
  readonly substitutedForExerciseId?: string;
  /** "client" when the client skipped it. */
  readonly skippedReason?: string;
  /** True: part of the running workout. False: replaced or taken out. Absent: not decided. */
  readonly activeInWorkout?: boolean;
  /** Finished before all planned sets were done. Has no column. */
  readonly completedManually?: boolean;
  readonly recordedBy?: 'client';
  readonly addedDuringWorkout?: true;
  readonly notebookName?: string;
}

/** Easy, working, at the limit. */
export const EFFORTS = [1, 2, 3] as const;
export type Effort = (typeof EFFORTS)[number];

export const TECHNIQUE_STATUSES = ['good', 'issue'] as const;
type TechniqueStatus = (typeof TECHNIQUE_STATUSES)[number];

export const SET_COMPLETION_STATUSES = ['completed', 'skipped'] as const;
type SetCompletionStatus = (typeof SET_COMPLETION_STATUSES)[number];

export interface WorkoutSet {
  readonly id: string;
  readonly sessionId: string;
  readonly exerciseId: string;
  readonly setIndex: number;
  readonly reps: number;
  readonly effort: Effort;
  readonly techniqueStatus: TechniqueStatus;
  readonly completedAt: Instant;
  readonly weight?: number;
  /** Seconds of rest after this set. */
  readonly restActual?: number;
  readonly note?: string;
  readonly completionStatus?: SetCompletionStatus;
  readonly recordedBy?: 'client';
  readonly drops?: readonly DropSet[];
  readonly cardio?: CardioMetrics;
  readonly plannedReps?: number;
  readonly plannedWeight?: number;
  /** Has no column. */
  readonly approximateTiming?: boolean;
  /** Seconds that the set took. Has no column. */
  readonly durationActual?: number;
}

/** "execution:<id>" or "entry:<program exercise id>"; several joined by "+" are a superset. */
export type OrderKey = string;

/** What one session changes in an entry of its program: one per session and entry. */
export interface SessionExerciseOverride {
  readonly sessionId: string;
  readonly programExerciseId: string;
  readonly sets?: number;
  readonly reps?: string;
  readonly restSec?: number;
  readonly note?: string;
  /** Has no column. */
  readonly weight?: number;
}

export const REMINDER_SCOPES = ['session', 'exercise'] as const;
type ReminderScope = (typeof REMINDER_SCOPES)[number];

export const REMINDER_TYPES = ['once', 'permanent'] as const;
export type ReminderType = (typeof REMINDER_TYPES)[number];

export interface TrainingReminder {
  readonly id: string;
  readonly sessionId: string;
  readonly scope: ReminderScope;
  readonly exerciseId?: string;
  /** A permanent reminder is shown again in later sessions. */
  readonly type: ReminderType;
  readonly text: string;
  readonly createdAt: Instant;
  readonly acknowledgedAt?: Instant;
}

export const DECISION_MODES = ['priority', 'history', 'fallback'] as const;
export type DecisionMode = (typeof DECISION_MODES)[number];

/** A logged next-set decision. It keeps whatever other fields it was given. */
export interface RecommendationEvent {
  readonly sessionId: string;
  readonly firedSignals: readonly string[];
  readonly decisionMode: DecisionMode;
  readonly [field: string]: unknown;
}
