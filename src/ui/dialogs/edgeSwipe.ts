/**
 * Recognises a swipe from the left edge by comparing where a lone finger lands and lifts. Touches
 * that begin in a dialog are left out, and a cancelled touch is forgotten. One abort signal takes
 * away all the listeners.
 */
const EDGE_SWIPE_START_PX = 24;
const EDGE_SWIPE_MIN_PX = 60;

/** Calls back when one finger is drawn from the left edge to the right. Gives the function that stops listening. */
export function watchEdgeSwipe(onSwipe: () => void): () => void {
  let start: Touch | null = null;

  function onStart({ touches, target }: TouchEvent) {
    const touch = touches.length === 1 ? touches[0] : undefined;
    const inDialog = target instanceof Element && target.closest('.dialog-host, [role="dialog"]') !== null;
    // A second finger clears the start, so a pinch is no swipe.
    start = touch && touch.clientX <= EDGE_SWIPE_START_PX && !inDialog ? touch : null;
  }

  function onEnd({ changedTouches }: TouchEvent) {
    const from = start;
    const to = [...changedTouches].find((touch) => touch.identifier === from?.identifier);
    if (!from || !to) return;
    start = null;
    const right = to.clientX - from.clientX;
    // Must be clearly sideways: 60 across passes with 29 down, but not with 30.
    if (right >= EDGE_SWIPE_MIN_PX && right > 2 * Math.abs(to.clientY - from.clientY)) onSwipe();
  }

  const listening = new AbortController();
  const options = { passive: true, signal: listening.signal };
  window.addEventListener('touchstart', onStart, options);
  window.addEventListener('touchend', onEnd, options);
  window.addEventListener(
    'touchcancel',
    () => {
      start = null;
    },
    options,
  );
  return () => listening.abort();
}
