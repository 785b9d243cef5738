/*
 * Turns the server's JSON text for a notebook page into typed data of bounded size.
 * parseNotebookAnswer throws when the body is no JSON or has no `workouts` list; below that level,
 * entries that are not records are dropped and fields that are not text become empty. The `sets`
 * text of an exercise goes through parseNotebookNotation, so the result holds both the notation as
 * written and the sets read from it. Dates are resolved against the `now` that the caller passes
 * in.
 */
import { isValidLocalDate, toLocalDateString } from '@/core/dates/localDate';
import { defined } from '@/core/fields';
import { isRecord, isText, listOf } from '@/core/narrow';
import { textHead } from '@/core/text/cutText';
import type { LocalDate } from '@/model/records/values';
import { type ParsedNotation, parseNotebookNotation } from './notebookNotation';

export interface NotebookExercise extends ParsedNotation {
  /** As written, often short. */
  readonly name: string;
  readonly full?: string;
  /** The name of the coach's exercise that the server takes it for. */
  readonly match?: string;
  readonly notation: string;
}

export interface NotebookWorkout {
  /**
   * Null when `rawDate` is no calendar date; `rawDate` then still shows what was written.
   */
  readonly date: LocalDate | null;
  readonly rawDate: string;
  readonly title: string;
  readonly solo: boolean;
  readonly exercises: readonly NotebookExercise[];
}

export interface NotebookPage {
  readonly client: string | null;
  readonly workouts: readonly NotebookWorkout[];
}

const MOST_WORKOUTS = 40;
const MOST_EXERCISES = 30;
const LONGEST_TEXT = 200;

/** What the server read off a page. A failure's message is meant for the coach. */
export function parseNotebookAnswer(body: string, now: Date): NotebookPage {
  const answer = readJson(body);
  if (!isRecord(answer) || !Array.isArray(answer['workouts'])) throw new Error('неожиданный ответ сервера');
  // The limit counts raw entries, because the cut comes before the filter: an entry that is no
  // record still uses up one of the 40 places.
  const workouts = listOf(answer['workouts'])
    .slice(0, MOST_WORKOUTS)
    .filter(isRecord)
    .map(({ date, title, solo, exercises }) => ({
      date: parseNotebookDate(clipped(date), now),
      rawDate: clipped(date),
      title: clipped(title),
      solo: solo === true,
      exercises: listOf(exercises).slice(0, MOST_EXERCISES).filter(isRecord).flatMap(readExercise),
    }));
  return { client: clipped(answer['client']) || null, workouts };
}

/** "12.03", "12/3/25" or "12.03.2025". Without a year it is the latest such date that is not in the future. */
export function parseNotebookDate(text: string, now: Date): LocalDate | null {
  const [, day, month, year] = text.trim().match(/^(\d{1,2})[./,](\d{1,2})(?:[./,](\d{4}|\d{2}))?\.?$/) ?? [];
  if (!day || !month) return null;
  const inYear = (whole: number | string) => `${whole}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`;
  // Zero-padded year-month-day texts sort like dates. On 2026-12-19, "25.12" gives "2026-12-25",
  // which is greater, so the year becomes 2025; "19.12" is equal and stays in 2026.
  const latestYear = now.getFullYear() - (inYear(now.getFullYear()) > toLocalDateString(now) ? 1 : 0);
  const date = inYear(year?.padStart(4, '20') ?? latestYear);
  return isValidLocalDate(date) ? date : null;
}

function readExercise(fields: Record<string, unknown>): NotebookExercise[] {
  const name = clipped(fields['name']);
  const full = clipped(fields['full']);
  const notation = clipped(fields['sets']);
  // The empty list makes flatMap drop the exercise. A `full` or `match` alone does not keep it.
  if (!name && !notation) return [];
  const names = defined({
    name,
    full: (full !== name && full) || undefined,
    match: clipped(fields['match']) || undefined,
  });
  return [{ ...names, notation, ...parseNotebookNotation(notation) }];
}

function readJson(body: string): unknown {
  try {
    return JSON.parse(body);
  } catch (cause) {
    throw new Error('распознавание прервалось — попробуйте ещё раз', { cause });
  }
}

function clipped(value: unknown): string {
  // Trimming comes first, so that blanks at the start do not use up the length.
  return isText(value) ? textHead(value.trim(), LONGEST_TEXT) : '';
}
