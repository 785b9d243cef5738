import { useRef, useState } from 'react';

/** The words for a failure, or the way from the error to them. */
export type FailureText = string | ((error: unknown) => string);

export interface Saving {
  readonly saving: boolean;
  readonly error: string | null;
  setError(text: string | null): void;
  /** Never fails; false when the work failed, or was not begun because other work is under way. */
  save(work: () => unknown, failureText?: FailureText): Promise<boolean>;
}

export const NOT_SAVED = 'Не удалось сохранить. Проверьте связь и попробуйте снова.';

/** The state of a control that sends something: busy, failed, and never twice at a time. `Form` has its own. */
export function useSaving(usualText: FailureText = NOT_SAVED): Saving {
  const [saving, setSaving] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const running = useRef(false);

  async function save(work: () => unknown, failureText = usualText) {
    if (running.current) return false;
    running.current = true;
    setError(null);
    try {
      const result = work();
      // Work that is done at once must not make the button blink.
      if (result instanceof Promise) {
        setSaving(true);
        await result;
      }
      return true;
    } catch (failure) {
      console.warn('[form] not saved:', failure);
      setError(typeof failureText === 'string' ? failureText : failureText(failure));
      return false;
    } finally {
      running.current = false;
      setSaving(false);
    }
  }

  return { saving, error, setError, save };
}
