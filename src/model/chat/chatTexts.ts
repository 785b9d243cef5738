/*
 * Builds the short Russian texts around a chat: day headings, message times, shortened quotes, the
 * preview of the latest message and the coach's name. The functions hold no state; the current
 * moment and the author labels come in as arguments. The preview takes its message from
 * sessionChatMessages and shortens it through truncateQuote.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { addDays, toLocalDateFromIso, toLocalDateString } from '@/core/dates/localDate';
import { toLocalTimeString } from '@/core/dates/timeOfDay';
import { textHead } from '@/core/text/cutText';
import { firstNameOf } from '@/model/profile/personName';
import type { MessageAuthor, WorkoutMessage } from '@/model/records/message';
import type { Instant } from '@/model/records/values';
import { type ChatSession, sessionChatMessages } from './chatMessages';

const PREVIEW_LENGTH = 60;

export function formatChatDay(instant: Instant, now: Date): string {
  const date = toLocalDateFromIso(instant);
  const today = toLocalDateString(now);
  if (date === today) return 'Сегодня';
  return date === addDays(today, -1) ? 'Вчера' : formatDayMonth(date);
}

export function formatMessageTime(instant: Instant): string {
  return toLocalTimeString(new Date(instant));
}

/** One line of at most so many characters, cut after a word unless that would lose too much of it. */
export function truncateQuote(text: string, limit: number): string {
  const line = text.trim().replace(/\s+/g, ' ');
  if (line.length <= limit) return line;
  // One place is kept back for the ellipsis, so the result stays within the limit.
  const head = textHead(line, limit - 1);
  const lastSpace = head.lastIndexOf(' ');
  // With a limit of 60, a last space at index 36 or later ends the cut; an earlier one is ignored
  // and the word is split.
  const words = lastSpace >= Math.floor(0.6 * limit) ? head.slice(0, lastSpace) : head;
  return `${words.replace(/[\s,.;:—–-]+$/, '')}…`;
}

/** «Вы: «Можно пораньше?»»; null for a chat without messages. */
export function lastChatMessagePreview(
  messages: readonly WorkoutMessage[],
  session: ChatSession,
  authorLabels: Readonly<Record<MessageAuthor, string>>,
  limit = PREVIEW_LENGTH,
): string | null {
  const last = sessionChatMessages(messages, session).at(-1);
  if (!last) return null;
  // A blank body falls back to the name of the exercise.
  const text = last.body.trim() || (last.exercise?.name ?? '');
  return `${authorLabels[last.author]}: «${truncateQuote(text, limit)}»`;
}

export function coachFirstName(name: string | null | undefined): string {
  return firstNameOf(name) || 'Тренер';
}
