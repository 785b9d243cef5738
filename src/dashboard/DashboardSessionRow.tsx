/*
 * Renders the rows of a day's list: one kind for a client's session, another for the coach's own
 * workout. A session row gets the session from its parent and looks up the client, the programme
 * line and the running state in the store. From these it picks one badge and the buttons that fit
 * the status. The row marked as next leaves out its open and delete buttons, since
 * `NextSessionCard` offers both for that session. Clicks go out through `actions` or the coach
 * navigation; the row changes nothing itself.
 */
import { useId } from 'react';
import { addHoursToTime } from '@/core/dates/timeOfDay';
import { useMinute } from '@/core/dates/useClock';
import { inProgressSessionsToday, sessionProgramLine, sessionStartLabel } from '@/model/dashboard/dayAgenda';
import { sessionPaymentHint } from '@/model/dashboard/sessionPaymentHint';
import { sessionUnits } from '@/model/money/sessionUnits';
import type { Client } from '@/model/records/client';
import type { CoachWorkout } from '@/model/records/coachWorkout';
import type { Session, SessionStatus } from '@/model/records/session';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { SESSION_STATUS_LABELS } from '@/model/sessions/statusLabels';
import { byId } from '@/model/slices/sliceIndex';
import { ClientPhotoAvatar } from '@/people/avatars/ClientPhotoAvatar';
import { useAppSelector } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import type { DayActions } from './dayActions';
import './TodayBlock.css';

interface DashboardSessionRowProps {
  readonly session: Session;
  /**
   * Marks the row as current, gives it the start badge, and removes its open and delete buttons.
   */
  readonly isNext: boolean;
  readonly actions: DayActions;
}

/**
 * The badge is chosen in order: a started session says so, otherwise the next one shows when it
 * starts, otherwise the plain status stands. A planned session that has been started keeps its
 * open button, with the label changed to «Продолжить». The report button depends on the status
 * alone, so it doesn't matter whether the row is next.
 */
export function DashboardSessionRow({ session, isNext, actions }: DashboardSessionRowProps) {
  const { onNavigateToClient } = useCoachNavigation();
  const { id, time, status } = session;
  // Undefined when the list holds no client with this id. The row then shows a neutral icon and
  // the word «Клиент», with nothing to tap and no payment hint.
  const client = useAppSelector((state) => byId(state.clients).get(session.clientId));
  const program = useAppSelector((state) => sessionProgramLine(session, state.programs));
  // `includes` compares by identity, so the row must be given the session object that the store
  // holds. A copy with the same id would count as not started.
  const started = useAppSelector((state) => inProgressSessionsToday(state, session.date).includes(session));
  // A session of one unit shows its start alone. Any other number adds an end: for 2 units at
  // 10:00, `addHoursToTime` is called with 10:00 and 2, and its result follows «до».
  const units = sessionUnits(session);
  // Goes on the name, whether that is a button or plain text. The row's buttons refer to it, so a
  // screen reader can tell apart several buttons that are all called «Удалить тренировку».
  const nameId = useId();

  // The avatar and the name lead to the same client. The avatar is therefore hidden from assistive
  // technology and taken out of the tab order, or keyboard users would meet the same link twice.
  return (
    <li className="day-row" aria-current={isNext || undefined} data-status={status} data-testid={`day-row-${id}`}>
      <span className="day-row__time">
        {time}
        {units !== 1 && <small>до {addHoursToTime(time, units)}</small>}
      </span>
      {client ? (
        <>
          <button
            type="button"
            className="day-row__face"
            tabIndex={-1}
            aria-hidden
            onClick={() => onNavigateToClient(client.id)}
          >
            <ClientPhotoAvatar client={client} size="sm" ring />
          </button>
          <button
            type="button"
            id={nameId}
            className="day-row__name"
            data-testid={`day-row-client-${id}`}
            onClick={() => onNavigateToClient(client.id)}
          >
            {client.name}
          </button>
        </>
      ) : (
        <>
          <span className="day-row__face">
            <ProfileRowIcon name="profile" tone="neutral" />
          </span>
          <span id={nameId} className="day-row__name">
            Клиент
          </span>
        </>
      )}
      <span className="day-row__status">
        {started && (
          <Badge variant="warning" size="sm" testId={`day-row-started-${id}`}>
            Идёт
          </Badge>
        )}
        {!started && (isNext ? <StartBadge session={session} /> : <StatusBadge status={status} />)}
      </span>
      <span className="day-row__facts">
        {program && (
          <span className="day-row__program">
            <span className="truncate" data-testid={`session-program-${id}`}>
              {program}
            </span>
          </span>
        )}
        {client && <PaymentHint session={session} client={client} />}
      </span>
      {!isNext && status === 'planned' && (
        <RowAction
          icon="play"
          label={started ? 'Продолжить' : 'Открыть'}
          describedBy={nameId}
          onClick={() => actions.openWorkout(id)}
        />
      )}
      {isHeldStatus(status) && (
        <RowAction icon="chart" label="Отчёт" describedBy={nameId} onClick={() => actions.openReport(id)} />
      )}
      {!isNext && (
        <IconButton
          className="day-row__delete"
          aria-label="Удалить тренировку"
          aria-describedby={nameId}
          data-testid="delete-session-btn"
          onClick={() => actions.askToDelete(session)}
        >
          <Icon name="trash" size={18} />
        </IconButton>
      )}
    </li>
  );
}

