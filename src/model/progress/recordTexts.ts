/*
 * Puts metric values, records and trends into Russian text. Numbers pass through formatMetricValue
 * and mostly get their unit from withUnit, so digits and units come from the metric definitions
 * and not from the callers. Record texts first look up the type of the record, then describe the
 * estimate, the volume or the best set accordingly; gains also need the state before the
 * performance. Differences are cleaned of floating-point noise before their sign is read.
 */
import { roundTo } from '@/core/arithmetic';
import { formatDateRu } from '@/core/dates/dateTexts';
import { formatNumberRu } from '@/core/text/numbers';
import { deltaArrow } from '@/model/body/metric';
import { formatMarkedSet } from '@/model/workouts/marks/markTexts';
import { bestSet, type CompactSet, estimateOneRepMax, type ProgressKind } from './compactSets';
import { type ExerciseProgress, recordStateBefore } from './exerciseProgress';
import type { ExercisePerformance } from './performances';
import {
  bestValueOf,
  isImprovement,
  metricSeries,
  primaryMetricKey,
  RECORD_METRICS,
  type RecordMetric,
  type RecordMetricKey,
  recordMetricFor,
  setOfMetric,
  totalRepsOf,
} from './recordMetrics';
import { performanceTonnage, performanceVolume, type RecordType } from './recordState';

export interface TrendText {
  readonly text: string;
  /**
   * False for no change as well as for a change for the worse.
   */
  readonly good: boolean;
}

/** «80», «102,5», «1 234»: a whole value has no fraction, any other has exactly the metric's digits. */
export function formatMetricValue({ digits }: Pick<RecordMetric, 'digits'>, value: number): string {
  const text = formatNumberRu(value, digits);
  // The test uses the value itself, not the rounded text: 79.96 with one digit may be formatted as
  // «80», yet it goes on to become «80,0», while an exact 80 returns here.
  if (digits === 0 || Number.isInteger(withoutNoise(value))) return text;
  // The default covers a text without a comma, where the formatter has left out a zero fraction.
  const [whole, fraction = ''] = text.split(',');
  return `${whole},${fraction.padEnd(digits, '0')}`;
}

/** «▲ 2,5 кг» */
export function trendText(metric: RecordMetric, delta: number): TrendText {
  // Cleaning comes before the comparison with 0, so a leftover such as 0.0000000001 reads as no
  // change instead of getting an arrow.
  const change = withoutNoise(delta);
  if (change === 0) return { text: 'без изменений', good: false };
  return {
    text: `${deltaArrow(change)} ${withUnit(metric, Math.abs(change))}`,
    good: isImprovement(metric.key, change),
  };
}

/** «+2,5 кг», «−5 кг», «+3 повт.» */
export function formatSignedMetricDelta(metric: RecordMetric, delta: number): string {
  const change = withoutNoise(delta);
  const sign = change > 0 ? '+' : change < 0 ? '−' : '';
  // The sign is written separately, so the number goes in without its own. Zero gets no sign: «0
  // кг».
  return sign + withUnit(metric, Math.abs(change));
}

export function formatRecordSet({ reps, weight }: CompactSet, kind: ProgressKind): string {
  const text = formatMarkedSet(reps, weight);
  return kind === 'assist' && weight !== undefined ? `помощь ${text}` : text;
}

export function chartTipLabel(
  performance: ExercisePerformance,
  key: RecordMetricKey,
  kind: ProgressKind,
  today: string,
): string {
  // An empty value is filtered out, which leaves the date alone without a trailing separator.
  return [formatDateRu(performance.date, 'short', today), tipValue(performance, key, kind)].filter(Boolean).join(' · ');
}

/**
 * Reads each key from the same source as performanceMetricValue, so the label agrees with the
 * point on the chart. A change to one belongs in the other.
 */
function tipValue(performance: ExercisePerformance, key: RecordMetricKey, kind: ProgressKind): string {
  switch (key) {
    case 'e1rm':
      return estimateText(performance);
    case 'tonnage':
      return withUnit(RECORD_METRICS.tonnage, performanceTonnage(performance));
    case 'assistTotal':
      return `помощь ${withUnit(RECORD_METRICS.assistTotal, performanceTonnage(performance))} всего`;
    case 'totalReps':
      return `${totalRepsOf(performance)} повт.`;
    case 'weight':
    case 'reps':
    case 'assist':
      return setText(setOfMetric(performance, key, kind), kind);
  }
}

