/**
 * Holding a session moves the balance of its card and of its package. The coach has not edited either, so a device
 * with an old version of them must write that number alone, and not put back an old phone or an old expiry date.
 */
import { sameValue } from '@/core/fields';

export function isRecount(before: object | null, after: object | null): boolean {
  return before !== null && after !== null && 'sessionsLeft' in after && sameValue(withCountOf(before, after), after);
}

export function withCountOf(record: object, recounted: object): object {
  return { ...record, sessionsLeft: Reflect.get(recounted, 'sessionsLeft') };
}
