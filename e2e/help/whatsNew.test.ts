/*
 * Drives the what's-new notes and the guided tours they start through a browser, as a coach and as
 * a client. A showcase seed written before the tests supplies the logins and state for those that
 * need full data, while others seed one client or a settled coach to reach screens with nothing to
 * point at. A tour is followed by the step number on its spot element, where -1 is a tip that
 * stands free of any control. Whether news counts as read is judged from the records in
 * localStorage.
 */
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { APP_VERSION } from '@/core/config/buildSettings';
import { todayLocalDate } from '@/core/dates/localDate';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { tourSpots } from '@/help/whatsNew/tour/tourSteps';
import type { NewsRole } from '@/help/whatsNew/whatsNewItem';
import type { AppState } from '@/model/records/appState';
import type { Login } from '../../tools/seed/seedDatabase';
import { seedTestBackend } from '../../tools/seed/seedTestBackend';
import { seedShowcase } from '../../tools/seed/showcase/seedShowcase';
import { SMALL_SIZE } from '../../tools/seed/sizes';
import { followNote, notesWithPlace, spotOn } from '../../tools/shots/followNote';
import { closeDialogs } from '../support/clients';
import { openAsCoach, returningVisit, settledCoach } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { expectAccessible, goBack, reloadWhenClosed, tap } from '../support/screen';
import type { Visit } from '../support/visit';

const app = setUpJourneys();
let logins: readonly Login[];
let state: AppState;

beforeAll(async () => {
  // The day is taken when the suite runs and the time of day is fixed, so the seed is laid out
  // around the current local date but at the same hour on each run.
  const options = { ...SMALL_SIZE, today: todayLocalDate(), time: '12:30' };
  ({ logins, state } = await seedShowcase(app.backend, join(app.backend.dataFolder, 'files'), options));
});

/**
 * The first login with the role is used, and a seed without one fails here with a clear message.
 * In the client's branch the user is spread last, so it wins over a user given in the visit.
 */
async function openSeeded(role: NewsRole, visit: Visit = {}): Promise<Page> {
  const user = logins.find((login) => login.role === role);
  if (!user) throw new Error(`The seed has no ${role}`);
  return app.open(role === 'coach' ? returningVisit(user, visit) : { ...visit, user });
}

const tourAt = (page: Page, step: number) => page.locator(`[data-testid="whats-new-spot"][data-step="${step}"]`);
/**
 * This also resolves at once when there is no spot at all, so wait for a step to appear before
 * calling it.
 */
const tourEnded = (page: Page) => page.getByTestId('whats-new-spot').waitFor({ state: 'detached' });
/**
 * Returns the stored texts of every key that contains the name, without the keys. An empty list
 * therefore means nothing was recorded, and equality with SEEN means exactly one record.
 */
const seenRecords = (page: Page) =>
  page.evaluate(() => Object.entries(localStorage).flatMap(([key, text]) => (key.includes('whats-new') ? [text] : [])));
const SEEN = [JSON.stringify({ seenVersion: APP_VERSION })];

test.each([
  ['coach', 'coach-tab-dashboard'],
  ['client', 'client-tab-today'],
] as const)('every note of a %s leads to controls that its screens have, step by step', async (role, home) => {
  const page = await openSeeded(role);
  for (const { item } of notesWithPlace(role)) {
    await followNote(page, item.title);
    const spots = tourSpots(item);
    for (const [step, spot] of spots.entries()) {
      // A bare timeout would name only the selector, so the error adds which note and which spot
      // failed and keeps the timeout as its cause.
      await tourAt(page, step)
        .waitFor()
        .catch((cause: unknown) => Promise.reject(new Error(`«${item.title}» did not stop at ${spot}`, { cause })));
      // Clicking the control moves the tour on, and the last one is left alone because its step
      // ends with OK. With two spots, step 0 is clicked and step 1 is confirmed.
      if (step < spots.length - 1) await spotOn(page, spot).click();
    }
    await tap(page, 'whats-new-spot-ok');
    await tourEnded(page);
    // Every note must start from the home tab with nothing open, or the leftovers of one tour
    // would get in the way of the next.
    await closeDialogs(page);
    await tap(page, home);
  }
});

