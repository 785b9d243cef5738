/*
 * Turns a repeat rule into the dates of a series, and holds the choices and labels that forms show
 * for it. The dates come from walking day by day from the start and asking of each day whether the
 * rule fits it, so no date depends on the one found before. The walk stops at the rule's own end,
 * at the maximum or at the horizon, whichever comes first.
 */
import {
  addDays,
  daysBetween,
  daysInMonth,
  isValidLocalDate,
  makeLocalDate,
  splitLocalDate,
  weekdayOf,
} from '@/core/dates/localDate';
import { weekStart } from '@/core/dates/weeksAndMonths';
import { countWithPlural } from '@/core/text/plural';
import type { LocalDate } from '@/model/records/values';

/** In the order of the forms' choice lists. */
export const RECURRENCE_FREQUENCIES = ['daily', 'every-other-day', 'weekly', 'biweekly', 'monthly'] as const;
export type RecurrenceFrequency = (typeof RECURRENCE_FREQUENCIES)[number];

export const RECURRENCE_LABELS: Readonly<Record<RecurrenceFrequency, string>> = {
  daily: 'Каждый день',
  'every-other-day': 'Через день',
  weekly: 'По дням недели',
  biweekly: 'Каждые 2 недели',
  monthly: 'Раз в месяц',
};

/**
 * Monday comes first for display, while the values keep Sunday as 0, as `weekdayOf` is compared
 * with them.
 */
export const WEEKDAY_CHOICES = [
  { label: 'Пн', value: 1 },
  { label: 'Вт', value: 2 },
  { label: 'Ср', value: 3 },
  { label: 'Чт', value: 4 },
  { label: 'Пт', value: 5 },
  { label: 'Сб', value: 6 },
  { label: 'Вс', value: 0 },
] as const;

export const BOOKING_SERIES_WEEKS = [4, 8, 12] as const;
export const LONGEST_BOOKING_SERIES_DAYS = 7 * Math.max(...BOOKING_SERIES_WEEKS);

const MOST_DATES = 500;
const HORIZON_YEARS = 3;

interface Repeat {
  readonly freq: RecurrenceFrequency;
  /** Read by `weekly` and `biweekly` only; 0 is Sunday. */
  readonly weekdays: readonly number[];
}

type RecurrenceRule = Repeat &
  ({ readonly endMode: 'count'; readonly count: number } | { readonly endMode: 'until'; readonly until: LocalDate });

/** The dates of a series, at most three years ahead. The start is one of them only when it fits the rule. */
export function recurrenceDates(start: LocalDate, rule: RecurrenceRule, maximum = MOST_DATES): LocalDate[] {
  // A form asks on every key press, also while its date field is empty.
  if (!isValidLocalDate(start)) return [];
  const { year, month, day } = splitLocalDate(start);
  const horizon = makeLocalDate(year + HORIZON_YEARS, month, day);
  // Dates compare as text, which is also their order in time. An `until` before the start
  // therefore ends the walk on its first day, with an empty list.
  const last = rule.endMode === 'until' && rule.until < horizon ? rule.until : horizon;
  const wanted = rule.endMode === 'count' ? Math.min(rule.count, maximum) : maximum;

  const dates: LocalDate[] = [];
  const span = daysBetween(start, horizon);
  // Weekly rules without weekdays match nothing; the span is what ends the walk for them.
  for (let offset = 0; offset <= span && dates.length < wanted; offset++) {
    const date = addDays(start, offset);
    if (date > last) break;
    if (repeatsOn(rule, start, date)) dates.push(date);
  }
  return dates;
}

function repeatsOn({ freq, weekdays }: Repeat, start: LocalDate, date: LocalDate): boolean {
  switch (freq) {
    case 'daily':
      return true;
    case 'every-other-day':
      return daysBetween(start, date) % 2 === 0;
    case 'weekly':
      return weekdays.includes(weekdayOf(date));
    case 'biweekly':
      // Whole weeks are compared, not days: from Wednesday 2026-03-18 the week starts on 03-16, so
      // Monday 03-30 fits, being in the week 14 days on, and 03-23 does not.
      return weekdays.includes(weekdayOf(date)) && daysBetween(weekStart(start), weekStart(date)) % 14 === 0;
    case 'monthly': {
      const { year, month, day } = splitLocalDate(date);
      // Measured against the start's day each time, so a short month doesn't shift the later ones:
      // 01-31 gives 02-28 and then 03-31 again.
      return day === Math.min(splitLocalDate(start).day, daysInMonth(year, month));
    }
  }
}

export function bookingSeriesDates(start: LocalDate, weekdays: readonly number[], weeks: number): LocalDate[] {
  // The last day is included, hence the minus one: four weeks from Tuesday 2026-03-03 end on
  // Monday 03-30, and a fifth Tuesday stays out.
  return recurrenceDates(start, { freq: 'weekly', weekdays, endMode: 'until', until: addDays(start, weeks * 7 - 1) });
}

export function createSeriesButtonLabel(count: number): string {
  return `Создать ${countWithPlural(count, 'тренировку', 'тренировки', 'тренировок')}`;
}
