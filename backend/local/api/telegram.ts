/*
 * Runs the action named in the body: linking a chat, sending notices, announcements and files, or
 * telling of a joint training. Actions for coaches first look the caller up among the coaches; the
 * others, except linking and files, go by the client's live link to a coach. Texts and ids are
 * checked before the first message goes out, so a malformed entry stops the whole request.
 * Messages to cards pass through `sendToCards` with the coach's id.
 */
import { isRecord } from '@/core/narrow';
import { MEGABYTE } from '../http/call';
import {
  ApiError,
  type ApiRequest,
  badRequest,
  type Fields,
  forbidden,
  readFields,
  requireCoach,
  requireList,
  requireText,
  trimmed,
} from './apiRequest';
import { type JoinEvent, joinMessages } from './joinMessages';
import { type CardMessage, linkedChat, liveLinkOf, sendToCard, sendToUser } from './telegramChats';
import { chatOfStartData } from './telegramStartData';

const UUID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i;
const DATE = /^\d{4}-\d\d-\d\d$/;
const TIME = /^\d\d:\d\d$/;
/**
 * The `s` flag lets the dot match line breaks too, so the 300 characters may include them; an
 * empty line also fits.
 */
const LINE = /^.{0,300}$/s;
const MOST_LINES = 20;
const MOST_AT_ONCE = 50;
const MOST_CARDS = 2500;
const LONGEST_ANNOUNCEMENT = 2000;

export async function clientTelegram(request: ApiRequest): Promise<object> {
  // Files arrive as base64, which is a third larger than their content.
  const fields = await readFields(request.call, 20 * MEGABYTE);
  const action = ACTIONS.get(trimmed(fields['action']));
  if (!action) throw badRequest();
  return action(request, fields);
}

/**
 * The three join actions share one function and differ in the event they claim.
 */
const ACTIONS = new Map<string, (request: ApiRequest, fields: Fields) => Promise<object>>([
  ['link', link],
  ['notify', notify],
  ['notify-slots', notifySlots],
  ['announce', announce],
  ['notify-coach', notifyCoach],
  ['send-files', sendFiles],
  ['join-created', (request, { id }) => tellOfJoin(request, id, 'created')],
  ['join-withdrawn', (request, { id }) => tellOfJoin(request, id, 'withdrawn')],
  ['join-answered', (request, { id }) => tellOfJoin(request, id, 'answered')],
]);

async function link(request: ApiRequest, { initData }: Fields): Promise<object> {
  // One chat per user: linking again replaces the old one. `provenChat` is evaluated before the
  // query starts, so unproven start data changes nothing.
  await request.backend.db.query(
    `insert into public.client_telegram (user_id, chat_id) values ($1, $2)
     on conflict (user_id) do update set chat_id = excluded.chat_id, linked_at = now()`,
    [request.user.id, provenChat(request, initData)],
  );
  return {};
}

async function notify(request: ApiRequest, { notices }: Fields): Promise<object> {
  await requireCoach(request);
  // Whether a card is the caller's is not asked here; the coach's id goes along with each message
  // for that.
  const messages = records(notices, MOST_AT_ONCE).map(({ clientId, lines }) => ({
    cardId: requireText(clientId, UUID),
    text: joinedLines(lines),
  }));
  return sendToCards(request, request.user.id, messages);
}

async function notifySlots(request: ApiRequest, { slots }: Fields): Promise<object> {
  await requireCoach(request);
  // Times are compared as text, which works because the pattern fixes their width. An end of
  // `00:00` would sort before every start, so it becomes `24:00`.
  const freed = records(slots, MOST_AT_ONCE).map(({ date, start, end }) => ({
    day: requireText(date, DATE),
    since: requireText(start, TIME),
    until: end === '00:00' ? '24:00' : requireText(end, TIME),
  }));
  // Finding and marking are one statement, so a second report of the same slot finds `notified_at`
  // set. Day and time are joined into one text and compared with the present moment in Moscow in
  // the same form, which leaves out times already past. A watch that fits two freed slots is still
  // returned once.
  const { rows } = await request.backend.db.query<CardMessage>(
    `update public.client_slot_watches w set notified_at = now()
     from json_to_recordset($2) as freed (day text, since text, until text)
     where w.coach_id = $1 and w.notified_at is null and w.slot_date::text = freed.day
       and w.start_time >= freed.since and w.start_time < freed.until
       and freed.day || w.start_time > to_char(now() at time zone 'Europe/Moscow', 'YYYY-MM-DDHH24:MI')
     returning w.client_id as "cardId",
       format('Освободилось время: %s в %s', to_char(w.slot_date, 'DD.MM'), w.start_time) as text`,
    [request.user.id, freed],
  );
  return sendToCards(request, request.user.id, rows);
}

