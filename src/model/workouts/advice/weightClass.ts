import { roundTo } from '@/core/arithmetic';

/** From a fifth more or less, the earlier set says nothing about this one. */
const NEAR_BAND = 0.2;

export type WeightClass = 'bodyweight' | 'same' | 'nearHigher' | 'nearLower' | 'different';

export function weightClassOf(current: number | undefined, earlier: number | undefined): WeightClass {
  if (current === undefined && earlier === undefined) return 'bodyweight';
  if (!current || !earlier || relativeChange(current, earlier) >= NEAR_BAND) return 'different';
  if (current === earlier) return 'same';
  return current > earlier ? 'nearHigher' : 'nearLower';
}

/** 1 for the same weight, falling to 0 at the edge of the near band. */
export function historyTrustOf(current: number | undefined, earlier: number | undefined): number {
  if (current === undefined && earlier === undefined) return 1;
  if (!current || !earlier) return 0;
  return Math.max(0, 1 - relativeChange(current, earlier) / NEAR_BAND);
}

/** Rounded, or 2.4 kg after 2 kg would be a hair less than a fifth. */
function relativeChange(current: number, earlier: number): number {
  return roundTo(Math.abs(current - earlier) / earlier, 9);
}
