/*
 * Drives a client's profile through its two exports, an Excel workbook and activity files for a
 * watch, and reads the downloads back. openRegular seeds the backend and takes the expected
 * payments and workouts from the seed's own state, not from the screen. The first two tests
 * compare the files with those records. The third covers the cases in which the page must not say
 * that a file is ready.
 */
import { readFile } from 'node:fs/promises';
import type { Download } from 'playwright-core';
import readWorkbook from 'read-excel-file/node';
import { expect, test } from 'vitest';
import { sumOf } from '@/core/arithmetic';
import { readActivity } from '@/export/fit/testing/readActivity';
import { coachWithClient } from '../../backend/tests/support/people';
import { seedTestBackend } from '../../tools/seed/seedTestBackend';
import { openAsClient, textOf } from '../client-app/clientAtHome';
import { setUpJourneys } from '../support/journeys';
import { button, expectAccessible, tap } from '../support/screen';

const app = setUpJourneys();

/**
 * path() resolves when the download has finished, so a file is not read half-written.
 */
const bytesOf = async (download: Download) => readFile(await download.path());

/** The regular of a seeded coach, in his profile, with what the coach's records say of him. */
async function openRegular() {
  const { clients, state } = await seedTestBackend(app.backend);
  const [user] = clients;
  if (!user) throw new Error('The seed has no client with a login');
  const held = state.sessions.filter(({ clientId, status }) => clientId === user.card.id && status === 'done');
  // A session whose sets were all skipped gets an empty list here and is dropped below, so no rows
  // and no activity file are expected for it.
  const setsOf = (id: string) =>
    state.workoutSets.filter((set) => set.sessionId === id && set.completionStatus !== 'skipped');
  return {
    page: await openAsClient(app, user, 'profile'),
    payments: state.payments.filter(({ clientId, kind }) => clientId === user.card.id && kind === 'payment'),
    workouts: held.map(({ id, date }) => ({ date, sets: setsOf(id) })).filter(({ sets }) => sets.length > 0),
  };
}

test('a client picks sections and a period, and another program reads his workbook', async () => {
  const { page, payments, workouts } = await openRegular();
  await tap(page, 'client-export-excel');
  await page.getByTestId('client-data-export-file').getByText('КБ').waitFor();
  await expectAccessible(page);
  await app.screenshot(page, 'export');

  await tap(page, 'client-data-export-period-custom');
  await page.getByTestId('client-data-export-from').fill('');
  expect(await page.getByTestId('client-data-export-apply').isDisabled()).toBe(true);
  // The start has to lie before the client's whole history: the workbook is compared with all his
  // payments and done sessions, and one left out by the period would break the counts.
  await page.getByTestId('client-data-export-from').fill('2020-01-01');
  await app.screenshot(page, 'export-period');
  await tap(page, 'client-data-export-apply');
  // The sheets expected below include none for visits: this tap takes that section out.
  await tap(page, 'client-data-export-section-visits');
  await page.getByTestId('client-data-export-go').scrollIntoViewIfNeeded();
  await app.screenshot(page, 'export-file');
  // The wait is set up before the tap, since an event that fires at once would otherwise be
  // missed.
  const [download] = await Promise.all([page.waitForEvent('download'), tap(page, 'client-data-export-go')]);
  await page.getByText('Файл готов').waitFor();
  await app.screenshot(page, 'export-done');

  // A Map keeps the order of insertion, so the comparison of its keys also checks the order of the
  // sheets.
  const sheets = new Map((await readWorkbook(await bytesOf(download))).map(({ sheet, data }) => [sheet, data]));
  expect([...sheets.keys()]).toEqual(['Обзор', 'Финансы', 'Тренировки', 'Здоровье', 'Прогресс']);
  const finance = sheets.get('Финансы') ?? [];
  const paid = finance.filter((row) => row.includes('Оплата')).map((row) => [row[1], row[2]]);
  expect(paid).toHaveLength(payments.length);
  // arrayContaining ignores the order of rows but would let extra ones pass; the length check
  // before it rules those out.
  expect(paid).toEqual(expect.arrayContaining(payments.map(({ paidAt, amount }) => [new Date(paidAt), amount])));
  expect(finance.find((row) => row.includes('Итого'))?.[2]).toBe(sumOf(payments, ({ amount }) => amount));
  const setRows = sheets.get('Тренировки')?.filter((row) => row[3] === 'С тренером') ?? [];
  const sets = workouts.flatMap((workout) => workout.sets);
  expect(setRows).toHaveLength(sets.length);
  // Adding fractions in another order can change the last digits, hence toBeCloseTo. A set without
  // a weight counts as 0 on both sides, as Number(null) is 0.
  expect(sumOf(setRows, (row) => Number(row[6]))).toBeCloseTo(sumOf(sets, ({ weight }) => weight ?? 0));
});

