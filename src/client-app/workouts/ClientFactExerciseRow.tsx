/*
 * Draws one exercise of a held session as a list item: its number, its name, what it replaced, and
 * a line for each set. The row decides whether the name is a button and which line carries the
 * record mark, and SetLine words a single set. Nothing is kept in state here, so the output
 * follows from the props alone.
 */
import { describeSetForClient } from '@/model/client-app/sessionFact';
import type { WorkoutSet } from '@/model/records/workout';
import { effortShortLabel, effortTone } from '@/model/workouts/marks/markTexts';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import type { ReportExercise } from '@/model/workouts/session/sessionReport';
import { isSetNotSkipped } from '@/model/workouts/session/sessionSets';
import { Badge } from '@/ui/controls/Badge';
import { Icon } from '@/ui/icons/Icon';
import { ExerciseNumber } from './ExerciseNumber';
import './ClientFactExerciseRow.css';

interface ClientFactExerciseRowProps {
  /** From 1. */
  readonly number: number;
  readonly exercise: ReportExercise;
  /** The place among the exercise's sets of the one that made a record. */
  readonly recordIndex?: number | undefined;
  /** Leads to the exercise's progress. */
  readonly onOpen?: (() => void) | undefined;
}

/** One exercise of a held session with its sets: an item of a list with the class `stack`. */
export function ClientFactExerciseRow({ number, exercise, recordIndex, onOpen }: ClientFactExerciseRowProps) {
  // An empty list of sets is a valid case: the name stays plain text even if onOpen is given, and
  // a note says that no sets were recorded.
  const { exerciseName, substitutedForExerciseName, sets } = exercise;
  return (
    <li className="fact-exercise" data-testid="client-fact-exercise">
      <ExerciseNumber number={number} />
      <div className="fact-exercise__body">
        {onOpen && sets.length > 0 ? (
          <button
            type="button"
            className="fact-exercise__link"
            data-testid="client-fact-exercise-progress"
            onClick={onOpen}
          >
            <b>{exerciseName}</b>
            <Icon name="chart" size={18} />
          </button>
        ) : (
          <b>{exerciseName}</b>
        )}
        {substitutedForExerciseName && <p className="small muted">Вместо: {substitutedForExerciseName}</p>}
        {sets.length === 0 && <p className="small muted">Подходы не записаны</p>}
        {sets.map((set, index) => (
          <SetLine key={set.id} set={set} place={index + 1} isRecord={index === recordIndex} />
        ))}
      </div>
    </li>
  );
}

interface SetLineProps {
  readonly set: WorkoutSet;
  /** From 1. A deleted set leaves no gap in the list. */
  readonly place: number;
  /**
   * True for at most one line of an exercise, because the row compares each index with a single
   * recordIndex. The index counts from 0 and the place from 1, so a recordIndex of 2 marks the
   * line numbered 3, and an undefined one marks none.
   */
  readonly isRecord: boolean;
}

function SetLine({ set, place, isRecord }: SetLineProps) {
  // A skipped set keeps its line and number but shows no effort. The record mark and the badge for
  // a set noted by the client are tested apart from that.
  return (
    <p>
      <span className="muted">{place}.</span>{' '}
      {isSetNotSkipped(set) ? (
        <>
          {describeSetForClient(set)} ·{' '}
          <span
            className={`fact-exercise__effort--${effortTone(set.effort)}`}
            data-effort={set.effort}
            data-testid="client-fact-effort"
          >
            {effortShortLabel(set.effort)}
          </span>
        </>
      ) : (
        <span className="muted">пропущен</span>
      )}
      {isRecord && (
        <b className="fact-exercise__record" data-testid="client-fact-record-set">
          {' '}
          ★ рекорд
        </b>
      )}{' '}
      {isRecordedByClient(set) && (
        <Badge variant="info" size="sm">
          отметил клиент
        </Badge>
      )}
    </p>
  );
}
