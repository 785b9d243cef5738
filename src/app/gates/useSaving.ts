/*
 * Wraps a piece of asynchronous work in a busy flag and an error text that a form can show.
 */
import { useState } from 'react';

interface Saving {
  readonly saving: boolean;
  readonly error: string | null;
  setError(text: string | null): void;
  save(work: () => Promise<void>): Promise<void>;
}

export const CONSENT_NOT_SAVED = 'Не удалось сохранить согласие. Проверьте связь и попробуйте снова.';

/** The state of the one button with which a gate's form is sent. */
export function useSaving(failureText: string): Saving {
  const [saving, setSaving] = useState(false);
  const [error, setError] = useState<string | null>(null);

  // The returned promise resolves even when the work fails, so a caller learns of the failure from
  // error, not from a rejection.
  async function save(work: () => Promise<void>) {
    setSaving(true);
    setError(null);
    try {
      await work();
    } catch {
      setError(failureText);
    } finally {
      setSaving(false);
    }
  }

  return { saving, error, setError, save };
}
