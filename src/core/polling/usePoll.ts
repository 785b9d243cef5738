import { useEffect, useEffectEvent } from 'react';
import { watchPage } from './pageEvents';

/**
 * Asks at once, then at short intervals and whenever the page comes back into view or the line returns. A failure is
 * made up for by the next turn. `stopped` tells a poll that its answer is no longer wanted.
 */
export function usePoll(poll: (stopped: AbortSignal) => Promise<unknown>, intervalMs: number, enabled = true): void {
  const latestPoll = useEffectEvent(poll);
  useEffect(() => {
    if (!enabled) return;
    const stop = new AbortController();
    let asking = false;
    async function ask() {
      // On a bad line the requests must not pile up, nor an old answer come after a newer one.
      if (asking || document.hidden || !navigator.onLine) return;
      asking = true;
      await latestPoll(stop.signal).catch(() => {});
      asking = false;
    }
    void ask();
    const timer = setInterval(ask, intervalMs);
    const stopWatching = watchPage((event) => (event === 'visible' || event === 'online') && ask());
    return () => {
      stop.abort();
      clearInterval(timer);
      stopWatching();
    };
  }, [intervalMs, enabled]);
}
