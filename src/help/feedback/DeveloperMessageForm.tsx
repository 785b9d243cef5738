/*
 * Draws the form for a message to the developer: the text with its counter, the attached files and
 * the buttons. Text, files, errors and the phase live in the message prop, and the components here
 * only read it and call its methods. The phase decides what is locked: during sending the text is
 * read-only and cancelling is disabled, while files can be changed only in the writing phase.
 * Problem shows both the file errors and the sending error and scrolls itself into view.
 */
import { useRef } from 'react';
import { formatFileSize } from '@/core/files/formatFileSize';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { FormField } from '@/ui/forms/FormField';
import { FormFooter } from '@/ui/forms/FormFooter';
import { Textarea } from '@/ui/forms/Textarea';
import { Icon } from '@/ui/icons/Icon';
import { Callout } from '@/ui/notices/Callout';
import { ATTACHMENT_PICKER_FILTER, MAX_ATTACHMENTS } from './attachmentLimits';
import { FEEDBACK_MAX_LENGTH, MESSAGE_TOO_LONG } from './sendFeedback';
import type { DeveloperMessage } from './useDeveloperMessage';
import './FeedbackSheet.css';

interface DeveloperMessageFormProps {
  readonly message: DeveloperMessage;
  readonly onCancel: () => void;
}

export function DeveloperMessageForm({ message, onCancel }: DeveloperMessageFormProps) {
  // The text becomes read-only rather than disabled while sending, so it keeps focus and can still
  // be selected.
  const sending = message.phase === 'sending';
  return (
    <form
      className="stack"
      noValidate
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load a page over the
        // application.
        event.preventDefault();
        // The promise is dropped because the outcome is read from message.phase and message.error
        // at the next render.
        void message.send();
      }}
    >
      <p className="small muted">
        Расскажите, что не работает или чего не хватает. Вместе с сообщением придут ваш email и версия приложения —
        чтобы можно было ответить и понять, на какой сборке это случилось.
      </p>
      <FormField label="Сообщение" required error={message.length > FEEDBACK_MAX_LENGTH ? MESSAGE_TOO_LONG : null}>
        <Textarea
          rows={6}
          fullWidth
          autoFocus
          readOnly={sending}
          value={message.text}
          placeholder="Что произошло и чего вы ожидали"
          data-testid="feedback-message"
          onChange={({ target }) => message.setText(target.value)}
        />
        <p className="feedback-counter" data-testid="feedback-counter">
          {message.length} / {FEEDBACK_MAX_LENGTH}
        </p>
      </FormField>
      <Attachments message={message} />
      {message.error && <Problem key={message.error} text={message.error} testId="feedback-error" />}
      <FormFooter>
        <Button variant="secondary" disabled={sending} onClick={onCancel}>
          Отмена
        </Button>
        <Button type="submit" disabled={!message.canSend} data-testid="feedback-submit">
          {sending ? 'Отправляю…' : 'Отправить'}
        </Button>
      </FormFooter>
    </form>
  );
}

/**
 * Lists the attached files and lets the user add or remove them. Rows are keyed by name and size,
 * which relies on no two attached files sharing both; mergeFeedbackAttachments skips a candidate
 * that would break this.
 */
function Attachments({ message }: { readonly message: DeveloperMessage }) {
  const { files, problem, phase } = message;
  // The file input is hidden, so the visible button opens the system's picker by clicking it
  // through this ref.
  const picker = useRef<HTMLInputElement>(null);
  // Anything but writing locks the list, so files can't change while earlier ones are still being
  // prepared or a message is on its way.
  const busy = phase !== 'writing';
  return (
    <div className="stack stack--tight">
      <input
        ref={picker}
        type="file"
        multiple
        hidden
        accept={ATTACHMENT_PICKER_FILTER}
        data-testid="feedback-file-input"
        onChange={({ target }) => {
          // The selection is copied into an array before the input is cleared, because clearing
          // empties the selection. Null files become an empty array.
          void message.attach([...(target.files ?? [])]);
          // Or the same file could not be picked again.
          target.value = '';
        }}
      />
      {files.length > 0 && (
        <ul className="stack stack--tight" aria-label="Прикреплённые файлы">
          {files.map((file) => (
            <li key={`${file.name}:${file.size}`} className="feedback-file row" data-testid="feedback-file">
              <span className="grow truncate">{file.name}</span>
              <span className="small muted">{formatFileSize(file.size)}</span>
              <IconButton
                aria-label={`Убрать файл «${file.name}»`}
                disabled={busy}
                data-testid="feedback-file-remove"
                onClick={() => message.detach(file)}
              >
                <Icon name="close" size={16} />
              </IconButton>
            </li>
          ))}
        </ul>
      )}
      <Button
        variant="secondary"
        disabled={busy || files.length >= MAX_ATTACHMENTS}
        data-testid="feedback-attach"
        onClick={() => picker.current?.click()}
      >
        <Icon name="plus" size={20} />
        {phase === 'preparing' ? 'Готовлю файлы…' : 'Прикрепить файлы'}
      </Button>
      <p className="feedback-hint" data-testid="feedback-files-hint">
        До {MAX_ATTACHMENTS} файлов, вместе до 4 МБ
      </p>
      {problem && <Problem key={problem} text={problem} testId="feedback-files-error" />}
    </div>
  );
}

/** Under a long list of files it would appear out of sight. */
function Problem({ text, testId }: { readonly text: string; readonly testId: string }) {
  // The ref callback is a module-level function with a stable identity, so React calls it on mount
  // and unmount and not at each render. Callers key this component by its text, so a different
  // problem mounts anew and scrolls into view again, while typing with the same problem shown
  // doesn't move the page.
  return (
    <div ref={bringIntoView}>
      <Callout tone="danger" testId={testId}>
        {text}
      </Callout>
    </div>
  );
}

/**
 * React passes null when the element is removed, hence the optional call.
 */
function bringIntoView(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'center' });
}
