/*
 * Draws the conversation with the assistant from state that its caller owns: the log of turns, the
 * question field and two buttons. Typing goes out through setQuestion and asking through ask, and
 * the result returns as a new assistant prop, so nothing is kept here between renders. Turns is
 * mounted once the chat has a turn, inside a live region that stays in place from the first
 * render, so additions can be announced by a screen reader.
 */
import { useLayoutEffect, useRef } from 'react';
import { Button } from '@/ui/controls/Button';
import { FormField } from '@/ui/forms/FormField';
import { Textarea } from '@/ui/forms/Textarea';
import { Callout } from '@/ui/notices/Callout';
import { type AssistantTurn, QUESTION_MAX_LENGTH } from './askAssistant';
import type { Assistant } from './useAssistant';
import './FeedbackSheet.css';

interface AssistantChatProps {
  readonly assistant: Assistant;
  readonly onWriteToDeveloper: () => void;
}

export function AssistantChat({ assistant, onWriteToDeveloper }: AssistantChatProps) {
  // Two kinds of error are shown apart: a question over the limit is marked on its field while
  // typing, and a failed request fills the callout below it.
  const { chat, asking, error } = assistant;
  return (
    <div className="stack" data-testid="assistant">
      <p className="small muted">
        Спросите, как что-то сделать в приложении, — помощник ответит сразу. Вопросы без ответа мы получаем, чтобы
        дописать справку. Ошибка или идея — напишите разработчику.
      </p>
      <div className="assistant-log" aria-live="polite">
        {chat.length > 0 && <Turns chat={chat} />}
      </div>
      <FormField label="Вопрос" error={assistant.tooLong ? `Вопрос длиннее ${QUESTION_MAX_LENGTH} символов` : null}>
        <Textarea
          rows={3}
          fullWidth
          value={assistant.question}
          placeholder="Например: как перенести тренировку?"
          data-testid="assistant-question"
          onChange={({ target }) => assistant.setQuestion(target.value)}
        />
      </FormField>
      {error && (
        <Callout tone="danger" testId="assistant-error">
          {error}
        </Callout>
      )}
      <div className="stack stack--tight">
        <Button disabled={!assistant.canAsk} data-testid="assistant-ask" onClick={assistant.ask}>
          {asking ? 'Думаю…' : 'Спросить'}
        </Button>
        <Button variant="ghost" disabled={asking} data-testid="assistant-to-developer" onClick={onWriteToDeveloper}>
          {chat.length > 0 ? 'Не помогло — написать разработчику' : 'Написать разработчику'}
        </Button>
      </div>
    </div>
  );
}

function Turns({ chat }: { readonly chat: readonly AssistantTurn[] }) {
  const list = useRef<HTMLOListElement>(null);
  // A layout effect runs after the new turn is in the DOM but before the browser paints, so
  // scrollHeight already includes it and the list doesn't visibly jump. It also runs on mount,
  // which brings a returning user to the latest turn.
  useLayoutEffect(() => {
    if (chat.length > 0) list.current?.scrollTo({ top: list.current.scrollHeight });
  }, [chat]);
  // A chat only grows at its end, so a turn's place is its identity.
  const turns = chat.map((turn, place) => ({ ...turn, place }));
  return (
    <ol ref={list} className="assistant-turns" aria-label="Переписка с помощником">
      {turns.map(({ role, content, place }) => (
        <li key={place} className={`assistant-turn assistant-turn--${role}`} data-testid={`assistant-${role}`}>
          {content}
        </li>
      ))}
    </ol>
  );
}
