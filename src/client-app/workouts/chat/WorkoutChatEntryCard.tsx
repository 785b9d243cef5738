/*
 * Draws the row that leads to a session's chat, with its latest message and the number of unread
 * ones from the coach. All of it is derived from the bundle and the clock on each render, and a
 * tap is passed on through onOpen.
 */
import { useMinute } from '@/core/dates/useClock';
import { unreadCoachMessages } from '@/model/chat/chatMessages';
import { coachFirstName, lastChatMessagePreview } from '@/model/chat/chatTexts';
import { workoutChatMode } from '@/model/chat/chatWindow';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import type { Session } from '@/model/records/session';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { UnreadCount } from './UnreadCount';

interface WorkoutChatEntryCardProps {
  readonly data: LinkedBundle;
  readonly session: Session;
  readonly onOpen: () => void;
}

export function WorkoutChatEntryCard({
  data: { workoutMessages, coachName },
  session,
  onOpen,
}: WorkoutChatEntryCardProps) {
  // Takes the time from useMinute and not from a fixed moment, so the title can turn to closed
  // while the card is on screen.
  const open = workoutChatMode(session, useMinute()) === 'open';
  const last = lastChatMessagePreview(workoutMessages, session, { coach: coachFirstName(coachName), client: 'Вы' });
  const unread = unreadCoachMessages(workoutMessages, session).length;
  // The last message serves as the note whether the chat is open or closed. Only without one does
  // the note depend on that: an invitation to ask, or word that nothing was written.
  return (
    <Card variant="flat-list" data-testid="client-plan-chat">
      <ListRow
        leading={<ProfileRowIcon name="message" tone="primary" />}
        trailing={
          <>
            <UnreadCount count={unread} label="Непрочитанных" testId="client-plan-chat-unread" />
            <RowChevron />
          </>
        }
        data-testid="client-plan-chat-open"
        onClick={() => onOpen()}
      >
        <RowText
          title={open ? 'Чат с тренером по этой тренировке' : 'Чат тренировки · закрыт'}
          note={last ?? (open ? 'Спросите про упражнения — тренер ответит здесь же' : 'Переписки не было')}
        />
      </ListRow>
    </Card>
  );
}
