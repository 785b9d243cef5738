/*
 * Drives the storage service over HTTP against a running backend, as the owner of the files, as
 * another coach and without a user. The tests share one backend and its data folder, so they use
 * separate file names, and the one that counts files on disk compares with its own starting
 * number. Helpers build addresses under the owner's id and read the real status out of a refusal's
 * body.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { startTestBackend, type TestBackend, type TestUser } from '../testBackend';
import type { Answer, Requester } from '../testRequests';

let backend: TestBackend;
let owner: TestUser;
let stranger: TestUser;

beforeAll(async () => {
  backend = await startTestBackend();
  // Both are coaches, so what the stranger is refused cannot be explained by his role.
  [owner, stranger] = await Promise.all([backend.signUp('coach'), backend.signUp('coach')]);
});
// Undoes the clock shift of the expiry test, which would otherwise leak into the tests after it.
afterEach(() => vi.useRealTimers());
afterAll(() => backend.close());

const OBJECT = '/storage/v1/object';
const file = (name: string) => `exercise-photos/${owner.id}/${name}`;
const put = (who: Requester, path: string, content: string, headers = {}) =>
  who.request('POST', `${OBJECT}/${path}`, Buffer.from(content), { 'content-type': 'image/jpeg', ...headers });
const get = (who: Requester, path: string) => who.request('GET', `${OBJECT}/authenticated/${path}`);
/** Every refusal comes with the status 400, and with its own in the body. */
const statusOf = ({ status, fields }: Answer) => (status === 400 ? Number(fields['statusCode']) : status);
/**
 * A row without an id is a sub-folder and gets a trailing slash here, so `sub` the folder and
 * `sub` the file would look different in the expectations.
 */
const list = async (who: Requester, folder: string, offset = 0) => {
  const page = { prefix: `${owner.id}/${folder}/`, limit: 1000, offset };
  const { rows } = await who.request('POST', `${OBJECT}/list/exercise-photos`, page);
  return rows.map(({ name, id }) => (id ? name : `${name}/`));
};

test('a file comes back with its type, and is replaced only when that is asked for', async () => {
  const avatar = `avatars/${owner.id}/avatar.jpg`;
  await put(owner, avatar, 'first');
  // The 409 alone would not show that the first bytes survived, hence the read that follows.
  expect(statusOf(await put(owner, avatar, 'second', { 'x-upsert': 'false' }))).toBe(409);
  expect((await get(owner, avatar)).text).toBe('first');
  await put(owner, avatar, 'third', { 'x-upsert': 'true' });
  const { text, headers } = await get(owner, avatar);
  expect([text, headers.get('content-type')]).toEqual(['third', 'image/jpeg']);
});

test('a listing shows one level; deleting takes the bytes away too', async () => {
  const stored = () => readdirSync(join(backend.dataFolder, 'files')).length;
  const before = stored();
  // `ab/other.jpg` is there for the underscore in `a_`: a pattern match would count it as part of
  // that folder.
  const names = ['a_/z.jpg', 'a_/sub/1.jpg', 'a_/sub/2.jpg', 'a_/b.jpg', 'ab/other.jpg'];
  for (const name of names) await put(owner, file(name), 'x');
  expect(await list(owner, 'a_')).toEqual(['b.jpg', 'sub/', 'z.jpg']);
  // The offset counts files and folders together, in name order: skipping `b.jpg` and `sub/`
  // leaves `z.jpg`.
  expect(await list(owner, 'a_', 2)).toEqual(['z.jpg']);

  const removeOne = async () => statusOf(await owner.request('DELETE', `${OBJECT}/${file('a_/z.jpg')}`));
  expect([await removeOne(), await removeOne()]).toEqual([200, 404]);
  // `z.jpg` is already gone, and the bulk deletion still has to remove the other four.
  await owner.request('DELETE', `${OBJECT}/exercise-photos`, { prefixes: names.map((name) => `${owner.id}/${name}`) });
  expect([await list(owner, 'a_'), stored()]).toEqual([[], before]);
});

test.each([
  ['another coach', () => stranger],
  ['nobody', () => backend.anon],
])('%s can do nothing with a file', async (_, who) => {
  const path = file('private/photo.jpg');
  await put(owner, path, 'mine');
  const attempts = await Promise.all([
    get(who(), path),
    who().request('POST', `${OBJECT}/sign/${path}`, { expiresIn: 600 }),
    who().request('DELETE', `${OBJECT}/${path}`),
    put(who(), path, 'his', { 'x-upsert': 'true' }),
  ]);
  // Reading, signing and deleting find no row and say 404, so they do not reveal that the file
  // exists. The overwrite runs into the row rules and says 403.
  expect(attempts.map(statusOf)).toEqual([404, 404, 404, 403]);
  expect([await list(who(), 'private'), (await get(owner, path)).text]).toEqual([[], 'mine']);
});

test('a signed address opens that one file, without a token, until it expires', async () => {
  await put(owner, file('signed.jpg'), 'signed');
  await put(owner, file('unsigned.jpg'), 'unsigned');
  const { fields } = await owner.request('POST', `${OBJECT}/sign/${file('signed.jpg')}`, { expiresIn: 600 });
  const address = `${backend.url}/storage/v1${fields['signedURL']}`;
  // The name has a letter outside ASCII and a quotation mark, both of which must be
  // percent-encoded in the header.
  const saved = await fetch(`${address}&download=${encodeURIComponent('я".jpg')}`);
  expect(await saved.text()).toBe('signed');
  expect(saved.headers.get('content-disposition')).toBe(`attachment; filename*=UTF-8''%D1%8F%22.jpg`);
  expect((await fetch(address.replace('signed.jpg', 'unsigned.jpg'))).status).toBe(400);
  // The token from a signed address does not work as a login token, even for the very file it was
  // signed for.
  expect(statusOf(await get(backend.withToken(String(address.split('token=')[1])), file('signed.jpg')))).toBe(403);
  // One second past the 600 that were asked for. Without fake timers only `Date` is shifted, so
  // the network calls go on as usual, and the server sees the new time because it runs in this
  // process.
  vi.setSystemTime(Date.now() + 601_000);
  expect((await fetch(address)).status).toBe(400);
});

// The percent-encoded names show that paths are checked after decoding: `%2F`, `%5C` and `%00`
// become a slash, a backslash and a null character.
test.each([
  ['..%2F..%2Fx.jpg', 1, 'image/jpeg', 400],
  ['a//x.jpg', 1, 'image/jpeg', 400],
  ['a%5Cx.jpg', 1, 'image/jpeg', 400],
  ['a%00.jpg', 1, 'image/jpeg', 400],
  ['page.jpg', 1, 'text/html', 415],
  ['big.jpg', 6_000_000, 'image/jpeg', 413],
])('refuses %s of %i bytes as %s', async (name, size, type, status) => {
  expect(statusOf(await put(owner, file(name), 'x'.repeat(size), { 'content-type': type }))).toBe(status);
});
