/*
 * Works out how a tape metric has changed and puts measurements into short texts. A trend is built
 * from the points that have a value, and its deltas compare the latest of them with an earlier
 * one. The texts for limbs keep the right side before the left, an order that the summary takes
 * from the views.
 */
import { countWithPlural } from '@/core/text/plural';
import type { BodyMeasurement, MeasurementKey } from '@/model/records/body';
import { type MeasurementMetric, measurementView } from './measurementMetrics';
import {
  type BodyMetric,
  bodyMetricDelta,
  deltaArrow,
  formatBodyMetricDelta,
  formatBodyMetricValue,
  type MetricDelta,
  type MetricPoint,
  rawBodyMetricPoints,
} from './metric';

export interface MetricTrend {
  readonly points: readonly MetricPoint<BodyMeasurement>[];
  readonly latest: MetricPoint<BodyMeasurement> | null;
  readonly sincePrevious: MetricDelta | null;
  /** Needs three points: with two it would repeat the other. */
  readonly sinceFirst: MetricDelta | null;
}

export const SECTION_MEASUREMENT_KEYS: readonly MeasurementKey[] = ['waistCm', 'bellyCm', 'hipsCm'];

/**
 * The order is the priority: measurementSummaryText keeps the first two views that have a value. A
 * mistyped id would not fail but become the waist.
 */
const SUMMARY_VIEWS = [
  'waistCm',
  'bellyCm',
  'hipsCm',
  'chestCm',
  'weightKg',
  'neckCm',
  'arm',
  'forearm',
  'thigh',
  'calf',
].map(measurementView);

/** The measurements are sorted, oldest first. */
export function metricTrend(measurements: readonly BodyMeasurement[], metric: MeasurementMetric): MetricTrend {
  // Measurements without this metric drop out, so "previous" means the last earlier one that has
  // it, not the neighbouring record.
  const points = rawBodyMetricPoints(measurements, metric.key);
  const latest = points.at(-1) ?? null;
  // With no earlier point the delta is null, which covers an empty history and a single value.
  const since = (earlier: MetricPoint<BodyMeasurement> | undefined) =>
    bodyMetricDelta(metric, earlier?.analysis, latest?.analysis);
  return {
    points,
    latest,
    sincePrevious: since(points.at(-2)),
    sinceFirst: points.length >= 3 ? since(points[0]) : null,
  };
}

/** «▲ +0,5 / −0,2», right side first; the arrow is the right side's. */
export function formatPairDeltas(
  metric: Pick<BodyMetric, 'digits'>,
  right: MetricDelta | null,
  left: MetricDelta | null,
  withArrow: boolean,
): string | null {
  // Null only when neither side can be compared; with one side missing, a dash keeps its place so
  // that right and left are not confused.
  if (!right && !left) return null;
  const sides = [right, left].map((delta) => (delta ? formatBodyMetricDelta(metric, delta.value) : '—'));
  // A missing or unchanged right side gives no arrow, and the trim removes the space left in
  // front.
  return `${withArrow ? deltaArrow(right?.value ?? 0) : ''} ${sides.join(' / ')}`.trim();
}

export function pluralMeasurements(n: number): string {
  return countWithPlural(n, 'замер', 'замера', 'замеров');
}

/** «талия 80,0 · рука 32,0 / 31,5»: the two most telling things that were measured; empty when nothing was. */
export function measurementSummaryText(measurement: BodyMeasurement): string {
  return SUMMARY_VIEWS.flatMap(({ label, metrics }) => {
    const values = metrics.flatMap((metric) => {
      const value = measurement[metric.key];
      // The empty array makes flatMap skip a value that was not measured. A limb measured on one
      // side shows one number, and a view with none disappears before the cut to two.
      return value === undefined ? [] : formatBodyMetricValue(metric, value);
    });
    return values.length > 0 ? `${label.toLowerCase()} ${values.join(' / ')}` : [];
  })
    .slice(0, 2)
    .join(' · ');
}
