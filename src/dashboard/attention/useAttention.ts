/** The signals are worked out once for a version of their slices and a minute, however many blocks ask. */
import { useMinute } from '@/core/dates/useClock';
import { ATTENTION_KINDS } from '@/model/attention/attentionKinds';
import type { AttentionPrefs } from '@/model/attention/attentionPrefs';
import { type AttentionItem, buildAttentionQueue } from '@/model/attention/attentionQueue';
import { ATTENTION_SLICES, type AttentionBooks } from '@/model/attention/signal';
import { memoized } from '@/model/slices/memoized';
import { useAppSlices } from '@/state/store/storeHooks';

interface Queues {
  readonly home: readonly AttentionItem[];
  readonly bell: readonly AttentionItem[];
}

/**
 * buildAttentionQueue takes the kinds to leave out, which hiddenOnHome already lists. inBell lists
 * the kinds to show, so it is turned round first: with kinds a, b and c and inBell holding a, the
 * bell's queue leaves out b and c.
 */
const queuesOf = memoized(
  (books: AttentionBooks, now: Date, { hiddenOnHome, inBell }: AttentionPrefs): Queues => ({
    home: buildAttentionQueue(books, now, hiddenOnHome),
    bell: buildAttentionQueue(
      books,
      now,
      ATTENTION_KINDS.filter((kind) => !inBell.includes(kind)),
    ),
  }),
);

/**
 * Both queues share the same slices and minute, so only the preferences make them differ.
 */
export function useAttentionQueues(prefs: AttentionPrefs): Queues {
  return queuesOf(useAppSlices(ATTENTION_SLICES), useMinute(), prefs);
}
