/*
 * Reduces a day's slots to one state for a calendar. `dayState` asks `daySlots` for the slots and
 * weighs them, and `monthDayStates` repeats that for each date of a month under the same
 * conditions. `dayStateForClient` is a second step over a finished state: it needs the client's
 * sessions, which the first step doesn't take.
 */
import { daysInMonth, makeLocalDate } from '@/core/dates/localDate';
import type { AvailabilityRule } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { NONE } from '@/model/slices/sliceIndex';
import type { BusyInterval } from './busyIntervals';
import { daySlots, isSlotBookable } from './daySlots';
import type { AdjacencyRule, MovingSession } from './gapRule';
import { hasStartPassed, type LeadCutoff } from './leadTime';

export type DayState = 'off' | 'free' | 'full' | 'past';

interface MonthDay {
  readonly dateISO: LocalDate;
  readonly day: number;
  readonly state: DayState;
}

type BookingConditions = [
  rules: readonly AvailabilityRule[],
  busy: readonly BusyInterval[],
  today: LocalDate,
  nowTime: TimeOfDay,
  adjacency?: AdjacencyRule | null,
  cutoff?: LeadCutoff | null,
  moving?: MovingSession | null,
];

export function dayState(date: LocalDate, ...conditions: BookingConditions): DayState {
  const [rules, busy, today, nowTime, adjacency, cutoff = null, moving] = conditions;
  // `NONE` and `undefined` fill the places of the client's own sessions and the booking length,
  // which don't matter here.
  const slots = daySlots(date, rules, busy, today, nowTime, adjacency, NONE, undefined, cutoff, moving);
  if (slots.length === 0) return 'off';
  // A slot closed by the lead time still has the status `free`, so the status alone would call
  // such a day free.
  if (slots.some((slot) => isSlotBookable(slot, cutoff))) return 'free';
  // One busy slot among past ones is enough for `full`.
  return slots.every((slot) => slot.status === 'past') ? 'past' : 'full';
}

export function monthDayStates(year: number, month: number, ...conditions: BookingConditions): MonthDay[] {
  return Array.from({ length: daysInMonth(year, month) }, (_, index) => {
    const dateISO = makeLocalDate(year, month, index + 1);
    return { dateISO, day: index + 1, state: dayState(dateISO, ...conditions) };
  });
}

/** A day without bookable time must still open for a client whose session is ahead on it: he may want to move it. */
export function dayStateForClient(
  state: DayState,
  date: LocalDate,
  sessions: readonly Session[],
  clientId: string | null,
  today: LocalDate,
  nowTime: TimeOfDay,
): DayState {
  // `free` and `full` already open the day, so only the other two need a look at the sessions.
  if (state !== 'off' && state !== 'past') return state;
  const isHisAndAhead = (session: Session) =>
    session.clientId === clientId &&
    session.status === 'planned' &&
    !hasStartPassed(date, session.time, today, nowTime);
  return sessionsOnDate(sessions, date).some(isHisAndAhead) ? 'full' : state;
}
