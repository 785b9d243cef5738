/*
 * Turns the differences between two states into lines on one client's payments and packages.
 * Payments are matched by id in both directions, which yields the added and the removed ones.
 * Packages are walked in the current state and looked up by id in the baseline: an unknown one is
 * announced as new, a known one is compared field by field. Either way the result may be empty.
 */
import { formatDayMonth, formatPastDate } from '@/core/dates/dateTexts';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatRubleAmount } from '@/model/money/amounts';
import { contractsOfClient, isClosedContract } from '@/model/money/contracts/contractIndex';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { Payment, PaymentKind } from '@/model/records/payment';
import type { LocalDate } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import { addedRecords } from './addedRecords';

// The lines of a digest about the client's payments and packages.

const PAYMENT_HEADS: Readonly<Record<PaymentKind, string>> = {
  payment: 'Оплата записана',
  refund: 'Возврат записан',
  forgiven: 'Долг прощён',
};

export function paymentChangeLines(baseline: AppState, current: AppState, clientId: string): string[] {
  const counts = (payment: Payment) => payment.status !== 'pending';
  const added = addedRecords(baseline.payments, current.payments, clientId).filter(counts);
  // The two slices are swapped on purpose: what the baseline has and the current state lacks is
  // what was removed. A payment corrected under its old id appears in neither list.
  const removed = addedRecords(current.payments, baseline.payments, clientId).filter(counts);
  return [
    ...added.map(({ kind, amount }) => `${PAYMENT_HEADS[kind]}: ${formatRubleAmount(amount)}`),
    ...removed.map(
      ({ amount, paidAt }) =>
        `Запись об оплате удалена: ${formatRubleAmount(amount)} от ${formatDayMonth(paidAt.slice(0, 10))}`,
    ),
  ];
}

export function packageChangeLines(
  baseline: AppState,
  current: AppState,
  clientId: string,
  today: LocalDate,
): string[] {
  // The same array in both states means that no package changed, which spares building the index
  // for each client.
  if (baseline.activeContracts === current.activeContracts) return [];
  const before = byId(baseline.activeContracts);
  return contractsOfClient(current.activeContracts, clientId).flatMap((contract) => {
    const was = before.get(contract.id);
    return was ? changedPackageLines(was, contract, today) : newPackageLines(contract, today);
  });
}

function newPackageLines(contract: Contract, today: LocalDate): string[] {
  // A package that is already closed when it first appears is not announced.
  if (isClosedContract(contract)) return [];
  // A paused package is announced without its date, as that date will still move when the pause
  // ends.
  const until =
    contract.expiryDate && contract.status !== 'paused' ? `, до ${formatPastDate(contract.expiryDate, today)}` : '';
  return [`Новый пакет «${contract.variantName}»: ${sizeText(contract)}${until}`];
}

function changedPackageLines(was: Contract, now: Contract, today: LocalDate): string[] {
  const name = `Пакет «${now.variantName}»`;
  const lines: string[] = [];
  // A package that goes from pending to active gets no line here: the words say that it is valid
  // again, which holds only after a pause or a completion.
  if (now.status !== was.status) {
    if (now.status === 'cancelled') lines.push(`${name} отменён`);
    if (now.status === 'paused') lines.push(`${name} на паузе`);
    if (now.status === 'active' && (was.status === 'paused' || was.status === 'completed'))
      lines.push(`${name} снова действует`);
  }
  if (now.sessionsTotal !== was.sessionsTotal) lines.push(`${name}: теперь ${sizeText(now)}`);
  // During a pause the date is still to move. What prolonged the package meanwhile is told when the pause ends.
  const isDue = now.expiryDate !== was.expiryDate || (was.status === 'paused' && now.status === 'active');
  // Both dates must exist, so a first expiry date is not told as a change. With 8 April before and
  // after, a package that leaves its pause still gets the line, through the second half of
  // `isDue`.
  if (was.expiryDate && now.expiryDate && now.status !== 'paused' && isDue) {
    lines.push(`${name} действует до ${formatPastDate(now.expiryDate, today)}`);
  }
  return lines;
}

/**
 * The total may be fractional: 8.5 becomes «8,5 трен.».
 */
function sizeText({ sessionsTotal }: Contract): string {
  return `${formatDecimalComma(sessionsTotal)} трен.`;
}
