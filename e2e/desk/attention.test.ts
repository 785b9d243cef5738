/*
 * Tests what calls for the coach's attention at home: booking requests, questions in the chat,
 * sessions left open, snoozed signals, rewards due and new contacts. They share the working
 * morning set up by morning(), which supplies the people, a contract, a session and helpers to
 * store rows, read them back and open the page. Rows are added before the page opens, those from
 * the client partly through her own account, and the clock is moved by hand where time is the
 * point. Held or aborted requests stand for a bad line, after which the coach must be able to try
 * again without losing his input.
 */
import { expect, it } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import type { TimedBookingRequest } from '@/model/records/schedule';
import { aBookingRequest, aCoachWorkout, aMessage, aSession } from '@/model/testing/samples';
import { toCoachWorkoutRow } from '@/persistence/rows/coachWorkoutRows';
import { toWorkoutMessageRow } from '@/persistence/rows/messageRows';
import { toBookingRequestRow } from '@/persistence/rows/scheduleRows';
import { toSessionRow } from '@/persistence/rows/sessionRows';
import { settledCoach } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { storeRows } from '../support/rows';
import { expectAccessible, goTo, tap } from '../support/screen';
import { openSettings } from '../support/settings';
import { expectText, morning } from './morning';

const app = setUpJourneys();

it('requests are confirmed, declined and countered from the bell, and the client is told in Telegram', async () => {
  app.expectErrors(/ERR_FAILED/);
  const { coach, anna, oleg, annaUser, store, stored, open, linkAnnasTelegram, toldToAnna } = await morning(app);
  // The minute sets the order in which requests were made, by which the decisions are read back
  // below. It must be a single digit, since a zero is written before it.
  const asked = (minute: number, fields: Partial<TimedBookingRequest>) =>
    toBookingRequestRow(
      aBookingRequest({
        id: createId('br'),
        clientId: anna.id,
        createdAt: `2026-03-04T10:0${minute}:00.000Z`,
        ...fields,
      }),
      coach.id,
    );
  // Stored through Anna's account, so the requests come in with a client's rights and not the
  // coach's.
  await storeRows(annaUser, 'booking_requests', [
    asked(1, { date: '2026-03-06', time: '12:00' }),
    asked(2, { date: '2026-03-06', time: '13:00' }),
    asked(3, { date: '2026-03-06', time: '14:00' }),
  ]);
  await store(
    'coach_workouts',
    toCoachWorkoutRow,
    aCoachWorkout({ id: createId('cw'), date: '2026-03-06', time: '09:00' }),
  );
  // This session begins at 11:30 and runs into 12:00, so it will collide with the request for 20
  // March.
  await store(
    'sessions',
    toSessionRow,
    aSession({ id: createId('se'), clientId: oleg.id, date: '2026-03-20', time: '11:30' }),
  );
  await linkAnnasTelegram();
  const page = await open();
  const row = (time: string) => page.getByTestId('booking-request-row').filter({ hasText: time });

  await page.getByRole('button', { name: 'Уведомления: 3' }).click();
  await row('12:00').waitFor();
  await expectAccessible(page);
  await page.route('**/rest/v1/booking_requests*', (route) => route.abort());
  // The first attempt is cut off. The request has to stay in the list with its buttons, because
  // the same one is pressed again once the line is back.
  await tap(row('13:00'), 'booking-decline-btn');
  await page.getByText('Не удалось сохранить решение').waitFor();
  await page.unrouteAll();
  await tap(row('13:00'), 'booking-decline-btn');
  await row('13:00').waitFor({ state: 'detached' });
  await tap(row('12:00'), 'booking-confirm-btn');
  await row('12:00').waitFor({ state: 'detached' });
  // Two requests have been settled, so the button can be sought on the whole page: just the one
  // for 14:00 is left.
  await tap(page, 'booking-counter-btn');
  const date = page.getByTestId('booking-counter-date');
  await date.fill('2026-03-05');
  await page.getByTestId('booking-counter-time-hour').selectOption('11');
  const warning = page.getByTestId('booking-counter-overlap');
  // 11:00 today is still ahead and free, so there is nothing to warn about yet.
  await warning.waitFor({ state: 'detached' });
  // Twenty-five minutes later that time is over. The warning has to appear with the clock,
  // although nobody has touched the form.
  await page.clock.fastForward('25:00');
  await expectText(warning).toBe('это время уже прошло');
  await date.fill('2026-03-06');
  await page.getByTestId('booking-counter-time-hour').selectOption('10');
  let fail = () => {};
  const failed = new Promise<void>((resolve) => {
    fail = resolve;
  });
  // Holds the offer until fail() is called and then drops it, which gives the test time to leave
  // the screen while the offer is being sent.
  await page.route('**/rest/v1/booking_requests*', (route) => failed.then(() => route.abort()));
  await tap(page, 'booking-counter-send');
  // Leaving now asks whether to go without waiting. When the sending fails, the question must
  // change by itself to one about unsaved input, since there is no longer anything to wait for.
  await goTo(page, 'Клиенты');
  await page.getByRole('dialog', { name: 'Закрыть, не дождавшись?' }).waitFor();
  fail();
  await page.getByRole('dialog', { name: 'Закрыть без сохранения?' }).waitFor();
  await page.getByRole('button', { name: 'Остаться' }).click();
  await page.getByText('Не удалось отправить предложение').waitFor();
  await page.unrouteAll();
  // Sent again without filling in anything: the date and time have to be as they were before the
  // failure.
  await tap(page, 'booking-counter-send');
  // In the order of asking: 12:00 confirmed, 13:00 declined, 14:00 answered with an offer of
  // 10:00. The pattern leaves open how the database writes the rest of the time.
  await stored('status, counter_time::text as offer', 'booking_requests', 'created_at').toEqual([
    { status: 'confirmed', offer: null },
    { status: 'declined', offer: null },
    { status: 'countered', offer: expect.stringMatching(/^10:00/) },
  ]);
  await page.getByTestId('dashboard-requests-btn').waitFor({ state: 'detached' });

  await storeRows(
    annaUser,
    'booking_requests',
    ['2026-03-06', '2026-03-13', '2026-03-20'].map((date) => asked(5, { date, time: '12:00' })),
  );
  await page.reload();
  await tap(page, 'dashboard-requests-btn');
  // Of the three dates, 20 March alone meets Oleg's session, so the warning names that one and not
  // the others.
  await expectText(page.getByTestId('booking-request-overlap')).toBe('В это время: Олег Белов — 20 марта');
  await expectText(page.getByTestId('booking-request-own')).toContain('6 марта');
  await page.getByRole('button', { name: 'Подтвердить все 3' }).click();
  // The fifth was there from the start, the sixth came with the first confirmation, and one of the
  // twentieth is Oleg's. The three requests therefore add just the thirteenth and a second
  // twentieth: Anna's 12:00 on the sixth is not booked twice.
  await stored('date::text', 'sessions').toEqual(
    ['05', '06', '13', '20', '20'].map((day) => ({ date: `2026-03-${day}` })),
  );
  await page.getByTestId('booking-actions').waitFor({ state: 'detached' });

  // The digest would leave a minute after the last change, but he closes the tab.
  await page.waitForTimeout(2000);
  // Leaving the page ends its timers, so the digest has to be sent on the way out.
  await page.goto('about:blank');
  await toldToAnna().toContain('13 марта');
});

