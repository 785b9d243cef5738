/*
 * Exercises the frame around the screens: navigation and history, scroll positions, screens whose
 * code fails to load, and the notices about saving and lost connections. Most scenarios seed a
 * coach with open tasks, tick one in the page, and ask the database whether the tick arrived.
 * Failures are made by intercepting requests, by taking the browser offline, or by a database
 * constraint that refuses certain tasks. Errors that a scenario provokes are announced through
 * app.expectErrors before they occur. Waits for a request, a response or a toast are set up before
 * the action that causes it, since a quick one could otherwise be missed.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { TestUser } from '../backend/local/testBackend';
import { expectSignedIn } from './support/account';
import { firstSave, openAsCoach, returningVisit, settledCoach } from './support/coach';
import { setUpJourneys } from './support/journeys';
import { watchForToast } from './support/screen';

/**
 * The constraint lets a task beginning with "Запретная" exist but not be done. Seeding it open
 * therefore succeeds, and the refusal comes when the page tries to save the tick.
 */
const app = setUpJourneys({
  extraSql: `alter table notes add constraint refused_on_purpose check (not (done and text like 'Запретная%'))`,
});

const TABLES = '**/rest/v1/**';

/**
 * Writes the tasks directly to the database, so call it before the page is opened. They start as
 * not done, which makes one tick a change to done.
 */
async function coachWithTasks(...tasks: readonly string[]): Promise<TestUser> {
  const coach = await settledCoach(app.backend);
  for (const text of tasks) {
    const values = [randomUUID(), coach.id, text];
    await app.backend.sql(
      `insert into notes (id, coach_id, kind, text, done, created_at) values ($1, $2, 'task', $3, false, now())`,
      values,
    );
  }
  return coach;
}

/**
 * Resolves once the click is made, not once the change is saved; callers wait for a mark or poll
 * doneTasks.
 */
const tick = (page: Page, task: string) => page.getByTestId('task-row').getByText(task).click();
/**
 * Asks the database rather than the page, so it tells what was really saved. The order by text
 * gives lists a fixed order to compare.
 */
const doneTasks = async ({ id }: TestUser) =>
  (await app.backend.sql('select text from notes where coach_id = $1 and done order by text', [id])).map(
    (row) => row['text'],
  );
/** Both layouts are on the page, and one of them is hidden. */
const shown = (page: Page, testId: string) => page.getByTestId(testId).filter({ visible: true });
const navigation = (page: Page) => page.getByRole('navigation', { name: 'Разделы' });
const tab = (page: Page, name: string) => navigation(page).getByRole('button', { name, exact: true });
const saveMark = (page: Page, text: string) => page.getByRole('status').filter({ hasText: text });
const scrollTop = (page: Page) => page.evaluate(() => Math.round(scrollY));

/**
 * Waits for the screen first, because allInnerTexts reads the navigation at once without retrying.
 * The lit list is compared whole: settings light "Профиль", and notes, which have no tab of their
 * own, light nothing.
 */
async function expectScreen(page: Page, title: string, lit: readonly string[]): Promise<void> {
  await page.getByRole('main', { name: title }).waitFor();
  expect(await navigation(page).locator('[aria-current="page"]').allInnerTexts()).toEqual(lit);
}

/**
 * Takes the depth expected before the step back, not after it. The wait matters because the page
 * records its layers in history.state; going back before that is done would leave from the wrong
 * entry. A state without a depth counts as 0.
 */
async function backGesture(page: Page, openLayers: number): Promise<void> {
  await expect.poll(() => page.evaluate('history.state?.layerDepth ?? 0')).toBe(openLayers);
  await page.evaluate('history.back()');
}

