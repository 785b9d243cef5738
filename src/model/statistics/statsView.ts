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
  readonly current: boolean;
  /** The coach's first week or month: there is nothing to compare it with. */
  readonly first: boolean;
  readonly stats: PeriodStats;
  /** As much of the period before as has passed of this one. Like the next two, null when the coach began later. */
  readonly prev: PeriodStats | null;
  readonly prevFull: PeriodStats | null;
  readonly lastYear: PeriodStats | null;
  readonly series: readonly PeriodEntry[];
  readonly seriesUnit: SeriesUnit;
}

export function buildStatsView(input: StatsInput, kind: CalendarKind, anchor: LocalDate, today: LocalDate): StatsView {
  const period = periodRangeOf(kind, anchor);
  const prevFull = comparedStats(input, shiftPeriod(period, -1), today);
  return {
    kind,
    period,
    current: isDateInPeriod(period, today),
    first: kind !== 'year' && !prevFull,
    stats: computePeriodStats(input, period.start, period.end, today),
    prev: comparedStats(input, comparisonRange(period, today, 'prev'), today),
    prevFull,
    lastYear: comparedStats(input, comparisonRange(period, today, 'year'), today),
    series: periodSeries(input, kind, today, { end: anchor }),
    seriesUnit: kind === 'week' ? 'week' : 'month',
  };
}

export function buildCustomStatsView(input: StatsInput, from: LocalDate, to: LocalDate, today: LocalDate): StatsView {
  const period = { kind: 'custom', start: from, end: to } as const;
  const ranges = customComparisonRanges(from, to);
  const prev = comparedStats(input, ranges.prev, today);
  const seriesUnit = daysOfRange(from, to) >= MONTHLY_FROM_DAYS ? 'month' : 'week';
  return {
    kind: period.kind,
    period,
    current: isDateInPeriod(period, today),
    first: false,
    stats: computePeriodStats(input, from, to, today),
    prev,
    prevFull: prev,
    // Of more than a year, the one a year earlier is largely the same days.
    lastYear: ranges.year.end < from ? comparedStats(input, ranges.year, today) : null,
    series: seriesBetween(input, seriesUnit, period, today),
    seriesUnit,
  };
}

/** There is nothing to compare with before the coach began. */
function comparedStats(input: StatsInput, { start, end }: DateRange, today: LocalDate): PeriodStats | null {
  const firstActivity = firstActivityDate(input);
  return firstActivity && end >= firstActivity ? computePeriodStats(input, start, end, today) : null;
}
