import { addDays, daysInMonth, splitLocalDate } from '@/core/dates/localDate';
import { isRecord } from '@/core/narrow';
import type { LocalDate } from '@/model/records/values';
import { daysInMonthOf } from './profileFields';

/** A client is told the day, never the year. */
export interface CoachBirthday {
  readonly month: number;
  readonly day: number;
}

/** By the number of days that are left. */
export const BIRTHDAY_DAY_WORDS = ['Сегодня', 'Завтра', 'Послезавтра'] as const;

export function parseCoachBirthday(value: unknown): CoachBirthday | null {
  if (!isRecord(value)) return null;
  const { month, day } = value;
  return isWholeUpTo(month, 12) && isWholeUpTo(day, daysInMonthOf(month)) ? { month, day } : null;
}

/** Null unless it is today or within two days. In a common year, 29 February is kept on the 28th. */
export function daysUntilBirthday(birthday: CoachBirthday, today: LocalDate): number | null {
  const days = BIRTHDAY_DAY_WORDS.findIndex((_, ahead) => {
    const { year, month, day } = splitLocalDate(addDays(today, ahead));
    return month === birthday.month && day === Math.min(birthday.day, daysInMonth(year, month));
  });
  return days < 0 ? null : days;
}

function isWholeUpTo(value: unknown, most: number): value is number {
  return typeof value === 'number' && Number.isInteger(value) && value >= 1 && value <= most;
}
