/** The rows of a client's lists of workouts. */
import type { ReactNode } from 'react';
import { UnreadCount } from '@/client-app/workouts/chat/UnreadCount';
import { formatPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { type ClientSessionRow as SessionRow, workoutSubtitle } from '@/model/client-app/sessionRows';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { LocalDate } from '@/model/records/values';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';
import { SESSION_STATUS_LABELS } from '@/model/sessions/statusLabels';
import { clientWorkoutBadge } from '@/model/workouts/client/clientWorkoutLabels';
import { summarizeClientWorkout } from '@/model/workouts/client/clientWorkoutTexts';
import { Badge } from '@/ui/controls/Badge';
import { ListRow, RowChevron } from '@/ui/controls/ListRow';
import { phrase } from '@/ui/controls/Phrase';
import './workoutRows.css';

interface ClientSessionRowProps {
  readonly row: SessionRow;
  /** What is missing in the session. */
  readonly note?: string | null;
  /** The coach's unread messages. */
  readonly unread?: number;
  readonly testId: string;
  /**
   * Undefined makes a row that can't be opened: no chevron, no press, and no unread count either,
   * since the chat couldn't be reached from it.
   */
  readonly onOpen: (() => void) | undefined;
}

export function ClientSessionRow({ row, note, unread = 0, testId, onOpen }: ClientSessionRowProps) {
  // Taken from the clock here, while the client's own row gets its today from the parent.
  const today = useToday();
  const { label, variant } = SESSION_STATUS_LABELS[row.status];
  return (
    <WorkoutRow
      title={<b>{formatSessionWhen(row, today)}</b>}
      notes={[workoutSubtitle(row), note]}
      testId={testId}
      chevronTestId={`${testId}-chevron`}
      onOpen={onOpen}
    >
      {onOpen && <UnreadCount count={unread} label="Ответов тренера" testId="client-workout-row-unread" />}
      <Badge variant={variant}>{label}</Badge>
    </WorkoutRow>
  );
}

interface ClientOwnWorkoutRowProps {
  readonly workout: ClientWorkout;
  readonly today: LocalDate;
  /**
   * When false, the title's place in the notes holds false and WorkoutRow skips it.
   */
  readonly showTitle: boolean;
  readonly programLabel: string | null;
  readonly onOpen: () => void;
}

/**
 * Shares WorkoutRow with the coach's sessions, but onOpen is required here, so this row has its
 * chevron and can be pressed.
 */
export function ClientOwnWorkoutRow({ workout, today, showTitle, programLabel, onOpen }: ClientOwnWorkoutRowProps) {
  const { label, variant } = clientWorkoutBadge(workout, today);
  return (
    <WorkoutRow
      title={
        <span>
          <b>{formatPastDate(workout.date, today)}</b> <span className="small muted">· самостоятельно</span>
        </span>
      }
      notes={[programLabel, showTitle && summarizeClientWorkout(workout).title]}
      testId="client-own-workout-row"
      chevronTestId="client-workout-row-chevron"
      onOpen={onOpen}
    >
      <Badge variant={variant}>{label}</Badge>
    </WorkoutRow>
  );
}

interface WorkoutRowProps {
  readonly title: ReactNode;
  /**
   * Falsy notes are skipped, so callers can write a condition in place. Order is kept: with null
   * first and a text second, just the text is drawn.
   */
  readonly notes: readonly (string | false | null | undefined)[];
  readonly testId: string;
  readonly chevronTestId: string;
  readonly onOpen: (() => void) | undefined;
  /** The badges. */
  readonly children: ReactNode;
}

/**
 * The common frame of both kinds of row. The trailing span is drawn even for a row that can't be
 * opened, but then it is empty and has no test id, so a test can tell the two apart by the
 * chevron's id. Presses are wrapped, so onOpen isn't handed the click event.
 */
function WorkoutRow({ title, notes, testId, chevronTestId, onOpen, children }: WorkoutRowProps) {
  return (
    <ListRow
      className="workout-row"
      trailing={
        <span className="workout-row__end" data-testid={onOpen && chevronTestId}>
          {onOpen && <RowChevron />}
        </span>
      }
      data-testid={testId}
      onClick={onOpen && (() => onOpen())}
    >
      <span className="workout-row__line">
        {title}
        <span className="row">{children}</span>
      </span>
      {notes.map(
        (note, index) =>
          note && (
            // Not cut off: the day stands behind the name of its program.
            <span key={index} className="small muted">
              {phrase(note)}
            </span>
          ),
      )}
    </ListRow>
  );
}

interface MoreRowProps {
  /**
   * The rows left out, not the total: ten workouts folded to three give 7.
   */
  readonly count: number;
  readonly testId: string;
  readonly onClick: () => void;
}

/** Ends a list that is folded to its first rows. */
export function MoreRow({ count, testId, onClick }: MoreRowProps) {
  // Wrapped so that the click event doesn't reach onClick, which takes no arguments.
  return (
    <ListRow className="workout-row--more" data-testid={testId} onClick={() => onClick()}>
      Ещё {count}
    </ListRow>
  );
}
