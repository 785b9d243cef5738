/*
 * Lays a recognised command out as rows of label and value and waits for a yes or no. rowsOf picks
 * the rows by the command's type, and the card adds the confidence to them. It executes nothing
 * itself: both buttons just call the caller's callbacks.
 */
import { formatDecimalComma } from '@/core/text/numbers';
import { CLIENT_QUERY_LABELS, type SettledCommand, TODAY_QUERY_LABELS } from '@/model/workouts/voice/voiceCommand';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { Callout } from '@/ui/notices/Callout';
import './VoiceCommandCard.css';

/** The label, the value, and the ending of the value's test id. */
type Row = readonly [label: string, value: string | number, id: string];

interface VoiceCommandCardProps {
  /**
   * VoiceResult turns away commands that need clarification before it shows the card.
   */
  readonly command: SettledCommand;
  /** What he should know before he confirms. */
  readonly warning: string | null;
  readonly onConfirm: () => void;
  readonly onCancel: () => void;
}

/** What was understood, for the coach to confirm. */
export function VoiceCommandCard({ command, warning, onConfirm, onCancel }: VoiceCommandCardProps) {
  const creates = command.type === 'CREATE_SESSION';
  // Confidence comes as a fraction: 0.914 gives 91%. The ids double as React keys, so they must
  // not repeat within one card.
  const rows: Row[] = [...rowsOf(command), ['Уверенность', `${Math.round(command.confidence * 100)}%`, 'confidence']];
  return (
    <Card variant="section" selected data-testid="voice-command-card">
      <h2>{creates ? 'Создать тренировку?' : 'Команда распознана'}</h2>
      <dl className="voice-command">
        {rows.map(([label, value, id]) => (
          <div key={id}>
            <dt>{label}</dt>
            <dd data-testid={`voice-command-${id}`}>{value}</dd>
          </div>
        ))}
      </dl>
      {warning && (
        <Callout tone="warning" testId="voice-command-warning">
          {warning}
        </Callout>
      )}
      <div className="row">
        <Button variant="secondary" size="lg" data-testid="voice-cancel-cmd-btn" onClick={onCancel}>
          Отмена
        </Button>
        <Button size="lg" className="grow" data-testid="voice-confirm-btn" onClick={onConfirm}>
          {creates ? 'Создать' : 'Подтвердить'}
        </Button>
      </div>
    </Card>
  );
}

function rowsOf(command: SettledCommand): Row[] {
  const kind = (name: string): Row => ['Тип', name, 'type'];
  // A list of no or one row, to be spread into the others. START_SESSION can carry an empty name,
  // and then the client row is left out.
  const client: Row[] = 'clientName' in command && command.clientName ? [['Клиент', command.clientName, 'client']] : [];
  // With no default branch, the declared return type lets a strict TypeScript check catch a
  // command type without a case.
  switch (command.type) {
    case 'ADD_WORKOUT_SET':
      // Just null means the body's own weight; 0 would be shown in kilograms. Likewise ?? puts a
      // dash for missing reps and keeps 0.
      return [
        kind('Добавить подход'),
        ['Упражнение', command.exerciseName, 'exercise'],
        ['Вес', command.weightKg === null ? 'собственный вес' : `${formatDecimalComma(command.weightKg)} кг`, 'weight'],
        ['Повторения', command.reps ?? '—', 'reps'],
      ];
    case 'NAVIGATE_CLIENT':
      return [kind('Открыть клиента'), ...client];
    case 'QUERY_CLIENT':
      return [kind('Запрос о клиенте'), ...client, ['Запрос', CLIENT_QUERY_LABELS[command.queryField], 'query-field']];
    case 'QUERY_TODAY':
      return [kind('Запрос расписания'), ['Запрос', TODAY_QUERY_LABELS[command.queryField], 'today-field']];
    case 'START_SESSION':
      return [kind('Запуск тренировки'), ...client];
    case 'CONTINUE_WORKOUT':
      return [kind('Продолжить тренировку')];
    case 'END_SESSION':
      return [kind('Завершить тренировку')];
    case 'CREATE_SESSION':
      // No type row, since the card's heading already asks whether to create a workout. A missing
      // time shows as a dash and doesn't block confirming.
      return [...client, ['Дата', command.date, 'date'], ['Время', command.time ?? '—', 'time']];
  }
}
