/*
 * Drives the Telegram services against the test backend and reads what was sent from its outbox.
 * Linking signs start data with the token the application was set up with, and disturb makes
 * chosen requests fail or get another answer. The outbox is emptied before each test, while the
 * chat counter runs on through the whole file.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createId } from '@/core/ids/createId';
import { listClientAnnouncements } from '@/persistence/coach/messageCalls';
import { downloadPhotoObject } from '@/persistence/files/photoObjects';
import { createBroadcastGroups } from '@/persistence/services/broadcasts';
import { callClientTelegramApi } from '@/persistence/services/telegramApi';
import {
  fetchClientTelegramLinked,
  linkClientTelegram,
  unlinkClientTelegram,
} from '@/persistence/services/telegramLink';
import { notifyCoachTelegram, sendFilesToTelegram } from '@/persistence/services/telegramNotices';
import { signStartData } from '../../local/api/telegramStartData';
import type { TestUser } from '../../local/testBackend';
import { authOf, disturb, neverSent, setUpApplication } from './application';

const BOT_TOKEN = 'any text';
const application = setUpApplication({ telegramBotToken: BOT_TOKEN });
/**
 * Never reset, so that each link call signs for a chat number not used by an earlier one.
 */
let chats = 0;

beforeEach(async () => {
  vi.stubGlobal('location', { origin: application.backend().url });
  // The tests compare the whole outbox, so messages left by an earlier test would break their
  // counts.
  await application.backend().exec('delete from api_outbox');
});

const delivered = async () => (await application.backend().outbox()).map(({ payload }) => payload);

/**
 * Hands back the start data because sending files needs it again, along with the access token.
 */
async function link(user: TestUser): Promise<string> {
  const initData = signStartData(++chats, BOT_TOKEN);
  await linkClientTelegram(initData, user.accessToken);
  return initData;
}

async function coachWithLinkedClient() {
  const people = await application.people();
  await link(people.client);
  return { ...people, groups: createBroadcastGroups(authOf(people.coach), people.coach.id) };
}

test('the bot writes only to those who have linked their chat', async () => {
  const { coach, client } = await application.people();
  // The client's token sends the notice, but the coach's link decides: this client never links a
  // chat, and the coach still receives the line.
  const tellCoach = (line: string) => notifyCoachTelegram(coach.id, [line], client.accessToken);
  // Signed with a different token, so the signature does not match BOT_TOKEN, and the coach must
  // still count as not linked afterwards.
  const forged = linkClientTelegram(signStartData(1, 'another bot'), coach.accessToken);
  await expect(forged).rejects.toMatchObject({ status: 400, code: 'TELEGRAM_AUTH', requestId: expect.any(String) });
  expect(await fetchClientTelegramLinked(coach, coach.id)).toBe(false);

  const initData = await link(coach);
  expect(await fetchClientTelegramLinked(coach, coach.id)).toBe(true);
  // 301 letters are cut to 299 plus an ellipsis, 300 characters in all.
  await tellCoach('я'.repeat(301));
  await sendFilesToTelegram([new File([new Uint8Array(100_000).fill(200)], 'a.xlsx')], initData, coach.accessToken);
  await unlinkClientTelegram(coach, coach.id);
  await tellCoach('Уже не слышно');
  // Arrays must match in length here too, so two entries also prove that nothing was delivered
  // after the unlinking.
  expect(await delivered()).toMatchObject([
    { text: `${'я'.repeat(299)}…` },
    { files: [{ name: 'a.xlsx', size: 100_000 }] },
  ]);
});

test('notices are cut and batched to what the server takes, and a failed batch stops the rest', async () => {
  const { groups, clientId } = await coachWithLinkedClient();
  const cancelled = Array.from({ length: 26 }, (_, hour) => `отменена ${hour}`);
  // Each digest has 26 + 1 = 27 lines. The first 10 and the last 9 are kept, and 27 - 19 = 8 is
  // the number in the line between them. The last line differs per digest, which lets the
  // comparison check their order.
  const digests = Array.from({ length: 120 }, (_, i) => ({ clientId, lines: [...cancelled, `назначены ${i}`] }));
  await groups.notifyClients(digests);
  expect((await delivered()).map(({ text }) => text)).toEqual(
    digests.map(({ lines }) => [...lines.slice(0, 10), '… и ещё 8 — в приложении', ...lines.slice(-9)].join('\n')),
  );

  // The first request passes and the second is lost. The outbox still holds 120 messages from the
  // run above, so 170 means one batch of 50 arrived. Had the last batch of 20 been tried, it would
  // have passed and made 190.
  disturb(/client-telegram/, (send) => send(), neverSent);
  await expect(groups.notifyClients(digests)).rejects.toMatchObject({ status: null, code: 'NETWORK_ERROR' });
  expect(await delivered()).toHaveLength(170);
});

test('an announcement with a picture reaches the application and Telegram, or neither', async () => {
  const { groups, client, clientId } = await coachWithLinkedClient();
  const picture = new Blob(['picture'], { type: 'image/jpeg' });
  disturb(/exercise-photos/, neverSent);
  // Two sendings fail first: one loses the upload of its picture, the other names a card id that
  // was only just made up. The single announcement and single message found further down show that
  // neither left anything behind, not even for the valid recipient.
  await expect(groups.announcements.send([clientId], 'Без картинки', picture)).rejects.toThrow();
  await expect(groups.announcements.send([clientId, createId('c')], 'Не той карточке')).rejects.toThrow();

  expect(await groups.announcements.send([clientId], 'Зал закрыт', picture)).toEqual({ telegram: 1 });
  const received = await listClientAnnouncements(clientId, client);
  expect(received).toMatchObject([{ body: 'Зал закрыт' }]);
  // Downloaded with the client's own session, which shows that the recipient, and not only the
  // coach, can open the picture.
  expect(await (await downloadPhotoObject(authOf(client), received[0]?.imagePath ?? ''))?.text()).toBe('picture');
  expect(await delivered()).toMatchObject([{ text: 'Зал закрыт', imageBytes: picture.size }]);
});

test('a poll is sent also when the bot cannot be reached', async () => {
  const { groups, clientId } = await coachWithLinkedClient();
  const ask = (question: string) => groups.polls.send([clientId], { question, options: ['Да', 'Нет'], allowOwn: true });
  disturb(/client-telegram/, neverSent);
  // The one lost request hits the first poll, since the two are awaited in turn. Its count is 0
  // instead of an error, and the list below still contains it.
  expect([await ask('Первый?'), await ask('Второй?')]).toEqual([{ telegram: 0 }, { telegram: 1 }]);
  expect((await groups.polls.list()).map(({ question }) => question)).toEqual(['Второй?', 'Первый?']);
  expect(await delivered()).toMatchObject([{ text: 'опрос — Второй?\nОтветить можно на главной в приложении' }]);
});

// The JSON body has the shape of an error answer, but its message is a number and its requestId is
// 81 characters long. Such values are not passed on: the general wording, HTTP_ERROR and null take
// their place, and only the status is kept.
test.each(['', JSON.stringify({ error: { message: 7, code: 'bad', requestId: 'a'.repeat(81) } })])(
  'a refusal by something in front of the function is put in plain words: «%s»',
  async (body) => {
    disturb(/client-telegram/, async () => new Response(body, { status: 502 }));
    await expect(callClientTelegramApi({ action: 'link' }, 'token')).rejects.toMatchObject({
      message: 'Не удалось связаться с Telegram. Попробуйте ещё раз',
      status: 502,
      code: 'HTTP_ERROR',
      requestId: null,
    });
  },
);
