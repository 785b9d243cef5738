/*
 * Leads from a picked file to restored data in two steps. Reading parses the file into pending,
 * which opens the confirmation; confirming restores from that same parsed result. A failure of
 * either step ends in one error text below the host's button. The code that parses and restores is
 * loaded through backupPart when a step needs it.
 */
import { type ReactNode, useRef, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { useAppActions, useGetAppState } from '@/state/store/storeHooks';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { FileChooser } from '@/ui/forms/FileChooser';
import { useToast } from '@/ui/notices/ToastProvider';
import { backupPart } from './backupPart';
import type { ReadBackup } from './restoreBackup';
import { useBackupExport } from './useBackupExport';
import '@/ui/forms/FormField.css';
import './BackupImport.css';

const ConfirmReplaceDialog = lazySheet(async () => (await import('./ConfirmReplaceDialog')).ConfirmReplaceDialog);

/** The way from a picked file to the replaced data. The host draws the button that starts it. */
export function BackupImport({ children }: { readonly children: (pickFile: () => void) => ReactNode }) {
  const actions = useAppActions();
  const getState = useGetAppState();
  // A ref, so the account is looked up at the moment a file is read, not at the last render.
  const auth = useAuthSessionRef();
  const saveBackup = useBackupExport();
  const { showToast } = useToast();
  const chooser = useRef<HTMLInputElement>(null);
  // Anything but null opens the dialog. Until the coach confirms, the backup only waits here, and
  // closing the dialog drops it.
  const [pending, setPending] = useState<ReadBackup | null>(null);
  const [error, setError] = useState<string | null>(null);

  // The old error goes before the chooser opens, so it is gone even if no file is picked.
  function pickFile() {
    setError(null);
    chooser.current?.click();
  }

  async function read(file: File) {
    try {
      const { readBackup } = await backupPart.load();
      setPending(await readBackup(file, auth.current.userId, getState));
      setError(null);
    } catch (failure) {
      showFailure(failure);
    }
  }

  function showFailure(failure: unknown) {
    // The browser's own complaints about a file are in English.
    const message = failure instanceof Error && !(failure instanceof DOMException) && failure.message;
    // Here message is false or a string, and || also catches an empty one: a DOMException and an
    // Error with no text both give the general sentence.
    setError(message || 'Не удалось прочитать файл');
  }

  // Failures are caught here because the dialog waits for this promise and enables its buttons
  // again only once it resolves.
  async function replace() {
    if (!pending) return;
    try {
      const { restoreBackup } = await backupPart.load();
      await restoreBackup(pending, actions, getState, auth);
      showToast('Данные импортированы');
    } catch (failure) {
      showFailure(failure);
    }
    // Reached after a failure as well: the dialog closes and the error below the button comes into
    // view.
    setPending(null);
  }

  return (
    <>
      {children(pickFile)}
      <FileChooser ref={chooser} accept="application/json,.json" testId="backup-import-file" onPick={read} />
      {error && (
        <p className="form-field__error backup-import__error" role="alert" data-testid="backup-import-error">
          {error}
        </p>
      )}
      <ConfirmReplaceDialog
        open={pending !== null}
        title="Импортировать данные?"
        description={pending?.question}
        note={pending?.losses}
        warning={pending?.warning}
        saveBackup={saveBackup}
        onConfirm={replace}
        onClose={() => setPending(null)}
      />
    </>
  );
}