test("a client's workouts reach his watch as activity files", async () => {
  const { page, workouts } = await openRegular();
  const downloads: Download[] = [];
  page.on('download', (download) => downloads.push(download));
  await tap(page, 'client-export-garmin');
  await page.getByTestId('client-export-garmin-open').waitFor();
  await app.screenshot(page, 'export-rows');

  // sort() without a comparator orders numbers as text, 100 before 20. That does no harm here,
  // because both sides of the comparison go through this function.
  const weights = (sets: readonly { weight?: unknown }[] = []) => sets.map(({ weight }) => weight).sort();
  const expected = workouts.map(({ date, sets }) => [date, weights(sets.filter(({ cardio }) => !cardio))]);
  // Of those that one frame starts, a browser drops all but ten a second.
  expect(expected.length).toBeGreaterThan(10);
  await expect.poll(() => downloads.length).toBeGreaterThanOrEqual(expected.length);
  // The slice takes ten characters, the length of a date written as year-month-day, so a file name
  // must have exactly eleven characters before its date.
  const read = await Promise.all(
    downloads.map(async (download) => [
      download.suggestedFilename().slice(11, 21),
      weights(readActivity(await bytesOf(download)).setMesgs),
    ]),
  );
  expect(read).toEqual(expect.arrayContaining(expected));
});

test('a closed share sheet, an empty period and a client without anything never hear that the file is ready', async () => {
  const { page } = await openRegular();
  await tap(page, 'client-export-excel');
  // With canShare true the page can offer the file to the share sheet. The fake share leaves a
  // mark on the body, then rejects with AbortError, as a browser does when the person closes the
  // sheet.
  await page.evaluate(() => {
    navigator.canShare = () => true;
    navigator.share = async () => {
      document.body.toggleAttribute('data-shared');
      throw new DOMException('Closed', 'AbortError');
    };
  });
  await tap(page, 'client-data-export-go');
  await page.locator('body[data-shared]').waitFor();
  // count() does not wait. Once the button is back, the page has dealt with the rejection, and a
  // count of 0 means something.
  await button(page, 'Скачать Excel').waitFor();
  expect(await page.getByTestId('client-data-export-done').count()).toBe(0);

  await tap(page, 'client-data-export-period-custom');
  await page.getByTestId('client-data-export-from').fill('2001-01-01');
  await page.getByTestId('client-data-export-to').fill('2001-02-01');
  expect(await textOf(page.getByTestId('client-data-export-draft-summary'))).toContain('0 тренировок');

  const [, newcomer] = await coachWithClient(app.backend);
  const empty = await openAsClient(app, newcomer, 'profile', { theme: 'soft-mint' });
  await tap(empty, 'client-export-excel');
  await empty.getByText('Платежей пока нет').waitFor();
  expect(await empty.getByTestId('client-data-export-go').isDisabled()).toBe(true);
  await app.screenshot(empty, 'export-empty');
});
