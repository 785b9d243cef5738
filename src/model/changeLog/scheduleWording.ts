/*
 * Words the journal's changes to workouts and booking requests. Both exported functions branch on
 * the operation and lean on one reader that turns a row's date and time columns into a short
 * moment. Updates compare the old row with the new one, and a change that none of the checks
 * recognise gets a general word.
 */
import type { BookingStatus } from '@/model/records/schedule';
import type { SessionStatus } from '@/model/records/session';
import {
  type Change,
  changed,
  formatJournalWhen,
  type JournalRow,
  joinParts,
  newStatus,
  textOf,
  wordFor,
} from './journalValues';

/**
 * These words describe a move into a status, hence «снова в плане» for a planned one.
 */
const SESSION_STATUS_WORDS: Readonly<Record<SessionStatus, string>> = {
  planned: 'снова в плане',
  done: 'проведена',
  cancelled: 'отменена',
  no_show: 'неявка',
  solo: 'клиент позанимался сам',
};

const REQUEST_STATUS_WORDS: Readonly<Record<BookingStatus, string>> = {
  pending: 'снова ждёт решения',
  countered: 'предложено другое время',
  accepted: 'клиент согласился на другое время',
  confirmed: 'подтверждена',
  declined: 'отклонена',
  withdrawn: 'отозвана',
};

export function sessionChangeText(change: Change): string {
  const { op, before, after } = change;
  if (op === 'delete') return joinParts(': ', 'Удалена тренировка', whenOf(before));
  if (op === 'insert') {
    const status = textOf(after, 'status');
    // A new workout is normally planned, and «снова в плане» would be wrong for it, so only
    // another status is added, such as «проведена» for one entered afterwards.
    const outcome = status !== 'planned' && wordFor(SESSION_STATUS_WORDS, status);
    return joinParts(' · ', joinParts(': ', 'Новая тренировка', whenOf(after)), outcome);
  }
  const parts = joinParts(
    '; ',
    changed(change, 'date', 'time') && joinParts(' на ', 'перенесена', whenOf(after)),
    newStatus(change, SESSION_STATUS_WORDS),
    changed(change, 'client_id') && 'передана другому клиенту',
    changed(change, 'program_id', 'day_id') && 'изменена программа',
    changed(change, 'contract_id') && 'изменён пакет',
    changed(change, 'comment') && 'изменён комментарий',
  );
  // The heading keeps the old moment and the parts give the new one: «Тренировка 5 мар, 10:00:
  // перенесена на 6 мар, 11:00».
  return `${joinParts(' ', 'Тренировка', whenOf(before))}: ${parts || 'изменена'}`;
}

export function bookingRequestChangeText(change: Change): string {
  const { op, before, after } = change;
  if (op === 'insert') return `Заявка ${requestPurpose(after)}`;
  if (op === 'delete') return `Удалена заявка ${requestPurpose(before)}`;
  const status = newStatus(change, REQUEST_STATUS_WORDS);
  // The counter-offer is named only when this very change moved the request to that status. A
  // later edit of a countered request doesn't repeat it.
  const offer = status && textOf(after, 'status') === 'countered' && whenOf(after, 'counter_');
  // The purpose comes from the old row, so the line still names the request by the time first
  // asked for.
  return joinParts(': ', `Заявка ${requestPurpose(before ?? after)}`, status || 'изменена', offer);
}

function requestPurpose(row: JournalRow): string {
  const kind = textOf(row, 'kind');
  // Returns before any time is read: a cancellation is worded without one.
  if (kind === 'cancel') return 'на отмену тренировки';
  const when = whenOf(row, 'requested_');
  return kind === 'reschedule' ? joinParts(' на ', 'на перенос', when) : joinParts(': ', 'на запись', when);
}

/**
 * The prefix picks one of several pairs of columns in a row: «counter_» reads counter_date and
 * counter_time, and no prefix reads date and time.
 */
function whenOf(row: JournalRow, columnPrefix = ''): string | null {
  // A workout from a notebook has no time.
  const time = row?.['from_notebook'] === true ? null : textOf(row, `${columnPrefix}time`);
  // A missing time leaves the day alone, but a missing or unreadable date makes the whole result
  // null, even when there is a time.
  return formatJournalWhen(textOf(row, `${columnPrefix}date`), time);
}
