/*
 * Turns one metric of an exercise into the props of a chart: the points of the period, the metric,
 * the workouts to star and the text of a tip. The tip reads the same filtered array that is handed
 * to the chart, so an index from the chart finds the point drawn there.
 */
import type { MetricChartProps } from '@/body/chart/MetricChart';
import { filterBodySeriesByPeriod } from '@/model/body/bodyPeriods';
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import { metricSeries, primaryMetricKey, type RecordMetricKey, recordMetricFor } from '@/model/progress/recordMetrics';
import type { RecordType } from '@/model/progress/recordState';
import { chartTipLabel } from '@/model/progress/recordTexts';
import type { LocalDate } from '@/model/records/values';

/** The kind of record that a chart of each metric marks with stars. */
const STARRED: Readonly<Record<RecordMetricKey, RecordType | null>> = {
  weight: 'weight',
  reps: 'weight',
  assist: 'weight',
  e1rm: 'strength',
  tonnage: 'volume',
  totalReps: 'volume',
  assistTotal: null,
};

/** The chart of one metric of an exercise, over so many months before its last workout. */
export function performanceChart(
  progress: ExerciseProgress,
  key: RecordMetricKey,
  today: LocalDate,
  months: number | null = null,
) {
  // The period filter works on body measurements, so each workout is put in their form, with its
  // id and date under analysis. The performance travels along for the tip.
  const points = filterBodySeriesByPeriod(
    metricSeries(progress, key).map(({ performance, value }) => ({
      analysis: { id: performance.workoutId, measuredOn: performance.date },
      performance,
      value,
    })),
    months,
  );
  const kind = primaryMetricKey(progress);
  // A tonnage chart, for instance, stars only 'volume' records. For assistTotal the wanted kind is
  // null, which no record's type equals, so it has no stars.
  const starred = progress.records.filter((record) => progress.recordTypes.get(record) === STARRED[key]);
  return {
    points,
    metric: recordMetricFor(key, kind),
    records: new Set(starred.map(({ workoutId }) => workoutId)),
    roundGrid: true,
    tipLabel(index: number) {
      const point = points[index];
      return point ? chartTipLabel(point.performance, key, kind, today) : '';
    },
  } satisfies MetricChartProps;
}
