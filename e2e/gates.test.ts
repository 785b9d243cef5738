/*
 * Tests what stands between opening the application and a coach's home screen: consent, profile,
 * role check, sign-in and the move of old local data, and at the end the page shown after a crash.
 * Most tests prepare an account and the browser's storage, open a page, and compare the screen
 * with the account's row, which coachRow reads from the database. Requests are held, aborted or
 * answered with an error to reach states that a healthy server would not produce.
 */
import { gzipSync } from 'node:zlib';
import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import { aClient, aState } from '@/model/testing/samples';
import type { TestUser } from '../backend/local/testBackend';
import { newCard } from '../backend/tests/support/people';
import { openAsCoach, returningVisit, settledCoach } from './support/coach';
import { setUpJourneys } from './support/journeys';
import { confirmWith, openSettings } from './support/settings';

const app = setUpJourneys();
/**
 * Compared with the sum of all scripts and the document of a first visit, each compressed on its
 * own.
 */
const COACH_SCRIPT_BUDGET_BYTES = 280_000;
const LOCAL_DOCUMENT = 'kestrova:data:v1';

const home = (page: Page) => page.getByTestId('coach-shell').waitFor();
const press = (page: Page, name: string) => page.getByRole('button', { name }).click();

/**
 * Names are sorted, so comparisons don't depend on the order of insertion, and an account without
 * clients gives an empty array, since array() over no rows is not null.
 */
async function coachRow({ id }: TestUser) {
  const [row] = await app.backend.sql(
    `select display_name, birth_day, migration_status as status,
       array(select name from clients where coach_id = $1 order by name) as clients
     from coaches where id = $1`,
    [id],
  );
  return row;
}

/**
 * Every call creates new ids, so the same name in two documents stands for two different clients.
 */
function documentWith(...names: string[]): string {
  return JSON.stringify(aState({ clients: names.map((name) => aClient({ id: createId('c'), name })) }));
}

/**
 * The status must be pending before the page opens, or the move would not be offered. The caller's
 * storage is spread last and can therefore replace the default document as well as add keys.
 */
async function coachWithOldData(storage: Record<string, string> = {}): Promise<[TestUser, Page]> {
  const user = await settledCoach(app.backend);
  await app.backend.sql("update coaches set migration_status = 'pending' where id = $1", [user.id]);
  return [user, await app.open({ user, storage: { [LOCAL_DOCUMENT]: documentWith('Мария Лебедева'), ...storage } })];
}

test('a coach accepts the renewed consent and says who he is, once', async () => {
  const user = await app.backend.signUp('coach', { metadata: { pd_consent: '2026-01-01' } });
  const page = await app.open({ user });
  await page.getByTestId('pd-consent-renew').waitFor();
  // Pressed without the tick first: the form must refuse and say why.
  await page.getByTestId('pd-consent-submit').click();
  await page.getByText('Без согласия на обработку данных продолжить нельзя').waitFor();
  await page.getByTestId('auth-consent').check();
  await page.getByTestId('pd-consent-submit').click();

  // The spaces around the name must not reach the database: display_name is compared exactly.
  await page.getByTestId('coach-about-name-input').fill(' Анна ');
  await page.getByTestId('coach-about-lastname-input').fill('Орлова');
  await page.getByTestId('coach-about-gender').selectOption('female');
  await page.getByTestId('coach-about-birthyear-input').fill('1991');
  // April has 30 days, so 31 is refused and 30 goes through.
  await page.getByTestId('coach-about-birthday-day').selectOption('31');
  await page.getByTestId('coach-about-birthday-month').selectOption('апрель');
  await press(page, 'Продолжить');
  await page.getByText('В этом месяце нет такого дня').waitFor();
  await page.getByTestId('coach-about-birthday-day').selectOption('30');
  await press(page, 'Продолжить');
  await home(page);
  expect(await coachRow(user)).toMatchObject({ display_name: 'Анна Орлова', birth_day: 30, status: 'started_fresh' });

  // A second visit with the same account has to come straight to the home screen, which proves
  // that the answers were stored.
  await home(await app.open({ user }));
});

