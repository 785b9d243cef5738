/*
 * Tests what a coach can do with the data as a whole: export it, import it, erase it, delete the
 * account and sign out. Pages are driven through the settings while the database is counted
 * directly, so that a promise on the screen is checked against the rows. A backup is read as a
 * normalised set of records, which lets copies from before and after, or from two devices, be
 * compared for equality. The failing cases matter as much: a broken file, a cancelled question or
 * a lost request must leave the data as it was.
 */
import { readFile } from 'node:fs/promises';
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { isRecord } from '@/core/narrow';
import { createEmptyAppState } from '@/model/document/emptyState';
import { newCard, newContract, newPayment } from '../backend/tests/support/people';
import { add, NOW } from '../backend/tests/support/steps';
import { wholeCoach } from '../backend/tests/sync/wholeCoach';
import { seedTestBackend } from '../tools/seed/seedTestBackend';
import { openAsCoach, settledCoach } from './support/coach';
import { setUpJourneys } from './support/journeys';
import { confirmWith, openProfile, openSettings } from './support/settings';

const app = setUpJourneys();

/**
 * Matches the one request that erases everything, so that a test can hold it back or cut it
 * without touching other traffic.
 */
const RESET = '**/rpc/reset_coach_data';

async function expectServices(page: Page, summary: string): Promise<void> {
  await openProfile(page);
  await page.getByTestId('profile-services-row').getByText(summary).waitFor();
}
/**
 * Valid but empty, with a version that the app takes for a newer one. It names no services or
 * contracts, so an import shows what is replaced and what is kept.
 */
const EMPTY_BACKUP = { schemaVersion: 2, data: { clients: [], exercises: [], programs: [], notes: [], sessions: [] } };

/**
 * The wait has to be set up together with the click, as a download that starts before anyone
 * listens would be missed.
 */
async function download(page: Page, button: Locator): Promise<string> {
  const [file] = await Promise.all([page.waitForEvent('download'), button.click()]);
  expect(file.suggestedFilename()).toMatch(/^kestrova-backup-\d{4}-\d\d-\d\d\.json$/);
  return readFile(await file.path(), 'utf8');
}

/**
 * Waits for the file chooser and clicks in one go, for the same reason as in download, and hands
 * over the text as a file without writing one to disk.
 */
async function pick(page: Page, buttonId: string, text: string): Promise<void> {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), page.getByTestId(buttonId).click()]);
  await chooser.setFiles({ name: 'backup.json', mimeType: 'application/json', buffer: Buffer.from(text) });
}

/** The records of a backup by slice, each slice in one order, and so the conditions of work, which are switches. */
function recordsOf(backup: string): Record<string, unknown> {
  // The reviver sorts the list of clauses wherever it occurs, so two backups with the same ones
  // switched on are equal in any order.
  const file: unknown = JSON.parse(backup, (name, value: unknown) =>
    name === 'enabledClauses' && Array.isArray(value) ? value.toSorted() : value,
  );
  if (!isRecord(file) || !isRecord(file['data'])) throw new Error('This is no backup');
  // A record without an id is ordered by its whole content, so even such slices get a fixed order.
  // Slices that are not lists pass unchanged.
  const idOf = (record: unknown) => JSON.stringify(isRecord(record) ? (record['id'] ?? record) : record);
  const sorted = (slice: unknown) =>
    Array.isArray(slice) ? slice.toSorted((a, b) => idOf(a).localeCompare(idOf(b))) : slice;
  return Object.fromEntries(Object.entries(file['data']).map(([name, slice]) => [name, sorted(slice)]));
}

/**
 * Counts straight in the database, past the app. The table's name is put into the text because a
 * query parameter can stand for values only.
 */
async function rowCount(table: string, coachId: string): Promise<number> {
  return (await app.backend.sql(`select 1 from ${table} where coach_id = $1`, [coachId])).length;
}

