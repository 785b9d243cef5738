/*
 * Lists the workouts of one exercise, newest first, and lets one be selected. Only the latest are
 * shown until the button is pressed, which then goes away, as the list doesn't fold again. Each
 * row joins three lookups in progress: the kind of record set that day, the change in tonnage and
 * whether the workout leads in volume. The selection belongs to the owner, which gets the whole
 * performance through onSelect.
 */
import { useState } from 'react';
import { formatDateRu } from '@/core/dates/dateTexts';
import { formatTrainingCount } from '@/core/text/plural';
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import { formatSetsLine, tonnageDelta, volumeLeader, workLine } from '@/model/progress/performanceLines';
import type { ExercisePerformance } from '@/model/progress/performances';
import { recordLabel } from '@/model/progress/recordTexts';
import { classNames } from '@/ui/classNames';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow } from '@/ui/controls/ListRow';
import { ClauseDot, phrase } from '@/ui/controls/Phrase';
import { Icon } from '@/ui/icons/Icon';
import './ExerciseHistory.css';

interface ExerciseHistoryProps {
  readonly progress: ExerciseProgress;
  /**
   * Compared by identity, so it must be an object from progress.performances. If it is undefined,
   * or older than the rows shown, no row is marked.
   */
  readonly selected: ExercisePerformance | undefined;
  readonly onSelect: (performance: ExercisePerformance) => void;
}

const WORKOUTS_AT_FIRST = 6;

export function ExerciseHistory({ progress, selected, onSelect }: ExerciseHistoryProps) {
  const [expanded, setExpanded] = useState(false);
  const { performances, kind } = progress;
  // The performances run oldest first, so the slice takes the newest six and the reversal puts the
  // latest on top. Of 10 workouts, 6 are shown and the button offers 4 more. A reverse in place
  // would, once expanded, turn round the array that progress itself holds; toReversed makes a new
  // one.
  const shown = (expanded ? performances : performances.slice(-WORKOUTS_AT_FIRST)).toReversed();
  // Found once for the whole list. Its note is left out on a row that already names a record, so
  // that a row doesn't claim two.
  const leader = volumeLeader(progress);
  return (
    <section className="xp-history stack stack--tight" data-testid="exercise-progress-history">
      <h2 className="xp-history__title">
        Тренировки <small className="muted">{formatTrainingCount(performances.length)}</small>
      </h2>
      <Card variant="flat-list">
        {shown.map((performance) => {
          // Looked up by the object itself, so a copy of a performance would find no record. A
          // weight record is called just 'рекорд', while the others get their own label in lower
          // case.
          const record = progress.recordTypes.get(performance);
          // Without a delta there is no badge. One that isn't good gets the neutral colour, not a
          // warning one.
          const delta = tonnageDelta(progress, performance);
          return (
            <ListRow
              key={performance.workoutId}
              className="xp-history__row"
              selected={performance === selected}
              aria-pressed={performance === selected}
              data-testid="exercise-progress-row"
              leading={
                <span
                  className={classNames('xp-history__mark', record && 'xp-history__mark--record')}
                  aria-hidden="true"
                >
                  {record ? '★' : <Icon name="calendar" size={18} />}
                </span>
              }
              onClick={() => onSelect(performance)}
            >
              <span>
                <b>{formatDateRu(performance.date)}</b> {performance.source === 'own' && <Badge size="sm">своя</Badge>}
                {record && (
                  <span className="xp-history__record">
                    <ClauseDot />
                    {record === 'weight' ? 'рекорд' : recordLabel(record, kind).toLowerCase()}
                  </span>
                )}
              </span>
              <span className="small" data-testid="exercise-progress-work">
                {phrase(workLine(performance, kind))}{' '}
                {delta && (
                  <Badge size="sm" variant={delta.good ? 'success' : 'neutral'} testId="exercise-progress-work-delta">
                    {delta.text}
                  </Badge>
                )}
              </span>
              <span className="small muted">
                {formatSetsLine(performance.sets)}
                {performance === leader && !record && ' · рекорд объёма'}
              </span>
            </ListRow>
          );
        })}
      </Card>
      {shown.length < performances.length && (
        <Button variant="secondary" size="sm" data-testid="exercise-progress-more" onClick={() => setExpanded(true)}>
          Ещё {formatTrainingCount(performances.length - shown.length)}
        </Button>
      )}
    </section>
  );
}
