import { addDays } from '@/core/dates/localDate';
import { timeToMinutes } from '@/core/dates/timeOfDay';
import { normalizeDurationHours } from '@/model/money/sessionUnits';
import type { BookingRequest, CoachEvent, CoachLeavePeriod } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { offeredRequestTime } from '@/model/schedule/booking/requestStatus';
import { sessionsByDate, sessionsOfClient, sessionsOnDate } from '@/model/sessions/sessionIndex';
import { memoized } from '@/model/slices/memoized';
import { groupBy, NONE } from '@/model/slices/sliceIndex';

export interface BusyInterval {
  readonly date: LocalDate;
  /** Null: the whole day is busy. */
  readonly startTime: TimeOfDay | null;
  /** Absent: one slot of the working hours for a session, an hour for an event. */
  readonly durationMin?: number;
  /** Taken by an event of the coach's calendar, not by a session. */
  readonly event?: true;
}

/** Minutes since midnight; the end is not part of it and may lie past midnight. */
export interface Span {
  readonly start: number;
  readonly end: number;
}

interface BusySpan extends Span {
  readonly event: boolean;
}

/** A booking of the usual length has no minutes of its own: it takes one slot, whatever the slot's length. */
export function durationMinutesPatch(hours: number | undefined): { durationMin?: number } {
  const long = normalizeDurationHours(hours);
  return long ? { durationMin: long * 60 } : {};
}

/** What the server tells a client about busy times, made from the coach's own document. Both dates are included. */
export function coachBusyIntervals(
  sessions: readonly Session[],
  leavePeriods: readonly CoachLeavePeriod[],
  from: LocalDate,
  to: LocalDate,
  events: readonly CoachEvent[] = NONE,
): BusyInterval[] {
  const inRange = (date: LocalDate) => date >= from && date <= to;
  const busy: BusyInterval[] = events
    .filter((event) => !event.allowBooking && inRange(event.date))
    .map(({ date, time, durationMin }) => ({ date, startTime: time, durationMin }));

  for (const date of [...sessionsByDate(sessions).keys()].filter(inRange).sort()) {
    busy.push(...plannedIntervals(sessionsOnDate(sessions, date)));
  }
  for (const { startDate, endDate } of leavePeriods) {
    for (let date = startDate > from ? startDate : from; date <= endDate && date <= to; date = addDays(date, 1)) {
      busy.push({ date, startTime: null });
    }
  }
  return busy;
}

/** His planned sessions, and the coach's offers that he has accepted and that are no session yet. */
export function clientOwnBusy(
  sessions: readonly Session[],
  requests: readonly BookingRequest[],
  clientId: string | null,
): BusyInterval[] {
  if (!clientId) return [];
  const own = plannedIntervals(sessionsOfClient(sessions, clientId));
  for (const request of requests) {
    const offer = request.clientId === clientId && request.status === 'accepted' ? offeredRequestTime(request) : null;
    if (offer) own.push({ date: offer.date, startTime: offer.time, ...durationMinutesPatch(request.durationHours) });
  }
  return own;
}

function plannedIntervals(sessions: readonly Session[]): BusyInterval[] {
  return sessions
    .filter((session) => session.status === 'planned')
    .map(({ date, time, durationHours }) => ({ date, startTime: time, ...durationMinutesPatch(durationHours) }));
}

const busyByDate = memoized((busy: readonly BusyInterval[]) => groupBy(busy, (interval) => interval.date));

function busyOn(busy: readonly BusyInterval[], date: LocalDate): readonly BusyInterval[] {
  return busyByDate(busy).get(date) ?? NONE;
}

export function isWholeDayBusy(busy: readonly BusyInterval[], date: LocalDate): boolean {
  return busyOn(busy, date).some((interval) => interval.startTime === null);
}

/** The intervals of a date that have a start, measured against working hours with this slot length. */
export function busySpansOn(busy: readonly BusyInterval[], date: LocalDate, slotMinutes: number): BusySpan[] {
  return busyOn(busy, date).flatMap(({ startTime, durationMin, event = false }) => {
    if (startTime === null) return [];
    const start = timeToMinutes(startTime);
    // An event's hour arrives without a length like a session's, but it is a real hour also among shorter slots.
    return { start, end: start + (durationMin ?? (event ? 60 : slotMinutes)), event };
  });
}

export function spansOverlap(a: Span, b: Span): boolean {
  return a.start < b.end && b.start < a.end;
}
