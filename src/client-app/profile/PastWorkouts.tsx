/*
 * Lists the workouts from the time with a former coach and shows a chosen one in full. Both
 * coach-led sessions and the client's own workouts come through as one list of items told apart by
 * `kind`, and each kind is first reduced to the same row shape. A row that opens passes its item
 * up through `onOpen`, and the parent then renders the detail page with that item. The expanded
 * state also belongs to the parent, so this code holds no state of its own.
 */
import { SubPage } from '@/client-app/shell/SubPage';
import { ClientFactExerciseRow } from '@/client-app/workouts/ClientFactExerciseRow';
import { formatPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { sessionFactView } from '@/model/client-app/sessionFact';
import { type ClientSessionRow, workoutSubtitle } from '@/model/client-app/sessionRows';
import { clientWorkoutLists, type WorkoutListItem } from '@/model/client-app/workoutLists';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { LocalDate } from '@/model/records/values';
import { SESSION_STATUS_LABELS } from '@/model/sessions/statusLabels';
import { NONE } from '@/model/slices/sliceIndex';
import { clientWorkoutBadge, clientWorkoutSourceLabel } from '@/model/workouts/client/clientWorkoutLabels';
import { summarizeClientWorkout } from '@/model/workouts/client/clientWorkoutTexts';
import type { PastHistory } from '@/persistence/client/myPastHistory';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { ClientOwnWorkoutView } from '@/workouts/own/ClientOwnWorkoutView';

/** Years of workouts would push the analyses and measurements below them out of reach. */
const SHOWN_AT_FIRST = 8;

interface PastWorkoutsProps {
  readonly history: PastHistory;
  /**
   * Owned by the caller, so that the choice outlives this list while a workout is open.
   */
  readonly showsAll: boolean;
  readonly onShowAll: () => void;
  readonly onOpen: (item: WorkoutListItem) => void;
}

/** The sessions with that coach, and what he did alone in those years. */
export function PastWorkouts({ history, showsAll, onShowAll, onOpen }: PastWorkoutsProps) {
  const today = useToday();
  // `programs` comes after the spread, so NONE is what the list builder gets whatever `history`
  // holds. Only the `past` part of the result is used.
  const { past } = clientWorkoutLists({ ...history, programs: NONE }, history.clientId, today);
  // With 20 workouts the first 8 are drawn and the button reads "Показать все · 20". With exactly
  // 8 the slice equals the whole list, 8 < 8 is false, and no button appears.
  const shown = showsAll ? past : past.slice(0, SHOWN_AT_FIRST);
  return (
    <Card variant="flat-list" data-testid="client-past-workouts">
      {past.length === 0 && (
        <ListRow>
          <span className="muted">Проведённых тренировок у этого тренера нет.</span>
        </ListRow>
      )}
      {shown.map((item) => {
        // Both helpers return the same four fields, so the markup below needs no further check of
        // the kind. A row with `opens` false gets neither a chevron nor a click handler.
        const { time, note, badge, opens } = item.kind === 'own' ? ownRow(item.workout, today) : sessionRow(item.row);
        return (
          <ListRow
            key={item.id}
            trailing={
              <>
                <Badge variant={badge.variant}>{badge.label}</Badge>
                {opens && <RowChevron />}
              </>
            }
            data-testid="client-past-workout-row"
            onClick={opens ? () => onOpen(item) : undefined}
          >
            <RowText title={formatPastDate(item.date, today) + (time ? ` · ${time}` : '')} note={note} />
          </ListRow>
        );
      })}
      {shown.length < past.length && (
        <Button variant="ghost" className="btn--block" onClick={onShowAll}>
          Показать все · {past.length}
        </Button>
      )}
    </Card>
  );
}

/**
 * A session without recorded sets stays in the list with its status, but it cannot be opened, as
 * its page would have no exercises to show.
 */
function sessionRow(row: ClientSessionRow) {
  return {
    time: row.time,
    note: row.hasFact ? workoutSubtitle(row) : 'Подходы не записаны',
    badge: SESSION_STATUS_LABELS[row.status],
    opens: row.hasFact,
  };
}

/**
 * A null `time` makes the row title the date alone, without the dot and the hour that a coach
 * session gets. Own workouts open in every case.
 */
function ownRow(workout: ClientWorkout, today: LocalDate) {
  return {
    time: null,
    note: `Самостоятельно · ${summarizeClientWorkout(workout).title}`,
    badge: clientWorkoutBadge(workout, today),
    opens: true,
  };
}

interface PastWorkoutScreenProps {
  readonly history: PastHistory;
  readonly item: WorkoutListItem;
  readonly onBack: () => void;
}

/**
 * Exactly one of three bodies is drawn: the own workout, the recorded exercises of a coach
 * session, or a line saying that its sets were not recorded. The list does not open sessions
 * without a fact, but the last case still covers a lookup that finds nothing.
 */
export function PastWorkoutScreen({ history, item, onBack }: PastWorkoutScreenProps) {
  const date = formatPastDate(item.date, useToday());
  // Stays null for an own workout, which has no session to look up. That also makes the page title
  // fall back to the general "Тренировка".
  const fact = item.kind === 'coach' ? sessionFactView({ ...history, programs: NONE }, item.id) : null;
  return (
    <SubPage
      title={fact?.dayName ?? 'Тренировка'}
      subtitle={item.kind === 'coach' ? `${date}, ${item.row.time}` : date}
      backTo={history.coachName || 'Прежний тренер'}
      testId="client-past-fact"
      onBack={onBack}
    >
      {item.kind === 'own' && (
        <Card>
          <ClientOwnWorkoutView workout={item.workout} caption={clientWorkoutSourceLabel(item.workout, NONE)} />
        </Card>
      )}
      {fact && (
        <>
          <Card>
            <ol className="stack">
              {fact.exercises.map((exercise, index) => (
                <ClientFactExerciseRow key={exercise.execution.id} number={index + 1} exercise={exercise} />
              ))}
            </ol>
          </Card>
          <p className="muted">Подходов выполнено: {fact.totalSets}</p>
        </>
      )}
      {item.kind === 'coach' && !fact && <p className="muted">Подходы этой тренировки не записаны.</p>}
    </SubPage>
  );
}
