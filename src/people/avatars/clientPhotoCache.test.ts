/*
 * Checks that the photo cache asks its sources as rarely as it can, yet tries again after a
 * failure. Both sources are mocks, so the tests count calls and make one fail.
 */
import { expect, test, vi } from 'vitest';
import { createClientPhotoCache } from './clientPhotoCache';

/**
 * Covers three cases: anna has a photo, boris has an account without one, and any other client,
 * such as vera, has no account. Each test gets a fresh cache and fresh counters.
 */
function aCache() {
  const listUserIds = vi.fn(async () => new Map(Object.entries({ anna: 'with', boris: 'without' })));
  const fetchPhoto = vi.fn(async (userId: string) => (userId === 'with' ? new Blob(['jpeg']) : null));
  return { listUserIds, fetchPhoto, cache: createClientPhotoCache({ listUserIds, fetchPhoto, toUrl: () => 'blob:1' }) };
}

test('however often a list is drawn, the accounts and each photo are asked for once', async () => {
  const { cache, listUserIds, fetchPhoto } = aCache();
  // `load` is passed on its own, so it has to work without its object. Anna appears twice to cover
  // two requests at the same moment.
  const drawList = () => Promise.all(['anna', 'boris', 'vera', 'anna'].map(cache.load));
  await drawList();
  expect(await drawList()).toEqual(['blob:1', null, null, 'blob:1']);
  // Eight loads cost one listing and two photo requests, for anna and boris. So boris's missing
  // photo is remembered too, and vera never leads to a request.
  expect([listUserIds.mock.calls.length, fetchPhoto.mock.calls.length]).toEqual([1, 2]);
});

test.each(['listUserIds', 'fetchPhoto'] as const)('a failure of %s is not remembered', async (source) => {
  const { cache, ...sources } = aCache();
  // Only the first call fails; the next one falls back to the normal mock, so the second load can
  // succeed if the cache asks again.
  sources[source].mockRejectedValueOnce(new TypeError('offline'));
  await expect(cache.load('anna')).rejects.toThrow('offline');
  expect(await cache.load('anna')).toBe('blob:1');
});