test.each(['phone', 'desktop'] as const)(
  '%s: the keyboard leads everywhere, and back leads home first',
  async (device) => {
    const user = await coachWithTasks('Позвонить');
    const page = await openAsCoach(app, { device, user });
    await expectScreen(page, 'Сегодня', ['Сегодня']);

    // Focus is set by script just once; Tab has to reach the neighbouring tab and Enter has to
    // open it, as for someone without a mouse.
    await tab(page, 'Календарь').focus();
    await page.keyboard.press('Tab');
    await page.keyboard.press('Enter');
    await expectScreen(page, 'Клиенты', ['Клиенты']);
    expect(await page.evaluate(() => document.activeElement?.ariaLabel)).toBe('Клиенты');

    await tab(page, 'Профиль').press('Space');
    await page.getByTestId('profile-settings-row').click();
    await page.getByTestId('settings-appearance-row').click();
    await expectScreen(page, 'Настройки', ['Профиль']);
    // The first step closes the look and shows the list of settings again, the second leaves for
    // the profile, and the third goes home. The clients screen visited before the profile is not
    // passed on the way. Both of the first two steps expect a depth of 2.
    await backGesture(page, 2);
    await page.getByTestId('settings-appearance-row').waitFor();
    await backGesture(page, 2);
    await expectScreen(page, 'Профиль', ['Профиль']);
    await backGesture(page, 1);
    await expectScreen(page, 'Сегодня', ['Сегодня']);

    await page.getByTestId('notes-quick-btn').click();
    await expectScreen(page, 'Заметки', []);
    await backGesture(page, 2);
    await expectScreen(page, 'Сегодня', ['Сегодня']);
    // At depth 0 the shell has nothing left to close, so one more step back leaves the app for the
    // blank page that came before it.
    await backGesture(page, 0);
    await page.waitForURL('about:blank');
  },
);

test('a screen opens at its top, and home is found where it was left', async () => {
  const user = await coachWithTasks('Раз', 'Два', 'Три', 'Четыре');
  const page = await openAsCoach(app, { user, context: { viewport: { width: 390, height: 500 } } });
  // Of home's blocks the last to come: before it the page is too short to scroll so far.
  await page.getByTestId('dashboard-welcome').waitFor();
  await page.evaluate('scrollTo(0, 150)');
  await tab(page, 'Профиль').click();
  await page.getByTestId('profile-page').waitFor();
  expect(await scrollTop(page)).toBe(0);
  // The profile is scrolled to a different place than home, so the 150 found at the end can only
  // be home's own position and not what the profile left behind.
  await page.evaluate('scrollTo(0, 300)');
  await backGesture(page, 1);
  await expect.poll(() => scrollTop(page)).toBe(150);
});

test('the bar of a scrolled page says where one is', async () => {
  const page = await openAsCoach(app, { context: { viewport: { width: 390, height: 500 } } });
  // The selector needs data-scrolled, so the heading is read from a bar that has noticed the
  // scrolling, not from one still at rest.
  const barText = () => page.locator('.back-anchor[data-scrolled]').getAttribute('data-heading');
  await tab(page, 'Профиль').click();
  await page.getByTestId('profile-settings-row').click();
  await page.getByTestId('settings-appearance-row').waitFor();
  await page.evaluate('scrollTo(0, 40)');
  await expect.poll(barText).toBe('Настройки');

  await backGesture(page, 2);
  await page.getByText('Рабочие часы').click();
  // The new heading must be there before scrolling, or the scroll would be spent on the screen
  // being left.
  await page.getByRole('heading', { name: 'Рабочие часы' }).waitFor();
  await page.evaluate('scrollTo(0, 200)');
  await expect.poll(barText).toBe('Рабочие часы');
});

