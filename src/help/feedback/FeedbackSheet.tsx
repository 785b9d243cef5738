/*
 * Joins the assistant and the message form in one modal with three steps: ask, write and sent.
 * Both hooks are called here rather than in the steps, so switching between steps keeps the
 * question, the chat and the draft. The chat is also handed to the message hook.
 */
import { useState } from 'react';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { useKeptWhileClosing } from '@/ui/dialogs/useDialog';
import { Icon } from '@/ui/icons/Icon';
import { AssistantChat } from './AssistantChat';
import { DeveloperMessageForm } from './DeveloperMessageForm';
import type { HelpRole } from './helpRequest';
import { useAssistant } from './useAssistant';
import { useDeveloperMessage } from './useDeveloperMessage';
import './FeedbackSheet.css';

interface FeedbackSheetProps {
  readonly open: boolean;
  readonly onClose: () => void;
  readonly role: HelpRole;
}

/** Keep it drawn while closed: a question or a message that was not sent is there again at the next opening. */
export function FeedbackSheet({ open, onClose, role }: FeedbackSheetProps) {
  const assistant = useAssistant(role);
  const message = useDeveloperMessage(role, assistant.chat);
  const [mode, setMode] = useState<'ask' | 'write'>('ask');
  // A sent message outranks the mode, so the thanks appear without anyone calling setMode.
  const sent = message.phase === 'sent';
  const step = useKeptWhileClosing(open, sent ? 'sent' : mode);

  // The modal, the form's cancel button and the thanks all close through here. The draft and the
  // chat are dropped only after a successful send; otherwise just the errors go.
  function close() {
    if (sent) {
      message.reset();
      assistant.clearChat();
    }
    // The next opening starts with the assistant again, even if the user left from the message
    // form.
    setMode('ask');
    assistant.clearError();
    message.clearError();
    onClose();
  }

  return (
    <Modal open={open} title="Обратная связь" usage="sheet:feedback" onClose={close}>
      {step === 'ask' && <AssistantChat assistant={assistant} onWriteToDeveloper={() => setMode('write')} />}
      {step === 'write' && <DeveloperMessageForm message={message} onCancel={close} />}
      {step === 'sent' && (
        <div className="feedback-success stack stack--loose" data-testid="feedback-success">
          <span className="feedback-success__mark">
            <Icon name="check" size={32} />
          </span>
          <p role="status">Сообщение отправлено. Спасибо — мы его прочитаем.</p>
          <Button className="btn--block" autoFocus onClick={close}>
            Закрыть
          </Button>
        </div>
      )}
    </Modal>
  );
}
