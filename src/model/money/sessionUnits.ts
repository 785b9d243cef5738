import { addHoursToTime } from '@/core/dates/timeOfDay';
import { isOneOf } from '@/core/narrow';
import type { ContractEvent } from '@/model/records/contract';
import { LONG_DURATIONS, type LongDuration, type Session } from '@/model/records/session';

/** What a session takes from a package: an hour is one unit. */
export const SESSION_UNITS = [1, ...LONG_DURATIONS] as const;
export type Units = (typeof SESSION_UNITS)[number];

export function normalizeDurationHours(value: unknown): LongDuration | undefined {
  return isOneOf(LONG_DURATIONS, value) ? value : undefined;
}

export function sessionUnits(session: Pick<Session, 'durationHours'>): Units {
  return normalizeDurationHours(session.durationHours) ?? 1;
}

export function contractEventUnits(event: Pick<ContractEvent, 'delta'>): Units {
  return normalizeDurationHours(event.delta) ?? 1;
}

/** To spread into a record: the usual hour is stored as no length at all. */
export function durationHoursPatch(value: unknown): { durationHours?: LongDuration } {
  const durationHours = normalizeDurationHours(value);
  return durationHours ? { durationHours } : {};
}

/** To spread into an event: one unit is stored as no delta at all. */
export function eventDeltaPatch(units: Units): { delta?: LongDuration } {
  return units === 1 ? {} : { delta: units };
}

/** «10:00» for the usual hour, «10:00–11:30» for a longer session. */
export function formatSessionTimeRange(session: Pick<Session, 'time' | 'durationHours'>): string {
  const units = sessionUnits(session);
  return units === 1 ? session.time : `${session.time}–${addHoursToTime(session.time, units)}`;
}
