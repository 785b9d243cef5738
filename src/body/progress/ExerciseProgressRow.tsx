/*
 * Sums up an exercise as one tappable list row, with its best set and last date at the left and
 * its sparkline and gain at the right. Everything is derived from progress on render, so the row
 * holds no state of its own.
 */
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import { bestSetOfProgress, metricSeries, primaryMetricKey } from '@/model/progress/recordMetrics';
import { formatRecordSet, progressTrend } from '@/model/progress/recordTexts';
import { classNames } from '@/ui/classNames';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { ExerciseProgressThumb } from './ExerciseProgressThumb';
import { ProgressSparkline } from './ProgressSparkline';
import './ExerciseProgressRow.css';

interface ExerciseProgressRowProps {
  readonly progress: ExerciseProgress;
  readonly onOpen: () => void;
}

/** An exercise in a list: its best set, its curve, and its gain since the first time. */
export function ExerciseProgressRow({ progress, onOpen }: ExerciseProgressRowProps) {
  const today = useToday();
  const best = bestSetOfProgress(progress);
  // Takes the last performance, so the list has to run from oldest to newest.
  const lastDate = formatDateRu(progress.performances.at(-1)?.date ?? '', 'short', today);
  // Without a trend the row says «первый раз»; that case and a trend that isn't good share the
  // flat style.
  const trend = progressTrend(progress);
  // Follows the primary metric, the one the exercise's page opens with. The sparkline is inverted
  // for assist exercises.
  const values = metricSeries(progress, primaryMetricKey(progress)).map(({ value }) => value);
  return (
    <ListRow
      className="xp-row"
      data-testid="progress-exercise-row"
      leading={<ExerciseProgressThumb exerciseId={progress.exerciseId} small />}
      trailing={
        <span className="xp-row__trend">
          <ProgressSparkline values={values} invert={progress.kind === 'assist'} />
          <span className={classNames('xp-gain', !trend?.good && 'xp-gain--flat')}>{trend?.text ?? 'первый раз'}</span>
        </span>
      }
      onClick={() => onOpen()}
    >
      <RowText title={progress.name} note={`${best ? formatRecordSet(best, progress.kind) : '—'} · ${lastDate}`} />
    </ListRow>
  );
}
