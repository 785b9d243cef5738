import { findContract } from '@/model/money/contracts/contractIndex';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { overlapWarning } from '@/model/schedule/overlaps/overlapWarning';
import { byId } from '@/model/slices/sliceIndex';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import { textField } from '@/persistence/changes/documentEdits';
import { recordsLabel } from '@/persistence/save/recordLabel';
import type { OvertakenEdit } from '@/state/dataStore';

/** Tells the coach why something is not as he has left it. The document already shows what stands. */
export function overtakenNotices(overtaken: readonly OvertakenEdit[], state: AppState): string[] {
  const records = (deleted: boolean) =>
    new Set(overtaken.flatMap((edit) => (edit.deleted === deleted && !edit.late ? edit.record : [])));
  // A day comes as its row, with the id of its program beside it.
  const isOfProgram = (record: object) => 'days' in record || 'row' in record;
  const isExercise = (record: object) => 'muscleGroup' in record;
  const all = [...records(true)];
  const stayed = all.filter((record) => !isOfProgram(record) && !isExercise(record));
  const cards = stayed.filter((record) => !textField(record, 'clientId'));
  const cardIds = new Set(cards.map((card) => textField(card, 'id')));
  // Those of a card have stayed with it.
  const sessions = stayed.filter((record) => !cards.includes(record) && !cardIds.has(textField(record, 'clientId')));
  const notices: [string, readonly object[]][] = [
    [
      'Оставлена более поздняя правка с другого устройства',
      [...records(false)].filter((record) => !isPackageAsLeft(record, state)),
    ],
    ['Не удалено: программа нужна клиенту', all.filter(isOfProgram)],
    ['Упражнение скрыто, а не удалено: оно используется', all.filter(isExercise)],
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

/** The merged log of a package may have found his edit right after all. */
function isPackageAsLeft(record: object, { activeContracts }: AppState): boolean {
  const contract = findContract(activeContracts, textField(record, 'id'));
  const fields = ['status', 'expiryDate', 'completionReason', 'pairClientId', 'priceSnapshot'] as const;
  return contract !== undefined && fields.every((field) => Reflect.get(record, field) === contract[field]);
}

export interface DoubleBooking {
  readonly text: string;
  readonly first: Session;
}

/** Whom the coach has booked without a network into an hour that another device has given away. */
export function doubleBooking(
  overtaken: readonly OvertakenEdit[],
  state: AppState,
  today: LocalDate,
): DoubleBooking | null {
  const ids = new Set(overtaken.flatMap(({ record, late }) => (late && textField(record, 'id')) || []));
  const own = state.sessions.filter(({ id, status, date }) => ids.has(id) && status === 'planned' && date >= today);
  // What he has entered himself in that time he knows of.
  const others = { ...state, sessions: state.sessions.filter((session) => !own.includes(session)) };
  const taken = own.filter((session) => overlapWarning([session], others));
  const [first] = taken;
  return first
    ? { first, text: `Записано без сети: ${recordsLabel(taken, state)}. ${overlapWarning(taken, others)}.` }
    : null;
}

function isClientAtWork(session: object, { sessions, exerciseExecutions, workoutSets }: AppState): boolean {
  const id = textField(session, 'id') ?? '';
  const rows = [...executionsOfSession(exerciseExecutions, id), ...setRowsOfSession(workoutSets, id)];
  return byId(sessions).get(id)?.status === 'planned' && rows.some(isRecordedByClient);
}
