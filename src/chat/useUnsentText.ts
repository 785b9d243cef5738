import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { createCell } from '@/core/cell';
import type { ChatSession } from '@/model/chat/chatMessages';

/** Each user's, by session and client. They outlast the chat, which may be left before a message has failed. */
const chats = new Map<string, ReturnType<typeof createCell<string>>>();

/** What is written in a chat and not sent yet, for as long as the page lives. */
export function useUnsentText({ id, clientId }: ChatSession) {
  const { userId } = useAuthSessionRef().current;
  const [unsent] = useState(() => textOf([userId, id, clientId].join(' ')));
  const onItsWay = useRef('');

  useEffect(() => {
    // Whoever opens the chat anew would send it twice.
    return () => {
      if (unsent.get() !== onItsWay.current) return;
      unsent.set('');
      onItsWay.current = '';
    };
  }, [unsent]);

  return {
    text: useSyncExternalStore(unsent.subscribe, unsent.get),
    write: unsent.set,
    /** `deliver` answers whether the message has arrived. */
    async send(deliver: (text: string) => Promise<boolean>): Promise<void> {
      const text = unsent.get();
      onItsWay.current = text;
      const arrived = await deliver(text);
      const wasLeft = onItsWay.current !== text;
      onItsWay.current = '';
      // On a slow line the next sentence may be in the box by the time the answer comes.
      if (arrived && !wasLeft && unsent.get() === text) unsent.set('');
      if (!arrived && wasLeft) unsent.set([text, unsent.get()].filter(Boolean).join('\n'));
    },
  };
}

function textOf(chat: string) {
  const unsent = chats.get(chat) ?? createCell('');
  chats.set(chat, unsent);
  return unsent;
}
