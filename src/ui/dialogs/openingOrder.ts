import { useMemo } from 'react';

let openings = 0;

/**
 * A number that is higher for whatever opened later, and 0 while closed. It is taken while drawing, where a parent
 * comes before its child; effects run the other way round and would put a screen above its own dialog.
 */
export function useOpeningOrder(open: boolean): number {
  return useMemo(() => (open ? ++openings : 0), [open]);
}
