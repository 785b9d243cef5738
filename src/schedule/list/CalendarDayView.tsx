/*
 * Draws one day of the list calendar: links for the previous and next day around the date, then an
 * empty state or a row for each session. The day, its sessions and the actions come in as props
 * and no state is kept here, so stepping and filtering are up to the parent. A row looks up its
 * client title and program label in the store, and the session's status decides which buttons it
 * shows. A click hands the whole session to the list actions, which choose the dialog.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { sessionTitle } from '@/model/schedule/calendar/calendarItems';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { byId } from '@/model/slices/sliceIndex';
import { programDayLabel } from '@/model/workouts/client/clientWorkoutLabels';
import { COACH_SELF_CLIENT_ID } from '@/model/workouts/coach/coachWorkoutView';
import { SessionStatusBadge } from '@/schedule/session/SessionSummary';
import { useAppSelector } from '@/state/store/storeHooks';
import { classNames } from '@/ui/classNames';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { EmptyState } from '@/ui/layout/EmptyState';
import type { ListActions } from './useListActions';
import './CalendarDayView.css';

interface CalendarDayViewProps {
  readonly day: LocalDate;
  /**
   * Compared with the day only to put «Сегодня» before the date.
   */
  readonly today: LocalDate;
  /**
   * Rows follow the order of this array, as nothing is sorted or filtered here. An empty array
   * brings up the empty state, whose button adds a session on the shown day.
   */
  readonly sessions: readonly Session[];
  readonly actions: ListActions;
  /**
   * Takes a signed count of days, not a date: the back link sends -1 and the forward link 1, and
   * the owner of the day does the addition.
   */
  readonly onStep: (days: number) => void;
}

export function CalendarDayView({ day, today, sessions, actions, onStep }: CalendarDayViewProps) {
  return (
    <>
      <div className="list-day__steps">
        <Button variant="link" onClick={() => onStep(-1)}>
          Назад
        </Button>
        <span className="small muted">
          {day === today && 'Сегодня · '}
          {formatDayMonth(day)}
        </span>
        <Button variant="link" onClick={() => onStep(1)}>
          Вперёд
        </Button>
      </div>
      {sessions.length === 0 ? (
        <EmptyState
          icon="calendar"
          title="Нет тренировок"
          description="На этот день ничего не запланировано."
          actionLabel="Добавить тренировку"
          onAction={() => actions.add(day)}
        />
      ) : (
        <ul className="page-columns">
          {sessions.map((session) => (
            <CalendarSessionRow key={session.id} session={session} actions={actions} />
          ))}
        </ul>
      )}
    </>
  );
}

/**
 * The status gates the buttons. 'planned' offers the start, a held status offers the report
 * together with the restore, and 'no_show' is named separately so that a missed session can be
 * restored too. Editing and deleting do not depend on the status.
 */
function CalendarSessionRow({ session, actions }: { readonly session: Session; readonly actions: ListActions }) {
  // The session refers to its client by id, so the title has to be found through the clients
  // slice, indexed by id.
  const name = useAppSelector(({ clients }) => sessionTitle(session, byId(clients)));
  // An empty label drops the paragraph below instead of leaving a blank line in the card, and the
  // session comment is treated the same way.
  const program = useAppSelector(({ programs }) => programDayLabel(session, programs));
  const { status } = session;
  return (
    <li
      className={classNames('card list-session', session.clientId === COACH_SELF_CLIENT_ID && 'list-session--own')}
      data-testid="cal-session-row"
    >
      <div className="row">
        <b className="grow list-session__time">{session.time}</b>
        <SessionStatusBadge status={status} />
      </div>
      <b>{name}</b>
      {program && <p className="small muted">{program}</p>}
      {session.comment && <p className="small muted">{session.comment}</p>}
      <div className="row list-session__actions">
        {status === 'planned' && (
          <Button size="sm" data-testid="cal-start-session-btn" onClick={() => actions.start(session)}>
            Начать
          </Button>
        )}
        {isHeldStatus(status) && (
          <Button size="sm" variant="secondary" onClick={() => actions.report(session)}>
            <Icon name="notes" size={16} /> Отчёт
          </Button>
        )}
        {(isHeldStatus(status) || status === 'no_show') && (
          <Button
            size="sm"
            variant="secondary"
            data-testid="restore-session-btn"
            onClick={() => actions.restore(session)}
          >
            ↩ Вернуть
          </Button>
        )}
        <span className="grow" />
        <IconButton aria-label="Редактировать" onClick={() => actions.edit(session)}>
          <Icon name="edit" size={20} />
        </IconButton>
        <IconButton
          tone="danger"
          aria-label="Удалить тренировку"
          data-testid="delete-session-btn"
          onClick={() => actions.remove(session)}
        >
          <Icon name="trash" size={20} />
        </IconButton>
      </div>
    </li>
  );
}
