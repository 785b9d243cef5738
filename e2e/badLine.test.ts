/**
 * A phone in a basement gym: full bars and no data, or somebody else's. Each journey meets every trouble on one device,
 * and the journeys wait side by side.
 */
import { expect, test } from 'vitest';
import { household, joined } from '../backend/tests/sync/everySlice';
import { noteTexts, saveNow, setUpSaving, shown, trySaving, writeNote } from './saving/coachAtWork';
import { expireStoredSession } from './support/account';
import type { Trouble } from './support/line';
import { startWorker } from './support/offline';
import { loadWorkbench } from './support/workbench';

const { app, coachWith, blankDevice, deviceOf, onServer } = setUpSaving();
const TROUBLES: readonly Trouble[] = ['silence', 'half an answer', 'a foreign page'];

test.concurrent('a save that gets no answer of ours has failed, and the next one brings the work', async () => {
  const coach = await coachWith(joined(household()(1)));
  const { page, line } = await deviceOf(coach);
  for (const trouble of TROUBLES) {
    // On a busy machine the save has begun by itself, and its second try goes the way of rows that may be there.
    line.suffer(trouble, /v1\/(notes|rpc\/make_rows)/);
    await writeNote(page, trouble);
    // Of a write, the status is the whole answer.
    expect(await trySaving(page), trouble).toBe(trouble === 'half an answer');
    line.mend();
    await saveNow(page);
  }
  expect(noteTexts(await onServer(coach))).toEqual(TROUBLES.toSorted());
});

test.concurrent('no save needs code that the line still owes, and one that fails leaves the page as it is', async () => {
  app.expectErrors(/MIME type/, /status of 503/);
  const coach = await coachWith(joined(household()(1)));
  const { page, line } = await blankDevice(coach);
  line.suffer('a foreign page', /SaveFailure/);
  await loadWorkbench(page);
  await saveNow(page);
  // Nothing is loaded ahead any more, which would hold back a reload.
  await page.waitForLoadState('networkidle');
  line.suffer('a foreign page', /\.js$/);
  await page.evaluate(() => {
    Object.assign(window, { isFirstPage: true });
    const { actions, store } = workbench;
    for (const { id } of store.getState().sessions) actions.deleteSession(id);
  });
  await saveNow(page);
  expect((await onServer(coach)).sessions).toEqual([]);

  // Once the answer is missing, the note is sent the way of rows that may be there.
  await page.route(/v1\/(notes|rpc\/make_rows)/, (route) => route.fulfill({ status: 503 }));
  await writeNote(page, 'без связи');
  expect(await trySaving(page)).toBe(false);
  line.mend();
  expect(await trySaving(page)).toBe(false);
  // Not every browser asks again for the code that tells why; one that does shows both.
  const notice = page.getByText('Не сохранено').or(page.getByTestId('save-failure'));
  await notice.filter({ visible: true }).first().waitFor();
  expect(await page.evaluate(() => 'isFirstPage' in window)).toBe(true);
});

test.concurrent('a poll whose answer never ends is not the last one', async () => {
  const coach = await coachWith(joined(household()(1)));
  const { page, line } = await deviceOf(coach);
  const poll = page.waitForRequest(/read_digests/, { timeout: 90_000 });
  line.suffer('half an answer', /read_digests|booking_requests/);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await poll;
  line.mend();
  await app.backend.sql(
    `insert into booking_requests (id, coach_id, client_id, kind, requested_date, requested_time, created_at)
     select gen_random_uuid(), coach_id, id, 'book', current_date + 7, '10:00', now() from clients where coach_id = $1`,
    [coach.id],
  );
  const hasNews = () => workbench.store.getState().bookingRequests.length > 0;
  await page.waitForFunction(hasNews, null, { timeout: 90_000 });
});

test.concurrent('a start on an expired token shows what the device has, and goes online when it can', {
  timeout: 400_000,
}, async () => {
  // The screens that are loaded ahead, and the tab's icon, may still be on their way when the line goes bad.
  app.expectErrors(/status of 40[013]/, /ERR_FAILED.*\/(assets\/|favicon)/);
  const { page, line } = await blankDevice(await coachWith(joined(household()(1))));
  await page.goto('/');
  await page.locator('.save-plaque[data-has-saved="true"]').first().waitFor({ state: 'attached' });
  await startWorker(page, 'coach-shell');
  for (const trouble of TROUBLES) {
    await expireStoredSession(page);
    line.suffer(trouble);
    await page.reload({ waitUntil: 'commit' });
    await shown(page, 'offline-plaque').waitFor({ timeout: 60_000 });
    expect(await page.getByTestId('boot-stuck').count(), trouble).toBe(0);
    await line.comeBack(page);
    await shown(page, 'offline-plaque').waitFor({ state: 'detached', timeout: 90_000 });
  }
});

test.concurrent('a sign-in that gets no answer of ours says so and frees the form', async () => {
  const { email, password } = await app.backend.signUp('coach');
  const { page, line } = await blankDevice();
  await page.goto('/');
  await page.getByTestId('auth-email').fill(email);
  await page.getByTestId('auth-password').fill(password);
  const submit = page.getByTestId('auth-submit');
  for (const trouble of TROUBLES) {
    line.suffer(trouble, /auth\/v1/);
    await submit.click();
    await page.getByText('Не удалось войти. Проверьте связь и попробуйте ещё раз.').waitFor();
    line.mend();
  }
  await submit.click();
  await page.getByTestId('auth-form').waitFor({ state: 'detached' });
});
