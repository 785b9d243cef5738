export interface RateLimit {
  /** Counts one more use under the key; false, and nothing counted, when the limit is reached. */
  take(key: string): boolean;
  /** Takes back the latest use. */
  giveBack(key: string): void;
}

/** At most so many uses a key within any stretch of so many minutes. Kept in memory: a restart forgives. */
export function createRateLimit(most: number, minutes: number): RateLimit {
  const usesByKey = new Map<string, number[]>();
  return {
    take(key) {
      const now = Date.now();
      const isRecent = (time: number) => time > now - minutes * 60_000;
      for (const [other, uses] of usesByKey) if (!uses.some(isRecent)) usesByKey.delete(other);
      const uses = usesByKey.get(key)?.filter(isRecent) ?? [];
      if (uses.length >= most) return false;
      usesByKey.set(key, [...uses, now]);
      return true;
    },
    giveBack(key) {
      usesByKey.get(key)?.pop();
    },
  };
}