/**
 * The name spans the row's main action: it hands over the whole workout, not an id as the session
 * row does. There is no client to look up, no start badge and no delete button here.
 */
export function CoachWorkoutRow({
  workout,
  onOpen,
}: {
  readonly workout: CoachWorkout;
  /**
   * Taken from `DayActions`, so a change to that action's signature is caught here by the type
   * checker.
   */
  readonly onOpen: DayActions['openCoachWorkout'];
}) {
  return (
    <li className="day-row" data-status={workout.status} data-testid={`day-row-${workout.id}`}>
      <span className="day-row__time">{workout.time}</span>
      <span className="day-row__face">
        <ProfileRowIcon name="dumbbell" tone="primary" />
      </span>
      <button type="button" className="day-row__name day-row__name--whole" onClick={() => onOpen(workout)}>
        Моя тренировка
      </button>
      <span className="day-row__status">
        <StatusBadge status={workout.status} />
      </span>
    </li>
  );
}

interface RowActionProps {
  readonly icon: 'play' | 'chart';
  readonly label: string;
  /**
   * The id of the element that holds the client's name.
   */
  readonly describedBy: string;
  readonly onClick: () => void;
}

/**
 * Shared by the open and report buttons, which differ in icon, label and action but need the same
 * tie to the client's name.
 */
function RowAction({ icon, label, describedBy, onClick }: RowActionProps) {
  return (
    <Button variant="secondary" size="sm" className="day-row__action" aria-describedby={describedBy} onClick={onClick}>
      <Icon name={icon} size={14} />
      {label}
    </Button>
  );
}

/**
 * A component of its own so that `useMinute` runs just for the next session. Called in the row, it
 * would tie the whole day's list to the clock.
 */
function StartBadge({ session }: { readonly session: Session }) {
  const label = sessionStartLabel(session, useMinute());
  // Without a start label for this minute the badge falls back to the status, so the place is
  // never left empty.
  if (!label) return <StatusBadge status={session.status} />;
  return (
    <Badge variant="accent" size="sm">
      {label}
    </Badge>
  );
}

/**
 * Serves both kinds of row, so a coach workout's status has to be one of the keys of
 * `SESSION_STATUS_LABELS`.
 */
function StatusBadge({ status }: { readonly status: SessionStatus }) {
  const { label, variant } = SESSION_STATUS_LABELS[status];
  return (
    <Badge variant={variant} size="sm">
      {label}
    </Badge>
  );
}

/**
 * Kept apart from the row because the hint needs a client, and a hook can't be called
 * conditionally. The row mounts this once the client is found.
 */
function PaymentHint({ session, client }: { readonly session: Session; readonly client: Client }) {
  // Tone and text are selected separately so that each selector gives a plain value to compare. An
  // object built inside a selector would be a different one on each run, even with equal contents.
  const tone = useAppSelector((state) => sessionPaymentHint(session, client, state).tone);
  const text = useAppSelector((state) => sessionPaymentHint(session, client, state).text);
  return (
    <span className="day-row__payment truncate" data-tone={tone} data-testid={`session-sessions-left-${session.id}`}>
      {text}
    </span>
  );
}
