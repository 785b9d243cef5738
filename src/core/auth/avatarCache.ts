/** Avatar pictures, in memory and in the web view's cache storage where it has one. Nothing here fails. */
import { pageOrigin } from '@/core/config/buildSettings';

const AVATAR_CACHE_NAME = 'kestrova-avatars-v1';

const inMemory = new Map<string, Blob>();

/**
 * Cache storage looks entries up by URL, so the account id is made into one. Encoding keeps an id
 * with a slash or a question mark inside a single path segment.
 */
function avatarCacheUrl(accountId: string): string {
  return `${pageOrigin()}/__avatar/${encodeURIComponent(accountId)}`;
}

export async function readCachedAvatar(accountId: string): Promise<Blob | null> {
  const picture =
    inMemory.get(accountId) ??
    (await withCacheStorage(async () => {
      const cache = await caches.open(AVATAR_CACHE_NAME);
      return (await cache.match(avatarCacheUrl(accountId)))?.blob();
    }));
  // A picture found in cache storage is kept in memory too, so the next read for this account
  // skips the asynchronous lookup.
  if (picture) inMemory.set(accountId, picture);
  return picture ?? null;
}

/** Null removes the picture. */
export async function storeCachedAvatar(accountId: string, picture: Blob | null): Promise<void> {
  // Memory changes before the first await, so a read that starts right after this call already
  // sees the new state.
  if (picture) inMemory.set(accountId, picture);
  else inMemory.delete(accountId);
  await withCacheStorage(async () => {
    const cache = await caches.open(AVATAR_CACHE_NAME);
    const url = avatarCacheUrl(accountId);
    if (picture) await cache.put(url, new Response(picture, { headers: { 'Content-Type': picture.type } }));
    else await cache.delete(url);
  });
}

export async function clearAvatarCache(): Promise<void> {
  inMemory.clear();
  await withCacheStorage(() => caches.delete(AVATAR_CACHE_NAME));
}

async function withCacheStorage<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
  try {
    // The await must stay inside the try: a promise returned bare would carry its rejection past
    // the catch.
    return await work();
  } catch {
    return undefined;
  }
}
