/*
 * Plays a client's visits to the home screen in a browser against a test backend. A journey first
 * stores cards, sessions, requests or news, then opens the client's page, and checks what the
 * screen says and, where something was sent, what was stored. What the coach changes while the
 * page is open is written first and then brought in with `refreshUntil`. All journeys share one
 * `app`, and those that provoke a 503 announce it before anything else. The last journey measures
 * instead: the weight of the scripts, and the changes that a refresh makes to the page.
 */
import { randomUUID } from 'node:crypto';
import { gzipSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { CLIENT_HOME_LAYOUT } from '@/client-app/home/clientHomeLayout';
import { coachWithClient, newBooking, newCard, newContract, newSession } from '../../backend/tests/support/people';
import { add, day, must, patch, read } from '../../backend/tests/support/steps';
import { seedTestBackend } from '../../tools/seed/seedTestBackend';
import { pressInDialog } from '../support/clients';
import { setUpJourneys } from '../support/journeys';
import { button, expectAccessible, goBack, reloadWhenClosed, taken, tap } from '../support/screen';
import { openAsClient, refresh, refreshUntil, textOf } from './clientAtHome';

const app = setUpJourneys();
/**
 * Compared with the sum of the gzipped scripts, not with their size after unpacking.
 */
const CLIENT_SCRIPT_BUDGET_BYTES = 250_000;

test('a newcomer fills in his card and takes his first steps', async () => {
  const [coach, client] = await coachWithClient(app.backend, { sessions_left: 3 });
  const page = await openAsClient(app, client);
  await page.getByTestId('client-first-steps-count').getByText('0 из 4').waitFor();
  expect(await textOf(page.getByTestId('client-sessions-left'))).toBe('Осталось занятий 3');
  await expectAccessible(page);

  await tap(page, 'client-first-steps-card');
  // The blanks around the number are deliberate: the stored `client_phone` has to come out without
  // them.
  await page.getByTestId('client-my-card-phone').fill(' +7 900 111-22-33 ');
  await tap(page, 'client-my-card-gender-female');
  await page.getByTestId('client-my-card-birth-date').fill('1990-03-05');
  await expectAccessible(page);
  await tap(page, 'client-my-card-save');
  await tap(page, 'client-first-steps-balance');
  // Opening the balance counts as a step even without a package. Together with the saved card that
  // makes 2 of 4.
  await page.getByTestId('client-balance-no-package').waitFor();
  await goBack(page, 1);
  await page.getByTestId('client-first-steps-count').getByText('2 из 4').waitFor();
  expect(await read(coach, 'clients')).toMatchObject([
    { client_phone: '+7 900 111-22-33', client_gender: 'female', client_birth_date: '1990-03-05' },
  ]);
});

test("the coach's news reach his home, and what he has dismissed stays away", async () => {
  const [coach, client] = await coachWithClient(app.backend);
  // The fractions show how numbers are written out: 2.5 sessions become "2,5", 1500 becomes "1 500
  // ₽", and 18:00 with 1.5 hours gives 18:00–19:30.
  await newContract(coach, client.card, { sessions_left: 2.5, price_snapshot: 1500 });
  const sessionId = await newSession(coach, client.card, { date: day(2), time: '18:00', duration_hours: 1.5 });
  const storage = { [CLIENT_HOME_LAYOUT.storageKey]: '{"bg":{"summary":"#ffffff"}}' };
  const page = await openAsClient(app, client, 'today', { storage });
  expect(await textOf(page.getByTestId('client-summary'))).toMatch(/2,5 из 10 Оплата 1 500 ₽ К оплате .*18:00–19:30/);
  // The next session keeps its dark card, and white letters, in a block that she has painted white.
  const next = page.getByTestId('client-next-session');
  expect(await next.evaluate((card) => getComputedStyle(card).color)).toBe('rgb(255, 255, 255)');

  // The page was opened while the session stood at 18:00, the old time that the notice has to name
  // beside 19:00.
  await must(patch(coach, 'sessions', sessionId, { time: '19:00' }));
  await add(coach, 'client_announcements', { ...client.card, body: 'Зал закрыт в субботу' });
  const poll = { poll_id: randomUUID(), question: 'Когда удобнее?', options: ['Утром', 'Вечером'], allow_own: true };
  await add(coach, 'client_polls', { ...client.card, ...poll });
  await refreshUntil(page.getByTestId('client-poll'));
  await refreshUntil(page.getByTestId('client-schedule-changes').getByText(/перенесена: .*18:00 → .*19:00/));
  await expectAccessible(page);

  // What comes under the last tap holds up no tap elsewhere, however soon that follows.
  await page.clock.install();
  // `pauseAt` only moves forward, so it aims a second ahead of now. With the clock standing still,
  // no time passes for the page between the two taps; it has to resume before the rest of the
  // journey.
  await page.clock.pauseAt(Date.now() + 1000);
  await tap(page, 'client-schedule-changes-ok');
  await page.getByTestId('client-schedule-changes').waitFor({ state: 'detached' });
  await tap(page, 'client-poll-own');
  await page.clock.resume();
  // Blanks alone are no answer, so sending stays disabled. With real words the blanks around them
  // are dropped, and `choice` stays null because none of the options was picked.
  await page.getByTestId('client-poll-own-text').fill('  ');
  expect(await page.getByTestId('client-poll-send').isDisabled()).toBe(true);
  await page.getByTestId('client-poll-own-text').fill(' В обед ');
  await tap(page, 'client-poll-send');
  await page.getByText('Ваш ответ: «В обед»').waitFor();
  expect(await read(coach, 'client_polls')).toMatchObject([{ own_text: 'В обед', choice: null }]);

  await tap(page, 'client-announcement-remove');
  await pressInDialog(page, 'Удалить');
  // The reload shows that the answer and both dismissals were kept beyond the open page.
  await reloadWhenClosed(page);
  await page.getByTestId('client-poll-answered').waitFor();
  expect(await page.getByTestId(/^client-(announcements|schedule-changes)$/).count()).toBe(0);
});

test('he answers the offer for his next session from home, also after a failure', async () => {
  app.expectErrors(/status of 503/);
  const [coach, client] = await coachWithClient(app.backend);
  const target_session_id = await newSession(coach, client.card);
  const requestId = await newBooking(client, { kind: 'reschedule', requested_time: '12:00', target_session_id });
  const offer = { status: 'countered', counter_date: day(4), counter_time: '11:00' };
  await must(patch(coach, 'booking_requests', requestId, offer));
  const page = await openAsClient(app, client);
  // Only the first call is refused, so the same button works on the second tap without a reload.
  await page.route(/accept_counter_offer/, (route) => route.fulfill({ status: 503 }), { times: 1 });
  await tap(page, 'client-accept-offer-btn');
  await page.getByText('Не удалось принять предложение.').waitFor();
  await tap(page, 'client-accept-offer-btn');
  // Accepting does not move the session by itself: the status says that the coach has yet to enter
  // it.
  await page.getByTestId('client-change-status').getByText('11:00 — тренер внесёт в расписание').waitFor();
});

test('his request for a session is named at home, then the offer that answers it, and what becomes of it', async () => {
  const [coach, client] = await coachWithClient(app.backend);
  const requestId = await newBooking(client);
  const page = await openAsClient(app, client);
  expect(await textOf(page.getByTestId('client-no-session'))).toMatch(/ Запись на .* · 10:00 — ждёт подтверждения$/);
  const offer = { status: 'countered', counter_date: day(4), counter_time: '11:00' };
  await must(patch(coach, 'booking_requests', requestId, offer));
  await refreshUntil(page.getByTestId('client-offer').getByText('Тренер предлагает'));
  // The offer takes the place of the line about the waiting request; the two must not stand side
  // by side.
  expect(await page.getByTestId('client-no-session').count()).toBe(0);
  await expectAccessible(page);
  await tap(page, 'client-home-accept-offer-btn');
  await page.getByTestId('client-offer').getByText('11:00 — тренер внесёт в расписание').waitFor();

  // The coach goes on planning before the client looks again, and after.
  const session_id = await newSession(coach, client.card, { date: day(4), time: '16:00' });
  // The client accepted 11:00 but the coach planned 16:00. Linking the session to the request lets
  // the notice tell this as a move from 11:00 to 16:00.
  await must(patch(coach, 'booking_requests', requestId, { status: 'confirmed', session_id }));
  await refreshUntil(page.getByTestId('client-schedule-changes').getByText(/перенесена: .*11:00 → .*16:00/));
  // The move to 16:00 has been shown but not dismissed, so the cancellation is still told with
  // 11:00, the time the client had agreed to.
  await must(patch(coach, 'sessions', session_id, { status: 'cancelled' }));
  await refreshUntil(page.getByTestId('client-schedule-changes').getByText(/отменена: .*11:00/));
});

test('a load that fails, whole or in part, can be repeated, and a merge of his card does not lock him out', async () => {
  app.expectErrors(/status of 503/);
  const [coach, client] = await coachWithClient(app.backend);
  const page = await app.blankPage({ user: client });
  // The counts differ to give three loads. In the first both calls fail and there is no summary;
  // in the second the payments arrive but the packages fail again, so the summary comes with a
  // part missing; the third is complete. The routes must stand before `goto` to catch the first
  // load.
  await page.route(/list_my_payments/, (route) => route.fulfill({ status: 503 }), { times: 1 });
  await page.route(/list_payer_packages/, (route) => route.fulfill({ status: 503 }), { times: 2 });
  await page.goto('/');
  await button(page, 'Повторить').click();
  await page.getByTestId('client-summary').waitFor();
  const missing = page.getByTestId('client-missing-data');
  await button(missing, 'Повторить').click();
  await missing.waitFor({ state: 'detached' });

  const kept = await newCard(coach, { sessions_left: 7 });
  // Moves the account to another card behind the open page. The next refresh has to follow it and
  // show the 7 sessions of the new card.
  await app.backend.sql('update client_accounts set client_id = $1 where user_id = $2', [kept.client_id, client.id]);
  await refreshUntil(page.getByTestId('client-sessions-left').getByText('7'));
});

test("a regular's first screen is light, and a refresh without news leaves the page untouched", async () => {
  const [user] = (await seedTestBackend(app.backend)).clients;
  const page = await app.blankPage(user && { user });
  // The other tabs come when the page is idle, which is no part of the first screen.
  await page.addInitScript('window.requestIdleCallback = () => 0');
  const scripts: Promise<Buffer>[] = [];
  // Listens before `goto`, so that no script is missed. The bodies are collected as promises and
  // awaited once the network is quiet.
  page.on('response', (response) => response.url().endsWith('.js') && scripts.push(response.body()));
  await page.goto('/');
  await page.getByTestId('client-summary').waitFor();
  // His news come right after it, sooner or later than the summary is seen here; they count as well.
  await page.waitForLoadState('networkidle');
  // Each script is compressed here by itself, so the sum does not depend on how the server
  // delivered it.
  const compressed = (await Promise.all(scripts)).reduce((sum, body) => sum + gzipSync(body).length, 0);
  expect(compressed).toBeLessThanOrEqual(CLIENT_SCRIPT_BUDGET_BYTES);

  // The countdown to the next session is the one thing that changes by itself.
  await page.clock.setFixedTime(new Date());
  // The handle keeps the array inside the page, where the observer goes on filling it during the
  // refresh. `jsonValue` copies it out only at the end.
  const changes = await page.getByTestId('client-home').evaluateHandle((home) => {
    const seen: string[] = [];
    const note = (records: MutationRecord[]) => seen.push(...records.map(({ target }) => target.textContent ?? ''));
    new MutationObserver(note).observe(home, { subtree: true, childList: true, attributes: true, characterData: true });
    return seen;
  });
  // The invitations are asked for when the bundle has been taken in.
  const refreshed = page.waitForResponse(/my_join_invites/);
  // The wait for the response was set up before this, so a quick answer cannot slip past it.
  await refresh(page);
  await taken(refreshed);
  // The comparison is with an empty list rather than a count, so a failure prints the texts of the
  // elements that changed.
  expect((await changes.jsonValue()).filter((text) => !text.startsWith('через'))).toEqual([]);
});
