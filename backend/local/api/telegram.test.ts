/*
 * Checks who can reach whom through the Telegram function, judging by the chats and texts in the
 * outbox. A coach and two clients are linked to chats once, before the tests; both clients have
 * cards with that coach, while the other coach has neither card nor chat. The outbox is emptied
 * before each test, but the other rows stay for the tests that follow.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { startTestBackend, type TestBackend, type TestUser } from '../testBackend';
import { signStartData } from './telegramStartData';

/**
 * The backend is started with the same text that signs the start data, so what the text says does
 * not matter.
 */
const BOT = 'any text';
/**
 * Anna's number does not fit into 32 bits, so a narrower column or conversion would show up here.
 */
const CHATS = { coach: 1, anna: 5_000_000_000, boris: 3 };
const CARDS = { anna: randomUUID(), boris: randomUUID() };

let backend: TestBackend;
let users: Record<keyof typeof CHATS | 'otherCoach', TestUser>;

const send = (who: keyof typeof users, body: object) => users[who].request('POST', '/api/client-telegram', body);
const delivered = async () => (await backend.outbox()).map(({ payload }) => [payload['chatId'], payload['text']]);

beforeAll(async () => {
  backend = await startTestBackend({ telegramBotToken: BOT });
  const { signUp } = backend;
  users = {
    coach: await signUp('coach'),
    otherCoach: await signUp('coach'),
    anna: await signUp('client'),
    boris: await signUp('client'),
  };
  for (const name of ['anna', 'boris'] as const) {
    const card = [CARDS[name], users.coach.id];
    await backend.sql('insert into clients (id, coach_id, name) values ($1, $2, $3)', [...card, name]);
    // The card alone belongs to the coach; this row ties it to the client's account.
    await backend.sql('insert into client_accounts (client_id, coach_id, user_id) values ($1, $2, $3)', [
      ...card,
      users[name].id,
    ]);
  }
  for (const name of ['coach', 'anna', 'boris'] as const) {
    // Linked through the function itself, so the tests below also rest on `link` working.
    await send(name, { action: 'link', initData: signStartData(CHATS[name], BOT) });
  }
});
beforeEach(() => backend.exec('delete from api_outbox'));
afterAll(() => backend.close());

test("notices and announcements reach only the sender's own cards", async () => {
  const notice = { action: 'notify', notices: [{ clientId: CARDS.anna, lines: ['Перенос', 'Оплата'] }] };
  // Boris's card is named twice beside an unknown one, and he is still expected to get the text
  // once.
  const news = { action: 'announce', clientIds: [CARDS.boris, CARDS.boris, randomUUID()], text: 'Отпуск' };
  const sent = [];
  for (const who of ['otherCoach', 'coach'] as const)
    for (const body of [notice, news]) sent.push((await send(who, body)).fields['sent']);
  // The order is the other coach's notice and news, then the coach's own: a foreign card is no
  // error, it just counts as not sent.
  expect(sent).toEqual([0, 0, 1, 1]);
  expect(await delivered()).toEqual([
    [CHATS.anna, 'Перенос\nОплата'],
    [CHATS.boris, 'Отпуск'],
  ]);
});

test('a client reaches his coach and gets his own files', async () => {
  await send('anna', { action: 'notify-coach', coachId: users.coach.id, lines: ['Заявка'] });
  await send('anna', {
    action: 'send-files',
    initData: signStartData(CHATS.anna, BOT),
    files: [{ name: 'a.fit', base64: 'AAAA' }],
  });
  expect(await delivered()).toEqual([
    [CHATS.coach, 'Заявка'],
    [CHATS.anna, expect.any(String)],
  ]);
});