test('a returning coach waits for no check and meets no gate, with the server in reach or not', async () => {
  app.expectErrors(/net::ERR_/);
  const page = await app.open({ user: await settledCoach(app.backend) });
  await home(page);
  // The script runs at the start of each later load, before the page's own code. The observer
  // catches even a gate that shows for a moment, and reports it as a console error, which does not
  // match the one kind of error expected above.
  await page.addInitScript(() => {
    new MutationObserver(() => {
      if (document.querySelector('.step-page, .failure-page')) console.error('A gate was shown');
    }).observe(document, { childList: true, subtree: true });
  });

  // The handler neither answers nor aborts, so these checks stay open for good and the home screen
  // has to appear without them.
  await page.route(/rest\/v1\/(coaches|client_accounts)|auth\/v1\/user/, () => {});
  await page.reload();
  await home(page);

  let failedChecks = 0;
  // Of several matching routes the one added last wins, so from here requests fail at once instead
  // of hanging.
  await page.route(/\/(rest|auth|storage)\/v1\//, (route) => {
    if (route.request().url().includes('migration_status')) failedChecks += 1;
    return route.abort('internetdisconnected');
  });
  await page.reload();
  // The check is tried three times. The pause after the last failure gives a gate time to appear,
  // and only then is the home screen looked for again.
  await expect.poll(() => failedChecks).toBe(3);
  await page.waitForTimeout(300);
  await home(page);
});

test("a returning coach's first screen is asked for together with the entry, and fits its budget", async () => {
  // The page has not gone anywhere yet, so the listener and the route are in place before its
  // first request.
  const page = await app.blankPage(returningVisit(await settledCoach(app.backend)));
  const scripts: Promise<Buffer>[] = [];
  page.on('response', (response) => {
    if (['script', 'document'].includes(response.request().resourceType())) scripts.push(response.body());
  });
  // Nothing that the entry asks for gets through: only what the page has asked for before the entry could run.
  const asked: Route[] = [];
  await page.route(/\.js$/, (route) => void asked.push(route));
  // The scripts are held back, so waiting for the load event would never end; commit returns as
  // soon as the navigation has an answer.
  await page.goto('/', { waitUntil: 'commit' });
  await page.locator('#root').waitFor({ state: 'attached' });
  await page.waitForTimeout(1000);
  // Only requests caught so far are let go, while the route stays. A script first asked for by the
  // running entry would be held for ever, and the home screen would not come up.
  await Promise.all(asked.map((route) => route.continue()));
  await home(page);

  const compressed = (await Promise.all(scripts)).reduce((sum, body) => sum + gzipSync(body).length, 0);
  expect(compressed).toBeLessThanOrEqual(COACH_SCRIPT_BUDGET_BYTES);
});

test('a check behind the screen takes the screen back when the profile has a gap', async () => {
  const user = await settledCoach(app.backend);
  // The account is otherwise complete, so one missing field is enough to bring the form back. It
  // must come with what is already known, here the surname.
  await app.backend.sql('update coaches set birth_day = null where id = $1', [user.id]);
  const page = await app.open(returningVisit(user));
  expect(await page.getByTestId('coach-about-lastname-input').inputValue()).toBe('Корнев');
});

