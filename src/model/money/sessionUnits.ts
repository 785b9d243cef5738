import { addHoursToTime } from '@/core/dates/timeOfDay';
import type { ContractEvent } from '@/model/records/contract';
import type { LongDuration, Session } from '@/model/records/session';

/** What a session takes from a package: an hour is one unit. */
export type Units = 1 | LongDuration;

export function normalizeDurationHours(value: unknown): LongDuration | undefined {
  return value === 1.5 || value === 2 ? value : undefined;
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
export function eventDeltaPatch(units: number): { delta?: LongDuration } {
  const delta = normalizeDurationHours(units);
  return delta ? { delta } : {};
}

/** «10:00» for the usual hour, «10:00–11:30» for a longer session. */
export function formatSessionTimeRange(session: Pick<Session, 'time' | 'durationHours'>): string {
  const units = sessionUnits(session);
  return units === 1 ? session.time : `${session.time}–${addHoursToTime(session.time, units)}`;
}
