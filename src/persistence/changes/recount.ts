/**
 * Holding a session moves the balance of its card and of its package, and issuing a package attaches payments to it.
 * The coach has edited none of these records, so a device with an old version of one must write that one field alone,
 * and not put back an old phone, an old expiry date or a deleted payment.
 */
import { sameValue } from '@/core/fields';

export function isRecount(before: object | null, after: object | null): boolean {
  return (
    before !== null && after !== null && countedField(after) in after && sameValue(withCountOf(before, after), after)
  );
}

export function withCountOf(record: object, recounted: object): object {
  const field = countedField(recounted);
  return { ...record, [field]: Reflect.get(recounted, field) };
}

/** The other way round: an edit of a card must not put back an old balance. */
export function hasSameBalance(before: object | null, after: object | null): boolean {
  return (
    before !== null && after !== null && Reflect.get(before, 'sessionsLeft') === Reflect.get(after, 'sessionsLeft')
  );
}

function countedField(record: object): 'contractId' | 'sessionsLeft' {
  return 'paidAt' in record ? 'contractId' : 'sessionsLeft';
}
