/** How a package ends by itself, and how the coach brings it back. On the real date, since a device's own closes nothing. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { addDays, todayLocalDate } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { aClient, aContract, anEvent, aPayment, aSession } from '@/model/testing/samples';
import { block, coachWith, stored } from '../schedule/practice';
import { firstSave, openAsCoach } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { button, expectAccessible, goTo, tap } from '../support/screen';
import { openProfile } from '../support/settings';
import { finishEarly } from '../workouts/gym';
import { chooseInCockpit, confirm, expectText, openCard } from './books';

const app = setUpJourneys();

const ANNA = 'Анна Смирнова';
/**
 * Read once, so that the dates of all tests here count from the same day.
 */
const today = todayLocalDate();

async function backToday(page: Page): Promise<void> {
  // A package is closed when the application starts, so a reload is what sets it going. The shell
  // must be there before a test looks at the screen.
  await page.reload();
  await page.getByTestId('coach-shell').waitFor();
}

test('a deferral burns nothing at once; what a start has closed is told at home and comes back', async () => {
  const anna = aClient({ id: createId('c') });
  const contract = aContract({
    id: createId('ac'),
    clientId: anna.id,
    expiryDate: addDays(today, -40),
    sessionsLeft: 6,
  });
  const regulation = { ...defaultRegulation(), configuredAt: '2026-03-01T09:00:00Z' };
  const coach = await coachWith(app, { clients: [anna], activeContracts: [contract], regulation });
  // Hides the imported helper of the same name within this test. It gives back a poll over one
  // line such as 'active <date> 6', so status, last day and sessions left are compared together.
  const stored = () =>
    expect.poll(async () => {
      const [row] = await app.backend.sql<{ line: string }>(
        `select concat_ws(' ', status, expiry_date, sessions_left) as line from active_contracts where coach_id = $1`,
        [coach.id],
      );
      return row?.line;
    });
  const runOut = async () => {
    // What the device has not seen saved yet, it would rightly lay over this.
    await page.getByText('Сохраняю…').waitFor({ state: 'detached' });
    // Nine days past the end is two more than the grace of 7, so the next start may close the
    // package.
    await app.backend.sql('update active_contracts set expiry_date = $2 where coach_id = $1', [
      coach.id,
      addDays(today, -9),
    ]);
  };

  // The day of this test's own clock: in Moscow the next one begins earlier.
  const page = await openAsCoach(app, { user: coach, context: { timezoneId: 'Europe/Berlin' } });
  await openProfile(page, 'profile-regulation-row');
  await tap(page, 'clause-tile-package_expiry_grace');
  await app.screenshot(page, 'ends-clause');
  expect(await page.getByTestId('clause-package-expiry-grace-days').inputValue()).toBe('7');
  // The package had ended 40 days ago, far beyond the grace of 7 days. Switching the rule on moves
  // its end to today and keeps the 6 sessions, so that nothing burns at that moment.
  await stored().toBe(`active ${today} 6`);

  await runOut();
  // The device's clock is put two days ahead, in milliseconds, before the reload. A device that is
  // wrong about the date must leave the package as it is.
  await page.clock.setSystemTime(Date.now() + 2 * 86_400_000);
  await backToday(page);
  // The row is expected unchanged, so the poll would pass at once. Waiting for a save first gives
  // a wrong closing the time to show.
  await firstSave(page);
  await stored().toBe(`active ${addDays(today, -9)} 6`);

  // With the true time back, the same start closes the package. Its last day and its 6 sessions
  // stay in the row, which is what lets the coach bring them back.
  await page.clock.setSystemTime(Date.now());
  await backToday(page);
  await stored().toBe(`completed ${addDays(today, -9)} 6`);
  await expectText(page, 'expired-packages').toContain('Сгорело 6 занятий');
  await page.getByTestId('expired-packages').scrollIntoViewIfNeeded();
  await app.screenshot(page, 'ends-home');
  await expectAccessible(page);
  await page.getByTestId('expired-packages').getByRole('button', { name: ANNA }).click();
  await app.screenshot(page, 'ends-home-sheet');
  await tap(page, 'contract-extend-14');
  await page.getByTestId('expired-packages').waitFor({ state: 'detached' });
  // The 14 days count from today and not from the old end, which would have left just 5 of them.
  await stored().toBe(`active ${addDays(today, 14)} 6`);

  // The second round brings the package back by the other way: the notice at home is dismissed,
  // and the closed package is found in the history on the client's card.
  await runOut();
  await backToday(page);
  await tap(page, 'expired-packages-seen');
  await page.getByTestId('expired-packages').waitFor({ state: 'detached' });
  await openCard(page, ANNA);
  await tap(page, 'contract-history-toggle');
  await tap(page, 'contract-prolong');
  await app.screenshot(page, 'ends-card');
  await tap(page, 'contract-extend-7');
  await stored().toBe(`active ${addDays(today, 7)} 6`);
  await app.screenshot(page, 'ends-card-after');
});

