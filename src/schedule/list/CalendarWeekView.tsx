/*
 * Lays out a week of the list calendar as one card for each date, with a day button and that day's
 * sessions. The page supplies the lookup of sessions, the day button and the actions, while each
 * item reads its client title from the store. An empty day offers a plus button that adds a
 * session on that date. An item is a single button, so its one click has to mean either starting
 * or editing, and the day and status decide which.
 */
import type { ReactNode } from 'react';
import { weekDates } from '@/core/dates/weeksAndMonths';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { sessionTitle } from '@/model/schedule/calendar/calendarItems';
import { SESSION_STATUS_LABELS } from '@/model/sessions/statusLabels';
import { byId } from '@/model/slices/sliceIndex';
import { COACH_SELF_CLIENT_ID } from '@/model/workouts/coach/coachWorkoutView';
import { useAppSelector } from '@/state/store/storeHooks';
import { classNames } from '@/ui/classNames';
import { Icon } from '@/ui/icons/Icon';
import type { ListActions } from './useListActions';
import './CalendarWeekView.css';

interface CalendarWeekViewProps {
  /**
   * The date from which weekDates works out the cards. The page passes the start of a week.
   */
  readonly week: LocalDate;
  readonly today: LocalDate;
  /**
   * A function instead of a list, because the dates are worked out here and each asks for its own
   * sessions, with the page's filter already applied.
   */
  readonly sessionsOn: (date: LocalDate) => readonly Session[];
  /**
   * Rendered by the page, which keeps the selected day and the switch to the day view out of this
   * component.
   */
  readonly dayButton: (date: LocalDate) => ReactNode;
  readonly actions: ListActions;
}

export function CalendarWeekView({ week, today, sessionsOn, dayButton, actions }: CalendarWeekViewProps) {
  return (
    <div className="list-week">
      {weekDates(week).map((date) => {
        // Looked up once for each date, as both the plus button and the items depend on the same
        // answer.
        const sessions = sessionsOn(date);
        return (
          <div key={date} className={classNames('card list-week__day', date === today && 'list-week__day--today')}>
            {dayButton(date)}
            <div className="list-week__items">
              {sessions.length === 0 && (
                <button
                  type="button"
                  className="list-week__add"
                  title="Добавить тренировку"
                  aria-label="Добавить тренировку"
                  onClick={() => actions.add(date)}
                >
                  <Icon name="plus" size={18} />
                </button>
              )}
              {sessions.map((session) => (
                <WeekItem
                  key={session.id}
                  session={session}
                  startable={date === today && session.status === 'planned'}
                  actions={actions}
                />
              ))}
            </div>
          </div>
        );
      })}
    </div>
  );
}

interface WeekItemProps {
  readonly session: Session;
  /**
   * True for a planned session dated today. It steers the click, the test id, the hidden text and
   * the visible start mark together, so what the button says matches what it does.
   */
  readonly startable: boolean;
  readonly actions: ListActions;
}

/**
 * A planned session of today starts on click. The same session dated tomorrow, or one of today
 * with another status, opens for editing instead.
 */
function WeekItem({ session, startable, actions }: WeekItemProps) {
  const name = useAppSelector(({ clients }) => sessionTitle(session, byId(clients), '—'));
  // The variant only picks a style for the button, so the label is also put into visually hidden
  // text, where a screen reader can find the status.
  const { label, variant } = SESSION_STATUS_LABELS[session.status];
  return (
    <button
      type="button"
      className={classNames(
        'list-week__item',
        `list-week__item--${variant}`,
        session.clientId === COACH_SELF_CLIENT_ID && 'list-week__item--own',
      )}
      data-testid={startable ? 'week-start-session-btn' : undefined}
      onClick={() => (startable ? actions.start(session) : actions.edit(session))}
    >
      <span className="visually-hidden">{startable ? 'Открыть тренировку' : 'Редактировать тренировку'}: </span>
      <span className="list-week__time">
        {session.time}
        {startable && (
          <span className="list-week__start">
            <Icon name="play" size={12} /> Начать
          </span>
        )}
      </span>{' '}
      <span className="truncate">{name}</span>
      <span className="visually-hidden">, {label}</span>
    </button>
  );
}
