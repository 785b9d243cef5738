import { readCachedAvatar, storeCachedAvatar } from '@/core/auth/avatarCache';
import { downloadAvatar } from './avatarStorage';
import type { StorageAuth } from './storageRequest';

interface Watcher {
  readonly accountId: string;
  readonly show: (picture: Blob | null) => void;
}

const watchers = new Set<Watcher>();
/** By account: how often its photo was replaced on this page. */
const replacements = new Map<string, number>();

/** Shows the device's copy, then the stored picture, then every replacement. Gives the function that stops it. */
export function watchAvatar(auth: StorageAuth, accountId: string, show: Watcher['show']): () => void {
  const watcher = { accountId, show };
  watchers.add(watcher);
  loadAvatar(auth, accountId, (picture) => watchers.has(watcher) && show(picture)).catch(() => {
    // Without a connection the device's copy stays on the screen.
  });
  return () => void watchers.delete(watcher);
}

/** After the picture was stored or removed: for the device's copy, and for every screen that shows it. */
export function replaceAvatar(accountId: string, picture: Blob | null): void {
  replacements.set(accountId, (replacements.get(accountId) ?? 0) + 1);
  void storeCachedAvatar(accountId, picture);
  for (const watcher of watchers) if (watcher.accountId === accountId) watcher.show(picture);
}

async function loadAvatar(auth: StorageAuth, accountId: string, show: Watcher['show']): Promise<void> {
  const version = replacements.get(accountId);
  // A slow download must not bring back the photo that was replaced while it ran.
  const isCurrent = () => replacements.get(accountId) === version;

  const cached = await readCachedAvatar(accountId);
  if (cached && isCurrent()) show(cached);
  const stored = await downloadAvatar(auth.current, accountId);
  if (!isCurrent()) return;
  void storeCachedAvatar(accountId, stored);
  show(stored);
}
