import { useCallback, useLayoutEffect, useRef } from 'react';

/** One function for the component's life that calls the newest handler, so that memoized children are not redrawn. */
export function useStableCallback<Args extends unknown[], Result>(handler: (...args: Args) => Result) {
  const latest = useRef(handler);
  useLayoutEffect(() => {
    latest.current = handler;
  });
  return useCallback((...args: Args) => latest.current(...args), []);
}
