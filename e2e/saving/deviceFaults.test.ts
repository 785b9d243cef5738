/** The device fails, not the line: its storage is full, forbidden or damaged, or the page dies. */
import type { Page } from 'playwright-core';
import { beforeEach, describe, expect, test } from 'vitest';
import { MAX_LISTED_EDITS } from '@/persistence/offline/outbox';
import { contentOf, household, joined, withSets } from '../../backend/tests/sync/everySlice';
import { LINE_IS_DOWN } from '../support/line';
import { loadWorkbench } from '../support/workbench';
import { WORKBENCH_PATH } from '../support/workbench/buildWorkbench';
import {
  editInto,
  noteTexts,
  saveNow,
  setUpSaving,
  shown,
  signIn,
  sizedFor,
  startOffline,
  trySaving,
  writeNote,
} from './coachAtWork';
import {
  breakCopy,
  copyForm,
  FORMS,
  fillDatabase,
  fillLocalStorage,
  forbid,
  keepsEdits,
  type Store,
} from './deviceStorage';
import { HOUR_MS, timePassesOnServer } from './serverClock';

const { app, atWork, agreed, blankDevice, coachWith } = setUpSaving();
beforeEach(() => app.expectErrors(LINE_IS_DOWN));

describe.each(FORMS)('with the copy as %s', (form) => {
  // Storage is forbidden before the application first loads, so the coach has to sign in through
  // the form. The large document for "pieces" is on the server beforehand.
  async function signedInWithout(...stores: readonly Store[]) {
    const coach = await coachWith(sizedFor(form, joined(household()(1))));
    const device = await blankDevice(coach);
    await forbid(device.page, ...stores);
    await device.page.goto(WORKBENCH_PATH);
    await signIn(device.page, coach);
    return { coach, ...device };
  }

  test.each([
    ['local storage is full', fillLocalStorage],
    ['the database is full', fillDatabase],
    ['the database is forbidden', (page: Page) => forbid(page, 'indexedDB').then(() => loadWorkbench(page))],
  ])('%s: saving goes on, and an unsaved edit outlives the page', async (_, fault) => {
    // The page and its line stay together in "device", because startOffline needs both.
    const { coach, start, ...device } = await atWork(form);
    const { page, line } = device;
    await fault(page);
    await writeNote(page, 'сохранена');
    // The first note must reach the server in spite of the fault. The second is written with the
    // line down, so it can survive only on the device.
    await saveNow(page);
    line.cut();
    await writeNote(page, 'отложена');
    expect(await trySaving(page)).toBe(false);

    const copy = await startOffline(device);
    expect(noteTexts(copy)).toEqual(['отложена', 'сохранена']);
    // With the original notes put back, the rest of the offline copy must equal the document from
    // before the fault.
    expect(contentOf({ ...copy, notes: start.notes })).toEqual(contentOf(start));
    await line.comeBack(page);
    expect(noteTexts(await agreed(coach, page))).toEqual(['отложена', 'сохранена']);
  });

  test('all storage is forbidden: the open page saves through a lost connection and an expired token', async () => {
    // The expired token makes the server answer 401, an error this test has to allow on top of the
    // lost line.
    app.expectErrors(/status of 401/);
    const { coach, page, line } = await signedInWithout('localStorage', 'indexedDB');
    line.cut();
    await writeNote(page, 'в памяти');
    await shown(page, 'save-failure').waitFor();

    // The clock moves while the line is down, so the page meets the expired token when it
    // reconnects. It must not be reloaded here, as the note lives in its memory alone.
    timePassesOnServer(2 * HOUR_MS);
    await line.comeBack(page);
    expect(noteTexts(await agreed(coach, page))).toEqual(['в памяти']);
  });

  test('local storage is forbidden: an unsaved edit is there after the next sign-in', async () => {
    const { coach, page, line } = await signedInWithout('localStorage');
    line.cut();
    await writeNote(page, 'отложена');
    expect(await trySaving(page)).toBe(false);
    // Leaving the page drops what it held in memory. The note has to come from the storage that is
    // still allowed, once the same coach has signed in.
    await page.goto(WORKBENCH_PATH);
    line.mend();
    await signIn(page, coach);
    expect(noteTexts(await agreed(coach, page))).toEqual(['отложена']);
  });

  test('a broken copy is not shown, costs no edit, and is replaced by the next load', async () => {
    const { coach, start, ...device } = await atWork(form);
    const { page, line } = device;
    line.cut();
    await writeNote(page, 'отложена');
    // Same origin, so the same storage, but the workbench is gone and cannot write a good copy
    // over the broken one.
    await page.goto('/privacy.html');
    await breakCopy(page, start.clients[0]?.phone ?? '');

    await page.goto(WORKBENCH_PATH);
    const retry = page.getByRole('button', { name: 'Повторить' });
    await retry.waitFor();
    // With the line still down there is neither a server nor a readable copy, so the retry button
    // must stand in place of the shell.
    expect(await page.getByTestId('coach-shell').count()).toBe(0);
    line.mend();
    await retry.click();
    await page.getByTestId('coach-shell').waitFor();
    const stored = await agreed(coach, page);
    expect(noteTexts(stored)).toEqual(['отложена']);
    await expect.poll(() => keepsEdits(page)).toBe(false);
    // Started offline once more, the page can show this only from a copy rewritten after the
    // retry.
    expect(contentOf(await startOffline(device))).toEqual(contentOf(stored));
    expect(await copyForm(page)).toBe(form);
  });

  test.each([
    ['closed', 'before its save'],
    ['killed', 'before its save'],
    ['killed', 'while an older save hangs'],
    ['killed', 'on the offline copy'],
  ])('a page that is %s right after an edit, %s, loses nothing', async (end, moment) => {
    const { coach, ...device } = await atWork(form);
    const { page, line } = device;
    if (moment === 'on the offline copy') await startOffline(device);
    const hanging = new Promise<void>((reached) => {
      // The executor reports that the request has arrived, and the promise never settles, so the
      // save of the notes hangs for good. This applies in every case, which keeps the first page
      // from finishing that save.
      line.onCall = ({ name }) => (name === 'POST notes' ? new Promise(() => reached()) : undefined);
    });
    await writeNote(page, 'первая');
    if (moment === 'while an older save hangs') await hanging;
    // Opened before the last edit, so that nothing slow stands between that edit and the end of
    // the page. Sharing the context, it sees the same storage.
    const next = await page.context().newPage();
    await writeNote(page, 'последняя');
    await (end === 'killed' ? kill(page) : page.close());

    expect(noteTexts(await startOffline({ page: next, line }))).toEqual(['первая', 'последняя']);
    // Left in place, the trap would hang the next page's save as well.
    line.onCall = null;
    await line.comeBack(next);
    // The list keeps repeated texts, so a note saved twice would fail here too.
    expect(noteTexts(await agreed(coach, next))).toEqual(['первая', 'последняя']);
  });
});

test('a page killed in the middle of saving a large import goes on with it at the next start', async () => {
  const { coach, page, line, start } = await atWork('snapshot');
  const imported = withSets(start, 2 * MAX_LISTED_EDITS);
  // The first batch of rows passes and sets the trap for the second, which hangs. The page
  // therefore dies with one part of the import stored and the rest still to send.
  const halfWay = new Promise<void>((reached) =>
    line.before('POST rpc/make_rows', async () =>
      line.before('POST rpc/make_rows', () => new Promise(() => reached())),
    ),
  );
  await editInto(page, imported);
  await halfWay;
  await kill(page);

  const next = await loadWorkbench(await page.context().newPage());
  // Nobody asks the new page to save: it must find the unfinished import on the device and
  // complete it by itself.
  expect(contentOf(await agreed(coach, next))).toEqual(contentOf(imported));
});

/** As a phone that is short of memory does it: the page hears nothing. */
async function kill(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page);
  // Listening starts before the command is sent, or the crash could come unnoticed.
  const dead = page.waitForEvent('crash');
  // A dead page gives no answer.
  await Promise.race([dead, browser.send('Page.crash').catch(() => dead)]);
  await page.close();
}
