/*
 * Describes the body-composition metrics and reads their values out of analyses. The table of
 * stored metrics is the source for lookups by key, and the fat mass is added beside it with a
 * definition of its own. Charts and deltas take their numbers through bodyMetricValue, which hides
 * whether a metric is stored or computed. Code that needs a stored field has to turn the shown key
 * into a stored one first.
 */
import { roundTo } from '@/core/arithmetic';
import { isFiniteNumber } from '@/core/narrow';
import type { BodyMetricKey, MeasuredValues } from '@/model/records/body';
import { type BodyMetric, deltaOfValues, type MetricDelta, type MetricPoint, metricPoints } from './metric';

/** The stored metrics and the fat mass, which is derived and never stored. */
export type ShownBodyMetricKey = BodyMetricKey | 'fatMassKg';

type CompositionValues = MeasuredValues<BodyMetricKey>;

/**
 * The limits do more than describe: bodyScale compares a norm with `min` to decide whether a zone
 * lies under it, and no bar starts below `min`. `digits` sets how deltas are rounded.
 */
export const BODY_COMPOSITION_METRICS: readonly BodyMetric<BodyMetricKey>[] = [
  { key: 'fatPercent', label: 'Жир', title: 'Жировая масса', unit: '%', digits: 1, better: 'down', min: 1, max: 70 },
  { key: 'weightKg', label: 'Вес', title: 'Вес', unit: 'кг', digits: 1, better: 'neutral', min: 20, max: 300 },
  {
    key: 'muscleMassKg',
    label: 'Мышцы',
    title: 'Мышечная масса',
    unit: 'кг',
    digits: 1,
    better: 'up',
    min: 5,
    max: 100,
  },
  {
    key: 'waterPercent',
    label: 'Вода',
    title: 'Вода в организме',
    unit: '%',
    digits: 1,
    better: 'up',
    min: 20,
    max: 80,
  },
  {
    key: 'visceralFatLevel',
    label: 'Висц. жир',
    title: 'Висцеральный жир',
    unit: 'ур.',
    digits: 0,
    better: 'down',
    min: 1,
    max: 30,
  },
  { key: 'bmi', label: 'ИМТ', title: 'Индекс массы тела', unit: '', digits: 1, better: 'neutral', min: 10, max: 70 },
  {
    key: 'bmrKcal',
    label: 'Обмен',
    title: 'Базовый обмен',
    unit: 'ккал',
    digits: 0,
    better: 'neutral',
    min: 500,
    max: 5000,
  },
];

/**
 * The max is the product of the two highest inputs in the table: 300 kg at 70 % is 210 kg.
 */
export const FAT_MASS_METRIC: BodyMetric<'fatMassKg'> = {
  key: 'fatMassKg',
  label: 'Жир, кг',
  title: 'Масса жира',
  unit: 'кг',
  digits: 1,
  better: 'down',
  min: 0,
  max: 210,
};

/**
 * The fat mass comes right after the fat percentage; the other metrics keep their order.
 */
export const BODY_METRICS_WITH_FAT_MASS: readonly BodyMetric<ShownBodyMetricKey>[] = BODY_COMPOSITION_METRICS.flatMap(
  (metric) => (metric.key === 'fatPercent' ? [metric, FAT_MASS_METRIC] : [metric]),
);

/** Knows the stored metrics only. */
export function getBodyCompositionMetric(key: string): BodyMetric<BodyMetricKey> {
  // 'fatMassKg' is not in this table and throws too, so a shown key belongs in
  // bodyMetricDefinition.
  const metric = BODY_COMPOSITION_METRICS.find((candidate) => candidate.key === key);
  if (!metric) throw new Error(`Неизвестный показатель состава тела: ${key}`);
  return metric;
}

export function bodyMetricDefinition(key: ShownBodyMetricKey): BodyMetric<ShownBodyMetricKey> {
  return key === 'fatMassKg' ? FAT_MASS_METRIC : getBodyCompositionMetric(key);
}

/**
 * Null means that no field of an analysis holds the metric; compositionStanding then works out the
 * fat mass norm instead of a scale.
 */
export function storedBodyMetricKey(key: ShownBodyMetricKey): BodyMetricKey | null {
  return key === 'fatMassKg' ? null : key;
}

export function bodyMetricValue(analysis: CompositionValues, key: ShownBodyMetricKey): number | undefined {
  if (key !== 'fatMassKg') return analysis[key];
  const { weightKg, fatPercent } = analysis;
  // Both numbers must come from the same analysis; with either missing there is no fat mass, not a
  // zero.
  if (!isFiniteNumber(weightKg) || !isFiniteNumber(fatPercent)) return undefined;
  // Rounded for display: 70 kg at 28.04 % is 19.628 and becomes 19.6. A verdict on the norm needs
  // the unrounded mass.
  return roundTo((weightKg * fatPercent) / 100, FAT_MASS_METRIC.digits);
}

export function bodyMetricPoints<Analysis extends CompositionValues>(
  analyses: readonly Analysis[],
  key: ShownBodyMetricKey,
): MetricPoint<Analysis>[] {
  // An analysis without the value gives no point, so there may be fewer points than analyses;
  // their order stays.
  return metricPoints(analyses, (analysis) => bodyMetricValue(analysis, key));
}

export function analysisMetricDelta(
  metric: BodyMetric<ShownBodyMetricKey>,
  earlier: CompositionValues | null | undefined,
  later: CompositionValues | null | undefined,
): MetricDelta | null {
  if (!earlier || !later) return null;
  // The fat mass is compared by its rounded values: 70 kg going from 30 % to 28 % is 21.0 to 19.6,
  // a delta of −1.4 with the tone 'good'.
  return deltaOfValues(metric, bodyMetricValue(earlier, metric.key), bodyMetricValue(later, metric.key));
}
