import { toLocalDateString } from '@/core/dates/localDate';
import { HOUR_MS, toLocalTimeString } from '@/core/dates/timeOfDay';
import { defined } from '@/core/fields';
import type { Regulation } from '@/model/records/regulation';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { isClauseEnabled } from '@/model/regulation/clauseCodes';

export const LEAD_HOURS_OPTIONS = [1, 2, 3, 6, 12, 24] as const;
export const DEFAULT_LEAD_HOURS = 2;
export const LATE_SLOT_LABEL = 'поздно';

/** The earliest start that can still be booked in time. */
export interface LeadCutoff {
  readonly dateISO: LocalDate;
  readonly time: TimeOfDay;
  readonly hours: number;
  /** An earlier start may still be asked for, and the coach decides. */
  readonly lateRequests?: true;
}

export function leadTimeCutoff(
  policy: Pick<Regulation, 'enabledClauses' | 'bookingLeadHours' | 'bookingLateRequests'>,
  now: Date,
): LeadCutoff | null {
  const hours = policy.bookingLeadHours ?? DEFAULT_LEAD_HOURS;
  if (!isClauseEnabled(policy, 'booking_lead_time') || hours <= 0) return null;
  const moment = new Date(now.getTime() + hours * HOUR_MS);
  return defined({
    dateISO: toLocalDateString(moment),
    time: toLocalTimeString(moment),
    hours,
    lateRequests: policy.bookingLateRequests === true || undefined,
  });
}

/** A start at the very minute of the cutoff is open. */
export function isBeforeCutoff(date: LocalDate, time: TimeOfDay, cutoff: LeadCutoff | null): boolean {
  return cutoff !== null && (date < cutoff.dateISO || (date === cutoff.dateISO && time < cutoff.time));
}

/** A start at the current minute has passed. */
export function hasStartPassed(date: LocalDate, time: TimeOfDay, today: LocalDate, nowTime: TimeOfDay): boolean {
  return date < today || (date === today && time <= nowTime);
}

export function leadClosedText(hours: number): string {
  return `закрыто — до начала меньше ${hours} ч`;
}
