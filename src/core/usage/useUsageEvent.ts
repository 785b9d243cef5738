import { useEffect, useRef } from 'react';
import { countUsageEvent } from './usageRecorder';

/** Counts the key when the screen opens, and again when the key or the occasion changes. An empty key counts nothing. */
export function useUsageEvent(key: string | null | undefined, occasion?: unknown): void {
  const counted = useRef<readonly unknown[]>([]);
  useEffect(() => {
    // An effect may be run again for the same screen, which is no second use.
    const [lastKey, lastOccasion] = counted.current;
    counted.current = [key, occasion];
    if (key && (key !== lastKey || !Object.is(occasion, lastOccasion))) countUsageEvent(key);
  }, [key, occasion]);
}
