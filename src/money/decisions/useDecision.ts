import { useSaving } from '@/ui/forms/useSaving';
import { answerFailure, useAnswering } from './useAnswering';

/** One decision at a time for these rows of one list. */
export function useDecision(records: readonly { readonly id: string }[]) {
  const { saving, error, setError, save } = useSaving(answerFailure(), records);
  const answer = useAnswering();
  const decide = (work: () => Promise<void>) => save(() => answer(work));
  return { busy: saving, error, setError, decide };
}
