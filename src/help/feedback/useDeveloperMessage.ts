/*
 * Holds the state of a message to the developer: its text, its attachments, the phase of the work
 * and the last error. Attaching files moves the phase from writing to preparing and back; sending
 * moves it to sending and then to sent, or back to writing after a failure. A message can be sent
 * only in the writing phase, so sending can't start while files are being prepared. The last
 * exchange of the chat is added at the moment of sending, so the field keeps just what the user
 * typed.
 */
import { useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { downscaleImage } from '@/core/images/downscaleImage';
import { textHead } from '@/core/text/cutText';
import type { AssistantTurn } from './askAssistant';
import type { AttachmentMerge } from './attachmentLimits';
import { buildLabel } from './buildLabel';
import type { HelpRole } from './helpRequest';
import { prepareFeedbackAttachments } from './prepareAttachments';
import { FEEDBACK_FAILED, FEEDBACK_MAX_LENGTH, FeedbackApiError, sendFeedback } from './sendFeedback';

export type DeveloperMessage = ReturnType<typeof useDeveloperMessage>;

const NO_ATTACHMENTS: Omit<AttachmentMerge, 'overflow'> = { files: [], problem: null };

export function useDeveloperMessage(role: HelpRole, chat: readonly AssistantTurn[]) {
  const session = useAuthSessionRef();
  const [text, setText] = useState('');
  const [{ files, problem }, setAttachments] = useState(NO_ATTACHMENTS);
  const [phase, setPhase] = useState<'writing' | 'preparing' | 'sending' | 'sent'>('writing');
  const [error, setError] = useState<string | null>(null);
  // Counted without the blanks at both ends, as the text is sent; a field of spaces alone gives 0
  // and can't be sent.
  const { length } = text.trim();
  const canSend = length > 0 && length <= FEEDBACK_MAX_LENGTH && phase === 'writing';

  async function attach(picked: readonly File[]): Promise<void> {
    if (picked.length === 0) return;
    setPhase('preparing');
    setError(null);
    setAttachments(await prepareFeedbackAttachments(files, picked, downscaleImage));
    setPhase('writing');
  }

  async function send(): Promise<void> {
    if (!canSend) return;
    setPhase('sending');
    setError(null);
    try {
      const message = withLastExchange(text.trim(), chat);
      await sendFeedback({ message, role, build: buildLabel(), files }, session.current.accessToken);
      setPhase('sent');
    } catch (failure) {
      // Only a FeedbackApiError has its own message shown; any other failure gets the general
      // text. The typed text and the files stay for another try.
      setError(failure instanceof FeedbackApiError ? failure.message : FEEDBACK_FAILED);
      setPhase('writing');
    }
  }

  return {
    text,
    setText,
    length,
    files,
    problem,
    phase,
    error,
    canSend,
    attach,
    send,
    // Compares by identity, so of two files with equal names only the one passed goes.
    detach: (file: File) => setAttachments({ files: files.filter((other) => other !== file), problem: null }),
    clearError: () => setError(null),
    reset() {
      setText('');
      setAttachments(NO_ATTACHMENTS);
      setPhase('writing');
    },
  };
}

/** The developer sees which answer did not help. When room runs out it is the quotation that is cut, not the message. */
function withLastExchange(message: string, chat: readonly AssistantTurn[]): string {
  // A chat of fewer than two turns leaves answer undefined, and the message goes without a
  // quotation.
  const [question, answer] = chat.slice(-2);
  if (!question || !answer) return message;
  const lines = [message, '', '[Помощник не помог]', `Вопрос: ${question.content}`, `Ответ: ${answer.content}`];
  return textHead(lines.join('\n'), FEEDBACK_MAX_LENGTH);
}
