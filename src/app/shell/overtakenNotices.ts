import type { AppState } from '@/model/records/appState';
import { byId } from '@/model/slices/sliceIndex';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import { textField } from '@/persistence/changes/documentEdits';
import { recordsLabel } from '@/persistence/save/recordLabel';
import type { OvertakenEdit } from '@/state/dataStore';

/** Tells the coach why something is not as he has left it. The document already shows what stands. */
export function overtakenNotices(overtaken: readonly OvertakenEdit[], state: AppState): string[] {
  const records = (deleted: boolean) =>
    new Set(overtaken.flatMap((edit) => (edit.deleted === deleted ? edit.record : [])));
  const stayed = [...records(true)];
  const cards = stayed.filter((record) => !textField(record, 'clientId'));
  const cardIds = new Set(cards.map((card) => textField(card, 'id')));
  // Those of a card have stayed with it.
  const sessions = stayed.filter((record) => !cards.includes(record) && !cardIds.has(textField(record, 'clientId')));
  const notices: [string, readonly object[]][] = [
    ['Оставлена более поздняя правка с другого устройства', [...records(false)]],
    ['Карточка осталась: в ней есть новые записи', cards],
    [
      sessions.every((session) => isClientAtWork(session, state))
        ? 'Клиент уже занимается — тренировка осталась'
        : 'Тренировка осталась: в ней есть новые записи',
      sessions,
    ],
  ];
  return notices.flatMap(([text, about]) =>
    about.length > 0 ? [text, recordsLabel(about, state)].filter(Boolean).join(' · ') : [],
  );
}

function isClientAtWork(session: object, { sessions, exerciseExecutions, workoutSets }: AppState): boolean {
  const id = textField(session, 'id') ?? '';
  const rows = [...executionsOfSession(exerciseExecutions, id), ...setRowsOfSession(workoutSets, id)];
  return byId(sessions).get(id)?.status === 'planned' && rows.some(isRecordedByClient);
}
