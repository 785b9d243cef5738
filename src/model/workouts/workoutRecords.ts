import type { AppState } from '@/model/records/appState';

// What the rules of a workout read. The coach's document and the client's data both fit.

export type WorkoutRows = Pick<AppState, 'exerciseExecutions' | 'workoutSets'>;

export type WorkoutRecords = WorkoutRows & Pick<AppState, 'sessions'>;

/** The session from which a rule looks back at a client's history. */
export interface ClientSession {
  readonly sessionId: string;
  readonly clientId: string;
}

export interface ExerciseInSession extends ClientSession {
  readonly exerciseId: string;
  /** The program entry that the exercise stands for, when it has one. */
  readonly programExerciseId?: string | undefined;
}

/** Names by exercise id. */
export type ExerciseNames = ReadonlyMap<string, string>;

export const UNNAMED_EXERCISE = 'Упражнение';
