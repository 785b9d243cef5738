/*
 * Tests the functions of public/sw.js without a browser, by running its source in a new node:vm
 * context for each call. The rules for routes, pruning and cache names get plain values; the
 * caching functions get a phone from phoneWith, whose Map plays the cache and whose fetch plays
 * the server. The worker's own variables start afresh with each call, so only the phone carries
 * anything from one step to the next.
 */
import { readFileSync } from 'node:fs';
import { runInNewContext } from 'node:vm';
import { expect, test } from 'vitest';

const source = readFileSync(new URL('../public/sw.js', import.meta.url), 'utf8');
/**
 * Listeners that the script registers are dropped, so no worker event runs by itself.
 */
const self = { location: { origin: 'https://app.test' }, addEventListener() {} };

/** The worker is a plain script without exports: its functions are called inside a scope of its own. */
function inWorker(expression: string, values: object): unknown {
  // The result is the value of the expression, a promise where the function is asynchronous. A new
  // context has the language's own globals but not the browser's, so whatever else the worker
  // touches must be passed in.
  return runInNewContext(`${source};${expression}`, { self, URL, ...values });
}

test.each([
  ['/', 'navigate', 'GET', 'network-first'],
  ['/assets/index-1a2b.js', 'cors', 'GET', 'cache-first'],
  ['/favicon.svg', 'no-cors', undefined, 'stale-while-revalidate'],
  ['/', 'navigate', 'POST', 'bypass'],
  ['https://backend.test/assets/a.js', 'cors', 'GET', 'bypass'],
  ['blob:https://app.test/1234', 'cors', 'GET', 'bypass'],
  ['/api/feedback', 'cors', 'GET', 'bypass'],
  ['/storage/v1/object/sign/receipts/a.pdf', 'navigate', 'GET', 'bypass'],
  ['/kestrova.apk', 'navigate', 'GET', 'bypass'],
])('%s (%s, %s) goes %s', (address, mode, method, route) => {
  expect(inWorker('routeFor(address, mode, method)', { address, mode, method })).toBe(route);
});

// With 61 files one is too many. The three oldest are named by the page and stay, so the fourth,
// 3.js, goes; when all 61 are named none may go, and 59 are within the limit.
test.each([
  [61, 3, ['/assets/3.js']],
  [61, 61, []],
  [59, 0, []],
])('of %i built files, the oldest %i named by the start page, %j go', (count, named, gone) => {
  const assets = Array.from({ length: count }, (_, i) => `/assets/${i}.js`);
  const html = assets
    .slice(0, named)
    .map((path) => `<script src="${path}"></script>`)
    .join('');
  expect(
    inWorker('assetsToPrune(paths, MAX_ASSETS, assetsReferencedBy(html))', { paths: ['/', ...assets], html }),
  ).toEqual(gone);
});

test("activation deletes the product's other caches and nobody else's", () => {
  const names = ['kestrova-shell-v1', 'kestrova-shell-v2', 'kestrova-avatars-v1', 'other'];
  expect(inWorker('names.filter(shouldDeleteCache)', { names })).toEqual(['kestrova-shell-v1', 'kestrova-avatars-v1']);
});

test('what the worker before this one kept opens until the next build is whole, and hinders no tidying', async () => {
  // Both last.json and the script it lists are here, so the build "last" is whole.
  const phone = phoneWith({
    '/': pageOf('last'),
    '/?from=a-friend': pageOf('forgotten'),
    '/assets/last.js': '',
    '/assets/last.json': '{ "all": [], "ahead": ["/assets/last.js"] }',
  });
  // Fetching the page brings "next", whose script is not kept yet, so it waits under /newest-page
  // while "/" still holds "last".
  await inWorker('adoptKeptBuild().then(() => fetchPage(cache, "/")).then(() => pruneAssets(cache))', phone.browser);
  expect(phone.kept.get('/')).toBe(pageOf('last'));
  expect(phone.kept.get('/newest-page')).toBe(pageOf('next'));
});

