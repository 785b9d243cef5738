import { roundTo } from '@/core/arithmetic';
import { formatDecimalComma, formatNumberRu } from '@/core/text/numbers';
import type { Money } from '@/model/records/values';

/** Far below a kopeck, yet above the error with which a half such as 1.005 is held in binary. */
const BINARY_ERROR = 1e-8;

/** To the kopeck, halves upward; never a negative zero. */
export function roundMoney(amount: number): Money {
  return roundTo(amount + BINARY_ERROR, 2);
}

/** Whoever pays in whole roubles owes no kopecks: less than a rouble below zero is none. */
export function withoutPettyDebt(balance: Money): Money {
  return balance < 0 && balance > -1 ? 0 : balance;
}

/** «12 500,5 ₽», «−500 ₽»: the amount as it is. The sign never breaks away from it. */
export function formatRubleAmount(amount: Money): string {
  return `${formatNumberRu(amount, 3).replace('-', '−')}\u00a0₽`;
}

/** «12500,5 ₽»: without groups, as in the records of packages. */
export function formatPlainRubles(amount: Money): string {
  return `${formatDecimalComma(amount)}\u00a0₽`;
}

/** «12501 ₽»: for a badge, in whole roubles. Less than one stays as it is, or a debt of kopecks would read «0 ₽». */
export function formatBadgeRubles(amount: Money): string {
  return formatPlainRubles(Math.abs(amount) < 1 ? amount : wholeRubles(amount));
}

/**
 * To the kopeck first: the same amounts, added up in another order, may come to a hair less than half a rouble, and two
 * screens would differ by one.
 */
export function wholeRubles(amount: number): Money {
  return Math.round(roundMoney(amount));
}

/** «12 501 ₽»: in whole roubles. */
export function formatRubles(amount: Money): string {
  return formatRubleAmount(wholeRubles(amount));
}

export function formatRublesAbs(amount: Money): string {
  return formatRubleAmount(Math.abs(amount));
}

/** «+500 ₽», «−500 ₽» */
export function formatSignedRubles(amount: Money): string {
  return `${amount < 0 ? '−' : '+'}${formatRublesAbs(amount)}`;
}

/** «950», «12 т», and with digits «12,5 т». */
export function formatCompactAmount(amount: Money, digits = 0): string {
  const whole = wholeRubles(amount);
  return Math.abs(whole) >= 1000 ? `${formatNumberRu(whole / 1000, digits)} т` : formatNumberRu(whole);
}

/** For an estimate, which must not look exact. */
export function roundToHundred(amount: number): Money {
  return Math.round(amount / 100) * 100;
}
