import { readFileSync } from 'node:fs';
import { runInNewContext } from 'node:vm';
import { expect, test } from 'vitest';

const source = readFileSync(new URL('../public/sw.js', import.meta.url), 'utf8');
const self = { location: { origin: 'https://app.test' }, addEventListener() {} };

/** The worker is a plain script without exports: its functions are called inside a scope of its own. */
function inWorker(expression: string, values: object): unknown {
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
  const pageOf = (build: string) =>
    `<link href="/favicon.svg"><script src="/assets/${build}.js"></script>/assets/${build}.json`;
  const kept = new Map([
    ['/', pageOf('last')],
    ['/?from=a-friend', pageOf('forgotten')],
    ['/assets/last.js', ''],
    ['/assets/last.json', '{ "all": [], "ahead": ["/assets/last.js"] }'],
  ]);
  const addressOf = (request: string | { url: string }) =>
    (typeof request === 'string' ? request : request.url).replace(self.location.origin, '');
  const cache = {
    match: async (request: string) =>
      kept.has(addressOf(request)) ? new Response(kept.get(addressOf(request))) : undefined,
    put: async (request: string, response: Response) => kept.set(addressOf(request), await response.text()),
    keys: async () => [...kept.keys()].map((path) => ({ url: self.location.origin + path })),
  };
  const site = new Map([
    ['/', pageOf('next')],
    ['/assets/next.json', '{ "all": [], "ahead": ["/assets/next.js"] }'],
  ]);
  const fetch = async (path: string) => new Response(site.get(path), { status: site.has(path) ? 200 : 404 });

  const caches = { open: async () => cache };
  const browser = { caches, cache, fetch, AbortController, setTimeout: () => 0, clearTimeout() {} };
  await inWorker('adoptKeptBuild().then(() => fetchPage(cache, "/")).then(() => pruneAssets(cache))', browser);
  expect(kept.get('/')).toBe(pageOf('last'));
  expect(kept.get('/newest-page')).toBe(pageOf('next'));
});
