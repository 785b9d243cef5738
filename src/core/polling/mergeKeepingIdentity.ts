import { sameValue } from '@/core/fields';

/** `next`, but every part with unchanged content is the previous object: polling that brings nothing draws nothing. */
export function mergeKeepingIdentity<Parts extends object>(previous: Parts, next: Parts): Parts {
  const merged = { ...next };
  let changed = false;
  for (const key in next) {
    if (sameValue(previous[key], next[key])) merged[key] = previous[key];
    else changed = true;
  }
  return changed ? merged : previous;
}
