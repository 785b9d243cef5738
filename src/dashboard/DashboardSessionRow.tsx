import { useId } from 'react';
import { addHoursToTime } from '@/core/dates/timeOfDay';
import { useMinute } from '@/core/dates/useClock';
import { inProgressSessionsToday, sessionProgramLine, sessionStartLabel } from '@/model/dashboard/dayAgenda';
import { sessionPaymentHint } from '@/model/dashboard/sessionPaymentHint';
import { sessionUnits } from '@/model/money/sessionUnits';
import type { Client } from '@/model/records/client';
import type { CoachWorkout } from '@/model/records/coachWorkout';
import type { Session, SessionStatus } from '@/model/records/session';
import { SESSION_STATUS_LABELS } from '@/model/sessions/statusLabels';
import { byId } from '@/model/slices/sliceIndex';
import { ClientPhotoAvatar } from '@/people/avatars/ClientPhotoAvatar';
import { useAppSelector } from '@/state/store/storeHooks';
import { classNames } from '@/ui/classNames';
import { Badge } from '@/ui/controls/Badge';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';

interface DashboardSessionRowProps {
  readonly session: Session;
  readonly isNext: boolean;
  readonly onOpenClient: (clientId: string) => void;
  readonly onDelete: (session: Session) => void;
}

export function DashboardSessionRow({ session, isNext, onOpenClient, onDelete }: DashboardSessionRowProps) {
  const { id, time, status } = session;
  const client = useAppSelector((state) => byId(state.clients).get(session.clientId));
  const program = useAppSelector((state) => sessionProgramLine(session, state.programs));
  const started = useAppSelector((state) => inProgressSessionsToday(state, session.date).includes(session));
  const units = sessionUnits(session);
  const nameId = useId();

  return (
    <li
      className={classNames('day-row', isNext && 'next-session--hero')}
      aria-current={isNext || undefined}
      data-status={status}
      data-testid={`day-row-${id}`}
    >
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
            onClick={() => onOpenClient(client.id)}
          >
            <ClientPhotoAvatar client={client} size="sm" ring />
          </button>
          <button
            type="button"
            id={nameId}
            className="day-row__name"
            data-testid={`day-row-client-${id}`}
            onClick={() => onOpenClient(client.id)}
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
          <span className="day-row__program truncate" data-testid={`session-program-${id}`}>
            {program}
          </span>
        )}
        {client && <PaymentHint client={client} testId={`session-sessions-left-${id}`} />}
      </span>
      <IconButton
        className="day-row__delete"
        aria-label="Удалить тренировку"
        aria-describedby={nameId}
        data-testid="delete-session-btn"
        onClick={() => onDelete(session)}
      >
        <Icon name="trash" size={18} />
      </IconButton>
    </li>
  );
}

export function OwnWorkoutRow({ workout }: { readonly workout: CoachWorkout }) {
  return (
    <li className="day-row" data-status={workout.status} data-testid={`day-row-${workout.id}`}>
      <span className="day-row__time">{workout.time}</span>
      <span className="day-row__face">
        <ProfileRowIcon name="dumbbell" tone="primary" />
      </span>
      <span className="day-row__name">Моя тренировка</span>
      <span className="day-row__status">
        <StatusBadge status={workout.status} />
      </span>
    </li>
  );
}

/** The only part of the screen that is redrawn as the minutes pass. */
function StartBadge({ session }: { readonly session: Session }) {
  const label = sessionStartLabel(session, useMinute());
  if (!label) return <StatusBadge status={session.status} />;
  return (
    <Badge variant="accent" size="sm">
      {label}
    </Badge>
  );
}

function StatusBadge({ status }: { readonly status: SessionStatus }) {
  const { label, variant } = SESSION_STATUS_LABELS[status];
  return (
    <Badge variant={variant} size="sm">
      {label}
    </Badge>
  );
}

function PaymentHint({ client, testId }: { readonly client: Client; readonly testId: string }) {
  const tone = useAppSelector((state) => sessionPaymentHint(client, state).tone);
  const text = useAppSelector((state) => sessionPaymentHint(client, state).text);
  return (
    <span className="day-row__payment truncate" data-tone={tone} data-testid={testId}>
      {text}
    </span>
  );
}
