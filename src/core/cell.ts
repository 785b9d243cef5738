/** A value that tells its listeners when it is replaced by another. */
export interface Watched<T> {
  readonly get: () => T;
  readonly subscribe: (listener: () => void) => () => void;
}

interface Cell<T> extends Watched<T> {
  readonly set: (value: T) => void;
}

export function createCell<T>(initial: T): Cell<T> {
  let value = initial;
  const listeners = new Set<() => void>();
  return {
    get: () => value,
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    set(next) {
      // An object changed in place and set again is the same value, and tells nobody.
      if (next === value) return;
      // Replaced before the listeners run, so a listener that calls `get` reads the new value.
      value = next;
      for (const listener of listeners) listener();
    },
  };
}
