import { roundTo } from '@/core/arithmetic';

/** In whole per cent; null when there is nothing to compare with. */
export function percentChange(current: number, previous: number): number | null {
  return previous > 0 ? roundTo((current / previous - 1) * 100, 0) : null;
}
