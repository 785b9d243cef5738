/*
 * Browser journeys through the client's schedule: booking, counter-offers, moving, cancelling,
 * weekly series, waiting for a slot and joining another client. Each test starts from
 * morningCoach, which gives a coach with working hours and booking rules and one client of his.
 * The client acts on the page, while the coach's answers are mostly patched straight into the
 * backend and reach the open page through refreshUntil. Races and lost answers are staged by
 * intercepting requests to booking_requests, and the final state is read from the tables as well
 * as from the screen.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newBooking, newCard, newClient, newContract, newSession } from '../../backend/tests/support/people';
import { add, call, day, firstId, must, patch, read } from '../../backend/tests/support/steps';
import { closeDialogs } from '../support/clients';
import { openAsCoach, settledCoach } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { expectAccessible, tap } from '../support/screen';
import { openAsClient, openDay, refreshUntil, setRules, textOf, workMornings } from './clientAtHome';

const app = setUpJourneys();

/**
 * The dash ties the match to the start of a slot: "10:00–" finds the row 10:00–11:00 but not
 * 09:00–10:00, which only ends then.
 */
const slot = (page: Page, start: string) => page.getByTestId('cs-slot-row').filter({ hasText: `${start}–` });

async function morningCoach(rules = {}) {
  const coach = await settledCoach(app.backend);
  const client = await newClient(app.backend, coach);
  await workMornings(coach);
  // The caller's rules are spread last, so a test may replace the 12-hour window. The sessions
  // used here lie about three days ahead, well outside it.
  await setRules(coach, { cancellation_window_hours: 12, ...rules });
  return { coach, client };
}

test('a client books a slot, his coach offers another time, he agrees, and the session stands', async () => {
  const { coach, client } = await morningCoach();
  const page = await openAsClient(app, client, 'schedule');
  await openDay(page, day(3));
  await expectAccessible(page);
  await tap(page, 'cs-duration-1.5');
  // A double click stands for an impatient client. Only one request may come of it, which the
  // empty rest of the list proves below.
  await slot(page, '10:00').getByTestId('cs-book-btn').dblclick();
  await slot(page, '10:00').getByText('заявка отправлена').waitFor();
  const [request, ...others] = await read(coach, 'booking_requests');
  expect(request).toMatchObject({ kind: 'book', requested_date: day(3), requested_time: '10:00', duration_hours: 1.5 });
  expect(others).toEqual([]);

  await closeDialogs(page);
  const desk = await openAsCoach(app, { user: coach });
  await tap(desk, 'dashboard-requests-btn');
  await tap(desk, 'booking-counter-btn');
  // The coach changes only the time. The length of 1.5 hours stays from the request, so the agreed
  // session runs from 11:00 to 12:30.
  await desk.getByTestId('booking-counter-date').fill(day(3));
  await desk.getByTestId('booking-counter-time-hour').selectOption('11');
  await desk.getByTestId('booking-counter-time-minute').selectOption('00');
  await tap(desk, 'booking-counter-send');
  await refreshUntil(page.getByTestId('cs-counter-offer'));
  await expectAccessible(page);
  await tap(page, 'cs-accept-offer-btn');
  // The day is marked as the client's on his acceptance alone; the row in sessions is looked for
  // only after the coach's page has reloaded.
  await page
    .getByTestId(`cs-day-${day(3)}`)
    .getByTestId('cs-day-mine')
    .waitFor();

  // At its next start the coach's application enters an accepted offer by itself.
  await desk.reload();
  // Polled, because the reload can finish before the coach's application has written the session.
  await expect
    .poll(() => read(coach, 'sessions'))
    .toMatchObject([{ date: day(3), time: '11:00', duration_hours: 1.5 }]);
  await refreshUntil(page.getByTestId('cs-request-row').getByText('подтверждена'));
  await tap(page, 'client-tab-today');
  await page.getByTestId('client-next-session').getByText('11:00–12:30').waitFor();
  // A session that the client himself agreed to must not be announced to him as a change of
  // schedule.
  expect(await page.getByTestId('client-schedule-changes').count()).toBe(0);
});

