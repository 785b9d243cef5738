/*
 * Works out when the chat of a session turns read-only and words that moment for the reader. The
 * mode and the label both rest on chatClosesAt, so they agree for the same now.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { addDays, toLocalDateString } from '@/core/dates/localDate';
import { localDateTime } from '@/core/dates/timeOfDay';
import type { Session } from '@/model/records/session';

export const CHAT_OPEN_DAYS = 3;

type ChatMode = 'open' | 'read-only';

type When = Pick<Session, 'date' | 'time'>;

function sessionStartDate({ date, time }: When): Date {
  return localDateTime(date, time || '00:00');
}

/** By the calendar, so a clock change in between does not shift the hour. */
function chatClosesAt({ date, time }: When): Date {
  return sessionStartDate({ date: addDays(date, CHAT_OPEN_DAYS), time });
}

export function workoutChatMode(session: When, now: Date): ChatMode {
  // A session on 5 March at 10:00 is read-only from 8 March at 10:00 sharp.
  return now < chatClosesAt(session) ? 'open' : 'read-only';
}

export function chatLifeLabel(session: When, now: Date): string {
  const day = formatDayMonth(toLocalDateString(chatClosesAt(session)));
  return workoutChatMode(session, now) === 'open' ? `закроется ${day}` : `закрыт ${day}`;
}