/** From the first performance to the best one; null until there are two. */
export function progressTrend(progress: ExerciseProgress): TrendText | null {
  const key = primaryMetricKey(progress);
  const series = metricSeries(progress, key);
  const [first, second] = series;
  // The series holds only performances with a value of this metric, so an exercise done several
  // times can still have no trend.
  if (!first || !second) return null;
  // The best is taken over the whole series, the first value included, so a later decline shows as
  // 0 and not as a loss. Repetitions of 8, 9, 9 and 12 give +4.
  const change = bestValueOf(series, key) - first.value;
  return {
    text: formatSignedMetricDelta(recordMetricFor(key, key), change),
    good: isImprovement(key, change),
  };
}

export function recordLabel(type: RecordType, kind: ProgressKind): string {
  if (type === 'strength') return 'Рекорд силы';
  if (type === 'volume') return 'Рекорд объёма';
  // Only here does the kind matter, because a better best set of an assisted exercise can mean
  // less help.
  return kind === 'assist' ? 'Меньше помощи' : 'Новый рекорд';
}

/** A performance that is no record is shown by its best set, as a record of weight is. */
function recordTypeOf(progress: ExerciseProgress, performance: ExercisePerformance): RecordType {
  // The performance object itself is the key, so a copy with the same sets would not be found and
  // would be treated as a record of weight.
  return progress.recordTypes.get(performance) ?? 'weight';
}

export function recordValueText(progress: ExerciseProgress, performance: ExercisePerformance): string {
  switch (recordTypeOf(progress, performance)) {
    case 'strength':
      return `${estimateText(performance)} на раз`;
    case 'volume':
      return `${volumeText(performance, progress.kind)} за тренировку`;
    case 'weight':
      return setText(bestSet(performance.sets, progress.kind), progress.kind);
  }
}

/** By how much the performance beat everything before it. */
export function recordGainText(progress: ExerciseProgress, performance: ExercisePerformance): string {
  const { kind } = progress;
  const before = recordStateBefore(progress, performance);
  switch (recordTypeOf(progress, performance)) {
    case 'strength':
      return formatSignedMetricDelta(RECORD_METRICS.e1rm, (estimateOneRepMax(performance.sets) ?? 0) - before.max);
    case 'volume': {
      // The metric and the amount have to use the same counted kind, or repetitions would be
      // labelled as kilograms. Sets of 9 and 9 without weight after 9 and 8 give 18 − 17, «+1
      // повт.».
      const counted = volumeKind(performance, kind);
      return formatSignedMetricDelta(volumeMetric(counted), performanceVolume(performance, counted) - before.volume);
    }
    case 'weight': {
      const set = bestSet(performance.sets, kind);
      // With no earlier set there is nothing to beat, and the gain is left empty.
      if (!set || !before.set) return '';
      // A missing weight counts as 0, so the first 5 kg after training without weight is a gain of
      // 5.
      const heavierBy = (set.weight ?? 0) - (before.set.weight ?? 0);
      // At equal weight the repetitions made the difference: 80 × 7 after 80 × 5 is «+2 повт.».
      if (heavierBy === 0) return formatSignedMetricDelta(RECORD_METRICS.reps, set.reps - before.set.reps);
      // For assisted exercises a gain is negative: from 32.3 to 22.3 gives «−10 кг».
      return formatSignedMetricDelta(RECORD_METRICS[kind === 'assist' ? 'assist' : 'weight'], heavierBy);
    }
  }
}

/** «≈116,5 кг» */
export function estimateText({ sets }: ExercisePerformance): string {
  return `≈${withUnit(RECORD_METRICS.e1rm, estimateOneRepMax(sets) ?? 0)}`;
}

/** «2 400 кг», or «36 повт.» where no weight is lifted. */
export function volumeText(performance: ExercisePerformance, kind: ProgressKind): string {
  const counted = volumeKind(performance, kind);
  return withUnit(volumeMetric(counted), performanceVolume(performance, counted));
}

/** Before the first weight, repetitions made the record. */
function volumeKind(performance: ExercisePerformance, kind: ProgressKind): ProgressKind {
  // Zero tonnage means that no weight was recorded, and a volume in kilograms would read as 0.
  return performanceTonnage(performance) > 0 ? kind : 'reps';
}

function volumeMetric(kind: ProgressKind): RecordMetric {
  // Assisted exercises are counted in repetitions too, matching performanceVolume, which uses
  // tonnage for the weight kind alone.
  return kind === 'weight' ? RECORD_METRICS.tonnage : RECORD_METRICS.totalReps;
}

function setText(set: CompactSet | null, kind: ProgressKind): string {
  return set ? formatRecordSet(set, kind) : '';
}

function withUnit(metric: RecordMetric, value: number): string {
  // Metrics of repetitions have an empty unit, which `||` replaces; `??` would let it through.
  return `${formatMetricValue(metric, value)} ${metric.unit || 'повт.'}`;
}

/** 32.3 − 22.3 is 9.999999999999996 to a computer, and a whole 10 to a person. */
function withoutNoise(value: number): number {
  return roundTo(value, 6);
}
