import { useRef } from 'react';
import { ignoreTaps } from '@/ui/dialogs/tapGuard';
import { useSaving } from '@/ui/forms/useSaving';
import { answerFailure, useAnswering } from './useAnswering';

/** One decision at a time for these rows of one list. */
export function useDecision(records: readonly { readonly id: string }[]) {
  const { saving, error, setError, save } = useSaving(answerFailure(), records);
  const answer = useAnswering();
  const list = useRef<HTMLDivElement>(null);

  async function decide(work: () => Promise<void>): Promise<void> {
    // A quick answer moves the next request under the second tap of a double tap, perhaps another client's.
    const around = list.current?.closest('section, [role="dialog"]') ?? list.current;
    if ((await save(() => answer(work))) && around) ignoreTaps(around);
  }

  return { list, busy: saving, error, setError, decide };
}
