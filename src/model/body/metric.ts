import { roundTo } from '@/core/arithmetic';
import { formatDateRu } from '@/core/dates/dateTexts';
import { isFiniteNumber } from '@/core/narrow';
import type { MeasuredValues } from '@/model/records/body';

/** Something measured on a body, by an analyser or with a tape. */
export interface BodyMetric<Key extends string = string> {
  readonly key: Key;
  /** Short, for a chip. */
  readonly label: string;
  readonly title: string;
  /** Empty for a bare index. */
  readonly unit: string;
  readonly digits: number;
  /** A change of a neutral metric is never judged. */
  readonly better: 'up' | 'down' | 'neutral';
  readonly min: number;
  readonly max: number;
}

export interface MetricDelta {
  readonly value: number;
  readonly tone: 'good' | 'bad' | 'neutral';
}

/** A point of a chart; `analysis` is the record that it stands for, a tape measurement too. */
export interface MetricPoint<Source> {
  readonly analysis: Source;
  readonly value: number;
}

export function isBodyMetricInRange(metric: Pick<BodyMetric, 'min' | 'max'>, value: unknown): value is number {
  return isFiniteNumber(value) && value >= metric.min && value <= metric.max;
}

/** The records that have a value, in the given order. */
export function metricPoints<Source>(
  records: readonly Source[],
  read: (record: Source) => number | undefined,
): MetricPoint<Source>[] {
  return records.flatMap((analysis) => {
    const value = read(analysis);
    return isFiniteNumber(value) ? [{ analysis, value }] : [];
  });
}

/** Reads the stored field only. */
export function rawBodyMetricPoints<Key extends string, Source extends MeasuredValues<Key>>(
  records: readonly Source[],
  key: Key,
): MetricPoint<Source>[] {
  return metricPoints(records, (record: MeasuredValues<Key>) => record[key]);
}

export function bodyMetricDelta<Key extends string>(
  metric: BodyMetric<Key>,
  earlier: NoInfer<MeasuredValues<Key>> | null | undefined,
  later: NoInfer<MeasuredValues<Key>> | null | undefined,
): MetricDelta | null {
  return deltaOfValues(metric, earlier?.[metric.key], later?.[metric.key]);
}

export function deltaOfValues(
  metric: Pick<BodyMetric, 'digits' | 'better'>,
  earlier: number | undefined,
  later: number | undefined,
): MetricDelta | null {
  if (!isFiniteNumber(earlier) || !isFiniteNumber(later)) return null;
  const value = roundTo(later - earlier, metric.digits);
  if (value === 0 || metric.better === 'neutral') return { value, tone: 'neutral' };
  const direction = value > 0 ? 'up' : 'down';
  return { value, tone: direction === metric.better ? 'good' : 'bad' };
}

/** With exactly the metric's digits: «24,0». */
export function formatBodyMetricValue(metric: Pick<BodyMetric, 'digits'>, value: number): string {
  return value.toFixed(metric.digits).replace('.', ',');
}

export function formatBodyMetricDelta(metric: Pick<BodyMetric, 'digits'>, delta: number): string {
  const amount = formatBodyMetricValue(metric, Math.abs(delta));
  if (delta === 0) return amount;
  return `${delta > 0 ? '+' : '−'}${amount}`;
}

export function deltaArrow(delta: number): string {
  if (delta === 0) return '';
  return delta > 0 ? '▲' : '▼';
}

/** «72,5 кг»; a bare index stays as it is. */
export function withBodyUnit({ unit }: Pick<BodyMetric, 'unit'>, amount: string): string {
  return unit ? `${amount} ${unit}` : amount;
}

/** «Вес, кг» */
export function titleWithUnit(title: string, unit: string): string {
  return unit ? `${title}, ${unit}` : title;
}

/** «▲ +1,5», «▼ −2,0», «0,0» */
export function formatMetricDelta(metric: Pick<BodyMetric, 'digits'>, { value }: MetricDelta): string {
  return `${deltaArrow(value)} ${formatBodyMetricDelta(metric, value)}`.trim();
}

/** «Вес, кг — с 5 мар: −2,5»: the change from the first point to the last, when there are two. */
export function seriesCaption(
  metric: BodyMetric,
  [first, ...later]: readonly MetricPoint<{ readonly measuredOn: string }>[],
  today: string,
): string {
  const name = titleWithUnit(metric.label, metric.unit);
  const change = deltaOfValues(metric, first?.value, later.at(-1)?.value);
  if (!first || !change) return name;
  return `${name} — с ${formatDateRu(first.analysis.measuredOn, 'short', today)}: ${formatBodyMetricDelta(metric, change.value)}`;
}
