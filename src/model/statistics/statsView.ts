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
  /** As much of the period before as has passed of this one. */
  readonly prev: PeriodStats;
  readonly prevFull: PeriodStats;
  readonly lastYear: PeriodStats;
  readonly series: readonly PeriodEntry[];
  readonly seriesUnit: SeriesUnit;
}

export function buildStatsView(input: StatsInput, kind: CalendarKind, anchor: LocalDate, today: LocalDate): StatsView {
  const over = ({ start, end }: DateRange) => computePeriodStats(input, start, end, today);
  const period = periodRangeOf(kind, anchor);
  const before = shiftPeriod(period, -1);
  const firstActivity = firstActivityDate(input);
  return {
    kind,
    period,
    current: isDateInPeriod(period, today),
    first: kind !== 'year' && (!firstActivity || before.end < firstActivity),
    stats: over(period),
    prev: over(comparisonRange(period, today, 'prev')),
    prevFull: over(before),
    lastYear: over(comparisonRange(period, today, 'year')),
    series: periodSeries(input, kind, today, { end: anchor }),
    seriesUnit: kind === 'week' ? 'week' : 'month',
  };
}

export function buildCustomStatsView(input: StatsInput, from: LocalDate, to: LocalDate, today: LocalDate): StatsView {
  const over = ({ start, end }: DateRange) => computePeriodStats(input, start, end, today);
  const period = { kind: 'custom', start: from, end: to } as const;
  const { prev, year } = customComparisonRanges(from, to);
  const seriesUnit = daysOfRange(from, to) >= MONTHLY_FROM_DAYS ? 'month' : 'week';
  return {
    kind: period.kind,
    period,
    current: isDateInPeriod(period, today),
    first: false,
    stats: over(period),
    prev: over(prev),
    prevFull: over(prev),
    lastYear: over(year),
    series: seriesBetween(input, seriesUnit, period, today),
    seriesUnit,
  };
}
