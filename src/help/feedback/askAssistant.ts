/*
 * Sends the whole conversation to the assistant's endpoint and turns each outcome of postToHelpApi
 * into either an answer or an Error whose text can be shown as it is.
 */
import { isText, textOrNull } from '@/core/narrow';
import { type HelpCallOptions, type HelpRole, NO_CONNECTION, postToHelpApi, SIGN_IN_REQUIRED } from './helpRequest';

export const QUESTION_MAX_LENGTH = 500;
export const ASSISTANT_FAILED = 'Помощник не ответил. Попробуйте ещё раз';
const TIMEOUT_MS = 20_000;

export interface AssistantTurn {
  readonly role: 'user' | 'assistant';
  readonly content: string;
}

interface AssistantAnswer {
  readonly answer: string;
  /** The assistant had no answer, and its text only says so. */
  readonly unknown: boolean;
}

/** A failure's message is meant for the person. */
export async function askAssistant(
  role: HelpRole,
  messages: readonly AssistantTurn[],
  accessToken: string | null | undefined,
  options: HelpCallOptions = {},
): Promise<AssistantAnswer> {
  if (!accessToken) throw new Error(SIGN_IN_REQUIRED);
  const body = { role, messages };
  // The options are spread first, so a caller can replace the base URL or fetch but not the path,
  // token, body or time limit.
  const outcome = await postToHelpApi({ ...options, path: '/api/assistant', accessToken, body, timeoutMs: TIMEOUT_MS });
  switch (outcome.kind) {
    case 'accepted': {
      const { answer, unknown } = await outcome.readAnswer();
      // A successful status isn't enough: an unreadable body arrives as empty fields, and a number
      // such as 7 is no answer either.
      if (!isText(answer)) throw new Error(ASSISTANT_FAILED);
      // Only a literal true counts as unknown; a missing or odd value leaves an ordinary answer.
      return { answer, unknown: unknown === true };
    }
    case 'timeout':
      throw new Error('Помощник не ответил вовремя. Попробуйте ещё раз');
    case 'unreachable':
      throw new Error(NO_CONNECTION);
    case 'refused':
      throw new Error(textOrNull(outcome.error['message']) || ASSISTANT_FAILED);
  }
}
