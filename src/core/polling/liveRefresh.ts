const LIVE_REFRESH_INTERVAL_MS = 30_000;
const LIVE_REFRESH_RETRY_MS = 5000;

/** Gives true on success; a rejection counts as false. */
export type Refresh = () => Promise<boolean>;

export interface VisibilitySource {
  readonly visibilityState: DocumentVisibilityState;
  addEventListener(type: 'visibilitychange', listener: () => void): void;
  removeEventListener(type: 'visibilitychange', listener: () => void): void;
}

/**
 * The backend pushes nothing, so screens ask again: at a steady pace while the page is visible, and at once when it
 * comes back. Only the first failure in a row is retried sooner. Gives the function that stops the loop.
 */
export function startLiveRefresh(refresh: Refresh, page: VisibilitySource = document): () => void {
  let timer = setTimeout(run, LIVE_REFRESH_INTERVAL_MS);
  let running = false;
  let stopped = false;
  let failures = 0;

  async function run(): Promise<void> {
    clearTimeout(timer);
    if (stopped || running || page.visibilityState !== 'visible') return;
    running = true;
    try {
      failures = (await refresh()) ? 0 : failures + 1;
    } catch {
      failures += 1;
    }
    running = false;
    if (!stopped) timer = setTimeout(run, failures === 1 ? LIVE_REFRESH_RETRY_MS : LIVE_REFRESH_INTERVAL_MS);
  }

  page.addEventListener('visibilitychange', run);
  return () => {
    stopped = true;
    clearTimeout(timer);
    page.removeEventListener('visibilitychange', run);
  };
}
