import { useEffect, useState, useSyncExternalStore } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { createCell } from '@/core/cell';
import type { ChatQuote, ChatSession } from '@/model/chat/chatMessages';
import type { MessageAuthor, WorkoutMessage } from '@/model/records/message';
import { findById } from '@/model/slices/listEdits';

interface Unsent {
  readonly text: string;
  readonly quote: ChatQuote | null;
  /** It was sent in vain: the messages that there were before. */
  readonly failedAfter?: readonly WorkoutMessage[];
}

/** Answers whether the message has arrived. */
type Deliver = (text: string, quote: ChatQuote | null) => Promise<boolean>;

const NOTHING: Unsent = { text: '', quote: null };

/** Each user's, by session and client. They outlast the chat, which may be left before a message has failed. */
const chats = new Map<string, ReturnType<typeof createCell<readonly Unsent[]>>>();

/**
 * What is written in a chat and not sent, for as long as the page lives. The first stands in the box, and the others
 * wait for their turn. Whoever asks about an exercise finds what he has written about that one.
 */
export function useUnsent(
  { id, clientId }: ChatSession,
  messages: readonly WorkoutMessage[],
  author: MessageAuthor,
  quote: ChatQuote | null = null,
) {
  const { userId } = useAuthSessionRef().current;
  const [chat] = useState(() => openChat([userId, id, clientId].join(' '), quote));
  useEffect(() => chat.leave, [chat]);
  useEffect(() => chat.dropArrived(messages, author), [chat, messages, author]);
  const [{ text, quote: quoted, failedAfter } = NOTHING] = useSyncExternalStore(chat.subscribe, chat.get);
  return {
    text,
    quote: quoted,
    failed: failedAfter !== undefined,
    write: chat.write,
    send: (deliver: Deliver) => chat.send(messages, deliver),
  };
}

function openChat(key: string, asked: ChatQuote | null) {
  const unsent = chats.get(key) ?? createCell<readonly Unsent[]>([]);
  chats.set(key, unsent);
  const written = unsent.get().filter(({ text }) => text.trim());
  const isAbout = ({ quote }: Unsent) => quote?.exerciseId === asked?.exerciseId;
  const first = asked && (written.find(isAbout) ?? { text: '', quote: asked });
  unsent.set(first ? [first, ...written.filter((it) => it !== first)] : written);
  let onItsWay: Unsent | null = null;

  /** In the box, and by its text: what was written since then stays. */
  function replace(old: Unsent, ...by: readonly Unsent[]): void {
    const [now, ...rest] = unsent.get();
    if (now?.text === old.text) unsent.set([...by, ...rest]);
  }

  function write(fields: Partial<Unsent>): void {
    const [now = NOTHING, ...rest] = unsent.get();
    unsent.set([{ ...now, ...fields }, ...rest]);
  }

  return {
    ...unsent,
    write,
    /** Whoever opens the chat anew is not offered what is still on its way, or he would send it twice. */
    leave(): void {
      if (!onItsWay || unsent.get()[0]?.text !== onItsWay.text) return;
      replace(onItsWay);
      onItsWay = null;
    },
    async send(before: readonly WorkoutMessage[], deliver: Deliver): Promise<void> {
      const [{ text, quote } = NOTHING] = unsent.get();
      const sent: Unsent = { text, quote };
      replace(sent, sent);
      onItsWay = sent;
      const hasArrived = await deliver(sent.text, sent.quote);
      const failed = { ...sent, failedAfter: before };
      if (onItsWay !== sent) {
        if (!hasArrived) unsent.set([...unsent.get().filter((it) => it.text || it.quote), failed]);
        return;
      }
      onItsWay = null;
      if (!hasArrived) {
        replace(sent, failed);
        // Whoever has typed on meanwhile must hear of it, too.
        return write({ failedAfter: before });
      }
      // A draft that was never sent waits until the chat is opened anew, or a second tap would send it.
      replace(sent, ...(unsent.get()[1]?.failedAfter ? [] : [NOTHING]));
      // The next sentence, begun meanwhile, is no question about the exercise any more.
      if (quote && unsent.get()[0]?.quote === quote) write({ quote: null });
    },
    /** Sometimes only the answer was lost, and the message comes with the next refresh. */
    dropArrived(messages: readonly WorkoutMessage[], author: MessageAuthor): void {
      const hasArrived = ({ text, quote, failedAfter }: Unsent) =>
        failedAfter &&
        messages.some(
          (one) =>
            one.author === author &&
            one.body === text.trim() &&
            one.exerciseId === quote?.exerciseId &&
            !findById(failedAfter, one.id),
        );
      if (unsent.get().some(hasArrived)) unsent.set(unsent.get().filter((it) => !hasArrived(it)));
    },
  };
}
