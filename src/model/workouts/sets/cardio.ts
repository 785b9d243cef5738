/*
 * Defines which cardio values exist, with their bounds and precision, and reads them from
 * untrusted input or from the text of planned repetitions. The table of metrics drives the
 * reading, so a value under a key that it lacks is left out.
 */
import { roundTo } from '@/core/arithmetic';
import { isFiniteNumber, isRecord } from '@/core/narrow';
import type { Exercise } from '@/model/records/exercise';
import type { CardioMetrics } from '@/model/records/setPlan';

export type CardioMetricKey = keyof CardioMetrics;

export interface CardioMetric {
  readonly key: CardioMetricKey;
  readonly label: string;
  readonly unit: string;
  /**
   * Decimal places, used to round a value before its bounds are checked.
   */
  readonly digits: number;
  readonly min: number;
  readonly max: number;
}

/** In the order of display. The duration is stored and bounded in seconds, and shown in minutes. */
export const CARDIO_METRICS: readonly CardioMetric[] = [
  { key: 'durationSec', label: 'Время', unit: 'мин', digits: 0, min: 1, max: 86_400 },
  { key: 'level', label: 'Уровень', unit: 'ур.', digits: 0, min: 1, max: 100 },
  { key: 'speedKmh', label: 'Скорость', unit: 'км/ч', digits: 1, min: 0.1, max: 50 },
  { key: 'inclinePct', label: 'Наклон', unit: '%', digits: 1, min: -10, max: 40 },
  { key: 'distanceKm', label: 'Дистанция', unit: 'км', digits: 2, min: 0.01, max: 300 },
  { key: 'calories', label: 'Калории', unit: 'ккал', digits: 0, min: 1, max: 10_000 },
];

export function isCardioExercise(exercise: Pick<Exercise, 'kind'> | null | undefined): boolean {
  return exercise?.kind === 'cardio';
}

/** A value outside its bounds is dropped, not clamped. */
export function normalizeCardioMetrics(value: unknown): CardioMetrics | undefined {
  if (!isRecord(value)) return undefined;
  const metrics: { [Key in CardioMetricKey]?: number } = {};
  for (const { key, digits, min, max } of CARDIO_METRICS) {
    const given = value[key];
    if (!isFiniteNumber(given)) continue;
    // Rounding comes before the check: level 100.4 becomes 100 and stays, while 0.004 km becomes 0
    // and is dropped.
    const rounded = roundTo(given, digits);
    if (rounded >= min && rounded <= max) metrics[key] = rounded;
  }
  // Nothing usable gives undefined, so callers can tell it from an object with values.
  return Object.keys(metrics).length > 0 ? metrics : undefined;
}

/** «30 с» or «45сек» in place of repetitions make a timed set. */
export function parseDurationReps(reps: string): CardioMetrics | undefined {
  // Only whole seconds at the start count, in either letter case; text after the «с» is ignored.
  // «0 с» matches, but falls below the minimum of 1 and gives undefined.
  const seconds = /^\s*(\d+)\s*с/i.exec(reps)?.[1];
  return seconds === undefined ? undefined : normalizeCardioMetrics({ durationSec: Number(seconds) });
}
