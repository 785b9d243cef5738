/*
 * Prepares the top of the statistics screen for one chosen metric: its label, the small remarks
 * beside it and the bar chart with its tip. All of it is drawn from one source object that holds
 * the metric, the period on view, the records and today's date. The metric reads its own figure
 * out of any period's statistics, so the same code serves income, workouts, price and load. Bars
 * stay in the order of the view's series, and the tip relies on that to get from a bar back to its
 * statistics.
 */
import { formatDateRange, formatMonthName } from '@/core/dates/dateTexts';
import { formatNumberRu } from '@/core/text/numbers';
import { formatCompactAmount, formatRubles, roundToHundred } from '@/model/money/amounts';
import type { LocalDate } from '@/model/records/values';
import { firstActivityDate } from './activity';
import type { StatsBar } from './barScale';
import { averageOverClosedPeriods, bestMonthBy, periodSeries } from './periodSeries';
import type { PeriodStats } from './periodStats';
import { formatComparisonLabel } from './periodTexts';
import {
  type ChangeTone,
  comparisonBaseFor,
  formatMetricValue,
  metricComparison,
  type StatMetric,
  workoutsPerWeekText,
} from './statMetrics';
import type { StatsInput } from './statsInput';
import type { StatsView } from './statsView';

/** What the headline of the statistics is drawn from. */
export interface HeadlineSource {
  readonly metric: StatMetric;
  readonly view: StatsView;
  readonly input: StatsInput;
  readonly today: LocalDate;
}

interface HeadlinePill {
  /**
   * Tells the remarks of one headline apart; each key is added at most once.
   */
  readonly key: 'delta-prev' | 'delta-year' | 'pending' | 'record' | 'year-avg' | 'year-perweek';
  readonly text: string;
  readonly tone: ChangeTone | 'warning';
}

interface HeadlineChart {
  readonly data: readonly StatsBar[];
  readonly avg: number | null;
  readonly avgLabel: string | undefined;
  readonly tip: string;
  readonly tickEvery: number;
}

/** The load counts the hours booked ahead, so its range runs to the period's end. */
export function headlineLabel({ metric, view: { kind, period, stats }, today }: HeadlineSource): string {
  const isWhole = metric.key === 'load' && (kind === 'week' || kind === 'month');
  return `${metric.title} · ${formatDateRange(stats.from, isWhole ? period.end : stats.to, today)}`;
}

export function headlinePills(source: HeadlineSource): readonly HeadlinePill[] {
  const { metric, view } = source;
  // The view's first period has nothing before it to be compared with.
  const pills = view.first ? [] : comparisonPills(source);
  // Money still awaited belongs to the period that is running, so past periods do not show it.
  if (view.current && metric.key === 'received' && view.stats.pending > 0) {
    pills.push({ key: 'pending', text: `ждём ${formatRubles(view.stats.pending)}`, tone: 'warning' });
  }
  const record = recordText(source);
  if (record) pills.push({ key: 'record', text: record, tone: 'neutral' });
  // The average is worked out just for income in a year. Null means there is none, while an
  // average of 0 would still be shown.
  const average = view.kind === 'year' && metric.key === 'received' ? seriesAverage(source) : null;
  if (average !== null) {
    pills.push({
      key: 'year-avg',
      text: `в среднем ${formatRubles(roundToHundred(average))} в месяц`,
      tone: 'neutral',
    });
  }
  if (view.kind === 'year' && metric.key === 'workouts') {
    pills.push({ key: 'year-perweek', text: workoutsPerWeekText(view.stats), tone: 'neutral' });
  }
  return pills;
}

export function headlineChart(source: HeadlineSource): HeadlineChart {
  const { metric, view } = source;
  const data = headlineBars(source);
  const avg = seriesAverage(source);
  // Income and workouts add up over time, so their average needs "per week" or "per month" in a
  // custom range. A price or a load does not.
  const isSum = metric.key === 'received' || metric.key === 'workouts';
  const perUnit = view.seriesUnit === 'week' ? ' в неделю' : ' в месяц';
  // More than eight weekly labels crowd the axis, so every second one is drawn. Past twelve bars
  // of either unit about six labels remain: 20 bars give ceil(20 / 6) = 4, a label at every fourth
  // bar.
  const isDense = view.seriesUnit === 'week' && data.length > 8;
  return {
    data,
    avg,
    avgLabel: avg
      ? `в среднем ${averageText(metric, avg)}${view.kind === 'custom' && isSum ? perUnit : ''}`
      : undefined,
    tip: selectedTip(metric, view, data),
    tickEvery: data.length > 12 ? Math.ceil(data.length / 6) : isDense ? 2 : 1,
  };
}

