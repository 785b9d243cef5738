/*
 * Checks what the page shows before its first screen: the splash, an offer to reload while a file
 * hangs, or an error when the server stays silent. Each test puts its routes and clock on a blank
 * page before `goto`, because they must already hold when the start begins.
 */
import { expect, test } from 'vitest';
import { setUpJourneys } from './support/journeys';

const journeys = setUpJourneys();

test('the splash stays for its three seconds, though the first screen is ready', async () => {
  const page = await journeys.blankPage({ fullSplash: true });
  await page.clock.install({ time: 0 });
  // From here page time moves only through `runFor`, so slow loading can't use up the splash: it
  // must still show after 2.9 s and be gone after 3.6 s.
  await page.clock.pauseAt(1000);
  await page.goto('/');
  await page.getByTestId('auth-form').waitFor();
  await page.clock.runFor(2900);
  expect(await page.locator('#kst-splash:not(.kst-hide)').count()).toBe(1);
  await page.clock.runFor(700);
  expect(await page.locator('#kst-splash').count()).toBe(0);
});

test.each(['js', 'css'])(
  'a %s file that hangs ends in an offer to reload, which leaves when it arrives',
  async (kind) => {
    const page = await journeys.blankPage();
    let release = () => {};
    const released = new Promise<void>((resolve) => {
      release = resolve;
    });
    await page.route(`**/assets/*.${kind}`, (route) => released.then(() => route.continue()));
    await page.addInitScript('window.__kstStuckMs = 300');
    // The held file also delays the page's `load` event, for which `goto` would wait by default.
    await page.goto('/', { waitUntil: 'commit' });

    const offer = page.getByTestId('boot-stuck');
    await offer.getByRole('button', { name: 'Повторить' }).waitFor();
    release();
    await page.getByTestId('auth-form').waitFor();
    expect(await offer.count()).toBe(0);
  },
);

test('the offer never covers a start that waits for the server: that ends in words of its own', async () => {
  const page = await journeys.blankPage({ user: await journeys.backend.signUp('client') });
  // A handler that does nothing leaves the request pending: neither answered nor failed.
  await page.route(/\/(auth|rest)\/v1\//, () => {});
  await page.clock.install();
  const secondCheck = page.waitForRequest(/rest\/v1\/coaches/);
  await page.goto('/');
  await page.locator('[data-boot="loading"]').waitFor();
  await page.clock.runFor(15_000);
  await secondCheck;
  await page.clock.runFor(14_000);
  expect(await page.getByTestId('boot-stuck').count()).toBe(0);
  await page.clock.runFor(1000);
  await page.getByTestId('role-error').waitFor();
});
