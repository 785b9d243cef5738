/*
 * Draws the box in which a chat message is written, with an optional quoted exercise above it and
 * an error below. The text, the quote and the error belong to the caller; the only state here is
 * whether a send is running. Typing goes up through onTextChange and comes back as the text prop.
 * The button and Ctrl+Enter or Cmd+Enter share one send function, which hands onSend to useSaving.
 */
import { formatExercisePlanShort } from '@/model/chat/chatExercise';
import { CHAT_MESSAGE_MAX_LENGTH, type ChatQuote } from '@/model/chat/chatMessages';
import { IconButton } from '@/ui/controls/IconButton';
import { Textarea } from '@/ui/forms/Textarea';
import { useSaving } from '@/ui/forms/useSaving';
import { Icon } from '@/ui/icons/Icon';
import './WorkoutChatComposer.css';

/**
 * Promises that the text is kept, so whoever shows it must not empty the box after a failed send.
 */
export const CHAT_SEND_FAILED_TEXT = 'Сообщение не отправилось. Проверьте связь и нажмите ещё раз — текст сохранился.';

interface WorkoutChatComposerProps {
  readonly text: string;
  readonly onTextChange: (text: string) => void;
  /**
   * While it is set, it also replaces the caller's placeholder with one that asks about the
   * exercise.
   */
  readonly quote?: ChatQuote | null | undefined;
  readonly onClearQuote?: (() => void) | undefined;
  /** Takes the text out once it has arrived; a failure is told through `error`. */
  readonly onSend: () => Promise<void>;
  readonly placeholder: string;
  readonly error?: string | null | undefined;
}

export function WorkoutChatComposer(props: WorkoutChatComposerProps) {
  const { text, onTextChange, quote = null, onClearQuote, onSend, placeholder, error } = props;
  const { saving, save } = useSaving();
  // Spaces and line breaks alone do not count as a message. The text is trimmed for this test
  // only; the caller still holds it as typed.
  const canSend = text.trim() !== '' && !saving;
  // Checks canSend itself because the key shortcut does not pass through the button and its
  // disabled state. Without the check, Ctrl+Enter could send an empty text or start a second send
  // during the first.
  const send = () => canSend && save(onSend);

  // Null without a quote. If the plan text is empty, the name stands alone, without the dot after
  // it.
  const quotedPlan = quote && formatExercisePlanShort(quote.exercise);
  return (
    <div className="wc-composer" data-testid="wc-composer">
      {quote && (
        <div className="wc-composer__quote" data-testid="wc-composer-quote">
          <Icon name="exercises" size={18} />
          <span className="grow truncate">
            <b>{quote.exercise.name}</b>
            {quotedPlan && ` · ${quotedPlan}`}
          </span>
          <IconButton
            aria-label="Убрать упражнение из сообщения"
            data-testid="wc-composer-quote-clear"
            onClick={() => onClearQuote?.()}
          >
            <Icon name="close" size={18} />
          </IconButton>
        </div>
      )}
      <div className="wc-composer__line">
        <Textarea
          rows={2}
          maxLength={CHAT_MESSAGE_MAX_LENGTH}
          value={text}
          placeholder={quote ? 'Вопрос про это упражнение…' : placeholder}
          aria-label="Сообщение"
          data-testid="wc-composer-input"
          onChange={({ target }) => onTextChange(target.value)}
          onKeyDown={({ key, ctrlKey, metaKey }) => key === 'Enter' && (ctrlKey || metaKey) && send()}
        />
        <IconButton
          className="wc-composer__send"
          aria-label="Отправить"
          disabled={!canSend}
          data-testid="wc-composer-send"
          // The box keeps the focus, so the keyboard stays up for the next message.
          onMouseDown={(event) => event.preventDefault()}
          onClick={send}
        >
          <Icon name="arrowUp" size={22} />
        </IconButton>
      </div>
      <ChatSendError error={error} />
    </div>
  );
}

/**
 * Exported because the coach's card form shows its failures in the same way without using the
 * composer. As an alert, the text is announced by screen readers when it appears.
 */
export function ChatSendError({ error }: Pick<WorkoutChatComposerProps, 'error'>) {
  if (!error) return null;
  return (
    <p className="error-text" role="alert" data-testid="wc-composer-error">
      {error}
    </p>
  );
}