test('everything is erased by one request, and a backup brings it back', async () => {
  const { coach, state } = await wholeCoach(app.backend);
  const page = await openAsCoach(app, { user: coach });
  await openSettings(page, 'profile-data-toggle');
  // Adds a set on the server after the page has loaded. The export must contain it, so a file made
  // from what the page knew at the start would fail.
  const [{ id: marked } = {}] = await app.backend.sql(
    `insert into workout_sets (id, coach_id, session_id, exercise_id, set_index, reps, recorded_by)
     select gen_random_uuid(), coach_id, session_id, exercise_id, 50, 7, 'client' from workout_sets
     where coach_id = $1 limit 1 returning id`,
    [coach.id],
  );
  const backup = await download(page, page.getByTestId('settings-export-btn'));
  expect(backup).toContain(String(marked));
  const before = recordsOf(backup);
  // These two live only as long as the page.
  const empty = Object.keys(createEmptyAppState()).filter((slice) => Object.keys(before[slice] ?? {}).length === 0);
  // Shows that the prepared coach fills the other slices, without which comparing the copies would
  // prove little for an empty one. A slice added to the state therefore needs a record in
  // wholeCoach, or this list grows.
  expect(empty.sort()).toEqual(['activeWorkoutSessionId', 'recommendationEvents']);

  // The executor runs at once, so answer is already the real resolve by the time the route is set.
  // Until it is called, the reset stays on its way.
  let answer = () => {};
  const slowServer = new Promise<void>((resolve) => {
    answer = resolve;
  });
  let resets = 0;
  await page.route(RESET, async (route) => {
    resets++;
    await slowServer;
    await route.continue();
  });
  await page.getByTestId('settings-reset-data-btn').click();
  await page.getByText('Фото, чеки и другие файлы в неё не входят').waitFor();
  await app.screenshot(page, 'settings-erase-question');
  // Presses the button twice, then «Отмена», then the button again while the request is held. None
  // of this may send another reset or close the dialog before the answer.
  await page.getByRole('button', { name: 'Стереть всё' }).dblclick();
  await page.getByRole('button', { name: 'Отмена' }).click();
  await page.getByRole('button', { name: 'Стираю…' }).click();
  answer();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await expectServices(page, 'Нет услуг — добавьте прайс');
  expect(await rowCount('clients', coach.id)).toBe(0);

  await openSettings(page, 'profile-data-toggle');
  await pick(page, 'settings-import-btn', backup);
  await confirmWith(page, 'Продолжить без экспорта');
  // The server is asked for its rows after this, so the import must have been saved, not merely
  // shown.
  await page.getByRole('status').filter({ hasText: 'Сохранено' }).waitFor();
  await expectServices(page, '3 услуги');
  expect(await rowCount('payments', coach.id)).toBe(state.payments.length);
  // Counted this late because a second reset would have waited its turn behind the first.
  expect(resets).toBe(1);

  // Another device knows only what the server holds.
  const other = await openAsCoach(app, { user: coach, device: 'desktop' });
  await page.reload();
  await openSettings(page, 'profile-data-toggle');
  const reloaded = recordsOf(await download(page, page.getByTestId('settings-export-btn')));
  const elsewhere = recordsOf(await download(other, other.getByRole('button', { name: 'Экспорт JSON' })));
  // The first page has lost its memory in the reload and the second never saw the import, so
  // equality here means that nothing was lost from file to server and back.
  expect(reloaded).toEqual(before);
  expect(elsewhere).toEqual(before);
});

