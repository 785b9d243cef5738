/** Reading the rows that the journal keeps. They may come from any version: whatever is missing or odd is null. */
import { formatDateRu } from '@/core/dates/dateTexts';
import { sameValue } from '@/core/fields';
import { isFiniteNumber, isKeyOf, isText } from '@/core/narrow';
import type { ChangeLogEntry } from '@/model/records/changeLog';

export type Change = Pick<ChangeLogEntry, 'op' | 'before' | 'after'>;
export type JournalRow = Change['before'];
type Words = Readonly<Record<string, string>>;

/** A part of a text, or the false or empty result of the test that left it out. */
type Part = string | false | null | undefined;

export function textOf(row: JournalRow, column: string): string | null {
  const value = row?.[column];
  return (isText(value) && value) || null;
}

export function numberOf(row: JournalRow, column: string): number | null {
  const value = row?.[column];
  const number = isText(value) && value.trim() ? Number(value) : value;
  return isFiniteNumber(number) ? number : null;
}

export function changed({ before, after }: Change, ...columns: readonly string[]): boolean {
  return columns.some((column) => !sameValue(before?.[column] ?? null, after?.[column] ?? null));
}

/** «old → new» */
export function transition({ before, after }: Change, read: (row: JournalRow) => string | null): string {
  return `${read(before) ?? '?'} → ${read(after) ?? '?'}`;
}

/** A value without a word of its own is shown as it is. */
export function wordFor(words: Words, value: string | null): string | null {
  return isKeyOf(words, value) ? (words[value] ?? value) : value;
}

export function newStatus(change: Change, words: Words): Part {
  return changed(change, 'status') && (wordFor(words, textOf(change.after, 'status')) ?? 'изменён статус');
}

export function joinParts(separator: string, ...parts: readonly Part[]): string {
  return parts.filter(Boolean).join(separator);
}

/** «5 мар» of a date or of anything that begins with one. */
export function formatJournalDay(value: string | null): string | null {
  const date = value?.match(/^\d{4}-\d{2}-\d{2}/)?.[0];
  const day = date && formatDateRu(date, 'short');
  return day && day !== date ? day : null;
}

/** «5 мар, 10:00» */
export function formatJournalWhen(date: string | null, time: string | null): string | null {
  const day = formatJournalDay(date);
  return day && joinParts(', ', day, time?.slice(0, 5));
}
