import { isRefusal, isUniqueViolation } from './restErrors';

interface Sent {
  readonly id: string;
  readonly createdAt?: string;
}

/** By what they say: the ids of records that may have arrived, though their answer was lost. No screen takes them along. */
const unanswered = new Map<string, readonly string[]>();

/**
 * Who tries again, be it from a screen that he has opened anew, sends the same under the same ids, so that it arrives once.
 * What he finds among the `known` records has arrived, and the same again is meant to be another.
 */
export async function sendOnce<T extends Sent, Result>(
  drafts: readonly T[],
  known: readonly Sent[],
  send: (records: readonly T[], isRepeat: boolean) => Promise<Result>,
): Promise<Result> {
  const content = JSON.stringify(drafts.map((draft) => ({ ...draft, id: '', createdAt: '' })));
  const earlier = unanswered.get(content) ?? [];
  const isRepeat = earlier.length > 0 && !known.some(({ id }) => earlier.includes(id));
  const records = isRepeat ? drafts.map((draft, at) => ({ ...draft, id: earlier[at] ?? draft.id })) : drafts;
  unanswered.delete(content);
  try {
    return await send(records, isRepeat);
  } catch (error) {
    if (!isRefusal(error) || isUniqueViolation(error)) {
      unanswered.set(
        content,
        records.map(({ id }) => id),
      );
    }
    throw error;
  }
}