test('a request whose answer is lost is sent again as the same one', async () => {
  // The 504 comes from the route below. A 409 is allowed for because the second attempt can
  // collide with the row that the first one stored.
  app.expectErrors(/status of (504|409)/);
  const { coach, client } = await morningCoach();
  const page = await openAsClient(app, client, 'schedule');
  await openDay(page, day(3));
  // The request is stored; its answer is lost, and so is that to the look-up.
  await page.route(/booking_requests/, (route) => route.fetch().then(() => route.fulfill({ status: 504 })));
  await slot(page, '10:00').getByTestId('cs-book-btn').click();
  await page.getByText('Не удалось отправить заявку.').waitFor();
  // Handlers still running are waited for, so that no late 504 falls into the second attempt.
  await page.unrouteAll({ behavior: 'wait' });
  await slot(page, '10:00').getByTestId('cs-book-btn').click();
  await slot(page, '10:00').getByText('заявка отправлена').waitFor();
  // The row of the first attempt must serve for the second too: two clicks that both reached the
  // backend leave one request.
  expect(await read(coach, 'booking_requests')).toHaveLength(1);
});

test('a request about a session that the coach has cancelled says so, and keeps neither its day nor its place', async () => {
  const { coach, client } = await morningCoach();
  const sessionId = await newSession(coach, client.card);
  await newBooking(client, { kind: 'reschedule', requested_time: '09:00', target_session_id: sessionId });
  // With the request to reschedule these make three, the number at which the weekly series test
  // below meets its limit.
  for (const hour of [10, 11]) await newBooking(client, { requested_date: day(4), requested_time: `${hour}:00` });
  await must(patch(coach, 'sessions', sessionId, { status: 'cancelled' }));
  const page = await openAsClient(app, client, 'schedule');
  await openDay(page, day(3));
  // The request to reschedule asked for 09:00. Once its session is cancelled, that time must be
  // offered for booking again.
  await slot(page, '09:00').getByTestId('cs-book-btn').waitFor();
  await closeDialogs(page);
  await tap(page, 'cs-requests-toggle');
  const row = page.getByTestId('cs-request-row').filter({ hasText: 'тренировка изменена или удалена' });
  // The dead request stays in the list until the client withdraws it. Its row is kept in the table
  // with the status withdrawn, not deleted.
  await row.getByTestId('cs-withdraw-btn').click();
  await row.waitFor({ state: 'detached' });
  expect(await read(client, `booking_requests?target_session_id=eq.${sessionId}`)).toMatchObject([
    { status: 'withdrawn' },
  ]);
});

test('he moves a session and cancels it; inside the window of the rules he can do neither', async () => {
  const { coach, client } = await morningCoach();
  const sessionId = await newSession(coach, client.card);
  const page = await openAsClient(app, client, 'schedule');
  await openDay(page, day(3));
  await tap(page, 'cs-reschedule-btn');
  await page.getByTestId('cs-reschedule-banner').waitFor();
  await openDay(page, day(3));
  // The only session in the data is his own, so its present hour is refused as taken even while he
  // is moving it.
  await page.getByTestId('cs-custom-time-input-hour').selectOption('10');
  expect(await textOf(page.getByTestId('cs-custom-time-reason'))).toBe('занято');
  await page.getByTestId('cs-custom-time-input-hour').selectOption('12');
  await page.getByTestId('cs-custom-time-input-minute').selectOption('30');
  // The session keeps its length of one hour: 12:30 to 13:30.
  await page.getByText('закончится в 13:30').waitFor();
  await tap(page, 'cs-custom-book-btn');

  const mine = page.getByTestId('cs-my-session-row');
  // The move is withdrawn before the cancellation is asked for. Both requests remain in the table,
  // and sorting by creation time lets the check below rely on their order.
  await tap(mine, 'cs-day-withdraw-btn');
  await tap(mine, 'cs-cancel-btn');
  await mine.getByTestId('booking-kind-cancel').waitFor();
  expect(await read(coach, 'booking_requests?order=created_at.asc')).toMatchObject([
    { kind: 'reschedule', requested_time: '12:30', target_session_id: sessionId, status: 'withdrawn' },
    { kind: 'cancel', requested_time: null, target_session_id: sessionId, status: 'pending' },
  ]);

  await must(
    patch(coach, 'booking_requests', await firstId(read(coach, 'booking_requests?kind=eq.cancel')), {
      status: 'declined',
    }),
  );
  // 120 hours are five days, so a session three days ahead now falls inside the window. Its row
  // must show the rule and lose all its buttons.
  await setRules(coach, { cancellation_window_hours: 120 });
  await refreshUntil(page.getByTestId('cs-window-rule'));
  expect(await mine.getByRole('button').count()).toBe(0);
  await closeDialogs(page);
  await tap(page, 'client-tab-today');
  await page.getByTestId('client-next-declined').getByText('тренер отклонил').waitFor();
});

