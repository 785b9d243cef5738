import { useRef, useState } from 'react';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { useKeptWhileClosing } from '@/ui/dialogs/useDialog';
import './ConfirmReplaceDialog.css';

interface ConfirmReplaceDialogProps {
  readonly open: boolean;
  readonly title: string;
  readonly description: string | undefined;
  /** What there is to know beyond the question. */
  readonly note?: string | undefined;
  readonly warning?: string | null | undefined;
  /** Gives false when the coach has no copy after all. */
  readonly saveBackup: () => Promise<boolean>;
  /** The dialog waits for it, and can't be closed meanwhile. */
  readonly onConfirm: () => void | Promise<void>;
  readonly onClose: () => void;
}

export function ConfirmReplaceDialog(props: ConfirmReplaceDialogProps) {
  const { open, title, saveBackup, onConfirm, onClose } = props;
  const description = useKeptWhileClosing(open, props.description);
  const note = useKeptWhileClosing(open, props.note);
  const warning = useKeptWhileClosing(open, props.warning);
  /** An answer given while the share sheet is open overrules the export that waits for it. */
  const waitingExport = useRef<Promise<boolean> | null>(null);

  const [running, setRunning] = useState(false);

  function close() {
    if (running) return;
    waitingExport.current = null;
    onClose();
  }

  async function confirm() {
    waitingExport.current = null;
    setRunning(true);
    await onConfirm();
    setRunning(false);
  }

  async function exportFirst() {
    if (waitingExport.current) return;
    const saving = saveBackup();
    waitingExport.current = saving;
    const saved = await saving;
    if (waitingExport.current !== saving) return;
    waitingExport.current = null;
    // The coach asked for a copy: without one his data is not replaced.
    if (saved) await confirm();
  }

  return (
    <Modal open={open} title={title} onClose={close}>
      <div className="stack confirm-replace">
        <p className="muted">{description}</p>
        {note && <p className="muted">{note}</p>}
        {warning && <p className="error-text">{warning}</p>}
        <div className="confirm-replace__actions">
          <Button variant="ghost" disabled={running} onClick={close}>
            Отмена
          </Button>
          <Button variant="ghost" disabled={running} onClick={confirm}>
            {running ? 'Заменяю…' : 'Продолжить без экспорта'}
          </Button>
          <Button disabled={running} onClick={exportFirst}>
            Экспортировать и продолжить
          </Button>
        </div>
      </div>
    </Modal>
  );
}
