import type { AuthSessionRef } from '@/core/auth/authSession';
import { loadClientUserIds } from '@/persistence/coach/cardCalls';
import { downloadAvatar } from '@/persistence/files/avatarStorage';

interface ClientPhotoCache {
  /** The address of the client's photo; null when he has no account or no photo. A failure is not remembered. */
  load(clientId: string): Promise<string | null>;
  /** What a finished `load` gave. */
  peek(clientId: string): string | null;
}

interface PhotoSources {
  readonly listUserIds: () => Promise<ReadonlyMap<string, string>>;
  readonly fetchPhoto: (userId: string) => Promise<Blob | null>;
  readonly toUrl: (picture: Blob) => string;
}

let kept: { readonly auth: AuthSessionRef; readonly cache: ClientPhotoCache } | null = null;

/** One for the page. It belongs to a sign-in, not to a coach: a later sign-in must not ask with the token of an ended one. */
export function clientPhotoCacheFor(auth: AuthSessionRef): ClientPhotoCache {
  if (kept?.auth !== auth) {
    const cache = createClientPhotoCache({
      listUserIds: () => loadClientUserIds(auth, auth.current.userId),
      fetchPhoto: (userId) => downloadAvatar(auth.current, userId),
      toUrl: (picture) => URL.createObjectURL(picture),
    });
    kept = { auth, cache };
  }
  return kept.cache;
}

export function createClientPhotoCache({ listUserIds, fetchPhoto, toUrl }: PhotoSources): ClientPhotoCache {
  const lookups = new Map<string, Promise<string | null>>();
  const urls = new Map<string, string>();
  let accounts: ReturnType<typeof listUserIds> | null = null;

  async function lookUp(clientId: string): Promise<string | null> {
    accounts ??= listUserIds().catch((error: unknown) => {
      accounts = null;
      throw error;
    });
    const userId = (await accounts).get(clientId);
    const picture = userId && (await fetchPhoto(userId));
    if (picture) urls.set(clientId, toUrl(picture));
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

  function peek(clientId: string): string | null {
    return urls.get(clientId) ?? null;
  }

  return { load, peek };
}