test('an import replaces nothing from a broken file, after «Отмена» or without the copy asked for, and never a sold package', async () => {
  const coach = await settledCoach(app.backend);
  // A client with an activated and paid contract: the sold package that an import without
  // contracts must not remove.
  const card = await newCard(coach, { name: 'Новая Клиентка' });
  const contract_id = await newContract(coach, card);
  await add(coach, 'contract_events', {
    coach_id: coach.id,
    contract_id,
    type: 'contract_activated',
    created_at: NOW,
  });
  await newPayment(coach, card, 24_000, { contract_id });
  const page = await openAsCoach(app, { user: coach, device: 'desktop' });
  // The last button adds the example service, the one record here that an import can replace, and
  // its card is counted below.
  await openProfile(page, 'profile-services-row', 'services-guide-example');
  const error = page.getByTestId('backup-import-error');
  const exportFirst = page.getByRole('button', { name: 'Экспортировать и продолжить' });

  await pick(page, 'backup-import-btn', '{"data": {"clients": [');
  await error.getByText('Файл повреждён: это не корректный JSON.').waitFor();
  await app.screenshot(page, 'backup-broken');
  await pick(page, 'backup-import-btn', JSON.stringify(EMPTY_BACKUP));
  // Cancelling is a choice and not an error, so no message may be left, including the one about
  // the broken file.
  await confirmWith(page, 'Отмена', 'Файл создан более новой версией');
  expect(await error.count()).toBe(0);

  // The first attempt opens a share sheet that is closed at once. From then on sharing is reported
  // as impossible, so later attempts must find another way to save the copy.
  await page.evaluate(() => {
    navigator.canShare = () => true;
    navigator.share = () => {
      navigator.canShare = () => false;
      return Promise.reject(new DOMException('The sheet was closed', 'AbortError'));
    };
  });
  await pick(page, 'backup-import-btn', JSON.stringify(EMPTY_BACKUP));
  await page.getByText('Пакеты, которых нет в файле, останутся').waitFor();
  await exportFirst.click();
  // Changes the address without loading the page, so the open question survives. With the hash the
  // page looks as if it were inside Telegram, where the file can't be saved.
  const moveTo = (address: string) => page.evaluate((url) => history.replaceState(history.state, '', url), address);
  await moveTo('/#tgWebAppVersion=8.0');
  await exportFirst.click();
  await page.getByText('В Telegram файл не сохранить').waitFor();
  await moveTo('/');
  // Neither the closed sheet nor the refusal gave the coach his copy, so the import must not have
  // begun.
  expect(await page.getByTestId('service-card').count()).toBe(1);

  // Now the copy is really saved, and it holds the service from before the import. Only after that
  // is the service replaced by nothing, on the screen and on the server.
  expect(recordsOf(await download(page, exportFirst))['services']).toHaveLength(1);
  await page.getByTestId('services-guide-example').waitFor();
  await expect.poll(() => rowCount('services', coach.id)).toBe(0);
  // The file has no payments, yet the one for the sold package is still there.
  expect(await rowCount('payments', coach.id)).toBe(1);
});

test('a reset that fails says so and changes nothing', async () => {
  app.expectErrors(/reset_coach_data/);
  const page = await openAsCoach(app);
  // The buttons are pressed in this order: one adds the example service, the rest lead back and on
  // to the data settings. That service is what the failed reset must leave in place.
  await openProfile(
    page,
    'profile-services-row',
    'services-guide-example',
    'settings-tab-back',
    'profile-settings-row',
    'profile-data-toggle',
  );
  await page.route(RESET, (route) => route.abort());
  await page.getByTestId('settings-reset-data-btn').click();
  await page.getByRole('button', { name: 'Стереть всё' }).click();
  await confirmWith(page, 'Отмена', 'Не удалось сбросить данные: нет связи с сервером');
  await expectServices(page, '1 услуга');
});

test('a deleted account leaves nothing on the server or on the device', async () => {
  const { coach, state } = await seedTestBackend(app.backend);
  const page = await openAsCoach(app, { user: coach });
  const otherDevice = await openAsCoach(app, { user: coach });
  await openSettings(page, 'profile-data-toggle', 'settings-delete-account-btn');
  // The second click must not disturb a deletion that has begun.
  await page.getByTestId('confirm-modal-confirm-btn').dblclick();
  await page.getByTestId('auth-form').waitFor();

  expect(await app.backend.sql('select 1 from auth.users where id = $1', [coach.id])).toEqual([]);
  expect(await rowCount('clients', coach.id)).toBe(0);
  const kept = await page.evaluate(() => JSON.stringify(localStorage));
  // Lists the clients whose names are still found in the browser's storage, so a failure tells
  // which ones were left.
  expect(state.clients.filter(({ name }) => kept.includes(name))).toEqual([]);

  // The second device still holds a session for an account that is gone. The server's refusals are
  // expected, and the device has to end at the sign-in form by itself.
  app.expectErrors(/status of 40[03]/);
  await otherDevice.reload();
  await otherDevice.getByTestId('auth-form').waitFor();
});

test('a phone signs out from the settings', async () => {
  const page = await openAsCoach(app);
  await openProfile(page, 'settings-signout-btn');
  await confirmWith(page, 'Выйти');
  await page.getByTestId('auth-form').waitFor();
});
