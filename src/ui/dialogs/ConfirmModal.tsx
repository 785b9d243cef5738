/*
 * Puts a question with two answers into a `Modal`. Closing it by other means than the confirm
 * button counts as cancelling. The answers only call back: the dialog stays until its parent sets
 * `open` to false.
 */
import type { ReactNode } from 'react';
import { Button } from '@/ui/controls/Button';
import { phrase } from '@/ui/controls/Phrase';
import { Modal } from './Modal';
import { useKeptWhileClosing } from './useDialog';
import './ConfirmModal.css';

interface ConfirmModalProps {
  readonly open: boolean;
  readonly title: string;
  readonly message: string;
  readonly warning?: string | null | undefined;
  readonly confirmLabel?: string | undefined;
  readonly cancelLabel?: string | undefined;
  /**
   * Only `danger` changes anything; `neutral` looks the same as no variant.
   */
  readonly variant?: 'neutral' | 'danger' | undefined;
  /** Stands before the answers: what the user would rather do first. */
  readonly children?: ReactNode;
  readonly onConfirm: () => void;
  readonly onCancel: () => void;
}

export function ConfirmModal(props: ConfirmModalProps) {
  // The title is passed on as it comes, since `Modal` keeps it while closing.
  const { open, title, cancelLabel = 'Отмена', onConfirm, onCancel } = props;
  const danger = useKeptWhileClosing(open, props.variant) === 'danger';
  const message = useKeptWhileClosing(open, props.message);
  const warning = useKeptWhileClosing(open, props.warning);
  // The default follows the kept variant, so label and colour agree until the panel is gone. An
  // empty label is not replaced, only a missing one.
  const confirmLabel = useKeptWhileClosing(open, props.confirmLabel) ?? (danger ? 'Удалить' : 'Подтвердить');
  // A tap beside the question is no answer, so it doesn't cancel.
  return (
    <Modal open={open} title={title} onClose={onCancel} closeOnBackdrop={false}>
      <div className="confirm">
        <p className="muted">{phrase(message)}</p>
        {warning && <p className="error-text">{warning}</p>}
        {props.children}
        <div className="confirm__actions">
          <Button
            variant="ghost"
            className="confirm__cancel"
            data-testid="confirm-modal-cancel-btn"
            onClick={() => onCancel()}
          >
            {cancelLabel}
          </Button>
          <Button
            variant={danger ? 'danger' : 'ghost'}
            data-testid="confirm-modal-confirm-btn"
            onClick={() => onConfirm()}
          >
            {confirmLabel}
          </Button>
        </div>
      </div>
    </Modal>
  );
}
