/*
 * Puts together the Russian warning shown for deleting a session. The chat, the charge and the
 * marked sets are looked up first, and the status then decides which of these losses the text
 * names and in what order.
 */
import { sessionChatMessages } from '@/model/chat/chatMessages';
import { returnsCharge } from '@/model/money/charges/returnedCharge';
import type { ChargeBooks } from '@/model/money/charges/sessionDeduction';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { workDone } from '@/model/workouts/session/sessionSets';

/** Names all that goes with the session. */
export function deleteSessionWarning(
  session: Session,
  state: ChargeBooks & Pick<AppState, 'workoutSets' | 'workoutMessages'>,
): string {
  const hasChat = sessionChatMessages(state.workoutMessages, session).length > 0;
  // This piece and the next begin with a space because they follow a finished sentence; when empty
  // they leave no gap.
  const chat = hasChat ? ' Переписка с клиентом тоже пропадёт, и у него.' : '';
  const restored = returnsCharge(session.id, state) ? ' Списанное занятие будет восстановлено.' : '';
  // Each status returns and there is no default, so strict type checks point here when a status is
  // added.
  switch (session.status) {
    case 'done':
      return `Проведённая тренировка будет удалена.${restored}${chat}`;
    case 'no_show':
      return `Тренировка с отметкой «Не пришёл» будет удалена.${restored}${chat}`;
    case 'planned':
    case 'cancelled':
    case 'solo': {
      const markedSets = workDone(state.workoutSets, session.id).sets;
      // Opens the text, hence the space at its end; with no marked sets the sentence is left out
      // rather than showing 0.
      const lost = markedSets > 0 ? `Вместе с ней пропадут отмеченные подходы: ${markedSets}. ` : '';
      return `${lost}Это действие нельзя отменить.${chat}`;
    }
  }
}