test('a screen whose code does not come says so, and leaves the rest of the shell alone', async () => {
  app.expectErrors(/ERR_FAILED.*NotesScreen/);
  // The page starts blank so that the route is in place before the first request; otherwise the
  // notes code might already have been fetched.
  const page = await app.blankPage(returningVisit(await coachWithTasks('Позвонить')));
  await page.route('**/assets/NotesScreen-*', (route) => route.abort());
  // What is loaded ahead comes one by one, and this last: by now every other screen is here.
  await Promise.all([page.waitForRequest('**/assets/ExerciseAnimation-*.js'), page.goto('/')]);

  app.expectErrors(/ERR_INTERNET_DISCONNECTED/);
  await page.context().setOffline(true);
  await page.getByTestId('notes-quick-btn').click();
  await page.getByTestId('screen-load-error').waitFor();
  // The profile opens although the browser is offline, because its code was loaded ahead. One
  // broken screen must not take the navigation with it.
  await tab(page, 'Профиль').click();
  await page.getByTestId('profile-page').waitFor();

  await tab(page, 'Сегодня').click();
  await page.getByTestId('notes-quick-btn').click();
  await page.getByTestId('screen-load-error').waitFor();
  // Both obstacles go before the retry: the aborting route and the offline state. Either one left
  // in place would make the code fail again.
  await page.unrouteAll();
  await page.context().setOffline(false);
  const styles = page.waitForResponse('**/assets/NotesScreen-*.css');
  // A browser that never asks twice for a module loads the page anew, which begins at home.
  await page.getByRole('button', { name: 'Повторить' }).click();
  expect((await styles).status()).toBe(200);
  const notes = page.getByTestId('notes-page');
  // After the retry either the notes or the home screen may be showing. Waiting for whichever is
  // visible and then going by way of home brings both cases to the same path.
  await page.getByTestId('notes-quick-btn').or(notes).filter({ visible: true }).waitFor();
  await tab(page, 'Сегодня').click();
  await page.getByTestId('notes-quick-btn').click();
  await notes.getByTestId('task-row').waitFor();
});

test.each(['phone', 'desktop'] as const)('%s: the plaque follows a save through failure and retry', async (device) => {
  app.expectErrors(/status of 503/, /status of 400/);
  const user = await coachWithTasks('Позвонить', 'Запретная задача');
  const page = await openAsCoach(app, { device, user, theme: device === 'phone' ? 'soft-mint' : 'liquid-glass' });
  // Adding scrollY gives the title's place in the document rather than in the window, so scrolling
  // does not count as a move.
  const headPlace = () =>
    page.getByRole('heading', { level: 1 }).evaluate((head) => head.getBoundingClientRect().top + scrollY);
  await firstSave(page);
  expect(await saveMark(page, 'Сохранено').count(), 'a mark though nothing was changed').toBe(0);
  const placeBefore = await headPlace();

  // The request is held until the page shows that it is saving. A 503 given at once could replace
  // that mark before it was seen.
  await page.route('**/rpc/update_rows', async (route) => {
    await saveMark(page, 'Сохраняю…').waitFor();
    await route.fulfill({ status: 503 });
  });
  await tick(page, 'Позвонить');
  expect(await shown(page, 'save-error-summary').innerText()).toBe('заметки · сбой сервера · HTTP 503');
  // On a phone the failure plaque lies over the top of the page, so the title must move down by
  // exactly its height. On a desktop it takes no room from the page and the expected shift is 0.
  const covered = device === 'phone' ? ((await shown(page, 'save-failure').boundingBox())?.height ?? 0) : 0;
  await expect.poll(headPlace, { message: 'the title, moved from under the plaque' }).toBe(placeBefore + covered);
  await app.screenshot(page, `shell-failure-${device}`);

  await page.unrouteAll();
  // With the route gone the same save reaches the real backend. The title returns to its first
  // place, and the database holds the tick.
  await page.getByRole('button', { name: 'Повторить' }).click();
  await saveMark(page, 'Сохранено').waitFor();
  expect(await headPlace()).toBe(placeBefore);
  expect(await doneTasks(user)).toEqual(['Позвонить']);
  await app.screenshot(page, `shell-saved-${device}`);

  await tick(page, 'Запретная задача');
  expect(await shown(page, 'save-error-record').innerText()).toContain('«Запретная задача»');
  // 23514 is PostgreSQL's code for a violated check constraint, here the one added at the top.
  // Unlike the 503, this refusal comes from the database itself, and the plaque names the record
  // concerned.
  expect(await shown(page, 'save-error-summary').innerText()).toBe('заметки · неверные данные · HTTP 400 · 23514');
  await app.screenshot(page, `shell-refused-${device}`);
  if (device === 'desktop') return;

  // Folded away, the failure must not be forgotten: on another screen a short button still states
  // it and opens the full plaque again.
  await page.getByRole('button', { name: 'Свернуть' }).click();
  await page.getByTestId('dashboard-settings-btn').click();
  await page.getByRole('button', { name: 'Не сохранено · неверные данные' }).click();
  await shown(page, 'save-error-record').waitFor();

  // Held sideways, a phone may have its camera over the left edge.
  await page.setViewportSize({ width: 844, height: 390 });
  // The safe area is imitated by setting the style variable by hand. The record must begin to the
  // right of the 47 pixels.
  await page.evaluate(() => document.documentElement.style.setProperty('--safe-left', '47px'));
  expect((await shown(page, 'save-error-record').boundingBox())?.x).toBeGreaterThan(47);
  await app.screenshot(page, 'shell-refused-sideways');

  // A large one has the sidebar, and is still so narrow that the page must not give the same room away twice.
  await page.setViewportSize({ width: 932, height: 430 });
  await page.evaluate(() => document.documentElement.style.setProperty('--safe-right', '59px'));
  // The page begins at 232 and ends at 232 + 673 = 905, which is 27 pixels short of the window's
  // 932. The left inset of 47 from the step before is still set here.
  expect(await page.locator('.shell-main > .page').boundingBox()).toMatchObject({ x: 232, width: 673 });
});

