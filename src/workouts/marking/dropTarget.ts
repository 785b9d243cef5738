import { clamp } from '@/core/arithmetic';

const TAP_SLOP_PX = 8;
/** So near to lying exactly on another row, as a share of the pitch, a row is grouped with it. */
const GROUP_TOLERANCE = 0.25;

export function withinTapSlop(dy: number, dx: number, slop = TAP_SLOP_PX): boolean {
  return Math.abs(dy) <= slop && Math.abs(dx) <= slop;
}

/** Where a row ends up that has travelled `dy` pixels from the index `start`. */
export function dropTarget(start: number, dy: number, pitch: number, count: number) {
  const steps = pitch > 0 ? dy / pitch : 0;
  const whole = Math.round(steps);
  const index = clamp(start + whole, 0, Math.max(0, count - 1));
  const groups = whole !== 0 && index === start + whole && Math.abs(steps - whole) <= GROUP_TOLERANCE;
  return { index, groups };
}
