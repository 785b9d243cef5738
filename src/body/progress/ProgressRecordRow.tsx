/*
 * Shows one record of an exercise as a row that can be tapped, with a side column in one of two
 * forms. By default it has the date above what this record added; with 'best' it has the trend of
 * the whole exercise above the date. The name and the starred value are the same in both.
 */
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import type { ExercisePerformance } from '@/model/progress/performances';
import { progressTrend, recordGainText, recordValueText } from '@/model/progress/recordTexts';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { ExerciseProgressThumb } from './ExerciseProgressThumb';
import './ProgressRecordRow.css';

interface ProgressRecordRowProps {
  readonly progress: ExerciseProgress;
  readonly record: ExercisePerformance;
  /** `gain` tells what the record added; `best` what the exercise has gained in all. */
  readonly side?: 'gain' | 'best' | undefined;
  readonly onOpen: () => void;
}

export function ProgressRecordRow({ progress, record, side = 'gain', onOpen }: ProgressRecordRowProps) {
  const today = useToday();
  const date = <span>{formatDateRu(record.date, 'short', today)}</span>;
  // Stays null for 'gain', which doesn't show it. For 'best', null means that there is nothing to
  // compare: the caption goes away and the text becomes 'первый раз'. That text and a trend that
  // isn't good share the flat style.
  const trend = side === 'best' ? progressTrend(progress) : null;
  return (
    <ListRow
      className="xp-rec"
      data-testid="progress-record-row"
      leading={<ExerciseProgressThumb exerciseId={progress.exerciseId} small />}
      trailing={
        side === 'gain' ? (
          <span className="xp-rec__side">
            {date}
            <b>{recordGainText(progress, record)}</b>
          </span>
        ) : (
          <span className="xp-rec__side">
            {trend && <span>с начала</span>}
            <b className={trend?.good ? undefined : 'xp-rec__flat'}>{trend?.text ?? 'первый раз'}</b>
            {date}
          </span>
        )
      }
      onClick={() => onOpen()}
    >
      <RowText title={progress.name} />
      <span className="xp-rec__value">★ {recordValueText(progress, record)}</span>
    </ListRow>
  );
}