async function announce(request: ApiRequest, fields: Fields): Promise<object> {
  await requireCoach(request);
  const text = trimmed(fields['text']);
  // Only the size of the image is worked out and passed on, not the image itself.
  const imageBytes = Buffer.byteLength(trimmed(fields['image']), 'base64');
  if (text.length > LONGEST_ANNOUNCEMENT || (!text && imageBytes === 0)) throw badRequest();
  const cardIds = requireList(fields['clientIds'], MOST_CARDS).map((id) => requireText(id, UUID));
  // The ids merely filter the coach's own cards, so foreign, unknown and repeated ones drop out
  // without an error.
  const { rows } = await request.backend.db.query<{ id: string }>(
    'select id from public.clients where coach_id = $1 and id = any ($2)',
    [request.user.id, cardIds],
  );
  // Spreading `false` adds nothing, so a message without an image has no `imageBytes` at all.
  const messages = rows.map(({ id }) => ({ cardId: id, text, ...(imageBytes > 0 && { imageBytes }) }));
  return sendToCards(request, request.user.id, messages);
}

async function notifyCoach({ backend, user }: ApiRequest, { coachId, lines }: Fields): Promise<object> {
  const card = await liveLinkOf(backend, user.id);
  // The body names a coach, but the live link decides: any other id is refused.
  if (!card || card.coach_id !== coachId) throw forbidden();
  await sendToUser(backend, card.coach_id, { from: card.name, text: joinedLines(lines) });
  return {};
}

async function sendFiles(request: ApiRequest, fields: Fields): Promise<object> {
  const { backend, user } = request;
  const linked = await linkedChat(backend, user.id);
  // A proven chat is a number, so with no linked chat the two always differ and the first advice
  // applies. Otherwise the application must have been opened from the very chat that is linked.
  if (provenChat(request, fields['initData']) !== linked) {
    const advice =
      linked === null
        ? 'Сначала включите уведомления в Telegram'
        : 'Аккаунт Telegram сменился: выключите уведомления и включите их снова';
    throw new ApiError(403, 'FORBIDDEN', advice);
  }
  // The number of files has no limit of its own beyond the size of the body. Missing or non-text
  // `base64` gives a size of 0 and is refused below.
  const files = records(fields['files']).map(({ name, base64 }) => ({
    name: requireText(name, /^.{1,250}\.(xlsx|fit)$/i),
    size: Buffer.byteLength(trimmed(base64), 'base64'),
  }));
  if (files.length === 0 || files.some(({ size }) => size === 0)) throw badRequest();
  await sendToUser(backend, user.id, { files, text: 'Ваши файлы из Kestrova' });
  return {};
}

/** The stored request says what has happened; the caller only names it. */
async function tellOfJoin(request: ApiRequest, id: unknown, event: JoinEvent): Promise<object> {
  const card = await liveLinkOf(request.backend, request.user.id);
  const messages = card && (await joinMessages(request.backend.db, event, requireText(id, UUID), card.client_id));
  // Null means that the card has no part in the request and is refused; an empty list means that
  // the stored state gives nothing to tell, and it succeeds without a message.
  if (!card || !messages) throw forbidden();
  await sendToCards(request, card.coach_id, messages);
  return {};
}

async function sendToCards(
  { backend }: ApiRequest,
  coachId: string,
  messages: readonly CardMessage[],
): Promise<object> {
  let sent = 0;
  // Sent one after another, so the outbox keeps their order; only those that `sendToCard` confirms
  // are counted.
  for (const { cardId, ...message } of messages) if (await sendToCard(backend, coachId, cardId, message)) sent += 1;
  return { sent };
}

function provenChat({ backend }: ApiRequest, initData: unknown): number {
  const botToken = backend.settings.telegramBotToken;
  // Asked first, so a server without a bot says so even when the start data is empty.
  if (!botToken) throw new ApiError(500, 'SERVER_CONFIG_ERROR', 'Telegram на этом сервере не подключён');
  const chatId = chatOfStartData(trimmed(initData), botToken);
  if (chatId === null)
    throw new ApiError(400, 'TELEGRAM_AUTH', 'Закройте приложение, откройте его из Telegram заново и повторите');
  return chatId;
}

function records(value: unknown, most?: number): readonly Fields[] {
  const list = requireList(value, most);
  if (!list.every(isRecord)) throw badRequest();
  return list;
}

function joinedLines(value: unknown): string {
  const lines = requireList(value, MOST_LINES).map((line) => requireText(line, LINE));
  // An empty list is refused, while a list with an empty line in it is not.
  if (lines.length === 0) throw badRequest();
  return lines.join('\n');
}
