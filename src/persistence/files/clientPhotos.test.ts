/*
 * Checks with fake sources that the photo cache shares its lookups and forgets the failed ones.
 */
import { expect, test, vi } from 'vitest';
import { createClientPhotoCache } from './clientPhotos';

function aCache() {
  const listUserIds = vi.fn(async () => new Map(Object.entries({ anna: 'with-photo', boris: 'without-photo' })));
  const fetchPhoto = vi.fn(async (userId: string) => (userId === 'with-photo' ? new Blob() : null));
  return { listUserIds, fetchPhoto, cache: createClientPhotoCache({ listUserIds, fetchPhoto, toUrl: () => 'blob:1' }) };
}

test('many avatars ask for the accounts once, and for each photo once', async () => {
  const { cache, listUserIds, fetchPhoto } = aCache();
  // The second "anna" joins the first lookup, and "no-account" has no user id to fetch with, which
  // leaves two fetches. The repeat adds none, because a null result is remembered too.
  const drawAll = () => Promise.all(['anna', 'anna', 'boris', 'no-account'].map(cache.load));
  expect(await drawAll()).toEqual(['blob:1', 'blob:1', null, null]);
  await drawAll();
  expect(listUserIds).toHaveBeenCalledTimes(1);
  expect(fetchPhoto).toHaveBeenCalledTimes(2);
});

test.each(['listUserIds', 'fetchPhoto'] as const)('a failure of %s is not remembered', async (call) => {
  const { cache, ...calls } = aCache();
  // Only the first call fails, so the second load succeeds only if the rejected promise was
  // dropped.
  calls[call].mockRejectedValueOnce(new Error('no connection'));
  await expect(cache.load('anna')).rejects.toThrow('no connection');
  expect(cache.peek('anna')).toBeNull();
  await cache.load('anna');
  expect(cache.peek('anna')).toBe('blob:1');
});
