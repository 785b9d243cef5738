import type { Regulation } from '@/model/records/regulation';
import type { ClauseCode } from './clauseCodes';

/** The value of a clause's number field: null for a blank text and for anything but a number from 0 up. */
export function parseWholeNumberInput(text: string): number | null {
  const value = text.trim() === '' ? Number.NaN : Number(text);
  return Number.isFinite(value) && value >= 0 ? Math.abs(Math.round(value)) : null;
}

/** A deferral without days would be none, so it begins with a week. The coach may change or clear it. */
const FIRST_GRACE_DAYS = 7;

export function toggleClause(
  policy: Pick<Regulation, 'enabledClauses' | 'packageExpiryGraceDays'>,
  code: ClauseCode,
  on: boolean,
): Partial<Pick<Regulation, 'enabledClauses' | 'packageExpiryGraceDays'>> {
  const enabledClauses = toggleInList(policy.enabledClauses, code, on);
  const lacksDays = on && code === 'package_expiry_grace' && policy.packageExpiryGraceDays === null;
  return lacksDays ? { enabledClauses, packageExpiryGraceDays: FIRST_GRACE_DAYS } : { enabledClauses };
}

/** An item that is switched on goes to the end, also when it was in the list already. */
export function toggleInList<T>(list: readonly T[], item: T, on: boolean): T[] {
  const others = list.filter((member) => member !== item);
  return on ? [...others, item] : others;
}

export function moveListItem<T>(list: readonly T[], from: number, to: number): T[] {
  const moved = [...list];
  moved.splice(to, 0, ...moved.splice(from, 1));
  return moved;
}
