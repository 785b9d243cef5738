/*
 * Ranks clients by the money they brought in and works out how long an average buyer stays and
 * what they pay. Payments are narrowed to confirmed, unforgiven ones inside a range, grouped by
 * client and summed less refunds, and the payer shares are then taken from those sums. The
 * lifetime figures start from contracts instead: each buyer's visits give the months and their
 * payments give the value. Nothing is stored between calls, so the result depends on the arguments
 * alone.
 */
import { sumOf } from '@/core/arithmetic';
import { daysBetween } from '@/core/dates/localDate';
import { wholeRubles } from '@/model/money/amounts';
import { confirmedPaymentsOfClient, isForgivenPayment } from '@/model/money/payments/paymentSums';
import type { Payment } from '@/model/records/payment';
import type { LocalDate, Money } from '@/model/records/values';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { groupBy } from '@/model/slices/sliceIndex';
import { heldDates } from './activity';
import { dayOf, sumPaymentsBetween } from './income';
import { BEGINNING_OF_TIME } from './periods';
import { salesInOrder } from './renewals';
import type { StatsInput } from './statsInput';

const DAYS_PER_MONTH = 30.44;

export interface ClientAmount {
  readonly clientId: string;
  readonly amount: Money;
}

interface PayerShare extends ClientAmount {
  /** Of all that the payers paid, from 0 to 1. */
  readonly share: number;
}

/** Averages over the clients who bought a package and came at least once. */
interface ClientLifetime {
  readonly months: number;
  readonly value: Money;
  readonly payers: number;
}

export function topPayers({ payments }: StatsInput, from: LocalDate, to: LocalDate): readonly PayerShare[] {
  // A client whose refunds equal or exceed the payments drops out here, so the total stays
  // positive and the shares add up to 1: 3,000 and 1,000 give 0.75 and 0.25.
  const payers = receivedByClient(payments, from, to).filter(({ amount }) => amount > 0);
  const total = sumOf(payers, ({ amount }) => amount);
  return payers.map((payer) => ({ ...payer, share: payer.amount / total }));
}

/** Less refunds, the largest first. Whose payments and refunds cancel out comes to 0; who has neither is left out. */
export function receivedByClient(
  payments: readonly Payment[],
  from: LocalDate,
  to: LocalDate,
): readonly ClientAmount[] {
  // An unconfirmed payment would add 0 to a sum, but it must go before grouping, or a client with
  // nothing else would be listed with 0.
  const received = payments.filter(
    (payment) =>
      payment.status === 'confirmed' && !isForgivenPayment(payment) && dayOf(payment) >= from && dayOf(payment) <= to,
  );
  return Array.from(
    groupBy(received, ({ clientId }) => clientId),
    ([clientId, own]) => ({ clientId, amount: sumPaymentsBetween(own, from, to) }),
  ).sort((a, b) => b.amount - a.amount);
}

export function clientLifetimeValue(input: StatsInput, today: LocalDate): ClientLifetime {
  // The set keeps a client with several packages from being counted once per package.
  const buyerIds = new Set(salesInOrder(input.activeContracts).map(({ clientId }) => clientId));
  const lives = [...buyerIds].flatMap((clientId) => {
    // The first and last entries below are taken as the ends of the client's stay, so the dates
    // have to be in ascending order. A single visit gives 0 months.
    const dates = heldDates(sessionsOfClient(input.sessions, clientId)).filter((date) => date <= today);
    const [first] = dates;
    if (!first) return [];
    return {
      months: daysBetween(first, dates.at(-1) ?? first) / DAYS_PER_MONTH,
      paid: sumPaymentsBetween(confirmedPaymentsOfClient(input.payments, clientId), BEGINNING_OF_TIME, today),
    };
  });
  // With no such clients the sums are 0, and dividing by 1 gives 0 where 0 / 0 would give NaN.
  const count = Math.max(1, lives.length);
  return {
    months: sumOf(lives, ({ months }) => months) / count,
    value: wholeRubles(sumOf(lives, ({ paid }) => paid) / count),
    payers: lives.length,
  };
}
