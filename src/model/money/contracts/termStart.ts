/**
 * The log holds instants, and the same instant is another day further east. So an activation tells by how many days the
 * coach's calendar was ahead of London's: his own day can then be read anywhere.
 */
import { addDays, dayInLondon, daysBetween, toLocalDateFromIso } from '@/core/dates/localDate';
import type { ContractEvent } from '@/model/records/contract';
import type { Instant, LocalDate } from '@/model/records/values';

/** Absent where both have the same day, as most of the time. */
export function daysAheadOfLondon(now: Instant): number | undefined {
  return daysBetween(dayInLondon(now), toLocalDateFromIso(now)) || undefined;
}

export function termStart({ createdAt, delta = 0 }: ContractEvent): LocalDate {
  return addDays(dayInLondon(createdAt), delta);
}
