import { type PointerEvent, type SyntheticEvent, useEffect, useRef } from 'react';
import { useStableCallback } from '@/core/useStableCallback';

const FIRST_DELAY_MS = 400;
const FIRST_INTERVAL_MS = 150;
const SHORTEST_INTERVAL_MS = 50;
const SPEED_UP = 0.85;

/** Handlers for a button that acts once on a tap, and ever faster while it is held. */
export function useHoldRepeat(action: () => void) {
  const latestAction = useStableCallback(action);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const repeated = useRef(false);
  useEffect(() => () => clearTimeout(timer.current), []);

  const stop = () => clearTimeout(timer.current);
  function repeat(interval: number) {
    repeated.current = true;
    latestAction();
    timer.current = setTimeout(repeat, interval, Math.max(SHORTEST_INTERVAL_MS, interval * SPEED_UP));
  }

  return {
    onPointerDown(event: PointerEvent) {
      if (event.button !== 0) return;
      stop();
      repeated.current = false;
      timer.current = setTimeout(repeat, FIRST_DELAY_MS, FIRST_INTERVAL_MS);
    },
    onPointerUp: stop,
    onPointerLeave: stop,
    onPointerCancel: stop,
    onContextMenu: (event: SyntheticEvent) => event.preventDefault(),
    onClick() {
      // The click that ends a hold is no step of its own.
      if (!repeated.current) action();
      repeated.current = false;
    },
  };
}
