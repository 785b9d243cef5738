/*
 * Words the journal's changes to payments, packages and package events as short Russian phrases.
 * Each exported text function takes a change and branches on its operation: an insert reads the
 * new row, a delete the old one, and an update of a payment or package names the columns that
 * differ. The private readers give null for a value they can't read, which then drops out of a
 * joined phrase or shows as «?» in a transition. No branch throws on an odd row, since each one
 * ends in a general wording.
 */
import { isOneOf } from '@/core/narrow';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatSessionCount } from '@/core/text/plural';
import { formatRubleAmount } from '@/model/money/amounts';
import { extensionDays } from '@/model/money/packages/expiredPackages';
import { PAYMENT_METHOD_LABELS } from '@/model/money/payments/paymentMethodLabels';
import { contractEventUnits } from '@/model/money/sessionUnits';
import { CONTRACT_EVENT_TYPES, type ContractStatus } from '@/model/records/contract';
import { PAYMENT_METHODS, type PaymentStatus } from '@/model/records/payment';
import {
  type Change,
  changed,
  formatJournalDay,
  type JournalRow,
  joinParts,
  newStatus,
  numberOf,
  textOf,
  transition,
} from './journalValues';

const PAYMENT_STATUS_WORDS: Readonly<Record<PaymentStatus, string>> = {
  confirmed: 'подтверждена',
  pending: 'ждёт подтверждения',
  refunded: 'отменена возвратом',
};

const CONTRACT_STATUS_WORDS: Readonly<Record<ContractStatus, string>> = {
  pending: 'ждёт начала',
  active: 'действует',
  paused: 'на паузе',
  completed: 'закончился',
  cancelled: 'отменён',
};

export function paymentChangeText(change: Change): string {
  const { op, before, after } = change;
  // An unreadable amount or method is simply left out, together with its separator.
  if (op === 'insert') return joinParts(', ', joinParts(' ', kindOf(after), amountOf(after)), methodOf(after));
  if (op === 'delete') return joinParts(' ', 'Удалена запись:', kindOf(before).toLowerCase(), amountOf(before));
  // Used twice, so that the amount appears once: as «old → new» among the parts when it changed,
  // or else in the heading before the colon.
  const amountChanged = changed(change, 'amount');
  const parts = joinParts(
    '; ',
    amountChanged && transition(change, amountOf),
    newStatus(change, PAYMENT_STATUS_WORDS),
    changed(change, 'method') && `способ: ${transition(change, methodOf)}`,
    changed(change, 'paid_at') && `дата: ${transition(change, (row) => formatJournalDay(textOf(row, 'paid_at')))}`,
    changed(change, 'note') && 'изменена заметка',
  );
  // The parts are empty when the edit touched only columns that are not listed above, and the
  // general word then stands in for them.
  return `${joinParts(' ', kindOf(after), !amountChanged && amountOf(before))}: ${parts || 'изменена'}`;
}

export function packageChangeText(change: Change): string {
  // Built before the branches, since all three use it. It starts with a small «п» or a quotation
  // mark, which suits the middle of a sentence.
  const name = packageWording(change);
  if (change.op === 'insert') return `Оформлен ${name}`;
  if (change.op === 'delete') return `Удалён ${name}`;
  const parts = joinParts(
    '; ',
    newStatus(change, CONTRACT_STATUS_WORDS),
    changed(change, 'sessions_left') && `остаток ${transition(change, sessionsLeftOf)}`,
    changed(change, 'expiry_date') && `срок до ${formatJournalDay(textOf(change.after, 'expiry_date')) ?? '—'}`,
    changed(change, 'pair_client_id') && 'сменился второй участник',
  );
  // Only a leading «п» is raised, so «пакет «Утро»» opens the line as «Пакет «Утро»», while a name
  // that begins with a quotation mark stays as it is.
  return `${name.replace(/^п/, 'П')}: ${parts || 'изменён'}`;
}

/**
 * An event's wording opens with a capital, so it is lowered whenever it follows a colon. An update
 * describes only the new row, not what differed.
 */