test('a package that waits for an unclosed session pays for none after its end, in the calendar and in the workout', async () => {
  const anna = aClient({ id: createId('c') });
  const contract = aContract({
    id: createId('ac'),
    clientId: anna.id,
    activatedAt: `${addDays(today, -40)}T09:00:00Z`,
    expiryDate: addDays(today, -20),
    sessionsLeft: 6,
  });
  // All three sessions are tied to the package. The one of 30 days ago lies within its term and is
  // still open, so the package waits for it; the two of today come after the end and its 3 days of
  // grace.
  const planned = (date: string, time: string) =>
    aSession({ id: createId('se'), clientId: anna.id, contractId: contract.id, date, time });
  const sessions = [planned(addDays(today, -30), '10:00'), planned(today, '10:00'), planned(today, '12:00')];
  const regulation = { ...defaultRegulation(), enabledClauses: ['package_expiry_grace'], packageExpiryGraceDays: 3 };
  const coach = await coachWith(app, { clients: [anna], activeContracts: [contract], sessions, regulation });
  // One line for each session, such as '10:00 done f', where the last letter tells whether it is
  // still tied to a package.
  const held = stored(app, coach, 'sessions', `concat_ws(' ', time, status, contract_id is not null)`);
  const page = await openAsCoach(app, { user: coach, context: { timezoneId: 'Europe/Berlin' } });

  await goTo(page, 'Календарь');
  await block(page, `${ANNA}, 10:00`).click();
  await button(page, 'Редактировать').click();
  await expectText(page, 'contract-debt-hint').toBe('Занятие после срока блока «10 занятий» — с него оно не спишется.');
  // A count is read once and doesn't wait, so it comes after the hint, when the form is known to
  // be drawn.
  expect(await page.getByText('спишется 1 тренировка').count()).toBe(0);
  await app.screenshot(page, 'ends-planned');
  await page.getByTestId('session-status').selectOption('done');
  await expectText(page, 'contract-no-package-hint').toContain('долг виден в карточке клиента');
  await button(page, 'Сохранить').click();
  // Marking the session as done has cut its tie to the package, so it shows up as unpaid and takes
  // none of the 6.
  await expect.poll(held).toContain('10:00 done f');

  // The same rule by the other way, through a workout that is started and finished.
  await block(page, `${ANNA}, 12:00`).click();
  await tap(page, 'cal2-start-session-btn');
  await tap(page, 'psb-skip-btn');
  await tap(page, 'wt-start-btn');
  await app.screenshot(page, 'ends-workout');
  await finishEarly(page);
  // Both sessions of today are done and untied, while the old one is still planned and tied. The
  // package therefore stays active with all 6 sessions.
  await expect.poll(held).toEqual(['10:00 done f', '10:00 planned t', '12:00 done f']);
  expect(await stored(app, coach, 'active_contracts', `concat_ws(' ', status, sessions_left)`)()).toEqual(['active 6']);

  await backToday(page);
  await openCard(page, ANNA);
  await expectText(page, 'unpaid-without-package').toMatch(
    /^2 тренировки без оплаты: .* Срок пакета к тому времени вышел/,
  );
  await page.getByTestId('unpaid-without-package').scrollIntoViewIfNeeded();
  await app.screenshot(page, 'ends-uncovered');
});

