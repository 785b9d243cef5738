import { sameValue } from '@/core/fields';
import { byId } from './sliceIndex';

/**
 * Takes over the server's list of something that the coach decides on. The list may be older than a decision made
 * here, so a stored record that has come further stays. A list that brings nothing new gives the stored one back.
 */
export function mergeByStatus<T extends { readonly id: string; readonly status: string }>(
  stored: readonly T[],
  incoming: readonly T[],
  precedence: Readonly<Record<T['status'], number>>,
): readonly T[] {
  const known = byId(stored);
  const rank = (status: T['status']) => precedence[status];
  const merged = incoming.map((record) => {
    const own = known.get(record.id);
    return own && (rank(own.status) > rank(record.status) || sameValue(own, record)) ? own : record;
  });
  return merged.length === stored.length && merged.every((record) => known.get(record.id) === record) ? stored : merged;
}
