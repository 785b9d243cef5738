import { type PointerEvent, useRef } from 'react';

/** Nearer to the edge a swipe belongs to the system's back gesture. */
const EDGE_GUARD_PX = 24;
const DAY_SWIPE_MIN_PX = 60;
const TAP_SLOP_PX = 12;

interface Touched {
  readonly x: number;
  readonly y: number;
  counts: boolean;
  travelled: boolean;
}

/** A sideways swipe asks for the next day (+1) or the previous one (−1). */
export function useDaySwipe(onSwipe: (days: number) => void) {
  const touched = useRef<Touched | null>(null);

  function endTouch(from: Touched, event: Event) {
    const finger = event instanceof TouchEvent && event.changedTouches[0];
    // A mouse, or a touch that the system has cancelled, has left its listener behind.
    if (from !== touched.current || !finger) return;
    const [across, down] = [finger.clientX - from.x, finger.clientY - from.y];
    from.travelled = Math.hypot(across, down) > TAP_SLOP_PX;
    const isSideways = Math.abs(across) >= Math.max(DAY_SWIPE_MIN_PX, 2 * Math.abs(down));
    if (from.counts && isSideways) onSwipe(across < 0 ? 1 : -1);
  }

  return {
    /** The finger has taken an item along: this touch is no swipe. Gives the touch, which will tell how far it went. */
    cancel(): { readonly travelled: boolean } | null {
      if (touched.current) touched.current.counts = false;
      return touched.current;
    },
    /** Whether the last press was a finger that went too far for a tap. */
    hasTravelled: () => touched.current?.travelled === true,
    // Not at the touch itself, which is held back where something else has just come under the finger.
    onPointerDown({ clientX: x, clientY: y, isPrimary, target }: PointerEvent) {
      if (!isPrimary) {
        if (touched.current) touched.current.counts = false;
        return;
      }
      const touch = { x, y, counts: x > EDGE_GUARD_PX, travelled: false };
      touched.current = touch;
      // The hours may be drawn anew under the finger: then only what it has touched hears of its end.
      target.addEventListener('touchend', (event) => endTouch(touch, event), { once: true });
    },
  };
}
