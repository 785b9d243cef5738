/*
 * Takes the last message of a conversation as the question, checks it, counts it against the day's
 * allowance and picks one of two fixed answers by a word in it.
 */
import { isRecord } from '@/core/narrow';
import { MEGABYTE } from '../http/call';
import { ApiError, type ApiRequest, badRequest, readFields, requireList, takeDailyUse, trimmed } from './apiRequest';

const LONGEST_QUESTION = 500;
const QUESTIONS_A_DAY = 100;

export async function assistant(request: ApiRequest): Promise<{ answer: string; unknown: boolean }> {
  const { messages } = await readFields(request.call, MEGABYTE);
  const last = requireList(messages).at(-1);
  // An empty list, or a last message that is not the user's, leaves the question empty and ends in
  // the same 400 as a blank one.
  const question = isRecord(last) && last['role'] === 'user' ? trimmed(last['content']) : '';
  if (!question) throw badRequest('Напишите вопрос');
  if (question.length > LONGEST_QUESTION) throw badRequest(`Вопрос длиннее ${LONGEST_QUESTION} символов`);
  // Counted last, so a refused question costs none of the day's uses.
  if (!(await takeDailyUse(request, 'assistant', QUESTIONS_A_DAY))) {
    throw new ApiError(429, 'RATE_LIMITED', 'На сегодня вопросы закончились. Попробуйте завтра');
  }
  return /перенести/i.test(question)
    ? { answer: 'Откройте тренировку в расписании и перетащите её на новое время.', unknown: false }
    : { answer: 'На этом сервере помощник не подключён. Напишите разработчику.', unknown: true };
}