export function packageEventChangeText({ op, before, after }: Change): string {
  if (op === 'insert') return contractEventWording(after);
  if (op === 'delete') return `Удалено событие: ${contractEventWording(before).toLowerCase()}`;
  return `Изменено событие: ${contractEventWording(after).toLowerCase()}`;
}

export function sessionsLeftOf(row: JournalRow): string | null {
  const left = numberOf(row, 'sessions_left');
  // Compared with null rather than tested for truth, because a balance of 0 must still be shown.
  return left === null ? null : formatDecimalComma(left);
}

function kindOf(row: JournalRow): string {
  const kind = textOf(row, 'kind');
  if (kind === 'refund') return 'Возврат';
  // Any other kind, a missing one included, reads as an ordinary payment.
  return kind === 'forgiven' ? 'Долг прощён' : 'Оплата';
}

function amountOf(row: JournalRow): string | null {
  const amount = numberOf(row, 'amount');
  return amount === null ? null : formatRubleAmount(amount);
}

function methodOf(row: JournalRow): string | null {
  const method = textOf(row, 'method');
  // The check comes before the lookup: a method outside the list has no label, and calling
  // toLowerCase on undefined would throw.
  return isOneOf(PAYMENT_METHODS, method) ? PAYMENT_METHOD_LABELS[method].toLowerCase() : null;
}

function packageWording({ before, after }: Change): string {
  // The new name wins. A deleted package has only the old row, so its name comes from there.
  const name = textOf(after, 'variant_name') ?? textOf(before, 'variant_name');
  if (!name) return 'пакет';
  // A name that already begins with «пакет» is only quoted: «Пакет 10» gives ««Пакет 10»», not the
  // same word twice.
  return /^пакет/i.test(name) ? `«${name}»` : `пакет «${name}»`;
}

function contractEventWording(row: JournalRow): string {
  const type = textOf(row, 'type');
  // Past this check the type is one of the known ones, and the switch needs no default. A type
  // added to the list needs a case here too.
  if (!isOneOf(CONTRACT_EVENT_TYPES, type)) return 'Событие пакета';
  // A missing or unreadable delta counts as 0, which the cases below treat as no number to show.
  const delta = numberOf(row, 'delta') ?? 0;
  const extension = { delta, reason: textOf(row, 'reason') ?? '' };
  const units = contractEventUnits({ delta });
  // False for exactly one unit, so that the usual case reads «Списано занятие»; any other number
  // of units is spelt out.
  const longSession = units !== 1 && formatSessionCount(units);
  switch (type) {
    case 'session_deducted':
      return `Списано ${longSession || 'занятие'}`;
    case 'session_deduction_reversed':
      return longSession ? `Возвращено ${longSession}` : 'Занятие возвращено';
    case 'manual_adjustment': {
      // The sign is written by hand, with a true minus, and so the number is passed without its
      // own: -2 becomes «−2». A delta of 0 gives false, and the phrase ends without a colon.
      const signed = delta !== 0 && `${delta > 0 ? '+' : '−'}${formatDecimalComma(Math.abs(delta))}`;
      return joinParts(': ', 'Остаток пакета исправлен вручную', signed);
    }
    case 'contract_created':
      return 'Пакет оформлен';
    case 'contract_activated':
      return 'Пакет начал действовать';
    case 'contract_paused':
      return 'Пакет на паузе';
    case 'contract_resumed':
      return 'Пакет возобновлён';
    case 'contract_completed':
      return textOf(row, 'completion_reason') === 'expired' ? 'Срок пакета истёк' : 'Пакет закончился';
    case 'contract_cancelled':
      return 'Пакет отменён';
    case 'contract_reactivated':
      // Any non-empty reason selects the wording about a copy; its text is not looked at.
      return extension.reason ? 'Пакет восстановлен из копии' : 'Пакет снова действует';
    case 'contract_expiry_extended':
      // The non-breaking space keeps the number and its unit on one line. Without a delta the
      // phrase names no length.
      return joinParts(' на ', 'Срок пакета продлён', delta !== 0 && `${extensionDays(extension)}\u00a0дн.`);
    case 'contract_pair_member_changed':
      return 'Сменился второй участник пары';
  }
}