test('a new version is told once, and stays in the history', async () => {
  const page = await openAsCoach(app, { unreadNews: true });
  const sheet = page.getByRole('dialog', { name: `Что нового в версии ${APP_VERSION}` });
  await sheet.getByTestId('whats-new-reel-ring').first().waitFor();
  await tap(sheet, 'whats-new-how');
  await sheet.getByTestId('whats-new-how-frame').getByText('Шаг 2 из 3').waitFor();
  // Looking at the how-to frames does not mark the version as read; the record appears with OK.
  expect(await seenRecords(page)).toEqual([]);
  await tap(sheet, 'whats-new-ok');
  expect(await seenRecords(page)).toEqual(SEEN);

  await reloadWhenClosed(page);
  await tap(page, 'whats-new-btn');
  await page.getByRole('dialog', { name: 'История обновлений' }).getByText('версия 14.0').waitFor();
  // The history is the one dialog open, so the sheet for the new version has not come back after
  // the reload.
  expect(await page.getByRole('dialog').count()).toBe(1);

  // Without clients there is nothing to point at: the tip stands free and says where to look.
  await page.getByRole('button', { name: 'Замеры с фотографиями' }).click();
  await tourAt(page, -1).getByText('Первый замер добавляется').waitFor();
  await tap(page, 'whats-new-spot-more');
  await page.getByRole('button', { name: 'Главная под себя' }).click();
  await tourAt(page, 0).waitFor();
  await expectAccessible(page);

  // As when a block above arrives late.
  await page.getByTestId('dash-block-coach').evaluate((block) => {
    block.style.minHeight = '3000px';
  });
  const ring = page.getByTestId('whats-new-spot-ring');
  // The ring must end up less than 844 px from the top although a block of at least 3000 px now
  // pushes the content down. While the ring has no box the value is undefined, which fails the
  // comparison and is polled again.
  await expect.poll(async () => (await ring.boundingBox())?.y).toBeLessThan(844);
  await tap(page, 'dashboard-layout-btn');
  await tourEnded(page);
  await page.getByRole('dialog').filter({ hasText: 'Сегодня' }).waitFor();
});

test('a tour does not miss its control before the screen is there', async () => {
  const page = await app.blankPage(returningVisit(await settledCoach(app.backend)));
  let release = () => {};
  // The promise runs its callback at once, so release already holds the real resolver before the
  // route can need it.
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  // Holds back the screen's script until release is called. The route has to be in place before
  // the page loads.
  await page.route('**/assets/FinanceScreen-*', (route) => released.then(() => route.continue()));
  await page.goto('/');
  await followNote(page, 'Статистика и цель месяца');
  // Both tips have step -1, so only their texts tell the waiting tour from the one that has found
  // its screen empty.
  await tourAt(page, -1).getByText('Доход, загрузка и клиенты за любой период').waitFor();
  release();
  await tourAt(page, -1).getByText('Статистика появится здесь').waitFor();
});

test('a tour goes back with him, and rings nothing that lies under a dialog', async () => {
  const { coach } = await seedTestBackend(app.backend, { clients: 1, sessions: 0 });
  // Without measurements the client's page shows its empty state, and the second step has no
  // control to ring.
  await app.backend.sql('delete from body_measurements where coach_id = $1', [coach.id]);
  const page = await openAsCoach(app, { user: coach });
  await followNote(page, 'Замеры с фотографиями');
  await spotOn(page, 'client-row-*').click();
  await page.getByTestId('measure-empty').waitFor();
  await tourAt(page, -1).waitFor();

  await goBack(page, 3);
  // Going back returns the tour to step 0, and a click in the corner, away from its control, then
  // ends it.
  await tourAt(page, 0).waitFor();
  await page.mouse.click(5, 5);
  await tourEnded(page);
});

test('a followed note counts as read, and the other greetings wait for the end of its tour', async () => {
  // The record is stored under the client's own id and says that nothing is placed yet, which
  // prepares the greeting awaited at the end.
  const bareStreet = { [userScopedKey('kestrova:client-seen-street:v1', state.clients[0]?.id)]: '{"placed":0}' };
  const page = await openSeeded('client', {
    unreadNews: true,
    storage: bareStreet,
    context: { reducedMotion: 'reduce' },
  });
  const reel = page.getByTestId('whats-new-reel');
  await reel.getByText('Шаг 2 из 2').waitFor();
  await expectAccessible(page);
  await tap(reel, 'whats-new-reel-go');
  await tourAt(page, 0).waitFor();
  expect(await seenRecords(page)).toEqual(SEEN);
  // A count does not wait, so it is taken once step 0 is up. The greeting is due but held back
  // until Escape ends the tour.
  expect(await page.getByTestId('street-build-ok').count()).toBe(0);

  await page.keyboard.press('Escape');
  await tourEnded(page);
  await page.getByTestId('street-build-ok').waitFor();
});

test('a client is not sent to friends without a reward, loses only the reel of a missing picture, and leaves a tour by going elsewhere', async () => {
  const { clients } = await seedTestBackend(app.backend, { clients: 1, sessions: 0 });
  // Requests made through a service worker can escape page routes, and the 404 below would then
  // not reach the pictures.
  const page = await app.blankPage({ ...(clients[0] && { user: clients[0] }), context: { serviceWorkers: 'block' } });
  await page.route('**/whats-new/14.5/*', (route) => route.fulfill({ status: 404 }));
  app.expectErrors(/404.*whats-new/);
  await page.goto('/');
  await tap(page, 'whats-new-btn');

  const noteOf = (title: string) => page.getByTestId('whats-new-note').filter({ hasText: title });
  await noteOf('Движения по счёту').getByTestId('whats-new-reel').waitFor();
  await noteOf('Достижения').getByTestId('whats-new-reel').waitFor({ state: 'detached' });
  // The waits above prove that the list is drawn, so these counts are not taken too early. The
  // note with the missing picture stays, and the invitation to friends is absent.
  expect([await noteOf('Достижения').count(), await noteOf('Пригласите друга').count()]).toEqual([1, 0]);

  await tap(noteOf('Правила тренера'), 'whats-new-go');
  await tourAt(page, -1).waitFor();
  await tap(page, 'client-tab-schedule');
  await tourEnded(page);
});
