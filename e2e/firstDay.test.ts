/*
 * Plays a coach's first day through the interface, from sign-up to a price list, two clients, an
 * invitation and a task, then reloads and looks for all of it again. The helpers below must run in
 * the order of the test: signUp leads to the profile form that fillProfile completes, and
 * defineService starts from the home screen which follows. The database is read just once, to know
 * that the last change has reached the server.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { addClient, closeDialogs, fillNewClient, pressInDialog } from './support/clients';
import { setUpJourneys } from './support/journeys';
import { button, goTo, tap } from './support/screen';
import { openProfile } from './support/settings';

const app = setUpJourneys();
const PASSWORD = 'верная лошадь';
const TASK = 'Спросить Марию про колено';

test.each(['phone', 'desktop'] as const)("%s: a coach's first day is all there after a reload", async (device) => {
  // The device is part of the address, so the two runs sign up separate accounts and storedTasks
  // finds the notes of its own run.
  const email = `first-day-${device}@example.com`;
  const page = await app.open({ device });
  await signUp(page, email);
  await fillProfile(page);
  // The counter of first steps stands at zero, which shows that the profile was accepted and
  // nothing else has been done yet.
  await page.getByTestId('dashboard-welcome-count').getByText('0 из').waitFor();
  await defineService(page);

  await goTo(page, 'Календарь');
  await button(page, 'Добавить тренировку').click();
  // The first client is added from inside the workout form, the second from the list of clients,
  // so both ways are covered.
  await tap(page, 'cal2-add-client');
  await fillNewClient(page, 'Игорь Савин');
  await closeDialogs(page);
  await addClient(page, 'Мария Лебедева');
  await tap(page, 'client-invite-btn');
  await pressInDialog(page, 'Создать код');
  // Kept for the end of the test, where the same invitation must show the same code after the
  // reload instead of a new one.
  const code = await page.getByTestId('invite-code').innerText();
  await closeDialogs(page);

  await goTo(page, 'Сегодня');
  await tap(page, 'notes-quick-btn');
  await page.getByRole('button', { name: 'Добавить запись' }).click();
  await page.getByLabel('Текст').fill(TASK);
  await pressInDialog(page, 'Добавить');
  // The task was the last change: once the server has it, the reload doesn't live on the device's copy.
  await expect.poll(() => storedTasks(email)).toEqual([{ text: TASK }]);

  await page.reload();
  await page.getByRole('heading', { name: 'Анна Орлова' }).waitFor();
  await page.getByTestId('dashboard-tasks').getByText(TASK).waitFor();
  await app.screenshot(page, `first-day-${device}`);

  await openProfile(page, 'profile-services-row');
  await page.getByRole('heading', { name: 'Силовая тренировка' }).waitFor();
  // \s also matches the no-break spaces that number formatting may put into 24 000 ₽, where a
  // plain space in the pattern would fail.
  expect(await page.getByTestId('package-detail').innerText()).toMatch(/^Восемь занятий\s+24\s000\s₽\s+8 зан\./);

  await goTo(page, 'Клиенты');
  // allTextContents() does not wait for rows to appear, hence the poll. Names and order must match
  // exactly, so a client stored twice would fail here.
  await expect
    .poll(() => page.locator('.client-row__name').allTextContents())
    .toEqual(['Игорь Савин', 'Мария Лебедева']);
  await page.getByRole('button', { name: 'Мария Лебедева' }).click();
  await tap(page, 'client-invite-btn');
  expect(await page.getByTestId('invite-code').innerText()).toBe(code);
});

/**
 * Expects the sign-in form, which a page opened without a user shows, and switches it to
 * registration first: the role and the repeated password belong to that mode.
 */
async function signUp(page: Page, email: string): Promise<void> {
  await tap(page, 'auth-toggle-mode');
  await tap(page, 'auth-role-coach');
  await page.getByTestId('auth-email').fill(email);
  await page.getByTestId('auth-password').fill(PASSWORD);
  await page.getByTestId('auth-password-confirm').fill(PASSWORD);
  await page.getByTestId('auth-consent').check();
  await tap(page, 'auth-submit');
}

async function fillProfile(page: Page): Promise<void> {
  await page.getByTestId('coach-about-name-input').fill('Анна');
  await page.getByTestId('coach-about-lastname-input').fill('Орлова');
  await page.getByTestId('coach-about-gender').selectOption('female');
  await page.getByTestId('coach-about-birthyear-input').fill('1991');
  await page.getByTestId('coach-about-birthday-day').selectOption('12');
  await page.getByTestId('coach-about-birthday-month').selectOption('апрель');
  await tap(page, 'coach-about-submit');
}

/** Begins from the home's first steps, as a newcomer would. */
async function defineService(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Услуги и цены' }).click();
  await tap(page, 'service-add-btn');
  await page.getByTestId('new-service-name').fill('Силовая тренировка');
  await tap(page, 'new-service-submit');
  // A package is added to the service just created, so the service has to be saved first. The 8
  // and 24000 typed below are what the test later reads as 8 зан. and 24 000 ₽.
  await tap(page, 'package-add');
  await page.getByTestId('variant-name').fill('Восемь занятий');
  await page.getByTestId('variant-sessions').fill('8');
  await page.getByTestId('variant-price').fill('24000');
  await tap(page, 'variant-submit');
}

/**
 * The account was made through the form, so the test knows its address but not its id, and the
 * query looks the id up.
 */
function storedTasks(email: string) {
  return app.backend.sql('select text from notes where coach_id = (select id from auth.users where email = $1)', [
    email,
  ]);
}
