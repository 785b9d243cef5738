/*
 * Two paths feed one chat: refresh lists the session's messages and marks the coach's unread ones,
 * send stores a new one. Both end in takeIn, which merges the messages into workoutMessages of the
 * bundle, so the chat has no message state of its own here. The server call comes before the merge
 * each time, so a message or a read mark appears in the bundle after it was stored.
 */
import { useEffect, useRef } from 'react';
import { useChatRefresh } from '@/chat/useChatRefresh';
import { CHAT_SEND_FAILED_TEXT } from '@/chat/WorkoutChatComposer';
import { useClientWrite, useTellCoach } from '@/client-app/data/useClientWrite';
import type { BundleProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { nowInstant } from '@/core/dates/instant';
import { createId } from '@/core/ids/createId';
import { sendOnce } from '@/core/rest/sendOnce';
import {
  buildWorkoutChatMessage,
  type ChatQuote,
  mergeWorkoutChatMessages,
  unreadCoachMessages,
} from '@/model/chat/chatMessages';
import { chatMessageNoticeLine } from '@/model/notices/clientActionNotices';
import type { WorkoutMessage } from '@/model/records/message';
import type { Session } from '@/model/records/session';
import { byId } from '@/model/slices/sliceIndex';
import {
  insertWorkoutMessage,
  listSessionWorkoutMessages,
  setWorkoutMessagesReadAt,
} from '@/persistence/coach/messageCalls';

/** Keeps an open chat fresh, marks what the coach has written as read, and sends the client's messages. */
export function useSessionChat({ data, updateData }: BundleProps, session: Session) {
  const auth = useAuthSessionRef();
  const write = useClientWrite();
  const tellCoach = useTellCoach(data.coachUserId);
  // A message that arrives after the chat was closed has not been read.
  const shown = useRef(true);
  useEffect(() => {
    // Set again here and not just in useRef, because React may run the cleanup and then this
    // effect once more on the same ref, as Strict Mode does in development.
    shown.current = true;
    return () => {
      shown.current = false;
    };
  }, []);

  function takeIn(messages: readonly WorkoutMessage[]) {
    updateData((now) => {
      const workoutMessages = mergeWorkoutChatMessages(now.workoutMessages, messages, byId(now.sessions));
      // With nothing new the same bundle object goes back, so code that compares by reference sees
      // no change.
      return workoutMessages === now.workoutMessages ? now : { ...now, workoutMessages };
    });
  }

  const refresh = useChatRefresh(async () => {
    const listed = await listSessionWorkoutMessages(session.id, auth.current);
    if (!shown.current) return;
    const messages = listed.filter(({ clientId }) => clientId === session.clientId);
    takeIn(messages);
    // The messages are already in the bundle at this point, so a failure while marking them as
    // read doesn't hide them.
    const unread = unreadCoachMessages(messages, session);
    if (unread.length === 0) return;
    const readAt = nowInstant();
    await setWorkoutMessagesReadAt(
      unread.map(({ id }) => id),
      readAt,
      auth.current,
    );
    // Reached after the call has succeeded. If it throws, the messages stay unread and the next
    // refresh picks them up again.
    takeIn(unread.map((message) => ({ ...message, readAt })));
  });

  async function send(body: string, quote: ChatQuote | null): Promise<boolean> {
    const input = { sessionId: session.id, body, ...quote };
    const message = buildWorkoutChatMessage(input, session, 'client', createId('wm'), nowInstant());
    // No message could be built from the input, so false is returned without a write.
    if (!message) return false;
    return write.run({
      failureText: CHAT_SEND_FAILED_TEXT,
      async send(user) {
        await sendOnce([message], data.workoutMessages, async ([sent = message]) => {
          await insertWorkoutMessage(sent, data.coachUserId, user);
          // Stands after the insert: if that throws, the coach gets no notice of a message that
          // wasn't stored.
          tellCoach(chatMessageNoticeLine(sent, session));
          takeIn([sent]);
        });
      },
    });
  }

  return { refresh, send };
}
