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

const NOT_SAVED = 'Не удалось сохранить. Проверьте связь и попробуйте снова.';

/**
 * The state of a control that sends something: busy, failed, and never twice at a time. `Form` has its own. For a list
 * that a poll refreshes, `records` are its rows: once another of them is gone or new, an old failure says nothing.
 */
export function useSaving(
  usualText: FailureText = NOT_SAVED,
  records: readonly { readonly id: string }[] = [],
): Saving {
  const [saving, setSaving] = useState(false);
  const [failure, setFailure] = useState<{ text: string | null; about: string } | null>(null);
  const running = useRef(false);
  const about = records.map(({ id }) => id).join();
  const setError = (text: string | null) => setFailure({ text, about });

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
    } catch (cause) {
      console.warn('[form] not saved:', cause);
      setError(typeof failureText === 'string' ? failureText : failureText(cause));
      return false;
    } finally {
      running.current = false;
      setSaving(false);
    }
  }

  return { saving, error: failure?.about === about ? failure.text : null, setError, save };
}
