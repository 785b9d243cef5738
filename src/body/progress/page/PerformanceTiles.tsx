/*
 * Shows the metrics of one workout as tiles that also choose what the chart plots. Each tile reads
 * its value from the given performance, looks back for the last earlier workout that had one and
 * shows the difference as a trend. Without a performance, the tiles remain, with no value.
 */
import { MetricTile, MetricTiles, TileFigure } from '@/body/parts/MetricTile';
import { useTileChoice } from '@/body/parts/useTileChoice';
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import type { ExercisePerformance } from '@/model/progress/performances';
import {
  metricsForProgress,
  performanceMetricValue,
  primaryMetricKey,
  type RecordMetricKey,
} from '@/model/progress/recordMetrics';
import { formatMetricValue, trendText } from '@/model/progress/recordTexts';
import type { IconName } from '@/ui/icons/iconSet';

/**
 * The Record type demands an icon for each metric, so a new key won't compile until it has one
 * here.
 */
const METRIC_ICONS: Readonly<Record<RecordMetricKey, IconName>> = {
  weight: 'dumbbell',
  e1rm: 'trend',
  reps: 'repeat',
  tonnage: 'scale',
  totalReps: 'chart',
  assist: 'dumbbell',
  assistTotal: 'scale',
};

interface PerformanceTilesProps {
  readonly progress: ExerciseProgress;
  readonly performance: ExercisePerformance | undefined;
  readonly chosen: RecordMetricKey;
  readonly onChoose: (key: RecordMetricKey) => void;
}

/** Every metric of one workout, each against the last time that it had a value. */
export function PerformanceTiles({ progress, performance, chosen, onChoose }: PerformanceTilesProps) {
  const [marked, choose] = useTileChoice(chosen, onChoose);
  const { performances } = progress;
  const kind = primaryMetricKey(progress);
  // Only the workouts before this one count: for the third, slice(0, 2) leaves the first two. The
  // performance is found by identity, so it must be an object from this list.
  const earlier = performance ? performances.slice(0, performances.indexOf(performance)) : [];
  // When their number is odd, the first tile is made wide so that the rest fall into pairs: five
  // metrics give one wide tile and two rows of two.
  const metrics = metricsForProgress(progress);
  return (
    <MetricTiles columns={2} label="Показатель графика">
      {metrics.map((metric, index) => {
        const { key } = metric;
        const read = (one: ExercisePerformance | undefined) => (one ? performanceMetricValue(one, key, kind) : null);
        const value = read(performance);
        // Workouts without a value for this metric are skipped: after 50 and then null, a value of
        // 55 is compared with 50.
        const before = read(earlier.findLast((one) => read(one) !== null));
        // Compared with null, since 0 is a value too. The note says 'первая' when no earlier
        // workout had a value, and a dash when one had but there is no trend to tell.
        const trend = value !== null && before !== null ? trendText(metric, value - before) : null;
        return (
          <MetricTile
            key={key}
            label={metric.title}
            icon={METRIC_ICONS[key]}
            wide={index === 0 && metrics.length % 2 === 1}
            pressed={key === marked}
            data-testid={`exercise-progress-tile-${key}`}
            data-metric={key}
            onClick={() => choose(key)}
          >
            <TileFigure
              value={value === null ? null : formatMetricValue(metric, value)}
              unit={metric.unit}
              note={trend?.text ?? (before === null ? 'первая' : '—')}
              tone={trend?.good ? 'good' : 'neutral'}
            />
          </MetricTile>
        );
      })}
    </MetricTiles>
  );
}
