import { sumOf } from '@/core/arithmetic';
import { formatDateRu } from '@/core/dates/dateTexts';
import { splitLocalDate } from '@/core/dates/localDate';
import type { LocalDate } from '@/model/records/values';
import { firstActivityDate } from './activity';
import { isOnLeave } from './capacity';
import { computePeriodStats, type PeriodStats } from './periodStats';
import { type CalendarKind, type DateRange, isDateInPeriod, type Period, periodRangeOf, shiftPeriod } from './periods';
import { formatDayDotMonth } from './periodTexts';
import type { StatsInput } from './statsInput';

export type SeriesUnit = 'week' | 'month';

/** One bar of a chart. */
export interface PeriodEntry {
  readonly period: Period<SeriesUnit>;
  readonly label: string;
  readonly stats: PeriodStats;
  readonly current: boolean;
  readonly future: boolean;
  /** The coach was away for all of it. */
  readonly leave: boolean;
}

export type StatsValue = (stats: PeriodStats) => number | null;

const MOST_HISTORY_MONTHS = 60;

/** Fewer months than this make no record. */
const LEAST_HISTORY_MONTHS = 3;

/** The oldest first. A year is told by its twelve months; weeks and months count back from the one that holds `end`. */
export function periodSeries(
  input: StatsInput,
  kind: CalendarKind,
  today: LocalDate,
  { count = 12, end = today }: { readonly count?: number; readonly end?: LocalDate } = {},
): readonly PeriodEntry[] {
  if (kind === 'year') return periodSeries(input, 'month', today, { end: periodRangeOf(kind, end).end });
  const last = periodRangeOf(kind, end);
  return Array.from({ length: count }, (_, i) => buildPeriodStats(input, shiftPeriod(last, i + 1 - count), today));
}

/** The first and the last entry count only their days inside the range. */
export function seriesBetween(
  input: StatsInput,
  unit: SeriesUnit,
  { start, end }: DateRange,
  today: LocalDate,
): readonly PeriodEntry[] {
  const entries: PeriodEntry[] = [];
  for (let period = periodRangeOf(unit, start); period.start <= end; period = shiftPeriod(period, 1)) {
    const inside = { start: period.start < start ? start : period.start, end: period.end > end ? end : period.end };
    entries.push(buildPeriodStats(input, period, today, inside));
  }
  return entries;
}

/** The three months before this one. */
export function recentMonths(input: StatsInput, today: LocalDate): readonly PeriodEntry[] {
  return periodSeries(input, 'month', today, { count: 4 }).slice(0, -1);
}

/**
 * The coach's best month, of equal ones the earliest; null until he has worked through a few whole ones. The first month
 * and the running one take part: one that is best already, though only in part his, is the record all the more.
 */
export function bestMonthBy(input: StatsInput, today: LocalDate, value: StatsValue): PeriodEntry | null {
  const first = firstActivityDate(input);
  if (!first) return null;
  const count = Math.min(MOST_HISTORY_MONTHS, monthNumber(today) - monthNumber(first) + 1);
  const months = periodSeries(input, 'month', today, { count });
  if (months.filter((entry) => isClosed(entry, first)).length < LEAST_HISTORY_MONTHS) return null;
  return months.toSorted((a, b) => (value(b.stats) ?? 0) - (value(a.stats) ?? 0))[0] ?? null;
}

export function averageOverClosedPeriods(
  series: readonly PeriodEntry[],
  value: StatsValue,
  firstActivity: LocalDate | null,
): number | null {
  const values = series.flatMap((entry) => (isClosed(entry, firstActivity) ? (value(entry.stats) ?? []) : []));
  return values.length > 0 ? sumOf(values, (it) => it) / values.length : null;
}

function monthNumber(date: LocalDate): number {
  const { year, month } = splitLocalDate(date);
  return year * 12 + month;
}

function isClosed({ current, future, leave, period }: PeriodEntry, firstActivity: LocalDate | null): boolean {
  return !current && !future && !leave && firstActivity !== null && period.start >= firstActivity;
}

function buildPeriodStats(
  input: StatsInput,
  period: Period<SeriesUnit>,
  today: LocalDate,
  { start, end }: DateRange = period,
): PeriodEntry {
  return {
    period,
    label: period.kind === 'week' ? formatDayDotMonth(start) : formatDateRu(start, 'month'),
    stats: computePeriodStats(input, start, end, today),
    current: isDateInPeriod(period, today),
    future: start > today,
    leave: isOnLeave(input.coachLeavePeriods, start, end),
  };
}
