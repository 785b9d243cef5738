import { clamp } from '@/core/arithmetic';
import { addDays } from '@/core/dates/localDate';
import { localDateTime, MINUTE_MS } from '@/core/dates/timeOfDay';
import type { Instant, LocalDate, TimeOfDay } from '@/model/records/values';
import type { CoachSize } from '../sizes';
import type { Chance } from './chance';

/** What every part of the generated document is made from. */
export interface Scene {
  readonly today: LocalDate;
  readonly time: TimeOfDay;
  readonly size: CoachSize;
  readonly chance: Chance;
  /** How far back the history reaches, and how far ahead sessions are planned. */
  readonly daysBack: number;
  readonly daysAhead: number;
  /** The morning on which the coach began. */
  readonly openedAt: Instant;
  /** The date so many days from today. */
  day(offset: number): LocalDate;
  minutesAgo(minutes: number): Instant;
}

const TWO_YEARS = 730;
const SESSIONS_A_WEEK = 1.2;

export function createScene(today: LocalDate, time: TimeOfDay, size: CoachSize, chance: Chance): Scene {
  const days = Math.round((size.sessions / size.clients / SESSIONS_A_WEEK) * 7);
  const daysAhead = clamp(Math.round(days / 5), 3, 21);
  const daysBack = clamp(days - daysAhead, 7, TWO_YEARS);
  return {
    today,
    time,
    size,
    chance,
    daysBack,
    daysAhead,
    openedAt: instantAt(addDays(today, -daysBack - 1), '09:00'),
    day: (offset) => addDays(today, offset),
    minutesAgo: (minutes) => instantAt(today, time, -minutes),
  };
}

export function instantAt(date: LocalDate, time: TimeOfDay, minutesLater = 0): Instant {
  return new Date(localDateTime(date, time).getTime() + minutesLater * MINUTE_MS).toISOString();
}
