import { useRef } from 'react';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { useKeptWhileClosing } from '@/ui/dialogs/useDialog';
import './ConfirmReplaceDialog.css';

interface ConfirmReplaceDialogProps {
  readonly open: boolean;
  readonly title: string;
  readonly description: string;
  /** What there is to know beyond the question. */
  readonly note?: string | undefined;
  readonly warning?: string | null | undefined;
  /** Gives false when the coach has no copy after all. */
  readonly saveBackup: () => Promise<boolean>;
  readonly onConfirm: () => void;
  readonly onClose: () => void;
}

export function ConfirmReplaceDialog(props: ConfirmReplaceDialogProps) {
  const { open, title, description, saveBackup, onConfirm, onClose } = props;
  const note = useKeptWhileClosing(open, props.note);
  const warning = useKeptWhileClosing(open, props.warning);
  /** An answer given while the share sheet is open overrules the export that waits for it. */
  const waitingExport = useRef<Promise<boolean> | null>(null);

  function answer(onAnswer: () => void) {
    waitingExport.current = null;
    onAnswer();
  }

  async function exportFirst() {
    if (waitingExport.current) return;
    const saving = saveBackup();
    waitingExport.current = saving;
    const saved = await saving;
    if (waitingExport.current !== saving) return;
    waitingExport.current = null;
    // The coach asked for a copy: without one his data is not replaced.
    if (saved) onConfirm();
  }

  return (
    <Modal open={open} title={title} onClose={() => answer(onClose)}>
      <div className="stack confirm-replace">
        <p className="muted">{description}</p>
        {note && <p className="muted">{note}</p>}
        {warning && <p className="error-text">{warning}</p>}
        <div className="confirm-replace__actions">
          <Button variant="ghost" onClick={() => answer(onClose)}>
            Отмена
          </Button>
          <Button variant="ghost" onClick={() => answer(onConfirm)}>
            Продолжить без экспорта
          </Button>
          <Button onClick={exportFirst}>Экспортировать и продолжить</Button>
        </div>
      </div>
    </Modal>
  );
}
