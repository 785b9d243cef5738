/*
 * Four journeys through a coach's work with his clients, each begun from the data that `morning`
 * stores. The client's side is played without a second browser: `annaUser` calls the backend
 * directly, or SQL changes the rows, while the coach's side goes through the page. Most steps then
 * wait on the page's text or on the stored rows, because both settle some time after a tap.
 * Several steps depend on their place, such as a client's change made between opening a form and
 * saving it.
 */
import { expect, it } from 'vitest';
import { toDbId } from '@/core/ids/dbIds';
import { setUpJourneys } from '../support/journeys';
import { expectAccessible, goTo, tap } from '../support/screen';
import { expectText, morning } from './morning';

const app = setUpJourneys();

it('an announcement goes out with its picture, and a poll comes back with its answers', async () => {
  // An aborted route shows up in Chromium as `net::ERR_FAILED`; the poll's results are cut off
  // that way further down.
  app.expectErrors(/ERR_FAILED/);
  const { annaUser, stored, open, linkAnnasTelegram, toldToAnna } = await morning(app);
  // The link has to be there before sending, as the confirmation counts one delivery by Telegram.
  await linkAnnasTelegram();
  const page = await open();
  // The name and the type stay those of a PNG whatever the bytes are, so a refusal can come from
  // the content alone.
  const choose = (buffer: Buffer) =>
    page.getByTestId('announcement-image-input').setInputFiles({ name: 'gym.png', mimeType: 'image/png', buffer });
  await goTo(page, 'Клиенты');
  await tap(page, 'clients-announcement-btn');
  await tap(page, 'announcement-audience-today');
  await page.getByTestId('announcement-text').fill('Завтра зал закрыт');
  await choose(Buffer.from('not a picture'));
  await page.getByTestId('announcement-error').waitFor();
  // A screenshot is a handy real PNG. The path stored later ends in `.jpg`, so what is kept isn't
  // the file under its own format.
  await choose(await page.screenshot());
  await page.getByTestId('announcement-image-preview').waitFor();
  await expectAccessible(page);
  await app.screenshot(page, 'desk-announcement');
  // Anna has the one session of the day and Oleg has none, hence one recipient.
  await page.getByRole('button', { name: 'Отправить 1 клиенту' }).click();
  await page.getByText('Объявление отправлено. В Telegram — 1').waitFor();
  await stored('body, image_path', 'client_announcements').toEqual([
    { body: 'Завтра зал закрыт', image_path: expect.stringMatching(/\.jpg$/) },
  ]);
  await toldToAnna().toContain('Завтра зал закрыт');

  await tap(page, 'clients-announcement-btn');
  await tap(page, 'announcement-mode-poll');
  // Both clients hold a package, so the audience grows to two. Oleg has no row in
  // `client_accounts`, and he is the one counted as being without the application.
  await tap(page, 'announcement-audience-active');
  await expectText(page.getByTestId('announcement-without-app')).toBe(
    'Ещё без приложения: 1. Опрос они увидят, только если подключатся в течение двух недель.',
  );
  await page.getByTestId('poll-question').fill('Когда удобнее?');
  await tap(page, 'poll-option-add');
  await page.getByTestId('poll-option').first().fill('Утром');
  // One filled option isn't enough to send a poll.
  expect(await page.getByTestId('announcement-send').isDisabled()).toBe(true);
  // It differs from the first option by its capital letter alone and still has to count as a
  // repeat.
  await page.getByTestId('poll-option').last().fill('утром');
  await page.getByText('Варианты повторяются').waitFor();
  await page.getByTestId('poll-option').last().fill('Вечером');
  await page.getByTestId('poll-option').last().press('Enter');
  // Enter in the last option must leave no element focused.
  expect(await page.locator(':focus').count()).toBe(0);
  await app.screenshot(page, 'desk-poll');
  await page.getByRole('button', { name: 'Отправить опрос 2 клиентам' }).click();
  await expectText(page.getByTestId('poll-card')).toContain('Ответили 0 из 2');

  // Anna reads the poll's id with her own rights, so this also shows that the poll has reached
  // her.
  const [own] = (await annaUser.rest('GET', 'client_polls?select=id')).rows;
  // Choices count from zero: 0 is «Утром» and 1 is «Вечером», which is why the summary below gives
  // «Вечером» one answer.
  await annaUser.rpc('answer_client_poll', { p_id: own?.['id'], p_choice: 1, p_own: null });
  await tap(page, 'poll-card');
  await expectText(page.getByTestId('poll-summary')).toContain(
    'ответили 1 из 2 Утром 0 Вечером 1 Анна Смирнова Свой ответ — 0 Ещё не ответили: Олег Белов Из них ещё без приложения: Олег Белов',
  );
  await app.screenshot(page, 'desk-poll-results');
  // The route is set after the results have been read once. On reopening, the new read fails, and
  // the error has to stand beside the earlier figures instead of replacing them.
  await page.route('**/rest/v1/client_polls*', (route) => route.abort());
  await page.keyboard.press('Escape');
  await tap(page, 'poll-card');
  await page.getByTestId('poll-results-error').waitFor();
  await expectText(page.getByTestId('poll-summary')).toContain('ответили 1 из 2');
});

