/*
 * Checks that a session outlives expired tokens, a dead backend, wrong clocks and a second tab,
 * and that it ends when the server or another tab ends it. `deviceWithClock` signs a coach in and
 * records the status of each answered refresh. The tests then move page time or change the stored
 * session, and compare the list of statuses with the refreshes they expect. `expectWorkingSession`
 * goes further than the screen: it sends the stored token to the server.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { expectSignedIn, expireStoredSession, signOut, storedSession } from './support/account';
import { setUpJourneys } from './support/journeys';

const app = setUpJourneys();
const HOUR_MS = 3_600_000;
const REFRESH = /grant_type=refresh_token/;
const NETWORK_FAILURE = /net::ERR_/;

/** A signed-in device whose clock is under the test's control, and the statuses of the refreshes that it makes. */
async function deviceWithClock(offsetMs: number): Promise<{ page: Page; refreshes: number[] }> {
  const page = await app.blankPage({ user: await app.backend.signUp('coach') });
  const refreshes: number[] = [];
  // Listens on the context, not the page, so refreshes made by a second tab of the device are
  // counted too.
  page.context().on('response', (response) => {
    if (REFRESH.test(response.url())) refreshes.push(response.status());
  });
  await page.clock.install({ time: Date.now() + offsetMs });
  return { page, refreshes };
}

async function expectWorkingSession(page: Page): Promise<void> {
  await expectSignedIn(page);
  const user = await app.backend.withToken((await storedSession(page)).accessToken).request('GET', '/auth/v1/user');
  expect(user.status).toBe(200);
}

test('a token that expired while the page was closed is renewed at the start', async () => {
  const { page, refreshes } = await deviceWithClock(0);
  // Storage belongs to an origin, so a page of the site must be open before the session can be
  // aged. The application's start then finds it expired.
  await page.goto('/privacy.html');
  await expireStoredSession(page);
  await page.goto('/');
  await expectWorkingSession(page);
  expect(refreshes).toEqual([200]);
});

test('a backend that dies during the refresh signs nobody out, and is asked again when it is back', async () => {
  app.expectErrors(NETWORK_FAILURE);
  const { page, refreshes } = await deviceWithClock(0);
  await page.goto('/');
  await expectSignedIn(page);
  const before = await storedSession(page);
  let attempts = 0;
  await page.route(REFRESH, async (route) => {
    attempts += 1;
    // Stopping the backend inside the handler makes the request fail on its way, after the page
    // has already decided to refresh.
    await app.backend.stop();
    await route.continue();
  });
  try {
    const failures = expect.poll(() => attempts);
    await page.clock.fastForward(HOUR_MS);
    await failures.toBe(3);
    // Waits for handlers that are still running, so that none of them stops the backend again
    // after the restart.
    await page.unrouteAll({ behavior: 'wait' });
    await expectSignedIn(page);
    // A failed refresh must leave the stored session as it was, for its refresh token is needed
    // for the next attempt.
    expect(await storedSession(page)).toEqual(before);
  } finally {
    await app.backend.restart();
  }
  // One minute and one second of page time, enough to bring on the next attempt.
  await page.clock.fastForward('01:01');
  await expect.poll(async () => (await storedSession(page)).refreshToken).not.toBe(before.refreshToken);
  // The failed attempts got no response and so left no status: the list holds only the one that
  // succeeded.
  expect(refreshes).toEqual([200]);
  await expectWorkingSession(page);
});

test('a tab that wakes up after another has refreshed signs neither of them out', async () => {
  const { page: sleeper, refreshes } = await deviceWithClock(0);
  await sleeper.goto('/');
  await expectSignedIn(sleeper);
  await expireStoredSession(sleeper);
  const other = await sleeper.context().newPage();
  await other.goto('/');
  await expectWorkingSession(other);
  await other.close();
  // The sleeper's refresh token is now spent, as it would be after the other tab's next refresh.
  await app.backend.sql('delete from auth.refresh_tokens where used_at is not null');

  await sleeper.clock.fastForward(HOUR_MS);
  // The first 200 belongs to the other tab, the second to the sleeper. With its old token deleted,
  // the sleeper can succeed only with the one that the other tab stored.
  await expect.poll(() => refreshes).toEqual([200, 200]);
  await expectWorkingSession(sleeper);
});

test('a clock an hour ahead refreshes once a minute, not without end', async () => {
  const { page, refreshes } = await deviceWithClock(HOUR_MS + 1000);
  await page.goto('/');
  await expectWorkingSession(page);
  await page.clock.runFor(30_000);
  // A pause in real time, so that a refresh too many would have its answer before the count is
  // checked.
  await page.waitForTimeout(500);
  expect(refreshes).toEqual([200]);
  // 61 s of page time have now been run, which is past the minute, so exactly one more refresh is
  // due.
  await page.clock.runFor(31_000);
  await expect.poll(() => refreshes).toEqual([200, 200]);
  await expectWorkingSession(page);
});

test('a clock an hour behind refreshes late, and is still let in', async () => {
  const { page, refreshes } = await deviceWithClock(-HOUR_MS);
  await page.goto('/');
  await expectSignedIn(page);
  // Takes the page from an hour behind to an hour ahead of the server.
  await page.clock.fastForward(2 * HOUR_MS);
  await expect.poll(() => refreshes).toEqual([200]);
  await expectWorkingSession(page);
});

test('a session that was ended on the server leads back to the sign-in form', async () => {
  app.expectErrors(/status of 400.*refresh_token/);
  const { page } = await deviceWithClock(0);
  await page.goto('/');
  await expectSignedIn(page);
  // Ends the session on the server only. The page learns of it when its next refresh is refused
  // with status 400, which is why that error is expected.
  await app.backend.sql('delete from auth.sessions where user_id = $1', [(await storedSession(page)).userId]);
  await page.clock.fastForward(HOUR_MS);
  await page.getByTestId('auth-form').waitFor();
  expect(await storedSession(page)).toBeNull();
});

test('a sign-out in one tab ends the others', async () => {
  const { page } = await deviceWithClock(0);
  await page.goto('/');
  await expectSignedIn(page);
  // A tab of the same context shares its storage with the first, which is then left alone and must
  // react without a click or a reload.
  const other = await page.context().newPage();
  await other.goto('/');
  await signOut(other);
  await page.getByTestId('auth-form').waitFor();
});
