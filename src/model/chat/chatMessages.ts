import { defined } from '@/core/fields';
import { compareText } from '@/core/text/compareText';
import type { ExerciseSnapshot, MessageAuthor, MessageKind, WorkoutMessage } from '@/model/records/message';
import type { Session } from '@/model/records/session';
import type { Instant } from '@/model/records/values';
import { NONE, sliceIndex } from '@/model/slices/sliceIndex';

export const CHAT_MESSAGE_MAX_LENGTH = 2000;

/** The exercise that a composer attaches to a message. */
export interface ChatQuote {
  readonly exerciseId: string;
  readonly exercise: ExerciseSnapshot;
}

export type ChatSession = Pick<Session, 'id' | 'clientId'>;

export interface ChatMessageInput extends Partial<ChatQuote> {
  readonly sessionId: string;
  readonly body: string;
  readonly kind?: MessageKind;
}

/** Null when there is nothing to send or the author may not send it. An exercise card needs no words. */
export function buildWorkoutChatMessage(
  input: ChatMessageInput,
  session: ChatSession | null | undefined,
  author: MessageAuthor,
  id: string,
  createdAt: Instant,
): WorkoutMessage | null {
  if (!session || session.id !== input.sessionId) return null;
  const { kind = 'text', exerciseId, exercise } = input;
  const body = input.body.trim();
  const allowed = kind === 'exercise' ? author === 'coach' && exercise !== undefined : body !== '';
  if (!allowed || body.length > CHAT_MESSAGE_MAX_LENGTH) return null;
  const { clientId } = session;
  return defined({ id, sessionId: session.id, clientId, author, kind, body, createdAt, exerciseId, exercise });
}

/**
 * Takes over new messages, read marks and the server's time of each message, since this device's clock may run fast.
 * Nothing else, so that a late answer can't undo what happened here. A list that brings nothing new gives the current
 * one back. The known sessions may be a set of ids or an index by id.
 */
export function mergeWorkoutChatMessages(
  current: readonly WorkoutMessage[],
  fetched: readonly WorkoutMessage[],
  knownSessionIds: Pick<ReadonlySet<string>, 'has'>,
): readonly WorkoutMessage[] {
  const merged = new Map(current.map((message) => [message.id, message]));
  let changed = false;
  for (const message of fetched) {
    if (!knownSessionIds.has(message.sessionId)) continue;
    const own = merged.get(message.id);
    const { createdAt } = message;
    const readAt = own?.readAt ?? message.readAt;
    if (own && own.createdAt === createdAt && own.readAt === readAt) continue;
    merged.set(message.id, own ? defined({ ...own, createdAt, readAt }) : message);
    changed = true;
  }
  return changed ? oldestFirst([...merged.values()]) : current;
}

const messagesBySession = sliceIndex((message: WorkoutMessage) => message.sessionId);

/** A session's chat is with its client: what was said before the coach gave the hour to somebody else is not for him. */
export function sessionChatMessages(messages: readonly WorkoutMessage[], session: ChatSession): WorkoutMessage[] {
  const ofSession = messagesBySession(messages).get(session.id) ?? NONE;
  return oldestFirst(ofSession.filter(({ clientId }) => clientId === session.clientId));
}

/** What the coach has not read. */
export function unreadClientMessages(messages: readonly WorkoutMessage[], session: ChatSession): WorkoutMessage[] {
  return unreadMessagesOf('client', messages, session);
}

/** What the client has not read. */
export function unreadCoachMessages(messages: readonly WorkoutMessage[], session: ChatSession): WorkoutMessage[] {
  return unreadMessagesOf('coach', messages, session);
}

function unreadMessagesOf(author: MessageAuthor, messages: readonly WorkoutMessage[], session: ChatSession) {
  return sessionChatMessages(messages, session).filter((message) => message.author === author && !message.readAt);
}

export function oldestFirst(messages: readonly WorkoutMessage[]): WorkoutMessage[] {
  return messages.toSorted((a, b) => compareText(a.createdAt, b.createdAt));
}
