/*
 * Checks a poll before it is sent, picks the polls a client still sees and adds up the answers. A
 * poll exists as one copy for each client, and the summary groups the copies by their pollId. An
 * answer is either an index into the poll's options or a text in the client's own words, so the
 * options must keep their order once the poll is out.
 */
import { DAY_MS } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import type { ClientPoll, NewPoll } from '@/model/records/poll';
import type { Instant } from '@/model/records/values';
import { groupBy } from '@/model/slices/sliceIndex';
import { newestFirst } from './announcements';

export const POLL_QUESTION_LIMIT = 500;
export const POLL_OPTION_LIMIT = 100;
export const POLL_MIN_OPTIONS = 2;
export const POLL_MAX_OPTIONS = 5;

const UNANSWERED_SHOWN_MS = 14 * DAY_MS;
const ANSWERED_SHOWN_MS = DAY_MS;

export interface PollSummaryEntry extends NewPoll {
  readonly pollId: string;
  readonly createdAt: Instant;
  readonly total: number;
  readonly answered: number;
  readonly byOption: readonly { readonly option: string; readonly clientIds: readonly string[] }[];
  readonly own: readonly { readonly clientId: string; readonly text: string }[];
  /** The clients who have not answered. */
  readonly waiting: readonly string[];
}

/** The poll as it is sent, without the options left empty; null when it can't be sent. */
export function validatePoll(
  typedQuestion: string,
  typedOptions: readonly string[],
  allowOwn: boolean,
): NewPoll | null {
  const question = typedQuestion.trim();
  // Empty options go before anything is counted or indexed: "yes", "", "no" becomes two options,
  // and "no" is choice 1.
  const options = typedOptions.map((option) => option.trim()).filter(Boolean);
  if (question === '' || question.length > POLL_QUESTION_LIMIT) return null;
  if (options.length < POLL_MIN_OPTIONS || options.length > POLL_MAX_OPTIONS || hasEqualOptions(options)) return null;
  return options.some((option) => option.length > POLL_OPTION_LIMIT) ? null : { question, options, allowOwn };
}

/** Nobody could tell them apart, in the poll or in its results. */
export function hasEqualOptions(options: readonly string[]): boolean {
  // "Yes" and "yes " both become "yes": one text in the set against two in the list. Empty fields
  // are left out, or two of them would count as equal.
  const texts = options.map((option) => option.trim().toLowerCase()).filter(Boolean);
  return new Set(texts).size < texts.length;
}

export function pollTelegramText(question: string): string {
  return `опрос — ${question}\nОтветить можно на главной в приложении`;
}

/** The line that tells the coach of an answer. */
export function pollAnswerText(
  poll: Pick<NewPoll, 'question' | 'options'>,
  answer: { readonly choice?: number | null; readonly ownText?: string | null },
): string {
  // Compared with null, because choice 0 is the first option and falsy.
  const text = answer.choice == null ? answer.ownText : poll.options[answer.choice];
  return `📊 Ответ на опрос «${poll.question}»: «${text ?? ''}»`;
}

export function visibleClientPolls(polls: readonly ClientPoll[], now: Date): ClientPoll[] {
  return polls
    .filter(({ createdAt, answeredAt }) => {
      // Once answered, the age runs from the answer: a poll sent 13 days ago and answered today
      // stays for one more day.
      const age = now.getTime() - Date.parse(answeredAt ?? createdAt);
      return age <= (answeredAt ? ANSWERED_SHOWN_MS : UNANSWERED_SHOWN_MS);
    })
    .sort(newestFirst);
}

/** One entry for each poll, from its clients' copies; newest first. */
export function summarizePolls(copies: readonly ClientPoll[]): PollSummaryEntry[] {
  const polls = [...groupBy(copies, (copy) => copy.pollId).values()];
  return polls.flatMap((group) => (group[0] ? [summaryOf(group[0], group)] : [])).sort(newestFirst);
}

/**
 * Question and options are read from the first copy alone, so the copies of one poll must agree in
 * them.
 */
function summaryOf(first: ClientPoll, copies: readonly ClientPoll[]): PollSummaryEntry {
  const { pollId, question, options, allowOwn } = first;
  const clientsWho = (test: (copy: ClientPoll) => boolean) => copies.filter(test).map((copy) => copy.clientId);
  // Goes by the time of the answer, not by the choice, so an answer in the client's own words
  // counts as well.
  const waiting = clientsWho((copy) => !copy.answeredAt);
  return {
    pollId,
    question,
    options,
    allowOwn,
    createdAt: copies.map((copy) => copy.createdAt).sort(compareText)[0] ?? first.createdAt,
    total: copies.length,
    answered: copies.length - waiting.length,
    byOption: options.map((option, index) => ({ option, clientIds: clientsWho((copy) => copy.choice === index) })),
    own: copies.flatMap(({ clientId, ownText }) => (ownText ? [{ clientId, text: ownText }] : [])),
    waiting,
  };
}
