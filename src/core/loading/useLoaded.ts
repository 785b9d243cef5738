import { useCallback, useEffect, useState } from 'react';

export interface Loaded<T> {
  /** Undefined until the first answer. It stays while `reload` asks again, so that the screen doesn't jump. */
  readonly value: T | undefined;
  readonly failed: boolean;
  reload(): void;
}

interface Outcome<T> {
  readonly load: () => Promise<T>;
  readonly attempt: number;
  readonly value: T | undefined;
  readonly failed: boolean;
}

/**
 * Asks once for each `load`, so keep its identity with `useCallback`; null asks nothing. Another `version` asks again
 * as `reload` does. The answer to another `load` is never shown, nor one that has been overtaken.
 */
export function useLoaded<T>(load: (() => Promise<T>) | null | undefined, version?: unknown): Loaded<T> {
  const [attempt, setAttempt] = useState(0);
  const [outcome, setOutcome] = useState<Outcome<T> | null>(null);

  useEffect(() => {
    if (!load) return;
    let wanted = true;
    load().then(
      (value) => wanted && setOutcome({ load, attempt, value, failed: false }),
      () => wanted && setOutcome({ load, attempt, value: undefined, failed: true }),
    );
    return () => {
      wanted = false;
    };
  }, [load, attempt, version]);

  const reload = useCallback(() => setAttempt((count) => count + 1), []);
  const own = outcome?.load === load ? outcome : null;
  return { value: own?.value, failed: own?.attempt === attempt && own.failed, reload };
}
