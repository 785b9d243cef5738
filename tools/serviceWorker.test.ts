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
