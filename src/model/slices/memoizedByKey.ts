import { memoized } from './memoized';

/** Like `memoized`, for a rule that also depends on a word: on the date, or on whose records are asked for. */
export function memoizedByKey<Key extends string, A extends readonly object[], R>(
  compute: (key: Key, ...slices: A) => R,
): (key: Key, ...slices: A) => R {
  const answersFor = memoized((..._slices: A) => new Map<Key, { readonly value: R }>());
  return (key, ...slices) => {
    const answers = answersFor(...slices);
    const answer = answers.get(key) ?? { value: compute(key, ...slices) };
    answers.set(key, answer);
    return answer.value;
  };
}