it('a question is answered in the chat, and nothing typed on a bad line is lost', async () => {
  app.expectErrors(/ERR_FAILED/);
  const { coach, anna, annaUser, session, stored, open } = await morning(app);
  const question = aMessage({
    id: createId('wm'),
    sessionId: session.id,
    clientId: anna.id,
    author: 'client',
    body: 'Колено ноет, приходить?',
  });
  await storeRows(annaUser, 'workout_messages', [toWorkoutMessageRow(question, coach.id)]);
  const page = await open();
  const input = page.getByTestId('wc-composer-input');
  await tap(page, 'next-session-chat-question');
  await page.getByTestId('wc-unread').waitFor();
  // Opening the chat marks the question as read on the server, while the line above still finds
  // the unread mark on the screen for this visit.
  await stored('read_at is not null as read', 'workout_messages').toEqual([{ read: true }]);

  let fail = true;
  let cut = () => {};
  // Keeps the first message on its way until cut() is called, long enough to leave the chat and
  // come back.
  const isCut = new Promise<void>((resolve) => {
    cut = resolve;
  });
  await page.route('**/rest/v1/workout_messages*', async (route) => {
    // Reading goes on as usual; sending alone is held up.
    if (route.request().method() !== 'POST') return route.continue();
    if (fail) return isCut.then(() => route.abort());
    // Types the next message while the previous one is being sent. Its arrival must clear what was
    // sent and not what has been typed since.
    await input.fill('И возьмите наколенник');
    return route.continue();
  });
  await page.getByRole('button', { name: 'Снизим вес' }).click();
  await tap(page, 'wc-composer-send');
  // What is still on its way is not offered again, and is back in the box once it has failed.
  await tap(page, 'coach-chat-back');
  await tap(page, 'next-session-chat-question');
  expect(await input.inputValue()).toBe('');
  cut();
  await page.getByTestId('wc-composer-error').waitFor();
  expect(await input.inputValue()).toBe('Снизим вес');
  // From here the same route lets messages through, so the one put back in the box can be sent
  // again.
  fail = false;
  await tap(page, 'wc-composer-send');
  await page.getByTestId('wc-message').getByText('Снизим вес').waitFor();
  expect(await input.inputValue()).toBe('И возьмите наколенник');
  await page.unrouteAll();

  // Now the message arrives, and only the answers are lost.
  await page.route('**/rest/v1/workout_messages*', async (route) => {
    // The request is carried out and its answer thrown away: the server has the message, but the
    // page is told that sending failed.
    await route.fetch();
    return route.abort();
  });
  await tap(page, 'wc-composer-send');
  await page.getByTestId('wc-composer-error').waitFor();
  await page.unrouteAll();
  // After half a minute the page looks again, finds the message it believed lost and has to
  // withdraw the error, without the coach sending it a second time.
  await page.clock.fastForward('00:31');
  await page.getByTestId('wc-message').getByText('И возьмите наколенник').waitFor();
  await page.getByTestId('wc-composer-error').waitFor({ state: 'detached' });

  await tap(page, 'wc-quick-exercise');
  await page.getByTestId('wc-insert-search').fill('жим ногами');
  await page.getByTestId('wc-insert-library-exercise').first().click();
  await page.getByTestId('wc-draft-body').fill('Только до прямого угла');
  await app.screenshot(page, 'desk-chat-draft');
  await tap(page, 'wc-draft-send');
  await page.getByTestId('wc-exercise-card').waitFor();
  await expectAccessible(page);
  await app.screenshot(page, 'desk-chat');
  await tap(page, 'wc-show-technique');
  await expectText(page.getByTestId('wc-technique')).toMatch(
    /Ваше пояснение · сегодня, 10:\d\d Только до прямого угла/i,
  );
  await app.screenshot(page, 'desk-chat-technique');
  await page.keyboard.press('Escape');
  await tap(page, 'coach-chat-back');
  await page.getByTestId('next-session-chat-question').waitFor({ state: 'detached' });
  // Read through Anna's account, so this is what the client gets. Exactly two texts and one
  // exercise: neither the failed attempt nor the lost answer has left a duplicate.
  expect((await annaUser.rest('GET', 'workout_messages?select=kind&author=eq.coach&order=created_at')).body).toEqual([
    { kind: 'text' },
    { kind: 'text' },
    { kind: 'exercise' },
  ]);

  await goTo(page, 'Календарь');
  // The session is opened with the keyboard here, and the same conversation has to be reached from
  // the calendar.
  await page.getByRole('button', { name: /^Анна Смирнова/ }).press('Enter');
  await tap(page, 'cal2-chat-btn');
  await page.getByTestId('wc-message').getByText('Снизим вес').waitFor();
});

