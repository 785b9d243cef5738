import { useCallback, useSyncExternalStore } from 'react';

/** From this width on the stylesheets show the sidebar in place of the tab bar. */
const WIDE = '(min-width: 861px)';

export function useWideLayout(): boolean {
  return useMediaQuery(WIDE);
}

export function useMediaQuery(query: string): boolean {
  const watch = useCallback(
    (onChange: () => void) => {
      const list = matchMedia(query);
      list.addEventListener('change', onChange);
      return () => list.removeEventListener('change', onChange);
    },
    [query],
  );
  return useSyncExternalStore(watch, () => matchMedia(query).matches);
}
