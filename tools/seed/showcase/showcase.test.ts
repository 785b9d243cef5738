/*
 * Checks the showcase seed in two ways: on generated state alone, that today still has a planned
 * session, and through a running test backend, that the signed-in coach, clients and operator find
 * what the seed promises. The backend is started once for the file, and the second test seeds it
 * twice before reading anything.
 */
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { todayLocalDate } from '@/core/dates/localDate';
import { startTestBackend, type TestBackend } from '../../../backend/local/testBackend';
import { call, firstId, list, read } from '../../../backend/tests/support/steps';
import { createChance } from '../document/chance';
import { createScene } from '../document/scene';
import { generateCoach } from '../generateCoach';
import { SMALL_SIZE } from '../sizes';
import { seedShowcase } from './seedShowcase';
import { withWorkLeftToday } from './workLeftToday';

vi.setConfig({ testTimeout: 60_000, hookTimeout: 60_000 });

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.close());

// The times stand just after midnight, in the evening and in the last minute of the day, where the
// next half hour would already be 24:00.
test.each([
  ['2026-03-05', '00:10'],
  ['2026-03-07', '20:40'],
  ['2026-03-08', '23:59'],
])('on %s at %s a session is still to be held', (today, time) => {
  const { state } = generateCoach({ today, time, ...SMALL_SIZE });
  // Passes both when the generator left a planned session today and when one had to be moved
  // there.
  const { sessions } = withWorkLeftToday(createScene(today, time, SMALL_SIZE, createChance(1, 1)), state);
  expect(sessions.filter(({ date, status }) => date === today && status === 'planned')).not.toEqual([]);
});

test('seeded twice, it holds all that a person who looks around should find, and what waits can be answered', async () => {
  // The runs differ only in idSeed, and the sign-ins below use the logins of the second.
  const seed = (idSeed: number) =>
    seedShowcase(backend, join(backend.dataFolder, 'files'), {
      // The server goes by the real day, and nobody can join a session that is over.
      today: todayLocalDate(),
      time: '22:00',
      ...SMALL_SIZE,
      idSeed,
    });
  await seed(1);
  const { logins } = await seed(2);
  function enter(name: string) {
    const email = `${name}@seed.example`;
    return backend.signIn(email, logins.find((login) => login.email === email)?.password ?? '');
  }
  const [coach, client, operator] = await Promise.all([enter('coach'), enter('client1'), enter('operator')]);

  expect(await list(coach, 'partner_status')).toMatchObject([{ status: 'active' }]);
  expect(await read(operator, 'coaches')).toMatchObject([{ is_admin: true }]);

  expect(await call(client, 'my_rewards')).toMatchObject({ shared: [{ partner_done: true }] });

  // Only some measurements need a photo, so the first row with a path is taken and its file is
  // fetched with the coach's own session.
  const photographed = (await read(coach, 'body_measurements')).find((row) => row['photo_front_path']);
  const photo = `/storage/v1/object/authenticated/body-measurement-photos/${photographed?.['photo_front_path']}`;
  expect((await coach.request('GET', photo)).status).toBe(200);

  // The invitation may belong to any of the six clients, so their lists are joined and counted
  // together: one in all.
  const invited = await Promise.all(
    [1, 2, 3, 4, 5, 6].map(async (n) => list(await enter(`client${n}`), 'my_join_invites')),
  );
  expect(invited.flat()).toHaveLength(1);

  // The coach accepts before the client's friends are read, so the list must hold no friend still
  // waiting. The order of the three counts too.
  await call(coach, 'accept_friend_request', { p_id: await firstId(read(coach, 'friend_requests?status=eq.pending')) });
  const friends = await list(client, 'my_friends');
  expect(friends.map(({ status, gifted }) => `${status} ${gifted}`)).toEqual([
    'accepted false',
    'accepted false',
    'accepted true',
  ]);
});
