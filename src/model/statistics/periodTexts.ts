/*
 * Puts periods and compared ranges into Russian words for titles, subtitles and labels. Whole
 * years and months get their names and other ranges their dates; a period that contains today is
 * described by how far it has come.
 */
import { MONTH_NAMES } from '@/core/dates/calendarNames';
import { formatDateRange, formatDateRu, formatDayMonth } from '@/core/dates/dateTexts';
import { splitLocalDate } from '@/core/dates/localDate';
import { monthEndOf, monthStartOf } from '@/core/dates/weeksAndMonths';
import { pad2 } from '@/core/text/numbers';
import type { LocalDate } from '@/model/records/values';
import type { PeriodStats } from './periodStats';
import { isDateInPeriod, type Period, periodRangeOf } from './periods';

/** «2026 год», «Март 2026», «2–8 марта» */
export function formatPeriodTitle({ kind, start, end }: Period, today: LocalDate): string {
  // Months are numbered from 1, the list of names from 0.
  const { year, month } = splitLocalDate(start);
  if (kind === 'year') return `${year} год`;
  return kind === 'month' ? `${MONTH_NAMES[month - 1]} ${year}` : formatDateRange(start, end, today);
}

export function statsPeriodSubtitle(period: Period, today: LocalDate): string {
  // The title names the year.
  if (!isDateInPeriod(period, today)) return formatDateRange(period.start, period.end, period.end);
  // A running week needs no dates here, since its title already shows them.
  if (period.kind === 'week') return 'идёт неделя';
  return period.kind === 'year'
    ? `по ${formatDayMonth(today)}`
    : `${formatDateRange(period.start, today, today)} · идёт месяц`;
}

/** What a figure is compared with: «2025», «мар 2025», «1–15 мар», «1–15 мар 2025» */
export function formatComparisonLabel({ from, to }: Pick<PeriodStats, 'from' | 'to'>, today: LocalDate): string {
  const year = periodRangeOf('year', from);
  if (from === year.start && to === year.end) return from.slice(0, 4);
  // Both ends must match: 1–31 March 2025 becomes «мар 2025», while a month cut off on the 12th
  // keeps its dates.
  const isWholeMonth = from === monthStartOf(from) && to === monthEndOf(from);
  return isWholeMonth
    ? `${formatDateRu(from, 'month')} ${from.slice(0, 4)}`
    : formatDateRange(from, to, today, 'short');
}

/** «3.03» */
export function formatDayDotMonth(date: LocalDate): string {
  // Only the month is padded, so 3 March is «3.03» and not «03.03».
  const { month, day } = splitLocalDate(date);
  return `${day}.${pad2(month)}`;
}
