/*
 * Follows the application from its address to the first usable screen, under conditions that could
 * spoil the start: a slow font, a crashing screen, an invite link, Telegram's script and a lost
 * network. The tests share one backend but get a device each, so what one leaves in a browser's
 * storage never reaches the next. Routes are set before `goto`, and errors that a test provokes
 * are announced with `expectErrors`, or they would fail it.
 */
import { gzipSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { coachWithClient } from '../backend/tests/support/people';
import { openAsClient, workMornings } from './client-app/clientAtHome';
import { openAsCoach } from './support/coach';
import { setUpJourneys } from './support/journeys';
import { startWorker } from './support/offline';

const app = setUpJourneys();
const SCRIPT_BUDGET_BYTES = 120_000;
const TELEGRAM_SCRIPT = /telegram-web-app\.js/;

test('the sign-in form needs little script, no font and no other host', async () => {
  const page = await app.blankPage();
  const scripts: Promise<Buffer>[] = [];
  const origins = new Set<string>();
  page.on('request', (request) => origins.add(new URL(request.url()).origin));
  page.on('response', (response) => {
    // The document counts too, so script moved into the HTML can't slip past the budget.
    if (['script', 'document'].includes(response.request().resourceType())) scripts.push(response.body());
  });
  // The fonts never arrive. `goto` therefore waits only for the commit, and the click below
  // succeeds only if the form is usable without them.
  await page.route(/\.woff2/, () => {});
  await page.goto('/', { waitUntil: 'commit' });
  await page.getByTestId('auth-email').click();

  // Each body is compressed by itself, as separate responses would be, and the sizes are added up.
  const compressed = (await Promise.all(scripts)).reduce((sum, body) => sum + gzipSync(body).length, 0);
  expect(compressed).toBeLessThanOrEqual(SCRIPT_BUDGET_BYTES);
  expect([...origins]).toEqual([app.backend.url]);
});

test.for(['coach', 'client'] as const)('a %s whose screens fail can sign out', async (role) => {
  // The crash is reported meanwhile, which the server refuses once he has signed out.
  app.expectErrors(/Проба|api\/feedback/);
  const [coach, client] = await coachWithClient(app.backend);
  await workMornings(coach);
  const page = await (role === 'coach' ? openAsCoach(app) : openAsClient(app, client));
  // The patch is made after the first screen has opened, so that only the screen behind the second
  // tab throws while it renders.
  await page.evaluate(() => {
    // The second tab of either role shows a week.
    Date.prototype.getDay = () => {
      throw new Error('Проба');
    };
    document.querySelectorAll<HTMLElement>('.tabbar-item')[1]?.click();
  });
  await page.getByTestId('crash-screen').getByRole('button', { name: 'Выйти' }).click();
  await page.getByTestId('auth-form').waitFor();
  // A reload brings back the real `getDay` and starts from storage alone, which shows that the
  // sign-out was stored and not just displayed.
  await page.reload();
  await page.getByTestId('auth-form').waitFor();
});

test("an invite link leads straight to a client's sign-up, and says who invites", async () => {
  const coach = await app.backend.signUp('coach');
  await app.backend.sql("update coaches set display_name = 'Алексей Корнев' where id = $1", [coach.id]);
  await app.backend.sql("insert into coach_invites (code, coach_id) values ('AB12CD34EF', $1)", [coach.id]);
  // The link has the code in lower case and the table has it in upper case, so the match must not
  // depend on case.
  const page = await app.open({ path: '/j/ab12cd34ef' });
  expect(await page.getByTestId('auth-client-invite').innerText()).toBe('Вас приглашает тренер Алексей Корнев.');

  // This address carries no code: the invitation has to come from what the device remembered.
  await page.goto('/');
  await page.getByTestId('auth-client-invite').waitFor();
  await page.getByText('Регистрация клиента').waitFor();
});

test('inside Telegram the mini-app is prepared and its start parameter is kept', async () => {
  const page = await app.blankPage();
  // `ready` throws on purpose: the three calls after it must still be made, in this order. The
  // start parameter `f-ab12cd34ef` is to end up in storage as `AB12CD34EF`.
  const body = `window.calls = []; window.Telegram = { WebApp: {
    platform: 'ios', initDataUnsafe: { start_param: 'f-ab12cd34ef' }, safeAreaInset: { top: 47 },
    isVersionAtLeast: () => true, ready() { throw new Error('unsupported'); },
    ...Object.fromEntries(['expand', 'requestFullscreen', 'disableVerticalSwipes'].map((name) => [name, () => calls.push(name)])),
  } };`;
  await page.route(TELEGRAM_SCRIPT, (route) => route.fulfill({ contentType: 'text/javascript', body }));
  await page.goto('/#tgWebAppData=1');
  await page.getByText('Регистрация клиента').waitFor();
  expect(await page.evaluate('calls')).toEqual(['expand', 'requestFullscreen', 'disableVerticalSwipes']);
  expect(await page.locator('html.telegram-mini-app').getAttribute('style')).toContain('--tg-safe-area-top: 47px');
  const keptCode = () => page.evaluate(() => localStorage.getItem('kestrova:pending-friend:v1'));
  expect(await keptCode()).toBe('AB12CD34EF');

  // Once used, the code doesn't come back with a reload.
  await page.evaluate(() => localStorage.clear());
  await page.reload();
  await page.getByTestId('auth-form').waitFor();
  expect(await keptCode()).toBe(null);
});

test("the start does not wait for Telegram's script, which may still come later", async () => {
  const page = await app.blankPage();
  await page.route(TELEGRAM_SCRIPT, async (route) => {
    // The script is held until the form is there. If the start waited for it, each would wait for
    // the other until the test timed out.
    await page.getByTestId('auth-form').waitFor();
    await route.fulfill({ contentType: 'text/javascript', body: 'window.Telegram = { WebApp: {} }' });
  });
  await page.goto('/#tgWebAppData=1');
  await page.locator('html.telegram-mini-app').waitFor();
});

test("with the service worker the shell opens without a network, and the backend's answers are never cached", async () => {
  app.expectErrors(/net::ERR_/);
  const page = await app.open();
  await startWorker(page, 'auth-form');
  const coach = await app.backend.signUp('coach');
  const headers = { apikey: app.backend.publishableKey, Authorization: `Bearer ${coach.accessToken}` };
  const readCoaches = () =>
    page.evaluate((init) => fetch('/rest/v1/coaches', init).then((answer) => answer.status), { headers });
  // The worker sees one successful answer first. Without it, the failure after the stop would not
  // prove that nothing had been cached.
  expect(await readCoaches()).toBe(200);

  await app.backend.stop();
  try {
    // This address was not opened before, so the worker must answer it with the shell and not with
    // a stored copy of that very page.
    await page.goto('/never-seen');
    await page.getByTestId('auth-form').waitFor();
    await expect(readCoaches()).rejects.toThrow('Failed to fetch');
  } finally {
    // The other tests of this file use the same backend, so it has to come back even when an
    // expectation fails.
    await app.backend.restart();
  }
});
