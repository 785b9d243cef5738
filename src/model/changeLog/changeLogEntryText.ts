import type { ChangeLogEntry } from '@/model/records/changeLog';
import type { ClientStatus } from '@/model/records/client';
import {
  type Change,
  changed,
  type JournalRow,
  joinParts,
  numberOf,
  textOf,
  transition,
  wordFor,
} from './journalValues';
import { packageChangeText, packageEventChangeText, paymentChangeText, sessionsLeftOf } from './moneyWording';
import { bookingRequestChangeText, sessionChangeText } from './scheduleWording';

export const CLIENT_STATUS_WORDS: Readonly<Record<ClientStatus, string>> = {
  active: 'активен',
  paused: 'на паузе',
  finished: 'закончил',
  archived: 'в архиве',
  deleted: 'удалён',
};

const WORDING_BY_TABLE = new Map([
  ['sessions', sessionChangeText],
  ['booking_requests', bookingRequestChangeText],
  ['payments', paymentChangeText],
  ['active_contracts', packageChangeText],
  ['contract_events', packageEventChangeText],
  ['clients', cardChangeText],
]);

const PLAIN_WORDING = { insert: 'Добавлена запись', update: 'Изменена запись', delete: 'Удалена запись' };

export function changeLogEntryText(entry: Change & Pick<ChangeLogEntry, 'table'>): string {
  return WORDING_BY_TABLE.get(entry.table)?.(entry) ?? PLAIN_WORDING[entry.op];
}

function cardChangeText(change: Change): string {
  if (change.op === 'delete') return 'Карточка клиента удалена';
  if (change.op === 'insert') {
    const balance = numberOf(change.after, 'sessions_left') ? `, занятий: ${sessionsLeftOf(change.after)}` : '';
    return `Карточка клиента заведена${balance}`;
  }
  const statusOf = (row: JournalRow) => wordFor(CLIENT_STATUS_WORDS, textOf(row, 'status'));
  const parts = joinParts(
    '; ',
    changed(change, 'sessions_left') && `Остаток занятий: ${transition(change, sessionsLeftOf)}`,
    changed(change, 'status') && `Клиент: ${transition(change, statusOf)}`,
  );
  return parts || 'Изменена карточка клиента';
}
