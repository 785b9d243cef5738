/*
 * Offers a coach with data on this device three ways on: copy it to the cloud, start with an empty
 * account, or keep working locally for now. The first two start a promise and give it to carryOut,
 * whose owner reports progress back through pending. The third hands over the local store
 * directly. A backup can be saved from the main card or from the dialog that confirms the empty
 * account, and both go through the same function.
 */
import { useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { createLocalDataStore } from '@/persistence/local/localDataStore';
import { backupPart } from '@/settings/data/backupPart';
import { ConfirmReplaceDialog } from '@/settings/data/ConfirmReplaceDialog';
import type { CloudDataStore, DataStore } from '@/state/dataStore';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { StepPage } from '@/ui/layout/StepPage';
import { moveToCloud, startFresh } from './migrationChoice';

/**
 * The parent owns the outcome: this screen starts the work but neither waits for it nor shows its
 * failure.
 */
interface MigrationChoiceScreenProps {
  /** A choice is being carried out. */
  readonly pending: boolean;
  readonly cloud: CloudDataStore;
  /**
   * Takes a promise already under way, with the text to show if it fails.
   */
  readonly carryOut: (choice: Promise<void>, failureText: string) => void;
  /**
   * Receives the same store object that the backup reads and the move copies from.
   */
  readonly onContinueLocally: (local: DataStore) => void;
}

export function MigrationChoiceScreen({ pending, cloud, carryOut, onContinueLocally }: MigrationChoiceScreenProps) {
  const sessionRef = useAuthSessionRef();
  const { userId } = sessionRef.current;
  // It reads the old document until he has worked locally, and from then on the document with that work in it.
  const [local] = useState(() => createLocalDataStore(createBrowserStorage(), userId));
  // Opens the confirmation only. Nothing is written until he confirms there.
  const [startingFresh, setStartingFresh] = useState(false);
  // One warning serves both the card and the dialog, so it is visible wherever the backup was
  // started.
  const [backupWarning, setBackupWarning] = useState<string | null>(null);

  // Resolves to whether the file was saved, which the dialog receives; the button on the card
  // makes no use of it.
  async function saveBackup() {
    // The export code and the local document don't depend on each other, so they load side by
    // side.
    const [{ exportWholeBackup }, state] = await Promise.all([backupPart.load(), local.load()]);
    const { saved, warning } = await exportWholeBackup({}, () => state, userId);
    // Set after each export, so a null result clears the warning of an earlier attempt.
    setBackupWarning(warning);
    return saved;
  }

  function chooseEmptyAccount() {
    // The dialog closes before the work starts, which leaves the screen beneath it, with its
    // buttons disabled by pending, in view.
    setStartingFresh(false);
    carryOut(startFresh(sessionRef, userId, cloud), 'Не удалось сохранить выбор');
  }

  return (
    <StepPage
      icon="swap"
      title="Перенос данных в облако"
      lead="На этом устройстве есть локальные данные Kestrova (клиенты, программы, заметки), а облачный аккаунт пока пуст. Выберите, что сделать с ними."
      testId="migration-choice"
      links={
        <>
          <Button variant="link" disabled={pending} onClick={() => onContinueLocally(local)}>
            Продолжить работать локально (временно)
          </Button>
          <p className="small muted">
            Это сообщение появится снова при следующем входе, пока не будет выбран перенос или пустой аккаунт.
          </p>
        </>
      }
    >
      <Card variant="section">
        <Button
          size="lg"
          disabled={pending}
          onClick={() =>
            carryOut(moveToCloud(sessionRef, userId, local, cloud), 'Не удалось перенести данные в облако')
          }
        >
          {pending ? 'Переносим…' : 'Перенести данные в облако'}
        </Button>
        <p className="small muted">
          Все клиенты, программы, упражнения, тренировки и заметки будут скопированы в облачный аккаунт. Локальные
          данные на этом устройстве не удаляются и не изменяются.
        </p>
        <Button variant="link" disabled={pending} onClick={saveBackup}>
          Скачать резервную копию перед переносом
        </Button>
        {backupWarning && <p className="error-text">{backupWarning}</p>}
      </Card>
      <Card variant="section">
        <Button variant="ghost" disabled={pending} onClick={() => setStartingFresh(true)}>
          Начать с пустого аккаунта
        </Button>
        <p className="small muted">
          Облачный аккаунт останется пустым. Локальные данные не удаляются: сохраните их в файл, и позже его можно будет
          восстановить в настройках.
        </p>
      </Card>
      <ConfirmReplaceDialog
        open={startingFresh}
        title="Начать с пустого аккаунта?"
        description="Данные с этого устройства в аккаунт не попадут. Сохраните их в файл, и позже их можно будет восстановить: в настройках, «Данные и аккаунт» → «Восстановить из копии»."
        warning={backupWarning}
        saveBackup={saveBackup}
        onConfirm={chooseEmptyAccount}
        onClose={() => setStartingFresh(false)}
      />
    </StepPage>
  );
}
