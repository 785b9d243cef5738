/*
 * Holds the state of the conversation with the assistant and runs one question at a time. A
 * question goes out together with all earlier turns, and the chat is replaced only when an answer
 * arrives, so questions and answers stay in pairs. A question the assistant couldn't answer is
 * also reported through sendFeedback in the background.
 */
import { useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { ASSISTANT_FAILED, type AssistantTurn, askAssistant, QUESTION_MAX_LENGTH } from './askAssistant';
import { buildLabel } from './buildLabel';
import type { HelpRole } from './helpRequest';
import { sendFeedback } from './sendFeedback';

export type Assistant = ReturnType<typeof useAssistant>;

export function useAssistant(role: HelpRole) {
  const session = useAuthSessionRef();
  const [chat, setChat] = useState<readonly AssistantTurn[]>([]);
  const [question, setQuestion] = useState('');
  const [asking, setAsking] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const content = question.trim();
  const tooLong = content.length > QUESTION_MAX_LENGTH;
  const canAsk = content !== '' && !tooLong && !asking;

  async function ask(): Promise<void> {
    // Repeats the button's condition, so a call from elsewhere can't send an empty, overlong or
    // second question.
    if (!canAsk) return;
    // These turns stay local until the answer is in. After a failure the chat is unchanged and the
    // question remains in its field, ready to be asked again.
    const turns: readonly AssistantTurn[] = [...chat, { role: 'user', content }];
    setAsking(true);
    setError(null);
    try {
      const { answer, unknown } = await askAssistant(role, turns, session.current.accessToken);
      setChat([...turns, { role: 'assistant', content: answer }]);
      // Unless the next question is being typed already.
      setQuestion((typed) => (typed === question ? '' : typed));
      // Not awaited: the answer is already shown, and the report must not keep the button locked.
      if (unknown) reportUnanswered();
    } catch (failure) {
      setError(failure instanceof Error ? failure.message : ASSISTANT_FAILED);
    }
    // Reached after success and failure alike, because the catch above doesn't rethrow.
    setAsking(false);
  }

  // Uses the content of the render in which the question was asked, so typing since then doesn't
  // change the report. The token is read from the ref again and may be newer than the one used for
  // asking.
  function reportUnanswered(): void {
    const report = { message: `[Помощник не ответил]\nВопрос: ${content}`, role, build: buildLabel() };
    sendFeedback(report, session.current.accessToken).catch(() => {
      // The report is ours, not the user's: he has nothing to do about its loss.
    });
  }

  const clearChat = () => setChat([]);
  const clearError = () => setError(null);
  return { chat, question, setQuestion, tooLong, canAsk, asking, error, ask, clearChat, clearError };
}
