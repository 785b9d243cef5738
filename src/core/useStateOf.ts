import { type SetStateAction, useCallback, useState } from 'react';

/**
 * State that belongs to what the component shows. For another owner it begins anew, as with another `key`, but what is
 * drawn stays mounted.
 */
export function useStateOf<Value>(owner: string, initial: Value) {
  const [held, setHeld] = useState({ owner, value: initial });
  const own = held.owner === owner ? held : { owner, value: initial };
  if (own !== held) setHeld(own);
  const setValue = useCallback(
    (next: SetStateAction<Value>) =>
      setHeld((now) => ({ ...now, value: next instanceof Function ? next(now.value) : next })),
    [],
  );
  return [own.value, setValue] as const;
}
