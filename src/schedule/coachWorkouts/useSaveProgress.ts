import { useEffect, useEffectEvent } from 'react';
import { useSaveStatus } from '@/state/store/storeHooks';

interface SaveProgress {
  /** The server holds everything. */
  readonly settled: boolean;
  /** The last save failed, or there is no network to try it on. */
  readonly failed: boolean;
  /** A save is on its way: what it carries can't be taken back yet. */
  readonly running: boolean;
  retry(): void;
}

/** An own workout closes its hour to the clients, so its dialogs wait for the server. `onSettled` ends such a wait. */
export function useSaveProgress(onSettled?: (() => void) | false): SaveProgress {
  const { status, offlineAt, isSettled, retry } = useSaveStatus();
  const settled = isSettled();
  const failed = status === 'error' || offlineAt !== null;
  const isDue = settled && Boolean(onSettled);
  const tell = useEffectEvent(onSettled || (() => {}));
  useEffect(() => {
    if (isDue) tell();
  }, [isDue]);
  return { settled, failed, running: status === 'saving' && !failed, retry };
}
