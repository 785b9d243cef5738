/*
 * Sums up the pair bonus over all clients by building each one's ledger and adding up the items
 * that can still be spent today. The month's workouts are counted from the shared slots instead,
 * so they don't depend on whether a bonus was earned.
 */
import { sumOf } from '@/core/arithmetic';
import { addDays } from '@/core/dates/localDate';
import type { LocalDate, Money } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import { coachPairBonus, sharedPairSlots, usablePairBonusItems } from './pairBonusLedger';

export const PAIR_BONUS_WARNING_DAYS = 30;

interface PairBonusTotals {
  readonly available: Money;
  /** Who have some of it. */
  readonly clients: number;
  readonly workoutsThisMonth: number;
  readonly expiringSoon: Money;
}

/** Over all of the coach's clients. */
export function pairBonusTotals(books: Parameters<typeof coachPairBonus>[0], today: LocalDate): PairBonusTotals {
  // While the bonus is off each ledger is null and adds nothing, so the sums come out at 0.
  const ledgers = books.clients.flatMap(({ id }) => coachPairBonus(books, id, today) ?? []);
  const usable = ledgers.flatMap((ledger) => usablePairBonusItems(ledger, today));
  const soon = addDays(today, PAIR_BONUS_WARNING_DAYS);
  // A workout held by both gives two sides here, one for either client, hence the division by 2
  // below.
  const heldSides = sharedPairSlots(books.bookingRequests, books.sessions, books.clients).filter((slot) => {
    const session = byId(books.sessions).get(slot.sessionId);
    // The first seven characters of the date are the year and the month.
    return slot.partnerDone && session?.status === 'done' && session.date.startsWith(today.slice(0, 7));
  });
  return {
    available: sumOf(usable, ({ left }) => left),
    clients: ledgers.filter(({ available }) => available > 0).length,
    workoutsThisMonth: heldSides.length / 2,
    expiringSoon: sumOf(usable, ({ expiresOn, left }) => (expiresOn !== null && expiresOn <= soon ? left : 0)),
  };
}
