/*
 * Draws the client's records page from a list of exercise progress and a ready summary. Two lists
 * are derived from the same exercises at render time: records newest first, and exercises ordered
 * by the date of their best. They feed both the counts in the tab labels and the tab bodies, so a
 * label and its list can't disagree. The chosen tab lives with the parent, and a tap on a row goes
 * back to it as an exercise id. The history tab hands its sorted list to a local component that
 * splits it by month.
 */
import { ProgressRecordRow } from '@/body/progress/ProgressRecordRow';
import { StarIcon } from '@/body/progress/StarIcon';
import { SubPage } from '@/client-app/shell/SubPage';
import { formatDateRu, formatPastDate } from '@/core/dates/dateTexts';
import { countWithPlural } from '@/core/text/plural';
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import {
  exercisesByBestDate,
  groupRecordsByMonth,
  type RecordEntry,
  recordsNewestFirst,
} from '@/model/progress/progressLists';
import { formatInMonth, type ProgressSummary } from '@/model/progress/progressSummary';
import { recordValueText } from '@/model/progress/recordTexts';
import type { LocalDate } from '@/model/records/values';
import { Card } from '@/ui/controls/Card';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import './RecordsScreen.css';

export type RecordsTab = 'best' | 'history';

interface RecordsScreenProps {
  readonly exercises: readonly ExerciseProgress[];
  readonly summary: ProgressSummary;
  readonly today: LocalDate;
  /**
   * The screen keeps no state of its own: a choice in the control goes out through onTab, and the
   * view changes once the parent passes the new value back here.
   */
  readonly tab: RecordsTab;
  readonly onTab: (tab: RecordsTab) => void;
  readonly onOpenExercise: (exerciseId: string) => void;
  readonly onBack: () => void;
}

export function RecordsScreen(props: RecordsScreenProps) {
  const { exercises, summary, today, tab, onOpenExercise } = props;
  // One exercise can stand here several times, once for each of its records, so this length is a
  // count of records. The headline and the history label both use it.
  const records = recordsNewestFirst(exercises);
  // One entry stands for one exercise, so the number on the best tab counts exercises, not
  // records. The rows still check progress.best before drawing, because the type lets it be
  // absent; an entry without one would be counted in the label but get no row.
  const bests = exercisesByBestDate(exercises);
  // The phrase has to begin with a one-letter preposition, because the empty case cuts off its
  // first character and puts a capital in its place. With "в мае" and 3 records the line reads "3
  // — в мае"; with 0 it reads "В мае — пока нет". The start date is added after either form when
  // the summary has one.
  const inMonth = formatInMonth(today);
  return (
    <SubPage
      title="Рекорды"
      backTo="Прогресс"
      testId="progress-records-screen"
      backTestId="progress-records-back"
      onBack={props.onBack}
    >
      <Card className="next-session--hero records-hero">
        <span className="records-hero__star">
          <StarIcon size={40} />
        </span>
        <div className="grow">
          <h2 data-testid="progress-records-total">
            {countWithPlural(records.length, 'рекорд', 'рекорда', 'рекордов')}
          </h2>
          <p className="muted" data-testid="progress-records-month">
            {summary.month.records > 0 ? `${summary.month.records} — ${inMonth}` : `В${inMonth.slice(1)} — пока нет`}
            {summary.firstDate && ` · с ${formatPastDate(summary.firstDate, today)}`}
          </p>
        </div>
      </Card>
      <SegmentedControl
        label="Рекорды"
        options={[
          { value: 'best', label: `Лучшие · ${bests.length}`, testId: 'progress-records-tab-best' },
          { value: 'history', label: `История · ${records.length}`, testId: 'progress-records-tab-history' },
        ]}
        value={tab}
        onChange={props.onTab}
      />
      {tab === 'best' && <p className="small muted">Лучший подход в каждом упражнении — тот, что сейчас ваш рекорд.</p>}
      {tab === 'best' && bests.length > 0 && (
        <Card variant="flat-list">
          {bests.map(
            (progress) =>
              progress.best && (
                <ProgressRecordRow
                  key={progress.exerciseId}
                  progress={progress}
                  record={progress.best}
                  side="best"
                  onOpen={() => onOpenExercise(progress.exerciseId)}
                />
              ),
          )}
        </Card>
      )}
      {tab === 'history' && <RecordHistory records={records} today={today} onOpenExercise={onOpenExercise} />}
    </SubPage>
  );
}

interface RecordHistoryProps extends Pick<RecordsScreenProps, 'today' | 'onOpenExercise'> {
  /**
   * Expected newest first, as the parent sorts it; nothing here sorts it again before it is
   * grouped by month.
   */
  readonly records: readonly RecordEntry[];
}

/**
 * Month titles serve as React keys, so two groups must not share a title. A line is keyed by
 * workout and exercise together, which relies on an exercise having at most one record per
 * workout. The number of lines in a month also goes to the stylesheet as --lines.
 */
function RecordHistory({ records, today, onOpenExercise }: RecordHistoryProps) {
  return (
    <Card variant="section" data-testid="progress-records-history">
      {records.length === 0 && <p className="muted">Рекорд появится, когда вы превзойдёте свой прошлый результат.</p>}
      {groupRecordsByMonth(records, today).map(({ title, entries }) => (
        <section key={title} className="record-month" style={{ '--lines': entries.length }}>
          <h3>
            {title} <span className="muted">· {entries.length}</span>
          </h3>
          {entries.map(({ progress, record }) => (
            <button
              key={`${record.workoutId} ${record.exerciseId}`}
              type="button"
              className="record-line"
              data-testid="progress-records-line"
              onClick={() => onOpenExercise(progress.exerciseId)}
            >
              <span className="record-line__date muted">{formatDateRu(record.date, 'short')}</span>
              <span className="record-line__name">{progress.name}</span>
              <b className="record-line__value">★ {recordValueText(progress, record)}</b>
            </button>
          ))}
        </section>
      ))}
    </Card>
  );
}
