/** `closing` is the last word of a page that is closed or frozen without having been hidden first. */
export type PageEvent = 'hidden' | 'visible' | 'online' | 'closing';

/** Gives the function that stops the listening. */
export type WatchPage = (listener: (event: PageEvent) => void) => () => void;

export const watchPage: WatchPage = (listener) => {
  const listening = new AbortController();
  const options = { signal: listening.signal };
  document.addEventListener('visibilitychange', () => listener(document.visibilityState), options);
  window.addEventListener('online', () => listener('online'), options);
  window.addEventListener('pagehide', () => listener('closing'), options);
  return () => listening.abort();
};
