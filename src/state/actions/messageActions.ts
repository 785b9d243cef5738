/*
 * Sends, refreshes and marks as read the messages of a workout, and hands through the calls for
 * announcements and polls. Requests go out first and the dispatch follows, so a request that fails
 * leaves the state as it was. The groups of the data store may be absent: announcements and polls
 * then become null, and the requests for workout messages are skipped.
 */
import { nowInstant } from '@/core/dates/instant';
import { createId } from '@/core/ids/createId';
import { sendOnce } from '@/core/rest/sendOnce';
import type { ChatMessageInput } from '@/model/chat/chatMessages';
import { buildWorkoutChatMessage, unreadClientMessages } from '@/model/chat/chatMessages';
import type { WorkoutMessage } from '@/model/records/message';
import { findById } from '@/model/slices/listEdits';
import { type ActionContext, refreshWith } from './actionContext';

export function messageActions(context: ActionContext) {
  const { dispatch, getState } = context;
  const { announcements, polls, workoutMessages } = context.dataStore;
  return {
    sendAnnouncement: announcements?.send ?? null,
    sendPoll: polls?.send ?? null,
    loadPolls: polls?.list ?? null,

    /** Null when there is nothing to send. */
    async sendWorkoutMessage(draft: ChatMessageInput): Promise<WorkoutMessage | null> {
      const session = findById(getState().sessions, draft.sessionId);
      const message = buildWorkoutChatMessage(draft, session, 'coach', createId('wm'), nowInstant());
      if (!session || !message) return null;
      // Request, dispatch and result all use `sent`, so they agree on one message even where
      // `sendOnce` hands in another than the one just built.
      return sendOnce([message], getState().workoutMessages, async ([sent = message]) => {
        await workoutMessages?.send(sent, session);
        dispatch({ type: 'ADD_WORKOUT_MESSAGE', payload: sent });
        return sent;
      });
    },

    async markWorkoutMessagesRead(sessionId: string): Promise<void> {
      const { sessions, workoutMessages: messages } = getState();
      const session = findById(sessions, sessionId);
      const ids = session ? unreadClientMessages(messages, session).map(({ id }) => id) : [];
      // Covers an unknown session as well as one with nothing unread.
      if (ids.length === 0) return;
      // Taken once, so that the server and the state hold the same time.
      const readAt = nowInstant();
      await workoutMessages?.markRead(ids, readAt);
      dispatch({ type: 'MARK_WORKOUT_MESSAGES_READ', payload: { ids, readAt } });
    },

    async refreshWorkoutMessages(sessionId: string): Promise<void> {
      const payload = await workoutMessages?.listForSession(sessionId);
      if (payload) dispatch({ type: 'MERGE_WORKOUT_MESSAGES', payload });
    },

    refreshAllWorkoutMessages: refreshWith(context, workoutMessages, (payload) => ({
      type: 'MERGE_WORKOUT_MESSAGES',
      payload,
    })),
  };
}