it('a workout that was never closed opens from its signal, and is named beside a more urgent one', async () => {
  const { anna, oleg, store, open } = await morning(app);
  // Both clients have a session from yesterday that nobody closed. Anna gets another today at
  // 11:30, which is more urgent and so comes first on her card, with 4 March named after it.
  const unclosed = [oleg, anna].map(({ id }) => aSession({ id: createId('se'), clientId: id, date: '2026-03-04' }));
  await store(
    'sessions',
    toSessionRow,
    ...unclosed,
    aSession({ id: createId('se'), clientId: anna.id, time: '11:30' }),
  );
  const page = await open();
  await tap(page, 'attention-toggle');
  await expectText(page.getByTestId(`attention-card-${anna.id}`)).toMatch(/11:30 сегодня.* 4 марта в 10:00/);
  await app.screenshot(page, 'desk-unclosed');
  // Oleg has just the old session, so his signal must open that one.
  await tap(page, `open-session-btn-client_no_show:${oleg.id}`);
  await expectText(page.getByTestId('pre-session-brief')).toContain('Олег Белов');
});

it('a signal is snoozed and comes back, or is hidden in the settings', async () => {
  const { oleg, stored, open } = await morning(app);
  const page = await open();
  const card = page.getByTestId(`attention-card-${oleg.id}`);
  await expectText(page.getByTestId('attention-queue')).toContain('Требует внимания (2)');
  await tap(page, 'attention-toggle');
  await expectText(card).toContain('Долг на счёте: 20000 ₽');
  await tap(card, `snooze-btn-client_debt:${oleg.id}`);
  await tap(card, 'snooze-2h');
  await card.waitFor({ state: 'detached' });
  await stored('count(*)::int', 'attention_snooze').toEqual([{ count: 1 }]);
  // Two minutes more than the two hours chosen. The card has to come back on its own, without a
  // reload.
  await page.clock.fastForward('02:02:00');
  await card.waitFor();

  // The last two buttons switch off the debt signal at home and today's sessions in the bell. The
  // two places have separate switches, so the queue and the bell are each checked below.
  await openSettings(page, 'settings-nav-notifications', 'notify-home-client_debt', 'notify-bell-session_today');
  await expectText(page.getByTestId('client-telegram-notices')).toContain('Откройте Kestrova в Telegram');
  await expectAccessible(page);
  await app.screenshot(page, 'desk-notifications');
  await goTo(page, 'Сегодня');
  // There were two cards; with debts hidden, Oleg's goes and one is left.
  await expectText(page.getByTestId('attention-queue')).toContain('Требует внимания (1)');
  await page.getByRole('button', { name: 'Уведомления: 1' }).waitFor();
});

