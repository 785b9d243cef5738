import { useRef, useState } from 'react';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { DataRow, type DataRowLook } from './DataRow';

interface ErasingRowProps extends Omit<DataRowLook, 'tone' | 'danger'> {
  readonly message: string;
  readonly warning: string;
  readonly confirmLabel: string;
  readonly runningLabel: string;
  /** The beginning of the failure's text, without a full stop. */
  readonly failureLead: string;
  readonly erase: () => Promise<void>;
}

/** A row that destroys data on the server, after a question. */
export function ErasingRow(props: ErasingRowProps) {
  const { message, warning, confirmLabel, runningLabel, failureLead, erase, ...look } = props;
  const [asking, setAsking] = useState(false);
  const [running, setRunning] = useState(false);
  const [failure, setFailure] = useState<string | null>(null);
  const started = useRef(false);

  async function run() {
    // Of two requests the slower would wipe what the coach has entered after the first.
    if (started.current) return;
    started.current = true;
    setRunning(true);
    setFailure(null);
    try {
      await erase();
      setAsking(false);
    } catch (error) {
      setFailure(failureText(failureLead, error));
    } finally {
      started.current = false;
      setRunning(false);
    }
  }

  function cancel() {
    // A request that has left can't be called back, and whatever were entered meanwhile would be erased too.
    if (started.current) return;
    setAsking(false);
    setFailure(null);
  }

  return (
    <>
      <DataRow {...look} tone="danger" danger onClick={() => setAsking(true)} />
      <ConfirmModal
        open={asking}
        title={look.title}
        message={message}
        warning={failure ?? warning}
        confirmLabel={running ? runningLabel : confirmLabel}
        variant="danger"
        onConfirm={run}
        onCancel={cancel}
      />
    </>
  );
}

function failureText(lead: string, error: unknown): string {
  // The browser reports a lost connection in English.
  if (error instanceof TypeError) return `${lead}: нет связи с сервером`;
  const message = error instanceof Error && error.message;
  return message ? `${lead}: ${message}` : `${lead}. Проверьте интернет и попробуйте ещё раз.`;
}