test('on a new device without a connection nobody is guessed to be a coach', async () => {
  app.expectErrors(/net::ERR_/);
  const page = await app.blankPage({ user: await settledCoach(app.backend) });
  // Without an answer from the server the page may not fall back on a role: it has to say so and
  // offer a retry, which works once the routes are lifted.
  await page.route(/\/(rest|auth)\/v1\//, (route) => route.abort('internetdisconnected'));
  await page.goto('/');
  await page.getByText('Не удалось определить, чей это аккаунт').waitFor();
  await page.unrouteAll();
  await press(page, 'Повторить');
  await home(page);
});

test('on a new device a session that the server keeps refusing ends at the sign-in screen', async () => {
  app.expectErrors(/status of 401/);
  const page = await app.blankPage({ user: await settledCoach(app.backend) });
  // Only data requests are refused. Those to the auth service pass, so a session that can still be
  // renewed must not keep the page trying without end.
  await page.route(/\/rest\/v1\//, (route) => route.fulfill({ status: 401 }));
  await page.goto('/');
  await page.getByTestId('auth-form').waitFor();
});

test('old local data is moved to the cloud, with what was added while working locally', async () => {
  const [coach, page] = await coachWithOldData();
  const download = page.waitForEvent('download');
  await press(page, 'Скачать резервную копию');
  expect((await download).suggestedFilename()).toMatch(/^kestrova-backup-.*\.json$/);
  await press(page, 'Продолжить работать локально');
  await home(page);
  // Working locally sends nothing to the cloud and leaves the question open: the status stays
  // pending.
  expect(await coachRow(coach)).toMatchObject({ status: 'pending', clients: [] });

  // Another page of the same origin shares its localStorage, so the document can be written while
  // the application isn't open to overwrite it.
  await page.goto('/privacy.html');
  const worked = { key: `${LOCAL_DOCUMENT}::v2::${coach.id}`, text: documentWith('Игорь Савин', 'Мария Лебедева') };
  await page.evaluate(({ key, text }) => localStorage.setItem(key, text), worked);
  await page.goto('/');
  await press(page, 'Перенести данные в облако');
  await home(page);
  // Мария is in both documents under different ids. Her single entry shows that the later document
  // was moved alone, not added to the first one.
  expect(await coachRow(coach)).toMatchObject({ status: 'migrated', clients: ['Игорь Савин', 'Мария Лебедева'] });
});

test('a coach starts fresh with his old data in a file, and the settings restore it', async () => {
  const [coach, page] = await coachWithOldData();
  await press(page, 'Начать с пустого аккаунта');
  await app.screenshot(page, 'start-fresh-question');
  const download = page.waitForEvent('download');
  await press(page, 'Экспортировать и продолжить');
  const file = await (await download).path();
  await home(page);
  expect(await coachRow(coach)).toMatchObject({ status: 'started_fresh', clients: [] });
  // Starting fresh empties nothing on the device: the old document stays in its place.
  expect(await page.evaluate((key) => localStorage.getItem(key), LOCAL_DOCUMENT)).toContain('Мария Лебедева');

  await openSettings(page, 'profile-data-toggle');
  // The file comes from the earlier download, so the test covers the whole round: what the export
  // writes, the import must be able to read.
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('settings-import-btn').click();
  await (await chooser).setFiles(file);
  await confirmWith(page, 'Продолжить без экспорта');
  await expect.poll(() => coachRow(coach)).toMatchObject({ clients: ['Мария Лебедева'] });
});

test('a coach who starts fresh after a copy that failed half-way gets an empty account', async () => {
  app.expectErrors(/status of 500/);
  const note = { id: createId('n'), kind: 'task', text: 'Позвонить', done: false, createdAt: new Date().toISOString() };
  const oldData = JSON.stringify({ ...JSON.parse(documentWith('Мария Лебедева')), notes: [note] });
  const [coach, page] = await coachWithOldData({ [LOCAL_DOCUMENT]: oldData });
  // Reading notes still works and only writing them fails. The clients are stored by then, which
  // leaves the half-finished copy that the next check confirms.
  await page.route(/rest\/v1\/notes/, (route) =>
    route.request().method() === 'POST' ? route.fulfill({ status: 500 }) : route.continue(),
  );
  await press(page, 'Перенести данные в облако');
  await page.getByTestId('migration-error').waitFor();
  expect(await coachRow(coach)).toMatchObject({ status: 'pending', clients: ['Мария Лебедева'] });

  await page.unrouteAll();
  await page.reload();
  await press(page, 'Начать с пустого аккаунта');
  await press(page, 'Продолжить без экспорта');
  // Waiting for the welcome block comes first, because count() below would also find no tasks on a
  // page that has not been drawn yet.
  await page.getByTestId('dashboard-welcome').waitFor();
  expect(await coachRow(coach)).toMatchObject({ status: 'started_fresh', clients: [] });
  expect(await page.getByTestId('dashboard-tasks').count()).toBe(0);
  // Compared as a whole string: neither the failed copy nor the fresh start may change a character
  // of the local document.
  expect(await page.evaluate((key) => localStorage.getItem(key), LOCAL_DOCUMENT)).toBe(oldData);
});

test("another person's old data is never offered", async () => {
  // The owner recorded on the device is a random id, so it differs from this coach's. He must get
  // to his home screen without a question, and none of the document's clients may appear in his
  // account.
  const [coach, page] = await coachWithOldData({ 'kestrova:data-owner:v1': crypto.randomUUID() });
  await home(page);
  expect(await coachRow(coach)).toMatchObject({ status: 'started_fresh', clients: [] });
});

test('a move whose mark was lost is not offered again, and newer work stays', async () => {
  app.expectErrors(/status of 500/, /не удалось обновить migration_status/);
  const [coach, page] = await coachWithOldData();
  // Only updates of the coach's row fail, so the data itself is copied and just the mark that it
  // was moved gets lost.
  await page.route(/rest\/v1\/coaches/, (route) =>
    route.request().method() === 'PATCH' ? route.fulfill({ status: 500 }) : route.continue(),
  );
  await press(page, 'Перенести данные в облако');
  await home(page);
  expect(await coachRow(coach)).toMatchObject({ status: 'pending', clients: ['Мария Лебедева'] });

  // This client exists on the server alone. If the next visit copied the local document over the
  // account again, she would be gone, or Мария would be there twice.
  await newCard(coach, { name: 'Ольга Жукова' });
  await page.unrouteAll();
  await page.reload();
  await home(page);
  // Polled, because the mark may be written after the home screen is already shown.
  await expect
    .poll(() => coachRow(coach))
    .toMatchObject({ status: 'migrated', clients: ['Мария Лебедева', 'Ольга Жукова'] });
});

test('a screen that crashes explains itself, is reported, and opens again', async () => {
  app.expectErrors(/сломалась прокрутка/, /забытое обещание/);
  const user = await settledCoach(app.backend);
  const page = await openAsCoach(app, { user });
  const reports = async () =>
    (await app.backend.outbox()).filter(({ user_id }) => user_id === user.id).map(({ payload }) => payload);

  // Every new screen scrolls to its top.
  await page.evaluate(() => {
    // The replacement puts the real function back before it throws, so exactly one screen crashes
    // and the retry can succeed.
    const { scrollTo } = window;
    window.scrollTo = () => {
      window.scrollTo = scrollTo;
      throw new RangeError('сломалась прокрутка');
    };
  });
  await page.getByTestId('coach-tab-clients').click();
  await page.getByText('Изменения продолжают сохраняться').waitFor();
  await press(page, 'Повторить');
  await home(page);
  // The first report must have arrived before the second error is raised, or their order in the
  // outbox would be left to chance.
  await expect.poll(reports).toHaveLength(1);
  // A script tag leaves the rejection to the page itself. From evaluate() the rejected promise
  // would come back to the test, and the page's handler would not see it.
  await page.addScriptTag({ content: "Promise.reject(new Error('забытое обещание'))" });

  await expect
    .poll(reports)
    .toMatchObject([
      { role: 'coach', text: expect.stringContaining('(экран)\nRangeError: сломалась прокрутка\n\nat ') },
      { text: expect.stringContaining('(необработанный отказ)\nError: забытое обещание') },
    ]);
});