it('two cards become one, and the journal tells of it', async () => {
  app.expectErrors(/ERR_FAILED/);
  const { coach, anna, oleg, stored, open } = await morning(app);
  // The workout belongs to Oleg's card, so its row on Anna's card at the end shows that it moved
  // with the merge.
  await app.backend.sql(
    `insert into client_workouts (id, coach_id, client_id, date) values (gen_random_uuid(), $1, $2, '2026-03-01')`,
    [coach.id, toDbId(oleg.id)],
  );
  // It is by the other card that the client signs in.
  await app.backend.sql(
    'update client_accounts set client_id = $1 where client_id = $2',
    [oleg.id, anna.id].map(toDbId),
  );
  // The setting is turned on for the card that will disappear, and the one that remains must take
  // it over.
  await app.backend.sql('update clients set self_workouts = true where id = $1', [toDbId(oleg.id)]);
  const page = await open();
  // The next session is Anna's, so hers is the card opened and kept; Oleg's is the one merged into
  // it.
  await tap(page, 'next-session-client');
  await tap(page, 'merge-client-btn');
  await tap(page, 'merge-client-option');
  await expectText(page.getByTestId('merge-client-summary')).toContain('пакеты: 1, осталось 10 занятий');
  await expectAccessible(page);
  await app.screenshot(page, 'desk-merge');
  // With `times: 1` the first confirmation fails and the second reaches the backend, so the same
  // dialog is tried both ways.
  await page.route('**/rpc/merge_clients', (route) => route.abort(), { times: 1 });
  await tap(page, 'merge-client-confirm');
  await expectText(page.getByTestId('merge-client-error')).toContain('Карточки остались как были');
  await tap(page, 'merge-client-confirm');
  await page.getByText('Карточка «Олег Белов» объединена с этой').waitFor();
  // Anna's package is paid and Oleg's isn't: the 20 000 ₽ he owed is now shown on her card.
  await expectText(page.getByTestId('client-money')).toBe('Долг 20 000 ₽');
  // Two packages with one distinct client mean that Oleg's has been handed over.
  await stored('distinct client_id', 'active_contracts').toEqual([{ client_id: toDbId(anna.id) }]);
  await stored('name, self_workouts', 'clients').toEqual([{ name: 'Анна Смирнова', self_workouts: true }]);
  await page.getByTestId('client-own-workout-row').waitFor();

  await tap(page, 'client-change-log-toggle');
  // `morning` stored this session before the page was opened; nobody entered it on the page.
  await expectText(page.getByTestId('client-change-log-list')).toContain('Новая тренировка: 5 мар, 15:00');
});

it("the client's word about his health is read and added to", async () => {
  app.expectErrors(/status of 400/);
  const { annaUser, stored, open } = await morning(app);
  await annaUser.rpc('set_my_health_notes', { p_text: 'Болит колено\nАстма' });
  const page = await open();
  await tap(page, 'attention-toggle');
  // `expectText` would turn the line break into a space, and here the break itself is checked.
  await expect.poll(() => page.getByTestId('health-notes-ack-text').innerText()).toBe('Болит колено\nАстма');
  await tap(page, 'next-session-client');
  await tap(page, 'client-health-btn');
  await page.getByTestId('client-health-changed').waitFor();
  // The phrase has 12 characters with its space, so 200 of them make 2400, above the limit of
  // 2000.
  await page.getByTestId('client-health-input').fill('Заключение. '.repeat(200));
  await page.getByText('Больше 2000 символов не поместится').waitFor();
  // The space at the end is deliberate: the stored note is expected without it.
  await page.getByTestId('client-health-input').fill('Болит колено, без прыжков ');
  // He writes on while his coach does: the coach reads it before his own text takes its place.
  await annaUser.rpc('set_my_health_notes', { p_text: 'Болит колено\nи спина' });
  // This save doesn't go through at once: it brings up what Anna has written meanwhile. The same
  // button pressed again, with her words on the screen, stores the coach's text.
  await tap(page, 'client-health-save');
  await expectText(page.getByTestId('health-notes-overtaken')).toContain('и спина');
  await expectAccessible(page);
  await app.screenshot(page, 'desk-health-overtaken');
  await tap(page, 'client-health-save');
  await expectText(page.getByTestId('client-hero-health')).toBe('Травмы: Болит колено, без прыжков');
  // Saving also clears the mark of the client's change. Oleg's row comes back from the query too,
  // so the check looks for one row among them.
  await stored('health_notes, health_notes_client_changed_at as mark', 'clients').toContainEqual({
    health_notes: 'Болит колено, без прыжков',
    mark: null,
  });
});

it('what a client enters on his card while his coach edits it is not put back', async () => {
  const { annaUser, stored, open } = await morning(app);
  // Gender and birth date are the same in both calls, which leaves the phone as the one thing that
  // changes between them.
  const enter = (phone: string) =>
    annaUser.rpc('set_my_card', { p_phone: phone, p_gender: 'female', p_birth_date: null });
  await enter('+7 900 111-11-11');
  const page = await open();
  await tap(page, 'next-session-client');
  await tap(page, 'client-edit-btn');
  const form = page.getByTestId('client-form');
  await form.getByLabel('Цель тренировок').fill('Марафон');
  // A digit typed and erased leaves the value as it was. The field has been touched but not
  // changed, so it must still follow the client's new number.
  await form.getByLabel('Телефон').press('5');
  await form.getByLabel('Телефон').press('Backspace');
  await enter('+7 900 333-33-33');
  // The page runs on the clock installed by `open`, so 31 seconds pass without a wait, and the
  // open form is expected to pick up the new number.
  await page.clock.fastForward('00:31');
  await expect.poll(() => form.getByLabel('Телефон').inputValue()).toBe('+7 900 333-33-33');
  await form.getByRole('button', { name: 'Сохранить' }).click();
  // The goal is the coach's one real change. His own `phone` stays empty, and the number Anna
  // entered isn't copied into it or put back to the earlier one.
  await stored('goal, phone, client_phone', 'clients').toContainEqual({
    goal: 'Марафон',
    phone: '',
    client_phone: '+7 900 333-33-33',
  });
});
