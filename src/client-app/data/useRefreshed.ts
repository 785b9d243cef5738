import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { createCell, type Watched } from '@/core/cell';
import { sameValue } from '@/core/fields';

interface Answer<T> {
  /** Undefined until the first answer. */
  readonly value: T | undefined;
  /** Only while there is nothing to show: a failed reload leaves the last value in place, silently. */
  readonly failed: boolean;
}

export interface Refreshed<T> extends Answer<T> {
  /** Never fails. */
  reload(): Promise<void>;
  /** For what the server has just accepted. An answer that is on its way is dropped. */
  change(edit: (value: T) => T): void;
}

/**
 * Data that a screen reads beside the bundle, again after each of the bundle's refreshes. An answer without news
 * redraws nothing. Each `load` starts from nothing, so keep its identity with `useCallback`.
 */
export function useRefreshed<T>(load: () => Promise<T>, liveTick: Watched<number>): Refreshed<T> {
  const { answer, reload, change } = useMemo(() => createSource(load), [load]);
  useEffect(() => {
    void reload();
    return liveTick.subscribe(reload);
  }, [reload, liveTick]);
  return { ...useSyncExternalStore(answer.subscribe, answer.get), reload, change };
}

function createSource<T>(load: () => Promise<T>) {
  const answer = createCell<Answer<T>>({ value: undefined, failed: false });
  let latest = 0;
  return {
    answer,
    async reload() {
      const turn = ++latest;
      if (answer.get().failed) answer.set({ value: undefined, failed: false });
      const value = await load().catch(() => undefined);
      const shown = answer.get().value;
      if (turn !== latest) return;
      if (value === undefined && shown === undefined) answer.set({ value, failed: true });
      else if (value !== undefined && !sameValue(value, shown)) answer.set({ value, failed: false });
    },
    change(edit: (value: T) => T) {
      const { value } = answer.get();
      if (value === undefined) return;
      latest += 1;
      answer.set({ value: edit(value), failed: false });
    },
  };
}
