import type { WatchPage } from '@/core/polling/pageEvents';

const RETRY_INTERVAL_MS = 30_000;

/** At a steady pace, and whenever there is a reason to hope. Gives the function that stops them. */
export function startRetries(retry: () => void, watchPage: WatchPage): () => void {
  const timer = setInterval(retry, RETRY_INTERVAL_MS);
  const unwatch = watchPage((event) => {
    if (event === 'online' || event === 'visible') retry();
  });
  return () => {
    clearInterval(timer);
    unwatch();
  };
}
