import { changedSpan } from '@/model/slices/changedSpan';
import { memoized } from '@/model/slices/memoized';
import { type Groups, groupBy, NONE } from '@/model/slices/sliceIndex';

interface ClientRecord {
  readonly id: string;
  readonly clientId: string;
}

/** The client's records that the second version of a slice has and the first has not. */
export function addedRecords<T extends ClientRecord>(
  before: readonly T[],
  after: readonly T[],
  clientId: string,
): readonly T[] {
  return addedByClient(before, after).get(clientId) ?? NONE;
}

// A digest asks for every client in turn; the slices are compared once, and only where they differ.
const addedByClient: <T extends ClientRecord>(before: readonly T[], after: readonly T[]) => Groups<T, string> =
  memoized((before, after) => {
    const { start, beforeEnd, afterEnd } = changedSpan(before, after);
    const known = new Set(before.slice(start, beforeEnd).map(({ id }) => id));
    const added = after.slice(start, afterEnd).filter(({ id }) => !known.has(id));
    return groupBy(added, ({ clientId }) => clientId);
  });