test('a build that was never whole, and has left the server, gives way to the next page', async () => {
  // Here last.js is missing, and the site answers 404 for it, so this build can no longer be
  // completed.
  const phone = phoneWith({
    '/': pageOf('last'),
    '/assets/last.json': '{ "all": [], "ahead": ["/assets/last.js"] }',
  });
  // A plain string stands for the network's page, which makes it easy to tell from the kept one.
  expect(await inWorker('keptPage(cache, "/", Promise.resolve("late page"))', phone.browser)).toBe('late page');
  await inWorker('keepBuild([]).then(() => fetchPage(cache, "/"))', phone.browser);
  expect(phone.kept.get('/')).toBe(pageOf('next'));

  await inWorker('keepBuild([])', phone.browser);
  expect([...phone.kept.keys()]).toEqual(expect.arrayContaining(['/newest-page', '/assets/next.js']));
});

// In the first case the script is already in the cache; in the second it is not, but the site can
// still deliver it.
test.each([
  ['no page needs what is missing', pageOf('last'), { '/assets/last.js': '' }],
  ['what is missing still comes', pageOf('next'), {}],
])('where %s, the kept page opens and does not wait for the late one', async (_, kept, files) => {
  const phone = phoneWith({ '/': kept, ...files });
  // The late page never arrives, so a keptPage that waited for it would run into the test's time
  // limit.
  const opening = 'keptPage(cache, "/", new Promise(() => {})).then((page) => page.text())';
  expect(await inWorker(opening, phone.browser)).toBe(kept);
});

test("a page is asked of the server, never of the browser's own cache, and a built file may come from there", async () => {
  const phone = phoneWith({});
  const start = { url: `${self.location.origin}/`, mode: 'navigate' };
  await inWorker('fetchPage(cache, start).then(() => fetchAndStore(cache, "/assets/next.js"))', {
    ...phone.browser,
    start,
  });
  // Each entry is a path and the cache option of its fetch. With "no-cache" the browser must check
  // with the server, while undefined leaves its usual caching in force.
  expect(phone.asked).toEqual([
    ['/', 'no-cache'],
    ['/assets/next.js', undefined],
  ]);
});

function pageOf(build: string): string {
  return `<link href="/favicon.svg"><script src="/assets/${build}.js"></script>/assets/${build}.json`;
}

/** What its cache holds, before a site that has only the build "next". */
function phoneWith(files: Readonly<Record<string, string>>) {
  const kept = new Map(Object.entries(files));
  // Strings and request objects, with or without the origin, come down to one key.
  const addressOf = (request: string | { url: string }) =>
    (typeof request === 'string' ? request : request.url).replace(self.location.origin, '');
  const cache = {
    // Asks has() and not the text itself, because a kept file may be empty. A response's body can
    // be read once, so each match gets a new one.
    match: async (request: string) =>
      kept.has(addressOf(request)) ? new Response(kept.get(addressOf(request))) : undefined,
    put: async (request: string, response: Response) => kept.set(addressOf(request), await response.text()),
    keys: async () => [...kept.keys()].map((path) => ({ url: self.location.origin + path })),
  };
  const site = new Map([
    ['/', pageOf('next')],
    ['/assets/next.js', ''],
    ['/assets/next.json', '{ "all": [], "ahead": ["/assets/next.js"] }'],
  ]);
  const asked: [path: string, caching: string | undefined][] = [];
  // Notes the path before answering, so requests that end in 404 are recorded as well.
  const fetch = async (request: string, options: RequestInit) => {
    const path = addressOf(request);
    asked.push([path, options.cache]);
    return new Response(site.get(path), { status: site.has(path) ? 200 : 404 });
  };
  // Every cache name opens the same cache, and setTimeout never runs its callback, so no time
  // limit can cut a fetch short.
  const browser = { caches: { open: async () => cache }, cache, fetch, AbortController, setTimeout: () => 0 };
  return { kept, asked, browser: { ...browser, clearTimeout() {} } };
}
