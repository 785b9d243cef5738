/** For which days of the coach's leaves a package has been prolonged, as its log tells. */
import { addDays, dayInLondon, daysBetween } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import type { ContractEvent } from '@/model/records/contract';
import type { CoachLeavePeriod } from '@/model/records/schedule';
import type { LocalDate } from '@/model/records/values';

export type LeaveDates = Pick<CoachLeavePeriod, 'startDate' | 'endDate'>;

const LEAVE_REASON = 'Тренер недоступен ';

/** Stored in the log, which knows a leave by it. To reword it, show another text. */
export function leaveReasonText({ startDate, endDate }: LeaveDates): string {
  return LEAVE_REASON + (startDate === endDate ? startDate : `с ${startDate} по ${endDate}`);
}

/** The days that lay ahead when the package got them; none for any other event. */
export function leaveDaysOf({ type, reason, createdAt, delta = 0 }: ContractEvent): LeaveDates | undefined {
  if (type !== 'contract_expiry_extended' || !reason?.startsWith(LEAVE_REASON)) return undefined;
  const [startDate, endDate = startDate] = reason.match(/\d+-\d+-\d+/g) ?? [];
  if (!startDate || !endDate) return undefined;
  const ahead = partFrom(dayInLondon(createdAt), { startDate, endDate });
  // For the coach it may have been another day, but there are no fewer than it got.
  const latest = addDays(endDate, 1 - delta);
  return ahead.startDate > latest ? { startDate: latest, endDate } : ahead;
}

/**
 * The log of one package, in the order of time. Two devices may each have prolonged it by the days that their leaves
 * share: the later extension then counts only for what it adds.
 */
export function withLeaveDaysOnce(log: readonly ContractEvent[]): readonly ContractEvent[] {
  const leaves: LeaveDates[] = [];
  let due = 0;
  return log.flatMap((event) => {
    const leave = leaveDaysOf(event);
    if (!leave) return event;
    due += daysOutside(leave.startDate, leave.endDate, leaves);
    leaves.push(leave);
    const delta = Math.min(event.delta ?? 0, due);
    due -= delta;
    if (delta === event.delta) return event;
    return delta > 0 ? { ...event, delta } : [];
  });
}

export function partFrom(day: LocalDate, { startDate, endDate }: LeaveDates): LeaveDates {
  return { startDate: startDate < day ? day : startDate, endDate };
}

/** How many days from one to another, both counted, lie in none of the leaves. */
export function daysOutside(from: LocalDate, to: LocalDate, leaves: readonly LeaveDates[]): number {
  let days = 0;
  let next = from;
  for (const { startDate, endDate } of leaves.toSorted((a, b) => compareText(a.startDate, b.startDate))) {
    if (startDate > to) break;
    if (startDate > next) days += daysBetween(next, startDate);
    if (endDate >= to) return days;
    if (endDate >= next) next = addDays(endDate, 1);
  }
  return days + Math.max(0, daysBetween(next, to) + 1);
}
