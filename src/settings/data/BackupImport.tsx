import { type ReactNode, useRef, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import type { ParsedBackup } from '@/persistence/local/backupFile';
import { useAppActions, useGetAppState } from '@/state/store/storeHooks';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { FileChooser } from '@/ui/forms/FileChooser';
import { useToast } from '@/ui/notices/ToastProvider';
import { backupPart } from './backupPart';
import { useBackupExport } from './useBackupExport';
import '@/ui/forms/FormField.css';
import './BackupImport.css';

const REPLACED = 'Текущие данные будут полностью заменены содержимым файла. Это действие нельзя отменить.';

const ConfirmReplaceDialog = lazySheet(async () => (await import('./ConfirmReplaceDialog')).ConfirmReplaceDialog);

/** The way from a picked file to the replaced data. The host draws the button that starts it. */
export function BackupImport({ children }: { readonly children: (pickFile: () => void) => ReactNode }) {
  const actions = useAppActions();
  const getState = useGetAppState();
  const auth = useAuthSessionRef();
  const saveBackup = useBackupExport();
  const { showToast } = useToast();
  const chooser = useRef<HTMLInputElement>(null);
  const [pending, setPending] = useState<ParsedBackup | null>(null);
  const [kept, setKept] = useState('');
  const [error, setError] = useState<string | null>(null);

  function pickFile() {
    setError(null);
    chooser.current?.click();
  }

  async function read(file: File) {
    try {
      const { parseBackupFile, withKeptRecords, KEPT_RECORDS_TEXT } = await backupPart.load();
      const backup = parseBackupFile(await file.text(), auth.current.userId);
      setKept(withKeptRecords(backup.state, getState()) === backup.state ? '' : KEPT_RECORDS_TEXT);
      setPending(backup);
      setError(null);
    } catch (failure) {
      showFailure(failure);
    }
  }

  function showFailure(failure: unknown) {
    // The browser's own complaints about a file are in English.
    const message = failure instanceof Error && !(failure instanceof DOMException) && failure.message;
    setError(message || 'Не удалось прочитать файл');
  }

  async function replace() {
    if (!pending) return;
    try {
      const { restoreBackup } = await backupPart.load();
      await restoreBackup(pending.state, actions, getState);
      showToast('Данные импортированы');
    } catch (failure) {
      showFailure(failure);
    }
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
        description={`${REPLACED} ${kept}`}
        note={pending?.losses}
        warning={pending?.warning}
        saveBackup={saveBackup}
        onConfirm={replace}
        onClose={() => setPending(null)}
      />
    </>
  );
}
