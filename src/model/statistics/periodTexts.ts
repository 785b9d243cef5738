import { MONTH_NAMES } from '@/core/dates/calendarNames';
import { formatDateRange, formatDateRu, formatDayMonth } from '@/core/dates/dateTexts';
import { splitLocalDate } from '@/core/dates/localDate';
import { monthEndOf, monthStartOf } from '@/core/dates/weeksAndMonths';
import { pad2 } from '@/core/text/numbers';
import type { LocalDate } from '@/model/records/values';
import { isDateInPeriod, type Period, type PeriodKind } from './periods';

/** «2026 год», «Март 2026», «2–8 марта» */
export function formatPeriodTitle({ kind, start, end }: Period): string {
  const { year, month } = splitLocalDate(start);
  if (kind === 'year') return `${year} год`;
  return kind === 'month' ? `${MONTH_NAMES[month - 1]} ${year}` : formatDateRange(start, end);
}

export function statsPeriodSubtitle(period: Period, today: LocalDate): string {
  if (!isDateInPeriod(period, today)) return formatDateRange(period.start, period.end);
  if (period.kind === 'week') return 'идёт неделя';
  return period.kind === 'year'
    ? `по ${formatDayMonth(today)}`
    : `${formatDateRange(period.start, today)} · идёт месяц`;
}

/** «2025», «мар 2025», «1–15 мар» */
export function formatComparisonLabel(from: LocalDate, to: LocalDate, kind: PeriodKind): string {
  if (kind === 'year') return from.slice(0, 4);
  if (kind === 'month' && from === monthStartOf(from) && to === monthEndOf(from)) return formatShortMonthYear(from);
  return from === to ? formatDateRu(to, 'short') : `${splitLocalDate(from).day}–${formatDateRu(to, 'short')}`;
}

/** «мар 2025» */
export function formatShortMonthYear(date: LocalDate): string {
  return `${formatDateRu(date, 'month')} ${date.slice(0, 4)}`;
}

/** «3.03–9.03» */
export function formatShortDateRange(from: LocalDate, to: LocalDate): string {
  return `${formatDayDotMonth(from)}–${formatDayDotMonth(to)}`;
}

/** «3.03» */
export function formatDayDotMonth(date: LocalDate): string {
  const { month, day } = splitLocalDate(date);
  return `${day}.${pad2(month)}`;
}
