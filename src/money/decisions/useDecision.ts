import { useRef } from 'react';
import { ignoreTaps } from '@/ui/dialogs/tapGuard';
import { useSaving } from '@/ui/forms/useSaving';

const DECISION_FAILED = 'Не удалось сохранить решение. Проверьте связь и попробуйте ещё раз.';

/** One decision at a time for these rows of one list. */
export function useDecision(records: readonly { readonly id: string }[]) {
  const { saving, error, setError, save } = useSaving(DECISION_FAILED, records);
  const list = useRef<HTMLDivElement>(null);

  async function decide(work: () => Promise<void>): Promise<void> {
    // A quick answer moves the next request under the second tap of a double tap, perhaps another client's.
    const around = list.current?.closest('section, [role="dialog"]') ?? list.current;
    if ((await save(work)) && around) ignoreTaps(around);
  }

  return { list, busy: saving, error, setError, decide };
}