test('a weekly series needs paid sessions, and counts as one of his three open requests', async () => {
  const { coach, client } = await morningCoach({ enabled_clauses: ['prepaid_booking'] });
  await newContract(coach, client.card, { sessions_left: 3 });
  // The two contracts hold 3 + 4 = 7 sessions. Eight weeks are more than that and are refused as
  // unpaid. Four weeks are accepted, which the first contract alone could not cover, so the online
  // one counts too.
  await newContract(coach, client.card, { sessions_left: 4, session_type_snapshot: 'online' });
  await newBooking(client, { requested_time: '09:00' });
  await newBooking(client, { requested_time: '10:00' });
  // Another client's session takes the fourth date of a series that starts on day 3: 3, 10, 17,
  // 24. The row warns of the taken date.
  await newSession(coach, await newCard(coach), { date: day(24), time: '11:00' });
  const page = await openAsClient(app, client, 'schedule');
  await openDay(page, day(3));
  await tap(page, 'cs-repeat-toggle');
  await slot(page, '11:00')
    .getByText(/занято \d+/)
    .waitFor();
  await tap(page, 'cs-repeat-weeks-8');
  await page.getByTestId('cs-unpaid-hint').waitFor();
  expect(await slot(page, '11:00').getByTestId('cs-book-btn').isDisabled()).toBe(true);

  await tap(page, 'cs-repeat-weeks-4');
  await tap(slot(page, '11:00'), 'cs-book-btn');
  await page.getByTestId('cs-limit-hint').waitFor();
  const series = await read(coach, 'booking_requests?requested_time=eq.11:00&order=requested_date.asc');
  // All four dates are requested, the taken one included, so the warning informs the client
  // without shortening the series.
  expect(series.map((row) => row['requested_date'])).toEqual([3, 10, 17, 24].map(day));
  // Four rows were added, but they count as one request: 09:00, 10:00 and the series make three,
  // and a fourth is barred.
  expect(await slot(page, '12:00').getByTestId('cs-book-btn').isDisabled()).toBe(true);

  // Withdrawing one single request leaves two open, which is enough to free the other slots again.
  await tap(slot(page, '09:00'), 'cs-day-withdraw-btn');
  await page.getByTestId('cs-limit-hint').waitFor({ state: 'detached' });
  expect(await slot(page, '12:00').getByTestId('cs-book-btn').isEnabled()).toBe(true);
});

test('withdrawing a request that the coach has just confirmed fails and says so', async () => {
  app.expectErrors(/status of 4\d\d.*booking_requests/);
  const { coach, client } = await morningCoach();
  const requestId = await newBooking(client);
  const page = await openAsClient(app, client, 'schedule');
  await tap(page, 'cs-requests-toggle');
  const session_id = await newSession(coach, client.card);
  const confirm = () => must(patch(coach, 'booking_requests', requestId, { status: 'confirmed', session_id }));
  // The coach's confirmation is slipped in after the client's tap and before his request goes on,
  // so the page still shows a pending request when the backend already has an answer. It happens
  // once; later requests pass untouched.
  await page.route(/booking_requests\?id=/, (route) => confirm().then(() => route.continue()), { times: 1 });
  await tap(page, 'cs-withdraw-btn');
  await page.getByText('Тренер уже ответил на заявку.').waitFor();
  await refreshUntil(page.getByTestId('cs-request-row').getByText('подтверждена'));
});

