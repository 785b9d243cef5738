import type { BodyCompositionAnalysis, BodyMeasurement } from './body';
import type { Client, FriendRequest } from './client';
import type { ClientWorkout } from './clientWorkout';
import type { CoachWorkout, CoachWorkoutMemory } from './coachWorkout';
import type { Contract, ContractEvent } from './contract';
import type { Exercise, ExerciseSetup } from './exercise';
import type { BodyCompositionGoal, CoachMonthGoal, ExerciseGoal } from './goal';
import type { WorkoutMessage } from './message';
import type { AttentionSnoozeEntry, Note } from './note';
import type { PackagePurchase, Payment, PaymentClaim, ProgramPurchase } from './payment';
import type { Program, ProgramAssignment } from './program';
import type { ClientPolicyOverride, Regulation } from './regulation';
import type { RewardGrant, RewardRule } from './reward';
import type { AvailabilityRule, BookingRequest, CoachEvent, CoachLeavePeriod } from './schedule';
import type { Service, ServiceVariant } from './service';
import type { Session } from './session';
import type {
  ExerciseExecution,
  OrderKey,
  RecommendationEvent,
  SessionExerciseOverride,
  TrainingReminder,
  WorkoutSet,
} from './workout';

/** The coach's document: everything that his side shows and edits. Only the reducer makes a new version of it. */
export interface AppState {
  readonly clients: readonly Client[];
  readonly exercises: readonly Exercise[];
  readonly programs: readonly Program[];
  readonly notes: readonly Note[];
  readonly sessions: readonly Session[];
  readonly exerciseExecutions: readonly ExerciseExecution[];
  readonly workoutSets: readonly WorkoutSet[];
  readonly trainingReminders: readonly TrainingReminder[];
  readonly coachWorkouts: readonly CoachWorkout[];
  readonly coachWorkoutMemory: CoachWorkoutMemory;
  readonly regulation: Regulation;
  readonly clientPolicyOverrides: readonly ClientPolicyOverride[];
  readonly services: readonly Service[];
  readonly serviceVariants: readonly ServiceVariant[];
  /** Current and past packages alike. */
  readonly activeContracts: readonly Contract[];
  readonly contractEvents: readonly ContractEvent[];
  readonly payments: readonly Payment[];
  /** By session id. */
  readonly sessionExerciseOrders: Readonly<Record<string, readonly OrderKey[]>>;
  readonly sessionExerciseOverrides: readonly SessionExerciseOverride[];
  /** The live workout. A no-show does not clear it: a reader also checks that the session is still planned. */
  readonly activeWorkoutSessionId: string | null;
  readonly coachLeavePeriods: readonly CoachLeavePeriod[];
  readonly coachMonthGoals: readonly CoachMonthGoal[];
  readonly exerciseSetups: readonly ExerciseSetup[];
  readonly coachEvents: readonly CoachEvent[];
  readonly programAssignments: readonly ProgramAssignment[];
  readonly rewardRules: readonly RewardRule[];
  readonly rewardGrants: readonly RewardGrant[];
  readonly availabilityRules: readonly AvailabilityRule[];
  readonly bookingRequests: readonly BookingRequest[];
  readonly paymentClaims: readonly PaymentClaim[];
  readonly packagePurchases: readonly PackagePurchase[];
  readonly programPurchases: readonly ProgramPurchase[];
  readonly friendRequests: readonly FriendRequest[];
  /** Only those that a backup has just brought back. All others are asked of the server by whoever shows them. */
  readonly clientOwnWorkouts: readonly ClientWorkout[];
  readonly bodyCompositionAnalyses: readonly BodyCompositionAnalysis[];
  readonly bodyCompositionGoals: readonly BodyCompositionGoal[];
  readonly exerciseGoals: readonly ExerciseGoal[];
  readonly bodyMeasurements: readonly BodyMeasurement[];
  readonly workoutMessages: readonly WorkoutMessage[];
  readonly attentionSnooze: Readonly<Record<string, AttentionSnoozeEntry>>;
  readonly recommendationEvents: readonly RecommendationEvent[];
}

/** The names of the slices that are lists. */
export type ListSlice = { [K in keyof AppState]: AppState[K] extends readonly unknown[] ? K : never }[keyof AppState];

export type RecordOf<Slice extends ListSlice> = AppState[Slice][number];
