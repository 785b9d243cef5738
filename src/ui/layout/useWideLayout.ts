import { useSyncExternalStore } from 'react';

/** From this width on the stylesheets show the sidebar in place of the tab bar. */
const WIDE = '(min-width: 861px)';

export function useWideLayout(): boolean {
  return useSyncExternalStore(watchWidth, () => matchMedia(WIDE).matches);
}

function watchWidth(onChange: () => void): () => void {
  const query = matchMedia(WIDE);
  query.addEventListener('change', onChange);
  return () => query.removeEventListener('change', onChange);
}
