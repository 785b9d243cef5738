/*
 * Shows one session from the calendar with the actions its state allows. The caller passes the
 * session that was tapped, but the sheet looks up its newest state in the store and draws from
 * that, together with the title, programme day, charge and chat derived from other slices. It
 * changes nothing itself: a button closes the sheet and passes the action's name to `onAction`.
 */
import { sessionChatMessages } from '@/model/chat/chatMessages';
import { isChargedCancellation } from '@/model/money/charges/sessionDeduction';
import type { Session } from '@/model/records/session';
import { sessionTitle } from '@/model/schedule/calendar/calendarItems';
import { byId } from '@/model/slices/sliceIndex';
import { programDayLabel } from '@/model/workouts/client/clientWorkoutLabels';
import { useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { Callout } from '@/ui/notices/Callout';
import { SessionSummary } from './SessionSummary';

export type SessionAction = 'start' | 'editWorkout' | 'chat' | 'edit' | 'cancel' | 'restore' | 'delete';

interface SessionDetailsSheetProps {
  readonly open: boolean;
  readonly session: Session;
  readonly onClose: () => void;
  readonly onAction: (action: SessionAction) => void;
}

export function SessionDetailsSheet({ open, session: tapped, onClose, onAction }: SessionDetailsSheetProps) {
  // Looked up by id on each store change, so an edit that arrives while the sheet is open shows at
  // once. A deleted session gives undefined.
  const newest = useAppSelector(({ sessions }) => byId(sessions).get(tapped.id));
  // Another device may have deleted it, or given the hour to somebody else: a tap meant for the one must not meet the other.
  const isHis = newest?.clientId === tapped.clientId;
  // The tapped session stands in when the newest one is missing or belongs to another client. The
  // hooks below must run in each render and need a session to work on, so an early return is no
  // choice here; the modal is closed in that case anyway.
  const session = isHis ? newest : tapped;
  const name = useAppSelector(({ clients }) => sessionTitle(session, byId(clients)));
  const program = useAppSelector(({ programs }) => programDayLabel(session, programs));
  // The session alone does not settle this: the contract events are consulted too, so the notice
  // can appear or go without a change to the session.
  const charged = useAppSelector(({ contractEvents }) => isChargedCancellation(session, contractEvents));
  // Reduced to yes or no because only the presence of messages matters for the button. A boolean
  // also compares equal from one run to the next, which a newly built list would not.
  const hasChat = useAppSelector(({ workoutMessages }) => sessionChatMessages(workoutMessages, session).length > 0);
  // Splits the buttons in two: a planned session can be started or cancelled, and one in whatever
  // other state can be restored. A done session gets the button for its sets as well; editing and
  // deleting are offered in each state.
  const planned = session.status === 'planned';
  // Builds a click handler for one action. Closing comes first, so a parent that keeps the open
  // sheet in one piece of state ends up with what the action opens; the other way round, the close
  // would overwrite it.
  const does = (action: SessionAction) => () => {
    onClose();
    onAction(action);
  };

  return (
    <Modal open={open && isHis} title="Тренировка" onClose={onClose}>
      <div className="stack" data-testid="cal2-details">
        <SessionSummary session={session} name={name}>
          {program && <p className="muted">{program}</p>}
          {session.comment && <p className="small muted">{session.comment}</p>}
        </SessionSummary>
        {charged && (
          <Callout tone="warning" testId="cal2-details-charged">
            Занятие списано за позднюю отмену
          </Callout>
        )}
        <div className="stack stack--tight">
          {planned && (
            <Button
              size="lg"
              data-testid="cal2-start-session-btn"
              data-usage="tap:calendar.start-workout"
              onClick={does('start')}
            >
              Открыть тренировку
            </Button>
          )}
          {session.status === 'done' && (
            <Button
              size="lg"
              data-testid="cal2-edit-workout-btn"
              data-usage="tap:calendar.edit-workout"
              onClick={does('editWorkout')}
            >
              Изменить подходы
            </Button>
          )}
          {hasChat && (
            <Button
              variant="secondary"
              data-testid="cal2-chat-btn"
              data-usage="tap:calendar.chat"
              onClick={does('chat')}
            >
              Чат с клиентом
            </Button>
          )}
          <Button variant="secondary" onClick={does('edit')}>
            Редактировать
          </Button>
          {planned ? (
            <Button
              variant="secondary"
              data-testid="cal2-cancel-session-btn"
              data-usage="tap:calendar.cancel-session"
              onClick={does('cancel')}
            >
              Отменить тренировку
            </Button>
          ) : (
            <Button
              variant="secondary"
              data-testid="cal2-restore-session-btn"
              data-usage="tap:calendar.restore-session"
              onClick={does('restore')}
            >
              ↩ Вернуть
            </Button>
          )}
          <Button
            variant="danger"
            data-testid="cal2-delete-session-btn"
            data-usage="tap:calendar.delete-session"
            onClick={does('delete')}
          >
            Удалить
          </Button>
        </div>
      </div>
    </Modal>
  );
}
