import { useState } from 'react';
import { ConfirmReplaceDialog } from '@/settings/data/ConfirmReplaceDialog';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { StepPage } from '@/ui/layout/StepPage';

interface MigrationChoiceScreenProps {
  /** A choice is being carried out. */
  readonly pending: boolean;
  readonly onMigrate: () => void;
  readonly onStartFresh: () => void;
  readonly onContinueLocally: () => void;
  /** Gives false when the coach has no copy after all. */
  readonly saveBackup: () => Promise<boolean>;
}

export function MigrationChoiceScreen({ pending, saveBackup, ...choices }: MigrationChoiceScreenProps) {
  const [startingFresh, setStartingFresh] = useState(false);

  function startFresh() {
    setStartingFresh(false);
    choices.onStartFresh();
  }

  return (
    <StepPage
      icon="swap"
      title="Перенос данных в облако"
      lead="На этом устройстве есть локальные данные Kestrova (клиенты, программы, заметки), а облачный аккаунт пока пуст. Выберите, что сделать с ними."
      testId="migration-choice"
      links={
        <>
          <Button variant="link" disabled={pending} onClick={choices.onContinueLocally}>
            Продолжить работать локально (временно)
          </Button>
          <p className="small muted">
            Это сообщение появится снова при следующем входе, пока не будет выбран перенос или пустой аккаунт.
          </p>
        </>
      }
    >
      <Card variant="section">
        <Button size="lg" disabled={pending} onClick={choices.onMigrate}>
          {pending ? 'Переносим…' : 'Перенести данные в облако'}
        </Button>
        <p className="small muted">
          Все клиенты, программы, упражнения, тренировки и заметки будут скопированы в облачный аккаунт. Локальные
          данные на этом устройстве не удаляются и не изменяются.
        </p>
        <Button variant="link" disabled={pending} onClick={saveBackup}>
          Скачать резервную копию перед переносом
        </Button>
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
        saveBackup={saveBackup}
        onConfirm={startFresh}
        onClose={() => setStartingFresh(false)}
      />
    </StepPage>
  );
}
