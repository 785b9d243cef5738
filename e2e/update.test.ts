/** A phone that has the application meets the next builds: until all of one is there, the last one opens whole. */
import { appendFile, cp, mkdtemp, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, inject, onTestFinished, test } from 'vitest';
import { firstSave, returningVisit, settledCoach } from './support/coach';
import { setUpJourneys } from './support/journeys';
import { openLine } from './support/line';
import { keepForOffline } from './support/offline';
import { goTo } from './support/screen';

const app = setUpJourneys();
/** Stands before the name of each file once for each time that the application was built again. */
const MARK = 'next-';

// Each pass builds the application again, lets the update begin with part of its files unanswered,
// and reloads with the backend stopped. The old build must still open then, and the new one once
// everything answers again.
test('an update that breaks off half way leaves the old build to open without a network', {
  timeout: 400_000,
}, async () => {
  app.expectErrors(/net::ERR_/, /Failed to fetch/, /status of 50\d/);
  let { site } = inject('journeys');
  const line = await openLine();
  onTestFinished(line.close);
  const coach = await settledCoach(app.backend);
  const page = await app.blankPage(returningVisit(coach, { context: { proxy: line.proxy, reducedMotion: 'reduce' } }));
  await page.goto('/');
  await firstSave(page);
  await keepForOffline(page);
  // This tab stays on the first build until the end of the test. It is never reloaded, so the last
  // step can ask whether that build still works beside two newer ones.
  const leftOpen = await page.context().newPage();
  await leftOpen.goto('/');
  await leftOpen.getByTestId('coach-shell').waitFor();

  const ways = {
    async 'the new page comes when the old one has opened'() {
      // The pattern ends at the slash after the port, so it matches the page's own address and no
      // file below it.
      line.suffer('a late answer', /:\d+\/$/);
      await page.reload({ waitUntil: 'commit' });
      await page.getByTestId('coach-shell').waitFor();
      // Runs inside the browser, where the test's constants don't exist, so the mark is handed
      // over as an argument.
      const isHere = async (mark: string) => {
        const [name = ''] = await caches.keys();
        const files = await (await caches.open(name)).matchAll();
        const pages = files.filter(({ headers }) => headers.get('Content-Type')?.startsWith('text/html'));
        return (await Promise.all(pages.map((file) => file.text()))).some((text) => text.includes(mark));
      };
      await expect.poll(() => page.evaluate(isHere, MARK)).toBe(true);
    },
    async 'the browser finds a new worker while the old page is open'() {
      // One more line changes the worker's bytes, which is what makes a browser install it as new.
      // By now `site` is the copy made for this pass, so the folder that it was copied from stays
      // as it was.
      await appendFile(join(site, 'sw.js'), '// As after a change.\n');
      await page.evaluate(async () => {
        // The listener stands before the update is asked for, or a quick change of worker could
        // pass unheard.
        const taken = new Promise((resolve) => navigator.serviceWorker.addEventListener('controllerchange', resolve));
        await (await navigator.serviceWorker.ready).update();
        await taken;
      });
    },
  };
  // The outer `entries()` numbers the ways from 0, and that number is also the build on the screen
  // when the pass begins.
  for (const [build, [way, update]] of Object.entries(ways).entries()) {
    site = await buildAgain(site);
    await app.backend.restart({ site });
    // Else the browser's own cache could stand in for the worker's.
    await (await page.context().newCDPSession(page)).send('Network.clearBrowserCache');
    const newName = MARK.repeat(build + 1);
    // Only some of the new files hang: in the first pass `/assets/next-` followed by a capital
    // from A to M. Old names don't match, as they lack the added mark.
    line.suffer('silence', new RegExp(`/assets/${newName}[A-M]`));
    await update();
    expect(await shownBuild(page), way).toBe(build);

    await app.backend.stop();
    await page.reload({ waitUntil: 'commit' });
    expect(await shownBuild(page), way).toBe(build);
    await goTo(page, 'Календарь');
    await page.getByRole('heading', { name: 'Календарь' }).first().waitFor({ state: 'attached' });

    await app.backend.restart({ site });
    line.mend();
    await page.reload({ waitUntil: 'commit' });
    expect(await shownBuild(page), way).toBe(build + 1);
    const keptPage = () => page.evaluate(async () => (await caches.match('/'))?.text());
    // The leading slash pins the number of marks: `/next-next-index` doesn't contain
    // `/next-index`.
    await expect.poll(keptPage, { timeout: 90_000 }).toContain(`/${newName}index`);
  }

  // The first build is still open in a window, and the second nowhere.
  await page.reload({ waitUntil: 'commit' });
  // Counts names with exactly one mark: `assets/next-a.js` counts, while the lookahead turns away
  // `assets/next-next-a.js`.
  const filesOfSecond = async () => {
    const [name = ''] = await caches.keys();
    return (await (await caches.open(name)).keys()).filter(({ url }) => /assets\/next-(?!next-)/.test(url)).length;
  };
  await expect.poll(() => page.evaluate(filesOfSecond)).toBe(0);
  await app.backend.stop();
  await goTo(leftOpen, 'Финансы');
  await leftOpen.getByRole('heading', { name: 'Финансы' }).first().waitFor({ state: 'attached' });
});

async function shownBuild(page: Page): Promise<number> {
  await page.getByTestId('coach-shell').waitFor();
  const entry = await page.locator('script[type="module"][src]').first().getAttribute('src');
  // The number of marks is the number of the build: `next-next-index.js` splits into three parts,
  // which gives 2. A name without a mark gives 0.
  return (entry ?? '').split(MARK).length - 1;
}

/** The same application under other names, as after a change that reaches every file. */
async function buildAgain(site: string): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'kestrova-next-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  await cp(site, folder, { recursive: true });
  const assets = join(folder, 'assets');
  // Entries without a dot, such as folders, keep their names.
  const names = (await readdir(assets)).filter((name) => name.includes('.'));
  const anyName = new RegExp(names.join('|').replaceAll('.', '\\.'), 'g');
  // The file is rewritten under its old name and renamed only afterwards. `$&` is the name that
  // was found, so a second pass turns `next-a.js` into `next-next-a.js`.
  const renameIn = async (file: string) =>
    writeFile(file, (await readFile(file, 'utf8')).replace(anyName, `${MARK}$&`));
  await renameIn(join(folder, 'index.html'));
  for (const name of names) {
    // Fonts and pictures are renamed only, since reading them as UTF-8 and writing them back would
    // spoil their bytes.
    if (/\.(js|css|json)$/.test(name)) await renameIn(join(assets, name));
    await rename(join(assets, name), join(assets, MARK + name));
  }
  return folder;
}
