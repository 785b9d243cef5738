/*
 * Holds the rules for a client's health notes: their length limit, how empty text is stored, and
 * the error that carries the other side's newer text.
 */
import { formatDateRu } from '@/core/dates/dateTexts';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { patched } from '@/core/fields';
import type { Client } from '@/model/records/client';
import type { Instant } from '@/model/records/values';

export const HEALTH_NOTES_MAX_LENGTH = 2000;

/** The client and his coach write one text, and the other has changed it since this one was opened. */
export class HealthNotesChangedError extends Error {
  override readonly name = 'HealthNotesChangedError';
  /**
   * The text as it stands now, so that whoever catches the error can show it beside the unsaved
   * one.
   */
  readonly current: string;

  constructor(current: string) {
    super('The notes have been changed meanwhile');
    this.current = current;
  }
}

/**
 * Text of nothing but spaces becomes null, which `withHealthNotes` then turns into undefined on
 * the card. The length limit is not applied here.
 */
export function normalizeHealthNotes(text: string): string | null {
  return text.trim() || null;
}

export function withHealthNotes(client: Client, notes: string | null): Client {
  return patched(client, { healthNotes: notes ?? undefined });
}

export function withoutHealthNotesChangeMark(client: Client): Client {
  return patched(client, { healthNotesClientChangedAt: undefined });
}

export function formatHealthChangeDate(changedAt: Instant): string {
  return formatDateRu(toLocalDateFromIso(changedAt), 'day');
}
