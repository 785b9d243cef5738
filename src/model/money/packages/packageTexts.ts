import { clamp } from '@/core/arithmetic';
import { formatPastDate } from '@/core/dates/dateTexts';
import { formatDecimalComma } from '@/core/text/numbers';
import { daysWord, formatSessionCount } from '@/core/text/plural';
import { formatPlainRubles } from '@/model/money/amounts';
import { isRunningContract } from '@/model/money/contracts/contractIndex';
import type { Client } from '@/model/records/client';
import type { Contract, ContractStatus } from '@/model/records/contract';
import type { LocalDate, Money } from '@/model/records/values';
import { usedUpLast } from './packageLists';
import { packagesToCount } from './sessionsLeft';

export const CONTRACT_STATUS_BADGES = {
  active: { label: 'Активен', variant: 'success' },
  paused: { label: 'На паузе', variant: 'warning' },
  pending: { label: 'Ожидает активации', variant: 'neutral' },
  completed: { label: 'Завершён', variant: 'neutral' },
  cancelled: { label: 'Отменён', variant: 'danger' },
} as const satisfies Record<ContractStatus, object>;

/** The client reads it in the place of the date, which moves when the pause ends. */
export const PAUSED_TERM = 'Срок стоит, пока пакет на паузе';

export function formatUsedOfTotal(used: number, total: number): string {
  return `${formatDecimalComma(used)} из ${formatDecimalComma(total)}`;
}

export function formatExpiryShort(date: LocalDate | null, today: LocalDate): string {
  return date ? `До ${formatPastDate(date, today)}` : 'Без срока';
}

export function formatExpiryCountdown(date: LocalDate | null, daysLeft: number | null, today: LocalDate): string {
  if (!date || daysLeft === null) return formatExpiryShort(null, today);
  const days = `${Math.abs(daysLeft)} ${daysWord(daysLeft)}`;
  if (daysLeft < 0) return `Истёк ${formatPastDate(date, today)} · ${days} назад`;
  return `${formatExpiryShort(date, today)} · ${daysLeft === 0 ? 'последний день' : `осталось ${days}`}`;
}

/** The client reads it. Whether he can still use what is left is his coach's word. */
export function termOverText(endDate: LocalDate, sessionsLeft: number, today: LocalDate): string {
  return `истёк ${formatPastDate(endDate, today)}${sessionsLeft > 0 ? ', об остатке спросите тренера' : ''}`;
}

/** Null for a package that ended in any other way. */
export function expiredContractNote(
  { status, completionReason, expiryDate, sessionsLeft }: Contract,
  today: LocalDate,
): string | null {
  if (status !== 'completed' || completionReason !== 'expired' || !expiryDate) return null;
  const burnt = sessionsLeft > 0 ? ` · сгорело ${formatSessionCount(sessionsLeft)}` : '';
  return `Срок истёк ${formatPastDate(expiryDate, today)}${burnt}`;
}

export function advanceReceivedText(sum: Money): string | null {
  return sum > 0 ? `Получен аванс: ${formatPlainRubles(sum)}` : null;
}

function contractProgressLabel({ variantName, sessionsTotal, sessionsLeft }: Contract): string {
  const used = clamp(sessionsTotal - sessionsLeft, 0, sessionsTotal);
  return `${variantName} · проведено ${formatUsedOfTotal(used, sessionsTotal)}`;
}

/**
 * The line under a client's name in the finance lists: the packages that he is on. Finished ones are named only when
 * none is running.
 */
export function financePackageLabel(client: Pick<Client, 'status'>, counted: readonly Contract[]): string {
  const running = packagesToCount(usedUpLast(counted.filter(isRunningContract)));
  const named = running.length > 0 ? running : counted;
  const [only, another] = named;
  if (!only) return client.status === 'paused' ? 'На паузе · пакета нет' : 'Пакета нет';
  if (another) {
    const names = named.map(({ variantName }) => variantName);
    // Years of finished packages are the same few names over and over.
    return (running.length > 0 ? names : [...new Set(names)]).join(' и ');
  }
  return `${only.status === 'paused' ? 'На паузе · ' : ''}${contractProgressLabel(only)}`;
}
