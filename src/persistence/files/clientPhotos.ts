/** The photos that clients have set on their own accounts, as their coach sees them. */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { loadClientUserIds } from '@/persistence/coach/cardCalls';
import { downloadAvatar } from './avatarStorage';

export interface ClientPhotoCache {
  load(clientId: string): Promise<string | null>;
  /** What a finished `load` has found. */
  peek(clientId: string): string | null;
}

interface PhotoSources {
  listUserIds(): Promise<ReadonlyMap<string, string>>;
  fetchPhoto(userId: string): Promise<Blob | null>;
  toUrl(picture: Blob): string;
}

let pageCache:
  | { readonly coachId: string; readonly auth: AuthSessionRef; readonly cache: ClientPhotoCache }
  | undefined;

export function clientPhotoCacheFor(coachId: string, auth: AuthSessionRef): ClientPhotoCache {
  // The same coach who has signed in again brings a new session; the old one opens nothing any more.
  if (pageCache?.coachId !== coachId || pageCache.auth !== auth) {
    const cache = createClientPhotoCache({
      listUserIds: () => loadClientUserIds(auth, coachId),
      fetchPhoto: (userId) => downloadAvatar(auth.current, userId),
      toUrl: (picture) => URL.createObjectURL(picture),
    });
    pageCache = { coachId, auth, cache };
  }
  return pageCache.cache;
}

/** Asks for the accounts once and for each photo once. Only a failure is forgotten, so that it is tried again. */
export function createClientPhotoCache({ listUserIds, fetchPhoto, toUrl }: PhotoSources): ClientPhotoCache {
  const lookups = new Map<string, Promise<string | null>>();
  const addresses = new Map<string, string>();
  let accounts: Promise<ReadonlyMap<string, string>> | undefined;

  async function lookUp(clientId: string): Promise<string | null> {
    accounts ??= listUserIds().catch((error: unknown) => {
      accounts = undefined;
      throw error;
    });
    const userId = (await accounts).get(clientId);
    const picture = userId ? await fetchPhoto(userId) : null;
    if (picture) addresses.set(clientId, toUrl(picture));
    return peek(clientId);
  }

  function load(clientId: string): Promise<string | null> {
    const lookup =
      lookups.get(clientId) ??
      lookUp(clientId).catch((error: unknown) => {
        lookups.delete(clientId);
        throw error;
      });
    lookups.set(clientId, lookup);
    return lookup;
  }

  const peek = (clientId: string) => addresses.get(clientId) ?? null;
  return { load, peek };
}
