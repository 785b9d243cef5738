import { useEffect, useEffectEvent, useState } from 'react';

const CHAT_POLL_INTERVAL_MS = 30_000;

/** Refreshes an open chat at once and then on a timer; `retry` starts anew. The newest `refresh` is always used. */
export function useChatRefresh(refresh: () => Promise<unknown>): { readonly failed: boolean; retry(): void } {
  const [failed, setFailed] = useState(false);
  const [attempt, setAttempt] = useState(0);
  const refreshNow = useEffectEvent(refresh);

  useEffect(() => {
    let wanted = true;
    const run = () =>
      refreshNow().then(
        () => wanted && setFailed(false),
        () => wanted && setFailed(true),
      );
    void run();
    const timer = setInterval(run, CHAT_POLL_INTERVAL_MS);
    return () => {
      wanted = false;
      clearInterval(timer);
    };
  }, [attempt]);

  return { failed, retry: () => setAttempt((count) => count + 1) };
}