test('a client whom his coach archives at this moment is not sent to look for his connection', async () => {
  app.expectErrors(/status of 403/);
  const { coach, client } = await morningCoach();
  const page = await openAsClient(app, client, 'schedule');
  await openDay(page, day(3));
  const archive = () => must(patch(coach, 'clients', client.card.client_id, { status: 'archived' }));
  // Archiving inside the route puts it between the tap and the arrival of the booking, so the
  // button was still there to press. The refusal must be explained by the coach's closed booking,
  // not by a failed connection.
  await page.route(/booking_requests/, (route) => archive().then(() => route.continue()), { times: 1 });
  await tap(slot(page, '10:00'), 'cs-book-btn');
  await page.getByText('Заявка не отправлена: тренер закрыл запись').waitFor();
});

test('he waits for a taken slot, and books it when it has become free', async () => {
  const { coach, client } = await morningCoach();
  const taken = await newSession(coach, (await newClient(app.backend, coach)).card);
  // A watch for yesterday's slot is already stored. The hint must still vanish when today's choice
  // is undone, and the read below filters by date to leave this row out.
  await add(client, 'client_slot_watches', {
    ...client.card,
    slot_date: day(-1),
    start_time: '10:00',
    end_time: '11:00',
  });
  const page = await openAsClient(app, client, 'schedule');
  await openDay(page, day(3));
  const hint = page.getByTestId('cs-watch-telegram-hint');
  await tap(page, 'cs-watch-btn');
  await hint.waitFor();
  await tap(page, 'cs-unwatch-btn');
  await hint.waitFor({ state: 'detached' });
  // Watching again after giving up must work just as it did the first time.
  await tap(page, 'cs-watch-btn');
  await page.getByText('занято · сообщим').waitFor();
  expect(await read(client, `client_slot_watches?slot_date=eq.${day(3)}`)).toMatchObject([{ start_time: '10:00' }]);

  await must(patch(coach, 'sessions', taken, { status: 'cancelled' }));
  await refreshUntil(slot(page, '10:00').getByTestId('cs-book-btn'));
});

test('he asks to join another client, who agrees on her own phone', async () => {
  const { coach, client } = await morningCoach({ shared_slots: true, pair_bonus_percent: 25 });
  const host = await newClient(app.backend, coach, {}, 'Ольга Жукова');
  // The host opens herself to joining under her own login, before the guest looks for a session to
  // join.
  await call(host, 'set_my_join_open', { p_client_id: host.card.client_id, p_open: true });
  await newContract(coach, host.card, { price_snapshot: 6000 });
  await newSession(coach, host.card, { duration_hours: 1.5 });
  const [page, hers] = [await openAsClient(app, client, 'schedule'), await openAsClient(app, host)];
  await openDay(page, day(3));
  await tap(page, 'cs-join-btn');
  await tap(page, 'cs-join-confirm');
  await page.getByTestId('cs-join-status').getByText('Вдвоём в 10:00 · ждём ответа').waitFor();
  expect(await page.getByTestId('cs-join-btn').count()).toBe(0);

  await refreshUntil(hers.getByTestId('client-join-invite'));
  // The bonus of 225 is 25 percent of 900. Over 1.5 hours that is 600 an hour, a tenth of the
  // contract price of 6000.
  expect(await textOf(hers.getByTestId('client-join-invite-bonus'))).toContain('+225 ₽ вам');
  await expectAccessible(hers);
  await tap(hers, 'client-join-yes');
  await hers.getByText('Спасибо! Теперь решает тренер.').waitFor();
  await refreshUntil(page.getByTestId('cs-join-status').getByText('согласились, ждёт тренера'));
  // Her consent is not the coach's confirmation: there is one request, it belongs to the guest,
  // and it is still pending.
  expect(await read(coach, 'booking_requests')).toMatchObject([
    { client_id: client.card.client_id, status: 'pending' },
  ]);

  // He may still step back after she has agreed, and she must be told so on her own screen.
  await tap(page, 'cs-join-withdraw');
  await refreshUntil(hers.getByTestId('client-join-withdrawn'));
});
