/*
 * Holds one map of answers by date for each combination of slices, kept through `memoized`, so
 * asking for another date computes only that date and the map goes when the slices do.
 */
import type { LocalDate } from '@/model/records/values';
import { memoized } from './memoized';

/** Like `memoized`, for a rule that also depends on the date. */
export function memoizedByDay<A extends readonly object[], R>(
  compute: (today: LocalDate, ...slices: A) => R,
): (today: LocalDate, ...slices: A) => R {
  const answersFor = memoized((..._slices: A) => new Map<LocalDate, { readonly value: R }>());
  return (today, ...slices) => {
    const answers = answersFor(...slices);
    // The wrapper object lets an answer of null or undefined count as known.
    const answer = answers.get(today) ?? { value: compute(today, ...slices) };
    answers.set(today, answer);
    return answer.value;
  };
}
