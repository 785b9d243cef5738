import { useSyncExternalStore } from 'react';

/** False while the start page's splash covers the screen: what comes and goes under it is never seen. */
export function useSplashGone(): boolean {
  return useSyncExternalStore(watchSplash, () => !findSplash());
}

function findSplash(): HTMLElement | null {
  return document.getElementById('kst-splash');
}

function watchSplash(onChange: () => void): () => void {
  const observer = new MutationObserver(onChange);
  const holder = findSplash()?.parentNode;
  if (holder) observer.observe(holder, { childList: true });
  return () => observer.disconnect();
}
