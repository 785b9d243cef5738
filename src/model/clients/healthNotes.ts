import { formatDateRu } from '@/core/dates/dateTexts';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { patched } from '@/core/fields';
import type { Client } from '@/model/records/client';
import type { Instant } from '@/model/records/values';

export const HEALTH_NOTES_MAX_LENGTH = 2000;

export function normalizeHealthNotes(text: string): string | null {
  return text.trim() || null;
}

export function withHealthNotes(client: Client, notes: string | null): Client {
  return patched(client, { healthNotes: notes ?? undefined });
}

export function withoutHealthNotesChangeMark(client: Client): Client {
  return patched(client, { healthNotesClientChangedAt: undefined });
}

/** The client writes these notes too, so a form that was opened earlier must not put its old copy back. */
export function keepHealthNotesOf(stored: Client, edited: Client): Client {
  const { healthNotes, healthNotesClientChangedAt } = stored;
  return patched(edited, { healthNotes, healthNotesClientChangedAt });
}

export function formatHealthChangeDate(changedAt: Instant): string {
  return formatDateRu(toLocalDateFromIso(changedAt), 'day');
}
