import { roundMoney, withoutPettyDebt } from '@/model/money/amounts';
import type { Money } from '@/model/records/values';

export interface Shortfall {
  /** What would still be missing once the coach confirmed the client's claims. */
  readonly shortfall: Money;
  /** The money is not there yet, but those claims will cover it. */
  readonly waitsPayment: boolean;
}

export function purchaseShortfall(price: Money, money: Money, pending: Money = 0): Shortfall {
  const missing = Math.max(0, -withoutPettyDebt(roundMoney(money - price)));
  const shortfall = Math.max(0, roundMoney(missing - pending));
  return { shortfall, waitsPayment: missing > 0 && shortfall === 0 };
}
