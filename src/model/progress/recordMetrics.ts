import { sumOf } from '@/core/arithmetic';
import { daysBetween } from '@/core/dates/localDate';
import type { LocalDate } from '@/model/records/values';
import { bestSet, type CompactSet, estimateOneRepMax, MOST_REPS_TO_ESTIMATE, type ProgressKind } from './compactSets';
import type { ExerciseProgress } from './exerciseProgress';
import type { ExercisePerformance } from './performances';
import { bestWeightOf, performanceTonnage } from './recordState';

export type RecordMetricKey = 'weight' | 'e1rm' | 'reps' | 'totalReps' | 'tonnage' | 'assist' | 'assistTotal';

/** One way to read a performance as a number. */
export interface RecordMetric {
  readonly key: RecordMetricKey;
  readonly title: string;
  /** Empty for a count of repetitions. */
  readonly unit: string;
  /** Shown only for a value that is not whole. */
  readonly digits: number;
}

interface PerformanceValue {
  readonly performance: ExercisePerformance;
  readonly value: number;
}

export const RECORD_METRICS: Readonly<Record<RecordMetricKey, RecordMetric>> = {
  weight: { key: 'weight', title: 'Лучший вес', unit: 'кг', digits: 1 },
  e1rm: { key: 'e1rm', title: 'Расчётный максимум', unit: 'кг', digits: 1 },
  reps: { key: 'reps', title: 'Повторы', unit: '', digits: 0 },
  totalReps: { key: 'totalReps', title: 'Всего повторов', unit: '', digits: 0 },
  tonnage: { key: 'tonnage', title: 'Объём', unit: 'кг', digits: 0 },
  assist: { key: 'assist', title: 'Помощь тренажёра', unit: 'кг', digits: 1 },
  assistTotal: { key: 'assistTotal', title: 'Суммарная помощь', unit: 'кг', digits: 0 },
};

const REPS_OF_BEST_SET: RecordMetric = { ...RECORD_METRICS.reps, title: 'Повторы в лучшем подходе' };

const METRICS_OF_KIND: Readonly<Record<ProgressKind, readonly RecordMetricKey[]>> = {
  weight: ['weight', 'e1rm', 'reps', 'tonnage'],
  reps: ['reps', 'totalReps'],
  assist: ['assist', 'reps', 'assistTotal'],
};

export const STRENGTH_CHANGE_DAYS = 30;

export function recordMetricFor(key: RecordMetricKey, kind: ProgressKind): RecordMetric {
  return key === 'reps' && kind === 'weight' ? REPS_OF_BEST_SET : RECORD_METRICS[key];
}

/** The primary metric comes first. A maximum is not estimated from a long set. */
export function metricsForProgress(progress: ExerciseProgress): RecordMetric[] {
  const isLongSet = (bestSetOfProgress(progress)?.reps ?? 0) > MOST_REPS_TO_ESTIMATE;
  return METRICS_OF_KIND[progress.kind]
    .filter((key) => key !== 'e1rm' || !isLongSet)
    .map((key) => recordMetricFor(key, primaryMetricKey(progress)));
}

/** Each kind is named after its metric. A curve of repetitions does not make way for a single weight. */
export function primaryMetricKey({ kind, performances }: ExerciseProgress): ProgressKind {
  const first = performances.findIndex(isWeighted);
  const isSingle = first > 0 && performances.findLastIndex(isWeighted) === first;
  return kind === 'weight' && isSingle && performances.length > 2 ? 'reps' : kind;
}

/** A goal in repetitions outlives the first weight; one in kilograms means nothing without any. */
export function isGoalMetricOf({ kind, performances }: ExerciseProgress, metric: ProgressKind): boolean {
  return metric === kind || (metric === 'reps' && kind === 'weight' && performances.findIndex(isWeighted) > 0);
}

function isWeighted(performance: ExercisePerformance): boolean {
  return bestWeightOf(performance) > 0;
}

export function bestSetOfProgress({ best, kind }: ExerciseProgress) {
  return best && bestSet(best.sets, kind);
}

export function performanceMetricValue(
  performance: ExercisePerformance,
  key: RecordMetricKey,
  kind: ProgressKind,
): number | null {
  switch (key) {
    case 'e1rm':
      return estimateOneRepMax(performance.sets);
    case 'totalReps':
      return totalRepsOf(performance);
    case 'tonnage':
    case 'assistTotal':
      return performanceTonnage(performance) || null;
    case 'weight':
    case 'reps':
    case 'assist': {
      const set = setOfMetric(performance, key, kind);
      return (key === 'reps' ? set?.reps : set?.weight) ?? null;
    }
  }
}

/** The set that the metric is read from: the best one, or where repetitions decide the one with the most. */
export function setOfMetric(
  { sets }: Pick<ExercisePerformance, 'sets'>,
  key: RecordMetricKey,
  kind: ProgressKind,
): CompactSet | null {
  if (key === 'reps' && kind === 'reps') return sets.toSorted((a, b) => b.reps - a.reps)[0] ?? null;
  return bestSet(sets, kind);
}

/** Drops are not counted. */
export function totalRepsOf({ sets }: Pick<ExercisePerformance, 'sets'>): number {
  return sumOf(sets, (set) => set.reps);
}

/** The performances that have a value of the metric, oldest first. */
export function metricSeries(
  progress: ExerciseProgress,
  key: RecordMetricKey,
  kind = primaryMetricKey(progress),
): PerformanceValue[] {
  return progress.performances.flatMap((performance) => {
    const value = performanceMetricValue(performance, key, kind);
    return value === null ? [] : { performance, value };
  });
}

export function isImprovement(key: RecordMetricKey, delta: number): boolean {
  return key === 'assist' || key === 'assistTotal' ? delta < 0 : delta > 0;
}

export function bestValueOf(series: readonly PerformanceValue[], key: RecordMetricKey): number {
  const values = series.map(({ value }) => value);
  return key === 'assist' ? Math.min(...values) : Math.max(...values);
}

/** The best of the last 30 days against the best before them; null when either time has no value. */
export function recentChange(progress: ExerciseProgress, key: RecordMetricKey, today: LocalDate): number | null {
  const series = metricSeries(progress, key);
  const lastOlder = series.findLastIndex(
    ({ performance }) => daysBetween(performance.date, today) > STRENGTH_CHANGE_DAYS,
  );
  const older = series.slice(0, lastOlder + 1);
  const recent = series.slice(lastOlder + 1);
  return older.length > 0 && recent.length > 0 ? bestValueOf(recent, key) - bestValueOf(older, key) : null;
}
