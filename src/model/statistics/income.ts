import { sumOf } from '@/core/arithmetic';
import { daysInMonth, splitLocalDate } from '@/core/dates/localDate';
import { shiftMonth } from '@/core/dates/weeksAndMonths';
import { roundMoney } from '@/model/money/amounts';
import { signedPaymentAmount } from '@/model/money/payments/paymentSums';
import type { Payment } from '@/model/records/payment';
import type { LocalDate, Money, Month } from '@/model/records/values';
import { groupBy } from '@/model/slices/sliceIndex';
import { percentChange } from './percentChange';

interface MonthToDateIncome {
  readonly day: number;
  readonly current: Money;
  /** Up to the same day of the month before, or to its end when it is shorter. */
  readonly previousSamePeriod: Money;
  /** Null when there was no income to compare with. */
  readonly changePct: number | null;
  readonly currentByDay: readonly Money[];
  /** Of the whole month before. */
  readonly previousByDay: readonly Money[];
}

export function monthToDateIncome(payments: readonly Payment[], date: LocalDate): MonthToDateIncome {
  const month = date.slice(0, 7);
  const { day } = splitLocalDate(date);
  const currentByDay = cumulativeDailyIncome(payments, month, day);
  const previousByDay = cumulativeDailyIncome(payments, previousMonth(month));
  const current = currentByDay.at(-1) ?? 0;
  const previousSamePeriod = previousByDay[day - 1] ?? previousByDay.at(-1) ?? 0;
  return {
    day,
    current,
    previousSamePeriod,
    changePct: percentChange(current, previousSamePeriod),
    currentByDay,
    previousByDay,
  };
}

/** For each of the month's first days, what has come in since the 1st. */
export function cumulativeDailyIncome(payments: readonly Payment[], month: Month, days = lengthOf(month)): Money[] {
  const byDay = groupBy(
    payments.filter(({ paidAt }) => paidAt.startsWith(month)),
    (payment) => splitLocalDate(dayOf(payment)).day,
  );
  let total = 0;
  return Array.from({ length: days }, (_, index) => {
    total = roundMoney(total + received(byDay.get(index + 1) ?? []));
    return total;
  });
}

/** Both days count. Without a client, of all clients. */
export function sumPaymentsBetween(
  payments: readonly Payment[],
  first: LocalDate,
  last: LocalDate,
  clientId?: string,
): Money {
  return received(
    payments.filter(
      (payment) =>
        (clientId === undefined || payment.clientId === clientId) && dayOf(payment) >= first && dayOf(payment) <= last,
    ),
  );
}

export function previousMonth(month: Month): Month {
  return shiftMonth(month, -1);
}

export function confirmedPaymentAmount(payment: Payment): Money {
  return payment.status === 'confirmed' ? signedPaymentAmount(payment) : 0;
}

function received(payments: readonly Payment[]): Money {
  return roundMoney(sumOf(payments, confirmedPaymentAmount));
}

/** Older payments hold a whole timestamp. */
export function dayOf(payment: Payment): LocalDate {
  return payment.paidAt.slice(0, 10);
}

function lengthOf(monthKey: Month): number {
  const { year, month } = splitLocalDate(monthKey);
  return daysInMonth(year, month);
}
