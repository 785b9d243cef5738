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

export function formatHealthChangeDate(changedAt: Instant): string {
  return formatDateRu(toLocalDateFromIso(changedAt), 'day');
}
