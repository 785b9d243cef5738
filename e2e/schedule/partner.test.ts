/*
 * Plays two coaches at once, each with a page of his own against one backend, through the whole
 * life of a link: invitation, acceptance, shared calendar, end. What one does is checked on the
 * other's page, which is usually reopened or left and entered again to show it. The test also
 * follows what each side may see of the other: busy hours at first, then names once she allows
 * them, and an event that he marks as shared. Part of it runs without a network.
 */
import { expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import { aWorkingRule } from '@/model/testing/samples';
import { setUpJourneys } from '../support/journeys';
import { button, expectAccessible, goTo, tap } from '../support/screen';
import { confirmWith, openProfile } from '../support/settings';
import { block, carry, coachWith, openOnThatDay, people, stored, TODAY } from './practice';

const app = setUpJourneys();

/**
 * Weekday 0 is Sunday, the day on which the pages are opened.
 */
const sundays = (startTime: string, endTime: string) => [
  aWorkingRule({ id: createId('av'), weekday: 0, startTime, endTime }),
];

test('two coaches link by code, see when the other is busy, find a window for both, and part', async () => {
  // Two calls give two sets of ids, so both practices can stand in the same database, though their
  // clients have the same names.
  const [mine, hers] = [people(), people()];
  const me = await coachWith(app, {
    ...mine.base,
    sessions: [mine.session({ time: '10:00' })],
    availabilityRules: sundays('09:00', '18:00'),
  });
  const partner = await coachWith(app, {
    ...hers.base,
    sessions: [hers.session({ clientId: hers.boris.id, time: '12:00', durationHours: 1.5 })],
    availabilityRules: sundays('10:00', '20:00'),
  });
  await app.backend.sql(
    `update coaches set display_name = 'Вера Лосева', first_name = 'Вера', last_name = 'Лосева' where id = $1`,
    [partner.id],
  );
  const [page, herPage] = await Promise.all([
    openOnThatDay(app, me),
    openOnThatDay(app, partner, { theme: 'liquid-glass' }),
  ]);

  await openProfile(herPage, 'profile-partner-row');
  // The filter waits until six word characters in a row are there, so the text is not read before
  // the code has come.
  const code = await herPage.getByTestId('partner-code').filter({ hasText: /\w{6}/ }).innerText();
  await app.screenshot(herPage, 'partner-invite');
  await expectAccessible(herPage);
  await openProfile(page, 'profile-partner-row');
  // Eight characters are refused with a message about the length, before a real code is tried.
  await page.getByTestId('partner-code-input').fill('7K3M9QX2');
  await tap(page, 'partner-invite');
  await page.getByText('Код — 10 знаков').waitFor();
  // The code is typed as people pass it on: in small letters, with a dash after the third
  // character and spaces around it.
  await page.getByTestId('partner-code-input').fill(` ${code.slice(0, 3)}-${code.slice(3)} `.toLowerCase());
  await tap(page, 'partner-invite');
  await page.getByTestId('partner-outgoing').waitFor();

  // She declines, and he learns of it by his next tap.
  app.expectErrors(/status of 400/);
  // The link goes behind the back of his page, which still shows the invitation and offers to
  // withdraw it.
  await app.backend.sql('delete from partner_links');
  await tap(page, 'partner-withdraw');
  await page.getByText('Приглашение уже не действует').first().waitFor();
  await page.getByTestId('partner-code-input').fill(code);
  await tap(page, 'partner-invite');
  await page.getByTestId('partner-outgoing').waitFor();

  await openProfile(herPage, 'profile-partner-row');
  await herPage.getByTestId('partner-incoming').waitFor();
  await app.screenshot(herPage, 'partner-incoming');
  await tap(herPage, 'partner-accept');
  await herPage.getByText('Алексей видит только «Занят»').waitFor();
  await app.screenshot(herPage, 'partner-active');

  await goTo(page, 'Календарь');
  await button(page, 'Мы').click();
  // Her session takes 1.5 hours from 12:00. Its label has no client's name, as she has not allowed
  // names yet.
  await block(page, 'Занято, 12:00–13:30').click();
  await page.getByText('Вера: тренировка 12:00–13:30 · только просмотр').waitFor();
  await app.screenshot(page, 'calendar-we');
  await expectAccessible(page);
  // The partner's column takes nothing: a question about the move would stand in the way of the next tap.
  await carry(page, 'Анна Смирнова', 1, 170);

  await tap(page, 'cal2-both-free');
  const windows = page.getByTestId(`both-free-day-${TODAY}`).getByTestId('both-free-window');
  // Both work from 10:00 to 18:00. His session takes 10:00–11:00 and hers 12:00–13:30, which
  // leaves these two windows.
  await expect.poll(() => windows.allInnerTexts()).toEqual(['11:00–12:00', '13:30–18:00']);
  await app.screenshot(page, 'calendar-both-free');
  // The chosen window gives the event its start: no time is filled in below, and 13:30 is stored.
  await windows.last().click();
  await tap(page, 'cal2-add-coach-event');
  await page.getByTestId('coach-event-title').fill('Уборка зала');
  await tap(page, 'coach-event-shared');
  await tap(page, 'coach-event-submit');
  await expect.poll(stored(app, me, 'coach_events', `time || ' ' || title`)).toEqual(['13:30 Уборка зала']);
  expect(await stored(app, me, 'sessions', 'time')()).toEqual(['10:00']);

  // The wait for the response starts along with the tap, so a quick answer cannot be missed. He
  // must not look before the server has her choice.
  await Promise.all([herPage.waitForResponse(/partner_set_show_names/), tap(herPage, 'partner-names-toggle')]);
  await goTo(page, 'Сегодня');
  await goTo(page, 'Календарь');
  await block(page, 'Борис Орлов, 12:00–13:30, расписание партнёра').waitFor();

  // In a basement gym the device's copy stands in, also when the calendar is opened there.
  app.expectErrors(/ERR_INTERNET_DISCONNECTED/);
  await page.context().setOffline(true);
  await goTo(page, 'Сегодня');
  await goTo(page, 'Календарь');
  await page.getByText('Вера · нет сети · на').waitFor();
  await block(page, 'Борис Орлов, 12:00–13:30, расписание партнёра').waitFor();
  await page.context().setOffline(false);

  await goTo(herPage, 'Календарь');
  await button(herPage, 'Мы').click();
  // The shared event comes with its title, but his session stays a bare "Занято": her switch for
  // names opened her clients to him, not his to her.
  await block(herPage, 'Уборка зала, 13:30–14:30, расписание партнёра').waitFor();
  await block(herPage, 'Занято, 10:00').waitFor();
  await button(herPage, 'Добавить тренировку').click();
  await herPage.getByRole('dialog').getByText('Борис Орлов').click();
  // The event lasts until 14:30, so a session in the hour of 14 meets it. The form names what is
  // in the way.
  await herPage.getByTestId('session-time-hour').selectOption('14');
  await herPage.getByText('В это время: Уборка зала').waitFor();
  await app.screenshot(herPage, 'partner-shared-event');
  await button(herPage.getByRole('dialog'), 'Отмена').click();

  await openProfile(herPage, 'profile-partner-row', 'partner-end');
  await confirmWith(herPage, 'Разорвать');
  // She has ended the link alone, and both profiles are back at the invitation.
  await herPage.getByTestId('partner-invite-card').waitFor();
  await openProfile(page, 'profile-partner-row');
  await page.getByTestId('partner-invite-card').waitFor();
});
