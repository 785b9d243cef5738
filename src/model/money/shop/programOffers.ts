import { compareNames } from '@/core/text/compareText';
import type { ProgramPurchase } from '@/model/records/payment';
import type { ProgramAssignment } from '@/model/records/program';
import type { Money } from '@/model/records/values';
import { purchaseShortfall, type Shortfall } from './purchaseShortfall';

/** A program on sale, as the server describes it to a client. */
export interface ProgramOffer {
  readonly programId: string;
  readonly name: string;
  readonly weeks: number;
  readonly days: number;
  readonly price: Money;
  readonly text: string | null;
}

interface ProgramShopOffer extends Shortfall {
  readonly item: ProgramOffer;
}

/** What the client has neither bought nor been given yet, the cheapest first. */
export function programShopOffers(
  offers: readonly ProgramOffer[],
  purchases: readonly ProgramPurchase[],
  money: Money,
  pending: Money = 0,
  given: readonly ProgramAssignment[] = [],
): readonly ProgramShopOffer[] {
  const his = new Set(given.map(({ programId }) => programId));
  return offers
    .filter(({ price, programId }) => price > 0 && !his.has(programId))
    .filter(({ programId }) => activeProgramPurchases(purchases, programId).length === 0)
    .sort((a, b) => a.price - b.price || compareNames(a.name, b.name))
    .map((item) => ({ item, ...purchaseShortfall(item.price, money, pending) }));
}

export function activeProgramPurchases(
  purchases: readonly ProgramPurchase[],
  programId: string,
): readonly ProgramPurchase[] {
  return purchases.filter((purchase) => purchase.programId === programId && purchase.status === 'active');
}

/** The clients who have paid for the program and keep it. */
export function programBuyerIds(purchases: readonly ProgramPurchase[], programId: string): ReadonlySet<string> {
  return new Set(activeProgramPurchases(purchases, programId).map(({ clientId }) => clientId));
}
