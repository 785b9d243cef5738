/*
 * Shows a client's own workout as a report to read: how many sets were done, when it started and
 * finished, and the exercises with their sets and marks. It holds no state of its own and derives
 * what it shows from the workout, with today's date used just to word a missing finish time.
 */
import { useToday } from '@/core/dates/useClock';
import type { ClientWorkout, ClientWorkoutSet } from '@/model/records/clientWorkout';
import { isClientWorkoutOver } from '@/model/workouts/client/clientWorkoutStatus';
import {
  CLIENT_EFFORT_LABELS,
  clientWorkoutTimes,
  formatClientWorkoutSet,
  summarizeClientWorkout,
} from '@/model/workouts/client/clientWorkoutTexts';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { ClauseDot } from '@/ui/controls/Phrase';
import './ClientOwnWorkoutView.css';

interface ClientOwnWorkoutViewProps {
  readonly workout: ClientWorkout;
  /** Where the workout comes from. */
  readonly caption: string;
  /**
   * Without it the report has no edit button and can only be read.
   */
  readonly onEdit?: (() => void) | undefined;
}

/** The report of a workout that a client did on his own, for him and for his coach. */
export function ClientOwnWorkoutView({ workout, caption, onEdit }: ClientOwnWorkoutViewProps) {
  const { doneSets, plannedSets } = summarizeClientWorkout(workout);
  // The three values can be missing separately. Without a start the whole block of times gives way
  // to a note, even if there is an end; without a duration just that line is left out.
  const { start, end, duration } = clientWorkoutTimes(workout);
  // Matters when there is a start but no end: a workout that is over says the finish was not
  // marked, one that is not over says it is still going on. `useToday` supplies the day for that
  // decision.
  const isOver = isClientWorkoutOver(workout, useToday());
  return (
    <div className="stack" data-testid="client-own-workout-view">
      <div>
        <Badge variant="success" size="sm">
          Самостоятельная
        </Badge>
      </div>
      <p className="muted">
        {caption}
        <ClauseDot />
        сделано подходов: {doneSets} из {plannedSets}
      </p>
      {start ? (
        <dl className="own-view__block" data-testid="client-own-workout-time">
          <Fact name="Начало" value={start} />
          <Fact name="Завершение" value={end ?? (isOver ? 'Не отмечено' : 'Ещё не завершена')} />
          {duration && <Fact name="Длительность" value={duration} />}
        </dl>
      ) : (
        <p className="small muted">У этой записи время начала и завершения не записано.</p>
      )}
      {workout.exercises.length === 0 && <p className="muted">Упражнений нет</p>}
      {workout.exercises.map(({ id, name, sets }) => (
        <div key={id} className="own-view__block">
          <b>{name}</b>
          {sets.length === 0 && <p className="small muted">Подходов нет</p>}
          <ol className="own-view__sets">
            {sets.map((set, index) => (
              <li key={index} className="own-view__line" data-testid="client-own-workout-set">
                <span>
                  <span className="muted">{index + 1}.</span> {formatClientWorkoutSet(set)}
                </span>{' '}
                <span className={set.done ? 'small own-view__done' : 'small muted'}>{setMark(set)}</span>
              </li>
            ))}
          </ol>
        </div>
      ))}
      {onEdit && (
        <Button variant="secondary" data-testid="client-own-report-edit" onClick={() => onEdit()}>
          Изменить отчёт
        </Button>
      )}
    </div>
  );
}

/**
 * One name and value pair. It has to stand inside a `dl`, where HTML allows a `div` to group a
 * `dt` with its `dd`.
 */
function Fact({ name, value }: { readonly name: string; readonly value: string }) {
  return (
    <div className="own-view__line">
      <dt className="muted">{name}</dt>
      <dd>{value}</dd>
    </div>
  );
}

/**
 * The effort counts for a done set alone: a set that has an effort but is not done still reads as
 * unmarked. A done set gets the effort's label after the dot, or the bare word when no effort was
 * given.
 */
function setMark({ done, effort }: ClientWorkoutSet): string {
  if (!done) return 'не отмечен';
  return effort ? `сделан · ${CLIENT_EFFORT_LABELS[effort]}` : 'сделан';
}
