import { sumOf } from '@/core/arithmetic';
import { addDays, daysBetween } from '@/core/dates/localDate';
import { daysWord } from '@/core/text/plural';
import type { Contract } from '@/model/records/contract';
import type { LocalDate } from '@/model/records/values';
import { type LeaveBooks, leaveExpiryExtensions, pauseDaysWithoutLeaves } from './leaveExtensions';

/** The date moves when the pause ends, so the coach is told the days that would be left if it ended today. */
export function pausedTermText(contract: Contract, books: LeaveBooks, today: LocalDate): string {
  if (!contract.expiryDate) return 'Без срока';
  const expiryDate = addDays(contract.expiryDate, pauseDaysWithoutLeaves(contract, books, today) ?? 0);
  const ahead = leaveExpiryExtensions([{ ...contract, expiryDate }], books, today);
  const days = daysBetween(today, expiryDate) + sumOf(ahead, (extension) => extension.days);
  if (days < 0) return 'Срок стоит на паузе';
  return `${days === 0 ? 'Последний день' : `Осталось ${days} ${daysWord(days)}`} · срок стоит на паузе`;
}
