/*
 * Finds the chats in which a client is waiting for the coach's answer and words them for a list.
 * Sessions are first narrowed by date, then each chat is cut to what follows the coach's last
 * message, and only chats that are still open remain. The other functions shorten a question and
 * name its session's time.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { addDays, toLocalDateString } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import type { WorkoutMessage } from '@/model/records/message';
import type { Session } from '@/model/records/session';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import type { Moment } from '@/model/sessions/sessionOrder';
import { sessionChatMessages } from './chatMessages';
import { truncateQuote } from './chatTexts';
import { CHAT_OPEN_DAYS, workoutChatMode } from './chatWindow';

const WORKOUT_QUESTION_EXCERPT_MAX = 60;

interface UnansweredQuestions {
  readonly session: Session;
  /** Of the client's messages since the coach last wrote. */
  readonly count: number;
  /**
   * The newest of the waiting messages; its time also decides the order of the list.
   */
  readonly last: WorkoutMessage;
}

/** The open chats in which the client has the last word: today's first, then the latest asked. */
export function unansweredWorkoutQuestions(
  clientId: string,
  sessions: readonly Session[],
  messages: readonly WorkoutMessage[],
  now: Date,
): UnansweredQuestions[] {
  const today = toLocalDateString(now);
  // A rough cut by calendar day that spares the reading of old chats. The exact closing time is
  // checked later, by the chat's mode.
  const oldestOpen = addDays(today, -CHAT_OPEN_DAYS);
  const isToday = ({ session }: UnansweredQuestions) => Number(session.date === today);
  return sessionsOfClient(sessions, clientId)
    .filter(({ date }) => date >= oldestOpen)
    .flatMap((session) => {
      const chat = sessionChatMessages(messages, session);
      // When the coach has never written, the index is -1 and the slice starts at 0, so the whole
      // chat waits. With client, coach, client, client it is 1, and the last two remain.
      const waiting = chat.slice(chat.findLastIndex(({ author }) => author === 'coach') + 1);
      const last = waiting.at(-1);
      // No last message means that the coach wrote last or that the chat is empty; the empty array
      // then drops the session from the result.
      return last && workoutChatMode(session, now) === 'open' ? { session, count: waiting.length, last } : [];
    })
    .sort((a, b) => isToday(b) - isToday(a) || compareText(b.last.createdAt, a.last.createdAt));
}

export function questionExcerpt({ body, exercise }: WorkoutMessage): string {
  // A card may come without words, and the exercise's name then stands for the question.
  return truncateQuote(body.trim() || (exercise?.name ?? ''), WORKOUT_QUESTION_EXCERPT_MAX);
}

/** «сегодня, 18:00», «5 марта, 18:00» */
export function formatChatSessionWhen({ date, time }: Moment, now: Date): string {
  return `${date === toLocalDateString(now) ? 'сегодня' : formatDayMonth(date)}, ${time}`;
}
