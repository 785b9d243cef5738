import type { Instant, LocalDate } from './values';

export const NOTE_KINDS = ['task', 'note'] as const;
export type NoteKind = (typeof NOTE_KINDS)[number];

export interface Note {
  readonly id: string;
  readonly kind: NoteKind;
  readonly text: string;
  readonly done: boolean;
  readonly clientId: string | null;
  /** Only a task has one. */
  readonly dueDate: LocalDate | null;
  readonly createdAt: Instant;
}

/** Kept under the id of an attention item; the id of an item about a client ends with ":<client id>". */
export interface AttentionSnoozeEntry {
  readonly snoozedUntil: Instant;
  readonly updatedAt: Instant;
}
