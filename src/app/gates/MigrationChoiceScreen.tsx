import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { StepPage } from '@/ui/layout/StepPage';

interface MigrationChoiceScreenProps {
  /** A choice is being carried out. */
  readonly pending: boolean;
  readonly onMigrate: () => void;
  readonly onStartFresh: () => void;
  readonly onContinueLocally: () => void;
  readonly onDownloadBackup: () => void;
}

export function MigrationChoiceScreen({ pending, ...choices }: MigrationChoiceScreenProps) {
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
        <Button variant="link" disabled={pending} onClick={choices.onDownloadBackup}>
          Скачать резервную копию перед переносом
        </Button>
      </Card>
      <Card variant="section">
        <Button variant="ghost" disabled={pending} onClick={choices.onStartFresh}>
          Начать с пустого аккаунта
        </Button>
        <p className="small muted">
          Облачный аккаунт останется пустым. Локальные данные не удаляются и при необходимости их можно будет перенести
          позже.
        </p>
      </Card>
    </StepPage>
  );
}