export function axisText({ key, unit }: StatMetric, value: number): string {
  // A price is written out in full, because shortening it would hide the small differences that
  // matter there.
  if (unit === '₽' && key !== 'price') return formatCompactAmount(value, 2);
  // Half of an axis of 1, 3 or 5 workouts is no whole number.
  return formatNumberRu(value, 1) + (unit === '%' ? '%' : '');
}

function comparisonPills({ metric, view, today }: HeadlineSource): HeadlinePill[] {
  const { kind, stats, lastYear } = view;
  // Returns a list of one or none, so that a comparison that cannot be made disappears when the
  // lists are joined.
  const pill = (key: HeadlinePill['key'], base: PeriodStats | null) => {
    const comparison = metricComparison(metric, stats, base, kind, base ? formatComparisonLabel(base, today) : '');
    return comparison ? [{ key, ...comparison }] : [];
  };
  // The year-earlier comparison is added just for months and custom ranges.
  return [
    ...pill('delta-prev', comparisonBaseFor(metric, view)),
    ...(kind === 'month' || kind === 'custom' ? pill('delta-year', lastYear) : []),
  ];
}

function recordText({ metric, view, input, today }: HeadlineSource): string | null {
  // Records are kept by month and for amounts that add up, so other views and metrics have none.
  if (view.kind !== 'month' || (metric.key !== 'received' && metric.key !== 'workouts')) return null;
  const best = bestMonthBy(input, today, metric.value);
  const value = best && metric.value(best.stats);
  // A best month of 0 is no record.
  if (!best || !value) return null;
  const { start } = best.period;
  // When the month on view holds the record itself, naming it again would say nothing.
  if (start === view.period.start) return 'лучший месяц за всё время';
  return `рекорд — ${formatMonthName(start)} ${start.slice(0, 4)}: ${formatMetricValue(metric, value)}`;
}

function seriesAverage({ metric, view, input }: HeadlineSource): number | null {
  // The period still running is left out, as its unfinished figure would pull the average down.
  return averageOverClosedPeriods(view.series, metric.value, firstActivityDate(input));
}

function headlineBars({ metric, view, input, today }: HeadlineSource): readonly StatsBar[] {
  const { kind, series, period, prevFull } = view;
  const firstActivity = firstActivityDate(input);
  // Only a year has ghost bars, the same months one year earlier. They are matched by position, so
  // both series must start at the same month and use the same step.
  const yearBefore = kind === 'year' && prevFull ? periodSeries(input, 'year', today, { end: prevFull.from }) : [];
  return series.map((entry, index) => {
    const ghost = yearBefore[index];
    // Null means there is no figure, as with a price when nobody came. The bar is then drawn at 0
    // but marked empty, which keeps it apart from a real 0.
    const value = metric.value(entry.stats);
    return {
      label: entry.label,
      value: value ?? 0,
      ahead: entry.current ? stillAhead(metric, entry.stats) : 0,
      ghost: (ghost && metric.value(ghost.stats)) ?? 0,
      selected: kind === 'year' ? entry.current : kind !== 'custom' && entry.period.start === period.start,
      empty: value === null || entry.future || entry.leave || !firstActivity || entry.period.end < firstActivity,
      note: entry.leave && !series[index - 1]?.leave ? 'отпуск' : undefined,
    };
  });
}

/**
 * What is expected on top of the current bar: booked workouts or awaited money. Other metrics have
 * nothing to add.
 */
function stillAhead({ key }: StatMetric, stats: PeriodStats): number {
  if (key === 'workouts') return stats.plannedWorkouts;
  return key === 'received' ? stats.pending : 0;
}

function averageText(metric: StatMetric, average: number): string {
  // Rounds to tens, so 2,346 becomes 2,350. The compact form used for other sums would be too
  // coarse for a price.
  if (metric.key === 'price') return formatRubles(Math.round(average / 10) * 10);
  return metric.unit === '₽' ? `${formatCompactAmount(average)}\u00a0₽` : formatMetricValue(metric, average);
}

/** In a year the tip points at this month's bar, so it tells that bar's figure and not the year's. */
function selectedTip(metric: StatMetric, view: StatsView, bars: readonly StatsBar[]): string {
  const selected = bars.find((bar) => bar.selected);
  // A custom range selects no bar, so the search finds nothing and the figure falls back to the
  // whole period.
  const value = metric.value((view.series.find((_, index) => bars[index]?.selected) ?? view).stats);
  const figure = value === null ? '—' : formatMetricValue(metric, value);
  if (view.kind === 'custom')
    return `${bars.length} ${view.seriesUnit === 'week' ? 'нед.' : 'мес.'} · за период ${figure}`;
  // Covers both a missing bar and one with nothing expected.
  if (!selected?.ahead) return figure;
  return metric.key === 'workouts'
    ? `${figure} + ${selected.ahead} записано`
    : `${figure} · ждём ${formatRubles(selected.ahead)}`;
}
