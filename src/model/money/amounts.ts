import { roundTo } from '@/core/arithmetic';
import { formatNumberRu } from '@/core/text/numbers';
import type { Money } from '@/model/records/values';

/** Far below a kopeck, yet above the error with which a half such as 1.005 is held in binary. */
const BINARY_ERROR = 1e-8;

/** To the kopeck, halves upward; never a negative zero. */
export function roundMoney(amount: number): Money {
  return roundTo(amount + BINARY_ERROR, 2);
}

/** «12 500,5 ₽»: the amount as it is. */
export function formatRubleAmount(amount: Money): string {
  return `${formatNumberRu(amount, 3)} ₽`;
}

/** «12 501 ₽»: in whole roubles. */
export function formatRubles(amount: Money): string {
  return formatRubleAmount(Math.round(amount));
}
