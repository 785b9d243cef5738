/*
 * Starts a backend with a small site in a temporary folder and checks what the server does around
 * its services: static files, calls from other origins, restarts and the data folder. All tests
 * share this backend, and the restart happens in the middle, so the last test meets the server
 * that was started again.
 */
import { mkdirSync, mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { openDataFolder } from './dataFolder';
import { startTestBackend, type TestBackend } from './testBackend';

const folder = mkdtempSync(join(tmpdir(), 'kestrova-static-'));
let backend: TestBackend;

beforeAll(async () => {
  mkdirSync(join(folder, 'site/assets'), { recursive: true });
  // `secret.txt` lies beside the site, not in it, so that a path climbing out of the folder would
  // have something to find.
  const files = { 'site/index.html': 'page', 'site/assets/app-1.js': 'script', 'secret.txt': 'secret' };
  for (const [name, content] of Object.entries(files)) writeFileSync(join(folder, name), content);
  backend = await startTestBackend({ site: join(folder, 'site') });
});
afterAll(async () => {
  await backend.close();
  rmSync(folder, { recursive: true });
});

// Addresses without a file of their own get the page, which must be checked again each time. Files
// under `assets` may be kept for a year.
test.each([
  ['/', 'page', 'no-cache'],
  ['/j/0123456789', 'page', 'no-cache'],
  ['/f/0123456789?from=chat', 'page', 'no-cache'],
  ['/assets/app-1.js', 'script', 'public, max-age=31536000, immutable'],
])('serves %s packed, and not again while it is unchanged', async (path, content, caching) => {
  const { text, headers } = await backend.anon.request('GET', path);
  expect([text, headers.get('cache-control'), headers.get('content-encoding')]).toEqual([content, caching, 'gzip']);
  const again = await backend.anon.request('GET', path, undefined, { 'if-none-match': String(headers.get('etag')) });
  expect(again.status).toBe(304);
});

// A missing asset must not fall back to the page, and `%E0` is half a character that cannot be
// decoded.
test.each(['/assets/app-0.js', '/..%2Fsecret.txt', '/%00.js', '/%E0'])('has no %s', async (path) => {
  expect((await backend.anon.request('GET', path)).status).toBe(404);
});

test.each([
  ['/rest/v1/clients', 401],
  ['/auth/v1/user', 403],
  ['/storage/v1/object/avatars', 400],
  ['/api/feedback', 401],
])('another origin may call %s and read a refusal', async (path, status) => {
  // A browser sends no key or token with this question, so it has to be answered before any
  // service checks them.
  const preflight = await fetch(backend.url + path, { method: 'OPTIONS' });
  expect([preflight.status, preflight.headers.get('access-control-allow-headers')]).toEqual([
    204,
    expect.stringContaining('authorization'),
  ]);
  const refusal = await backend.withToken('false').request('GET', path);
  // Without this header on the refusal itself, a browser would hide the status from the page.
  expect([refusal.status, refusal.headers.get('access-control-allow-origin')]).toEqual([status, '*']);
});

test('data and sessions outlive a restart, and a changed schema is applied over the rows', async () => {
  const coach = await backend.signUp('coach');
  await coach.rest('PATCH', `coaches?id=eq.${coach.id}`, { first_name: 'Анна' });
  // The altered hash makes the stored schema look outdated, and the dropped function shows whether
  // the files really ran again.
  await backend.exec(`update embedded.schema set hash = 'older'; drop function auth.role() cascade`);
  await backend.stop();
  await expect(coach.rest('GET', 'coaches')).rejects.toThrow();
  await backend.restart();
  // The token dates from before the restart, so this also proves that the signing keys were kept.
  expect((await coach.rest('GET', 'coaches?select=first_name')).body).toEqual([{ first_name: 'Анна' }]);
  expect(await backend.sql('select auth.role()')).toEqual([{ role: null }]);
});

test('the data folder is opened once, and its keys are read by its owner alone', async () => {
  await expect(openDataFolder(backend.dataFolder)).rejects.toThrow('in use by another process');
  // The mask drops the bits for the file type and leaves the permissions.
  expect(statSync(join(backend.dataFolder, 'keys.json')).mode & 0o777).toBe(0o600);
});
