import type { ContractEvent } from './contract';
import type { ExerciseSetup } from './exercise';
import type { ExerciseGoal } from './goal';
import type { Session } from './session';
import type { Instant } from './values';
import type {
  ExerciseExecution,
  OrderKey,
  ReminderType,
  SessionExerciseOverride,
  TrainingReminder,
  WorkoutSet,
} from './workout';

interface Action<Type extends string, Payload> {
  readonly type: Type;
  readonly payload: Payload;
}

export interface ById {
  readonly id: string;
}

/** What a change of a session does to a package is decided before it is dispatched, and travels with it. */
export interface SessionCharge {
  readonly contractDeduction?: ContractEvent;
  readonly contractReversal?: ContractEvent;
  /** For the partner's session, when this one leaves their slot and has a deduction of its own. */
  readonly partnerDeduction?: ContractEvent;
  /** The slot is charged already, so the old balance stays as it is. */
  readonly duplicateDeduction?: boolean;
}

/** A mark ends the rest before it. Both are one change, because every change copies the longest list of all. */
export interface EndedRest {
  /** The earlier set, now with the length of its rest. */
  readonly rested?: WorkoutSet;
}

/** The actions of a workout. They serve a client's session and, through the engine, the coach's own workout. */
export type WorkoutAction =
  | (Action<'SELECT_SESSION_EXERCISE', ExerciseExecution> & { readonly replaceExecutionId?: string })
  | (Action<'UPDATE_SESSION', Session> & SessionCharge)
  | Action<'ADD_EXERCISE_EXECUTION', ExerciseExecution>
  | Action<'UPDATE_EXERCISE_EXECUTION', ExerciseExecution>
  | Action<'DELETE_EXERCISE_EXECUTION', ById>
  | (Action<'ADD_WORKOUT_SET', WorkoutSet> & EndedRest)
  | Action<'UPDATE_WORKOUT_SET', WorkoutSet>
  | Action<'DELETE_WORKOUT_SET', ById>
  | Action<'REORDER_SESSION_EXERCISES', { sessionId: string; orderedKeys: readonly OrderKey[] }>
  | Action<'SESSION_REMOVE_PLANNED_EXERCISE', { sessionId: string; newOrder: readonly OrderKey[] }>
  | Action<'SET_SESSION_EXERCISE_OVERRIDE', SessionExerciseOverride>
  | Action<'CLEAR_SESSION_EXERCISE_OVERRIDE', { sessionId: string; programExerciseId: string }>
  | Action<'ADD_TRAINING_REMINDER', TrainingReminder>
  | Action<'UPDATE_TRAINING_REMINDER', { id: string; text: string; type: ReminderType }>
  | Action<'DELETE_TRAINING_REMINDER', ById>
  | Action<'ACKNOWLEDGE_TRAINING_REMINDER', { id: string; acknowledgedAt: Instant }>
  | Action<'SET_EXERCISE_SETUP', ExerciseSetup>
  | Action<'SET_EXERCISE_GOAL', ExerciseGoal>
  | Action<'REMOVE_EXERCISE_GOAL', { clientId: string; exerciseId: string }>;
