/**
 * A page opened before a deployment still names the old files of the parts that it loads on demand.
 * When such a part is gone, one reload brings the new page; the stored time keeps reloads from looping.
 */
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';

const STALE_BUILD_RELOAD_WINDOW_MS = 30_000;
const LAST_RELOAD_KEY = 'kestrova:stale-build-reload:v1';
/** The user may cancel leaving the page, and no event tells of that. */
const UNLOAD_GRACE_MS = 10_000;

let reloadPending = false;
let pageUnloading = false;
let backgroundLoads = 0;

export function installStaleBuildReloadGuard(storage: KeyValueStorage): void {
  window.addEventListener('beforeunload', () => {
    pageUnloading = true;
    setTimeout(() => {
      pageUnloading = false;
    }, UNLOAD_GRACE_MS);
  });
  window.addEventListener('vite:preloadError', (event) => {
    if (backgroundLoads === 0) handleStaleBuildError(event, storage, () => location.reload());
  });
}

/** True when it has started a reload. Offline it never does: the page would be lost. */
export function handleStaleBuildError(
  event: Pick<Event, 'preventDefault'>,
  storage: KeyValueStorage,
  reload: () => void,
  now = Date.now(),
  offline = navigator.onLine === false,
  unloading = pageUnloading,
): boolean {
  if (offline || unloading) return false;
  try {
    if (now - Number(storage.getItem(LAST_RELOAD_KEY)) < STALE_BUILD_RELOAD_WINDOW_MS) return false;
    storage.setItem(LAST_RELOAD_KEY, String(now));
  } catch {
    return false;
  }
  event.preventDefault();
  reloadPending = true;
  reload();
  return true;
}

/**
 * Wraps the loader given to `lazy`. A load whose failure the guard took over yields nothing (or fails where the
 * loader picks an export from that nothing): the screen then keeps waiting until the reload replaces the page.
 */
export function lazyWithReloadGuard<Part>(load: () => Promise<Part>): () => Promise<Part> {
  const untilReload = () => new Promise<never>(() => {});
  return () =>
    load().then(
      (part) => (part == null && reloadPending ? untilReload() : part),
      (error: unknown) => (reloadPending ? untilReload() : Promise.reject(error)),
    );
}

/** For a load that nobody waits for. On bad reception it fails too, and must not reload the page under the user's hands. */
export function withoutReloadGuard<Part>(load: () => Promise<Part>): Promise<Part> {
  backgroundLoads += 1;
  return load().finally(() => {
    backgroundLoads -= 1;
  });
}