test('a pause beyond the rules says so', async () => {
  const anna = aClient({ id: createId('c') });
  const contract = aContract({ id: createId('ac'), clientId: anna.id });
  const regulation = {
    ...defaultRegulation(),
    enabledClauses: ['client_pause'],
    clientPauseMaxDays: 14,
    clientPauseMaxTimesPerPackage: 1,
  };
  const coach = await coachWith(app, { clients: [anna], activeContracts: [contract], regulation });
  const page = await openAsCoach(app, { user: coach });
  await openCard(page, ANNA);
  // The rules warn but don't forbid: after the word about 14 days the coach can still confirm the
  // pause.
  await chooseInCockpit(page, 'pause');
  await page.getByText('По правилам пауза — не дольше 14 дней').waitFor();
  await app.screenshot(page, 'ends-pause');
  await confirm(page);
  // The package must run again before it can be paused a second time, which is one more than the
  // single pause that the rules allow.
  await chooseInCockpit(page, 'resume');
  await confirm(page);
  await chooseInCockpit(page, 'pause');
  await page.getByText('Это будет 2-я пауза, а по правилам за пакет — не больше 1 паузы.').waitFor();
  await app.screenshot(page, 'ends-pause-again');
});

test('whoever is to get money back by the rules is not deleted, nor his package ended, without a word of it', async () => {
  const anna = aClient({ id: createId('c') });
  const contract = aContract({ id: createId('ac'), clientId: anna.id, sessionsLeft: 7 });
  const held = [1, 2, 3].map((days) =>
    aSession({
      id: createId('se'),
      clientId: anna.id,
      contractId: contract.id,
      date: addDays(today, -days),
      status: 'done',
    }),
  );
  const coach = await coachWith(app, {
    clients: [anna],
    activeContracts: [contract],
    sessions: held,
    contractEvents: held.map(({ id: sessionId }) =>
      anEvent({ id: createId('ce'), contractId: contract.id, sessionId }),
    ),
    payments: [aPayment({ id: createId('pay'), clientId: anna.id, contractId: contract.id })],
    regulation: { ...defaultRegulation(), enabledClauses: ['refund_on_termination_client'] },
  });
  const page = await openAsCoach(app, { user: coach });
  // A locator looks afresh each time it is used, so this one serves both questions and the check
  // that the sentence has gone. Ten sessions for 20 000 with three held at 2 000 leave 14 000.
  const promise = page.getByText('По вашим правилам клиенту положен возврат 14 000 ₽.');
  await openCard(page, ANNA);
  // Cancelling would also free the three held sessions from the package, so this question speaks
  // of them. It is closed unanswered, since the package is needed below.
  await chooseInCockpit(page, 'cancel');
  await page.getByText('Проведённые занятия станут неоплаченными: 3.').waitFor();
  await closeQuestion(page);
  await chooseInCockpit(page, 'complete');
  await promise.waitFor();
  await closeQuestion(page);

  await tap(page, 'delete-client-btn');
  await promise.waitFor();
  // The way through the refund leads back to the question about deleting. Waiting for that
  // question matters, because the count after it reads the screen once.
  await tap(page, 'delete-client-refund-first');
  await tap(page, 'contract-refund-confirm');
  await page.getByText('Удалить клиента?').waitFor();
  expect(await promise.count()).toBe(0);
  await closeQuestion(page);
  await chooseInCockpit(page, 'complete');
  // Nothing is left to return, so the package can be ended without the warning, and the refund of
  // 14 000 stays in the books.
  await confirm(page);
  await expect.poll(stored(app, coach, 'payments', `concat_ws(' ', kind, amount)`)).toContain('refund 14000');
});

async function closeQuestion(page: Page): Promise<void> {
  // Waits like confirm does, so that a button of the old question isn't pressed for the next one.
  await tap(page, 'confirm-modal-cancel-btn');
  await page.getByTestId('confirm-modal-cancel-btn').waitFor({ state: 'detached' });
}