test('a freed slot is told once, to those who wait for a time within it that is still ahead', async () => {
  // Three watches, of which one should be told: 21:00 lies before the freed time, and the last has
  // the right hour on a day long past.
  await backend.sql(
    `insert into client_slot_watches (id, coach_id, client_id, slot_date, start_time, end_time)
     select gen_random_uuid(), $1, $2, day::date, start, '24:00'
     from (values ('2099-03-05', '21:00'), ('2099-03-05', '23:00'), ('2020-03-05', '23:00')) watch (day, start)`,
    [users.coach.id, CARDS.anna],
  );
  // An end of `00:00` means midnight at the close of the day, so 23:00 lies within the slot.
  const slots = ['2099-03-05', '2020-03-05'].map((date) => ({ date, start: '22:00', end: '00:00' }));
  // The coach reports the same slots twice, and the second report must find nobody left to tell.
  for (const who of ['otherCoach', 'coach', 'coach'] as const) await send(who, { action: 'notify-slots', slots });
  expect(await delivered()).toEqual([[CHATS.anna, 'Освободилось время: 05.03 в 23:00']]);
});

test('training together: each side hears what the other has really done', async () => {
  const id = randomUUID();
  const invite = randomUUID();
  // Anna asks, and the invitation goes to Boris, whose session she wants to join; `s` passes the
  // new session's id on to the invitation.
  await backend.sql(
    `with s as (insert into sessions (id, coach_id, client_id, date, time)
                values (gen_random_uuid(), $1, $3, '2099-03-05', '10:00') returning id),
          r as (insert into join_requests (id, coach_id, client_id, slot_date, window_start, window_end)
                values ($4, $1, $2, '2099-03-05', '09:00', '12:00'))
     insert into join_invites (id, request_id, client_id, session_id, slot_date, start_time)
     select $5, $4, $3, s.id, '2099-03-05', '10:00' from s`,
    [users.coach.id, CARDS.anna, CARDS.boris, id, invite],
  );
  // Boris has a part in this request, but only the asker may report it as created.
  expect((await send('boris', { action: 'join-created', id })).status).toBe(403);
  // Nothing has been withdrawn yet, so this is accepted without a message: the list below has no
  // text about it.
  await send('anna', { action: 'join-withdrawn', id });
  await send('anna', { action: 'join-created', id });
  // Written straight into the table, since the function goes by what is stored; Boris then names
  // his invitation, not the request.
  await backend.sql(`update join_invites set answer = 'yes'`);
  await send('boris', { action: 'join-answered', id: invite });
  expect(await delivered()).toEqual([
    [CHATS.boris, expect.stringContaining('просятся')],
    [CHATS.anna, expect.stringContaining('согласны')],
  ]);
});

/**
 * `AAAA` decodes to three bytes, so the file is not refused as empty.
 */
const files = (chat: number, name: string) => ({
  action: 'send-files',
  initData: signStartData(chat, BOT),
  files: [{ name, base64: 'AAAA' }],
});

// The bodies are functions because the table is built before `beforeAll` has filled `users`.
test.each<[string, keyof typeof users, () => object, string]>([
  [
    'start data of another bot',
    'anna',
    () => ({ action: 'link', initData: signStartData(9, 'other') }),
    'TELEGRAM_AUTH',
  ],
  [
    'old start data',
    'anna',
    () => ({ action: 'link', initData: signStartData(9, BOT, 1_700_000_000) }),
    'TELEGRAM_AUTH',
  ],
  [
    'a foreign coach',
    'anna',
    () => ({ action: 'notify-coach', coachId: users.otherCoach.id, lines: ['x'] }),
    'FORBIDDEN',
  ],
  ["a client's announcement", 'anna', () => ({ action: 'announce', clientIds: [CARDS.boris], text: 'x' }), 'FORBIDDEN'],
  ["files into another's chat", 'anna', () => files(CHATS.boris, 'a.fit'), 'FORBIDDEN'],
  ['a file of another kind', 'anna', () => files(CHATS.anna, 'a.exe'), 'BAD_REQUEST'],
  [
    'a line too long',
    'coach',
    () => ({ action: 'notify', notices: [{ clientId: CARDS.anna, lines: ['x'.repeat(301)] }] }),
    'BAD_REQUEST',
  ],
])('refuses %s', async (_, who, body, code) => {
  expect((await send(who, body())).body).toMatchObject({ error: { code } });
  // A refusal must also leave no message behind.
  expect(await delivered()).toEqual([]);
});