test('without the server the coach works on the copy, knows its age, and loses nothing', async () => {
  app.expectErrors(/ERR_FAILED/);
  const user = await coachWithTasks('Позвонить');
  const page = await openAsCoach(app, { user });
  await firstSave(page);
  // Only paths with /rest/v1/ are cut off, so the page itself can still reload and has to show its
  // data from the copy on the device. The plaque's time changes from run to run, hence a pattern
  // instead of a fixed text.
  await page.route(TABLES, (route) => route.abort());
  await page.reload();
  expect(await shown(page, 'offline-plaque').innerText()).toMatch(/^Нет сети — данные на \d\d:\d\d$/);
  await app.screenshot(page, 'shell-offline');
  await tick(page, 'Позвонить');

  await page.unrouteAll();
  // Aborted routes do not change the browser's own idea of being online, so it would send no such
  // event by itself. Dispatching it by hand prompts the page to try again and send the tick made
  // meanwhile.
  await page.evaluate('dispatchEvent(new Event("online"))');
  await shown(page, 'offline-plaque').waitFor({ state: 'hidden' });
  await expect.poll(() => doneTasks(user)).toEqual(['Позвонить']);
});

test('edits that a sign-out overtook are there after the next sign-in', async () => {
  app.expectErrors(/ERR_FAILED/);
  const user = await coachWithTasks('Позвонить');
  const page = await openAsCoach(app, { device: 'desktop', user });
  await firstSave(page);
  await page.route(TABLES, (route) => route.abort());
  await tick(page, 'Позвонить');
  await page.getByTestId('sidebar-sign-out').click();
  await page.getByTestId('auth-email').fill(user.email);
  // Proves that the tick had not reached the server when the coach signed out. Without this the
  // final check could pass on an ordinary early save.
  expect(await doneTasks(user)).toEqual([]);

  await page.unrouteAll();
  await page.getByTestId('auth-password').fill(user.password);
  // The watch begins before signing in because a toast may come and go while the following lines
  // wait; its result is collected at the end.
  const toastSeen = await watchForToast(page, /^Восстановлены правки без сети · \d\d:\d\d$/);
  await page.getByTestId('auth-submit').click();
  await expectSignedIn(page);
  await expect.poll(() => doneTasks(user)).toEqual(['Позвонить']);
  await toastSeen();
});

test('behind the screens the shell asks for what clients have sent, and counts what was opened', async () => {
  const user = await settledCoach(app.backend);
  const page = await openAsCoach(app, { user });
  await firstSave(page);
  await tab(page, 'Клиенты').click();

  const asked = page.waitForRequest('**/rpc/read_digests');
  // Stands in for the coach coming back to the page. The tables asked for must include these
  // three, in whatever order and among others.
  await page.evaluate('document.dispatchEvent(new Event("visibilitychange"))');
  expect((await asked).postDataJSON().p_tables).toEqual(
    expect.arrayContaining(['booking_requests', 'payment_claims', 'body_measurements']),
  );

  // The reload makes the page send its counts. They cover what was opened before it: home once at
  // the start and clients once through the tab.
  const counted = page.waitForRequest('**/rpc/usage_bump');
  await page.reload();
  expect((await counted).postDataJSON().p_counts).toMatchObject({ 'screen:dashboard': 1, 'screen:clients': 1 });
});
