import { SubPage } from '@/client-app/shell/SubPage';
import { ClientFactExerciseRow } from '@/client-app/workouts/ClientFactExerciseRow';
import { formatPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { sessionFactView } from '@/model/client-app/sessionFact';
import { type ClientSessionRow, clientSessionRows, workoutSubtitle } from '@/model/client-app/sessionRows';
import { SESSION_STATUS_LABELS } from '@/model/sessions/statusLabels';
import { NONE } from '@/model/slices/sliceIndex';
import type { PastHistory } from '@/persistence/client/myPastHistory';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';

/** Years of workouts would push the analyses and measurements below them out of reach. */
const SHOWN_AT_FIRST = 8;

interface PastWorkoutsProps {
  readonly history: PastHistory;
  readonly showsAll: boolean;
  readonly onShowAll: () => void;
  readonly onOpen: (row: ClientSessionRow) => void;
}

export function PastWorkouts({ history, showsAll, onShowAll, onOpen }: PastWorkoutsProps) {
  const today = useToday();
  const { past } = clientSessionRows({ ...history, programs: NONE }, history.clientId, today);
  const shown = showsAll ? past : past.slice(0, SHOWN_AT_FIRST);
  return (
    <Card variant="flat-list" data-testid="client-past-workouts">
      {past.length === 0 && (
        <ListRow>
          <span className="muted">Проведённых тренировок у этого тренера нет.</span>
        </ListRow>
      )}
      {shown.map((row) => {
        const { label, variant } = SESSION_STATUS_LABELS[row.status];
        return (
          <ListRow
            key={row.sessionId}
            trailing={
              <>
                <Badge variant={variant}>{label}</Badge>
                {row.hasFact && <RowChevron />}
              </>
            }
            data-testid="client-past-workout-row"
            onClick={row.hasFact ? () => onOpen(row) : undefined}
          >
            <RowText
              title={`${formatPastDate(row.date, today)} · ${row.time}`}
              note={row.hasFact ? workoutSubtitle(row) : 'Подходы не записаны'}
            />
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

interface PastSessionFactScreenProps {
  readonly history: PastHistory;
  readonly row: ClientSessionRow;
  readonly onBack: () => void;
}

export function PastSessionFactScreen({ history, row, onBack }: PastSessionFactScreenProps) {
  const fact = sessionFactView({ ...history, programs: NONE }, row.sessionId);
  return (
    <SubPage
      title={fact?.dayName ?? 'Тренировка'}
      subtitle={`${formatPastDate(row.date, useToday())}, ${row.time}`}
      backTo={history.coachName || 'Прежний тренер'}
      testId="client-past-fact"
      onBack={onBack}
    >
      {fact ? (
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
      ) : (
        <p className="muted">Подходы этой тренировки не записаны.</p>
      )}
    </SubPage>
  );
}
