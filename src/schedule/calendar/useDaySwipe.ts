import { type TouchEvent, useRef } from 'react';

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
  return {
    /** The finger has taken an item along: this touch is no swipe. */
    cancel() {
      if (touched.current) touched.current.counts = false;
    },
    /** Whether the last press was a finger that went too far for a tap. */
    hasTravelled: () => touched.current?.travelled === true,
    handlers: {
      onPointerDown() {
        touched.current = null;
      },
      onTouchStart({ touches }: TouchEvent) {
        const finger = touches[0];
        if (!finger) return;
        const counts = touches.length === 1 && finger.clientX > EDGE_GUARD_PX;
        touched.current = { x: finger.clientX, y: finger.clientY, counts, travelled: false };
      },
      onTouchEnd({ changedTouches }: TouchEvent) {
        const [from, finger] = [touched.current, changedTouches[0]];
        if (!from || !finger) return;
        const [across, down] = [finger.clientX - from.x, finger.clientY - from.y];
        from.travelled = Math.hypot(across, down) > TAP_SLOP_PX;
        const isSideways = Math.abs(across) >= Math.max(DAY_SWIPE_MIN_PX, 2 * Math.abs(down));
        if (from.counts && isSideways) onSwipe(across < 0 ? 1 : -1);
      },
    },
  };
}
