import { memoized } from '@/model/slices/memoized';
import { groupBy, NONE } from '@/model/slices/sliceIndex';

/** Every client is asked about in turn, so a slice is walked once and not once for each of them. */
export const recordsOfClient = <T extends { readonly clientId: string }>(
  slice: readonly T[],
  clientId: string,
): readonly T[] => byClient(slice).get(clientId) ?? NONE;

const byClient: <T extends { readonly clientId: string }>(slice: readonly T[]) => ReadonlyMap<string, readonly T[]> =
  memoized((slice) => groupBy(slice, ({ clientId }) => clientId));