it('a reward is set up, seen in the rating and given', async () => {
  const { anna, contract, store, stored, open } = await morning(app);
  // A held session of two hours brings Anna exactly to the threshold of 2 set below, so this also
  // shows that reaching it is enough.
  await store(
    'sessions',
    toSessionRow,
    aSession({
      id: createId('se'),
      clientId: anna.id,
      date: '2026-03-02',
      status: 'done',
      durationHours: 2,
      contractId: contract.id,
    }),
  );
  const page = await open({ theme: 'soft-mint' });
  // The last button saves a rule whose threshold has not been filled in, which must bring up the
  // message and keep the form open.
  await openSettings(page, 'settings-nav-rewards', 'rewards-enabled-row', 'rewards-add-points', 'reward-save');
  await page.getByText('Сколько часов — целое число от 1').waitFor();
  // The unit typed after the number must not spoil it: the saved rule reads 2 ч.
  await page.getByTestId('reward-threshold').fill('2ч');
  await tap(page, 'reward-type-discount');
  await page.getByTestId('reward-percent').fill('10');
  await app.screenshot(page, 'desk-reward-rule');
  await tap(page, 'reward-save');
  await expectText(page.getByTestId('rewards-section-points')).toContain('2 ч → скидка 10% на блок');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await expectAccessible(page);

  await goTo(page, 'Клиенты');
  await tap(page, 'clients-rating-btn');
  await tap(page, 'rating-points');
  await expectText(page.getByTestId(`rating-row-${anna.id}`)).toContain('можно выдать награду');
  await expectAccessible(page);
  await app.screenshot(page, 'desk-rating');

  await goTo(page, 'Сегодня');
  await tap(page, `rewards-due-points-${anna.id}`);
  await expectText(page.getByTestId('rewards-points-sheet')).toContain('Анна Смирнова набрала 2 ч');
  await app.screenshot(page, 'desk-reward');
  await tap(page, 'rewards-points-grant');
  // A reward that has been given is no longer due and has to leave the home screen.
  await page.getByTestId('rewards-due').waitFor({ state: 'detached' });
  // Rows carry the database form of an id, so Anna's is converted before comparing.
  await stored('client_id, percent::int', 'reward_grants').toEqual([{ client_id: toDbId(anna.id), percent: 10 }]);
});

it("a client's friend and a colleague's invitation are accepted at home", async () => {
  const { coach, anna, stored, open } = await morning(app);
  const [friend, colleague] = await Promise.all([
    app.backend.signUp('client'),
    settledCoach(app.backend, 'Ирина Лаптева'),
  ]);
  // The request names Anna as the one who sent the friend, and that is where «Пригласила: Анна
  // Смирнова» on the button comes from.
  await app.backend.sql(
    `insert into friend_requests (coach_id, user_id, referrer_client_id, name, initials, color) values ($1, $2, $3, 'Борис Орлов', 'БО', '#2f9e6e')`,
    [coach.id, friend.id, toDbId(anna.id)],
  );
  // The code is the coach's own and the colleague uses it, so the invitation arrives at the coach,
  // who has to accept it.
  await colleague.rpc('partner_invite', { p_code: (await coach.rpc('partner_my_code')).body });
  const page = await open();
  await tap(page, 'dashboard-requests-btn');
  await page.getByTestId('partner-invite-today').waitFor();
  await tap(page, 'partner-invite-today-accept');
  await page.getByText('Связь установлена: Ирина Лаптева').waitFor();
  await page.getByRole('button', { name: 'Борис Орлов Пригласила: Анна Смирнова' }).click();
  await tap(page, 'friend-request-accept');
  await page.getByText('Борис Орлов — теперь ваш клиент').waitFor();
  // Other clients are stored too, so the new one is looked for among them. The acceptance is what
  // creates his card.
  await stored('name', 'clients').toContainEqual({ name: 'Борис Орлов' });
});
