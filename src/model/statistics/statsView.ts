/*
 * Gathers what the statistics screen shows for one chosen period: its own figures, the figures to
 * compare them with and the series for the chart. One builder serves calendar periods, the other a
 * free range, and both return the same shape. Earlier ranges go through one check that gives null
 * where a comparison would mean nothing.
 */
import type { LocalDate } from '@/model/records/values';
import { firstActivityDate } from './activity';
import { type PeriodEntry, periodSeries, type SeriesUnit, seriesBetween } from './periodSeries';
import { computePeriodStats, type PeriodStats } from './periodStats';
import {
  type CalendarKind,
  comparisonRange,
  customComparisonRanges,
  type DateRange,
  daysOfRange,
  isComparable,
  isDateInPeriod,
  type Period,
  type PeriodKind,
  periodRangeOf,
  shiftPeriod,
} from './periods';
import type { StatsInput } from './statsInput';

/** From half a year on, a range is charted by months. */
const MONTHLY_FROM_DAYS = 183;

/** What the statistics show for one choice of period. */
export interface StatsView {
  readonly kind: PeriodKind;
  readonly period: Period;
  /**
   * True when today falls within the period.
   */
  readonly current: boolean;
  /** The coach's first week or month: there is nothing to compare it with. */
  readonly first: boolean;
  readonly stats: PeriodStats;
  /** As much of the period before as has passed of this one. Like the next two, null before the coach's time. */
  readonly prev: PeriodStats | null;
  readonly prevFull: PeriodStats | null;
  readonly lastYear: PeriodStats | null;
  readonly series: readonly PeriodEntry[];
  readonly seriesUnit: SeriesUnit;
}

export function buildStatsView(input: StatsInput, kind: CalendarKind, anchor: LocalDate, today: LocalDate): StatsView {
  const period = periodRangeOf(kind, anchor);
  // Computed ahead of the record because the flag for a first period depends on it as well.
  const prevFull = comparedStats(input, shiftPeriod(period, -1), today, kind);
  return {
    kind,
    period,
    current: isDateInPeriod(period, today),
    first: kind !== 'year' && !prevFull,
    stats: computePeriodStats(input, period.start, period.end, today),
    prev: comparedStats(input, comparisonRange(period, today, 'prev'), today, kind),
    prevFull,
    lastYear: comparedStats(input, comparisonRange(period, today, 'year'), today, kind),
    series: periodSeries(input, kind, today, { end: anchor }),
    seriesUnit: kind === 'week' ? 'week' : 'month',
  };
}

/**
 * A free range has one earlier range to compare with, so prev and prevFull are the same record and
 * the load gets the same base as the other metrics.
 */
export function buildCustomStatsView(input: StatsInput, from: LocalDate, to: LocalDate, today: LocalDate): StatsView {
  const period = { kind: 'custom', start: from, end: to } as const;
  const ranges = customComparisonRanges(from, to);
  const prev = comparedStats(input, ranges.prev, today, period.kind);
  // A range of 182 days is charted by weeks, one of 183 by months.
  const seriesUnit = daysOfRange(from, to) >= MONTHLY_FROM_DAYS ? 'month' : 'week';
  return {
    kind: period.kind,
    period,
    current: isDateInPeriod(period, today),
    first: false,
    stats: computePeriodStats(input, from, to, today),
    prev,
    prevFull: prev,
    lastYear: ranges.year && comparedStats(input, ranges.year, today, period.kind),
    series: seriesBetween(input, seriesUnit, period, today),
    seriesUnit,
  };
}

/**
 * The check against the first activity date comes before the computing, so a range that cannot be
 * compared yields null and not a record of zeros.
 */
function comparedStats(input: StatsInput, range: DateRange, today: LocalDate, kind: PeriodKind): PeriodStats | null {
  return isComparable(range, firstActivityDate(input), kind)
    ? computePeriodStats(input, range.start, range.end, today)
    : null;
}
