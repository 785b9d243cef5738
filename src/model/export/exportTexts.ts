/*
 * Writes the numbers, counts, changes and dates of an export in Russian. Counts share one table of
 * noun forms, whether the number in front is grouped or plain. Dates are cut out of their text by
 * position and never become Date objects, so no time zone can move a day.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { formatNumberRu } from '@/core/text/numbers';
import { countWithPlural, pickPluralRu } from '@/core/text/plural';
import type { LocalDate } from '@/model/records/values';

/**
 * Each noun has its forms for one, few and many, as with 1, 2 and 5. Both count functions take
 * them by position, so the order matters.
 */
const NOUNS = {
  payment: ['платёж', 'платежа', 'платежей'],
  pack: ['пакет', 'пакета', 'пакетов'],
  workout: ['тренировка', 'тренировки', 'тренировок'],
  set: ['подход', 'подхода', 'подходов'],
  visit: ['занятие', 'занятия', 'занятий'],
  analysis: ['анализ', 'анализа', 'анализов'],
  measure: ['замер', 'замера', 'замеров'],
  exercise: ['упражнение', 'упражнения', 'упражнений'],
  record: ['рекорд', 'рекорда', 'рекордов'],
  sheet: ['лист', 'листа', 'листов'],
} as const;

export const formatRu = (n: number) => formatNumberRu(n, 3);

/** «1234 подхода», for the sheets. */
export function plainCount(n: number, noun: keyof typeof NOUNS): string {
  const [one, few, many] = NOUNS[noun];
  return countWithPlural(n, one, few, many);
}

/** «1 234 подхода», for the screen. */
export function countWithPluralRu(n: number, noun: keyof typeof NOUNS): string {
  const [one, few, many] = NOUNS[noun];
  return `${formatRu(n)} ${pickPluralRu(n, one, few, many)}`;
}

/**
 * The sign is chosen first and the number is formatted without it, so a fall shows a true minus
 * sign and not a hyphen. A change of −2 reads «−2 кг», and zero has no sign.
 */
export function formatSignedDelta(value: number, unit: string): string {
  const sign = value === 0 ? '' : value > 0 ? '+' : '−';
  return `${sign}${formatRu(Math.abs(value))} ${unit}`;
}

/** Unlike a delta, no change reads «+0 %». */
export const formatTrend = (percent: number) => `${percent < 0 ? '−' : '+'}${Math.abs(percent)} %`;

const formatLongDate = (date: LocalDate) => `${formatDayMonth(date)} ${date.slice(0, 4)}`;

/** «1 января — 31 мая 2025». */
export function formatPeriodRange(first: LocalDate, last: LocalDate): string {
  // The first date shows its year only when the years differ: «1 декабря 2024 — 31 января 2025».
  return `${first.slice(0, 4) === last.slice(0, 4) ? formatDayMonth(first) : formatLongDate(first)} — ${formatLongDate(last)}`;
}

/**
 * Expects yyyy-mm-dd: 2025-01-18 gives 18.01.
 */
const formatDayMonthDots = (date: LocalDate) => `${date.slice(8, 10)}.${date.slice(5, 7)}`;

export const formatDateDots = (date: LocalDate) => `${formatDayMonthDots(date)}.${date.slice(0, 4)}`;

/** Writes days as «18.01», or all as «18.01.25» when one of them lies in another year than the period's end. */
export function shortDates(of: readonly { readonly date: LocalDate }[], to: LocalDate) {
  // One form serves the whole list, so a single row from 2024 in a period ending in 2025 puts the
  // year on all of them. An empty list takes the short form. The pattern in numFmt and the
  // function in text describe the same form and must change together.
  return of.every(({ date }) => date.slice(0, 4) === to.slice(0, 4))
    ? { numFmt: 'dd.mm', text: formatDayMonthDots }
    : { numFmt: 'dd.mm.yy', text: (date: LocalDate) => `${formatDayMonthDots(date)}.${date.slice(2, 4)}` };
}
