/*
 * Puts messages for a user into the outbox as letters of kind telegram, and looks up the links
 * that such sending needs. sendToCard turns a coach's card into a user id and hands over to
 * sendToUser, which finds the chat and writes the letter. A missing link is an ordinary answer
 * here, false from the senders and null from the lookups, while a failed query rejects to the
 * caller.
 */
import type { Backend } from '../backend';
import { type Letter, putInOutbox } from '../outbox';

export interface CardMessage {
  readonly cardId: string;
  readonly text: string;
}

/** False when the user has linked no chat. */
export async function sendToUser(backend: Backend, userId: string, message: Letter['payload']): Promise<boolean> {
  const chatId = await linkedChat(backend, userId);
  if (chatId === null) return false;
  await putInOutbox(backend, { kind: 'telegram', userId, payload: { chatId, ...message } });
  // True says that the letter is in the outbox, not that it has been delivered.
  return true;
}

/** To the account behind a card of this coach; false when the card is not his, or nobody listens. */
export async function sendToCard(
  backend: Backend,
  coachId: string,
  cardId: string,
  message: Letter['payload'],
): Promise<boolean> {
  // Both ids must match, so another coach's card finds no row and gives the same false as a card
  // without a link.
  const { rows } = await backend.db.query<{ user_id: string }>(
    'select user_id from app.live_links where coach_id = $1 and client_id = $2',
    [coachId, cardId],
  );
  return rows[0] ? sendToUser(backend, rows[0].user_id, message) : false;
}

export async function linkedChat(backend: Backend, userId: string): Promise<number | null> {
  const { rows } = await backend.db.query<{ chat_id: number }>(
    'select chat_id from public.client_telegram where user_id = $1',
    [userId],
  );
  // No row and a null chat_id both become null, so callers have one value to test.
  return rows[0]?.chat_id ?? null;
}

export interface LiveLink {
  readonly coach_id: string;
  readonly client_id: string;
  readonly name: string;
}

export async function liveLinkOf(backend: Backend, userId: string): Promise<LiveLink | null> {
  const { rows } = await backend.db.query<LiveLink>(
    `select l.coach_id, l.client_id, c.name
     from app.live_links l join public.clients c on c.id = l.client_id where l.user_id = $1`,
    [userId],
  );
  return rows[0] ?? null;
}
