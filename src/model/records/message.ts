import type { Instant } from './values';

export const MESSAGE_AUTHORS = ['coach', 'client'] as const;
export type MessageAuthor = (typeof MESSAGE_AUTHORS)[number];

export const MESSAGE_KINDS = ['text', 'exercise'] as const;
export type MessageKind = (typeof MESSAGE_KINDS)[number];

export interface WorkoutMessage {
  readonly id: string;
  readonly sessionId: string;
  readonly clientId: string;
  readonly author: MessageAuthor;
  /** Only the coach sends an exercise card. */
  readonly kind: MessageKind;
  readonly body: string;
  readonly createdAt: Instant;
  readonly exerciseId?: string;
  readonly exercise?: ExerciseSnapshot;
  /** When the other side read it. */
  readonly readAt?: Instant;
}

/** The exercise as it was planned when its card was sent. */
export interface ExerciseSnapshot {
  readonly name: string;
  readonly sets: number | null;
  readonly reps: string | null;
  readonly weight: number | null;
  readonly restSec: number | null;
}
