import { formatDateRu } from '@/core/dates/dateTexts';
import { daysBetween, splitLocalDate, toLocalDateString } from '@/core/dates/localDate';
import { wholeMonthsBetween } from '@/core/dates/weeksAndMonths';
import { countWithPlural, daysWord } from '@/core/text/plural';
import type { LocalDate } from '@/model/records/values';

export const BODY_CHART_PERIODS = [
  { label: '3 мес', months: 3 },
  { label: '6 мес', months: 6 },
  { label: 'Год', months: 12 },
  { label: 'Всё', months: null },
] as const;

/** Of sorted points, those within so many months of the newest: a client who stopped measuring still has a chart. */
export function filterBodySeriesByPeriod<Point extends { readonly analysis: { readonly measuredOn: LocalDate } }>(
  points: readonly Point[],
  months: number | null,
): Point[] {
  const newest = points.at(-1);
  if (months === null || !newest) return [...points];
  const { year, month, day } = splitLocalDate(newest.analysis.measuredOn);
  // A day that the month lacks runs over into the next one.
  const cutoff = toLocalDateString(new Date(year, month - 1 - months, day));
  return points.filter(({ analysis }) => analysis.measuredOn >= cutoff);
}

/** «За 2 месяца — с 15 января по 15 марта», with the years when they differ; under a month it counts in days. */
export function measurementPeriodText(earlier: LocalDate, later: LocalDate): string {
  const months = wholeMonthsBetween(earlier, later);
  const days = daysBetween(earlier, later);
  const length = months >= 1 ? countWithPlural(months, 'месяц', 'месяца', 'месяцев') : `${days} ${daysWord(days)}`;
  const style = earlier.slice(0, 4) === later.slice(0, 4) ? 'day' : 'full';
  return `За ${length} — с ${formatDateRu(earlier, style)} по ${formatDateRu(later, style)}`;
}
