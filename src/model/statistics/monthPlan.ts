/*
 * Forecasts the coach's income for the current month and shows what could still close the gap to a
 * goal. The forecast gathers money received, money awaiting confirmation, unpaid remainders and
 * packages expected to run out, with a price for renewing each. The goal functions then work on
 * that forecast without recalculating it. An ending package is dated by its booked sessions first
 * and by the client's recent pace only if bookings don't settle it. The rest words a hint for
 * choosing a goal and a renewal offer to a client.
 */
import { sumOf } from '@/core/arithmetic';
import { formatMonthName } from '@/core/dates/dateTexts';
import { addDays } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import { formatSessionCount } from '@/core/text/plural';
import { formatRubles, roundMoney, wholeRubles } from '@/model/money/amounts';
import { unpaidPriceOf } from '@/model/money/balance/unpaidPrice';
import { packageOfSession } from '@/model/money/charges/sessionPackage';
import {
  countedContractsOfClient,
  isContractExhausted,
  newestContract,
  runningContracts,
} from '@/model/money/contracts/contractIndex';
import { renewalsOf } from '@/model/money/packages/renewal';
import { openClaims, pendingClaimsTotal } from '@/model/money/payments/paymentClaims';
import { sessionUnits } from '@/model/money/sessionUnits';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { PaymentClaim } from '@/model/records/payment';
import type { LocalDate, Money } from '@/model/records/values';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { byId } from '@/model/slices/sliceIndex';
import { sumPaymentsBetween } from './income';
import { greetingFor } from './loadGrid';
import { recentMonths } from './periodSeries';
import { type Period, periodRangeOf } from './periods';
import { renewalsBetween } from './renewals';
import type { StatsInput } from './statsInput';

/** A client's pace is taken from so many last days. */
const PACE_DAYS = 28;

/** A package that runs out this month. */
export interface RenewalEnding {
  readonly contract: Contract;
  readonly client: Client;
  readonly date: LocalDate;
  /** By its booked sessions, at the client's usual pace, or already. */
  readonly how: 'planned' | 'pace' | 'ended';
  /** What renewing it would bring: today's price of the same package, or what was paid when it is no longer sold. */
  readonly expected: Money;
  /**
   * Decides whether the offer may quote the expected sum as today's price.
   */
  readonly stillSold: boolean;
}

export interface PlanForecast {
  readonly month: Period;
  readonly received: Money;
  /** Payments and claims that wait for a confirmation. */
  readonly pending: Money;
  readonly claims: readonly PaymentClaim[];
  /** Still unpaid on active packages, beyond what the clients have reported. */
  readonly outstanding: Money;
  /** The earliest first. */
  readonly endings: readonly RenewalEnding[];
  readonly renewalsSum: Money;
}

export function planForecast(input: StatsInput, today: LocalDate): PlanForecast {
  const month = periodRangeOf('month', today);
  const claims = openClaims(input.paymentClaims);
  const pendingPayments = input.payments.filter(({ status }) => status === 'pending');
  // Returns an empty or one-item list for flatMap, so contracts of missing or inactive clients
  // drop out and the others gain their client and renewal price.
  const withClient = (contract: Contract) => {
    const client = byId(input.clients).get(contract.clientId);
    return client?.status === 'active' ? [{ contract, client, ...renewalPrice(contract, input) }] : [];
  };
  const active = runningContracts(input.activeContracts)
    .filter(({ status }) => status === 'active')
    .flatMap(withClient);

  // Money already reported is counted under pending, so it is taken off here to avoid counting it
  // twice. With 10 000 unpaid and a pending payment of 4 000, 6 000 remains. The floor of 0 keeps
  // an excess on one package from lowering the others.
  const unreported = ({ contract }: (typeof active)[number]) => {
    const reported =
      sumOf(pendingPayments, ({ contractId, amount }) => (contractId === contract.id ? amount : 0)) +
      pendingClaimsTotal(claims, contract.clientId);
    return Math.max(0, unpaidPriceOf(contract, input) - reported);
  };
  // A used-up package stays open until the coach closes it, so one client may have several of them. One that was issued
  // by mistake and cancelled renews nothing.
  const isRenewed = (contract: Contract) =>
    renewalsOf(contract, input.activeContracts, input).length > 0 ||
    (isContractExhausted(contract) &&
      newestContract(countedContractsOfClient(input.activeContracts, contract.clientId)) !== contract);
  // Two sources: active packages that should run out by the end of the month, and packages that
  // have already ended since its start. Renewed ones are left out of both.
  const endings: RenewalEnding[] = [
    ...active.flatMap((held) => {
      // Used-up packages are skipped here because the second list brings in those that ended this
      // month; taking them twice would double their renewal sum.
      const isOver = isContractExhausted(held.contract) || isRenewed(held.contract);
      const end = isOver ? null : expectedEnd(held.contract, input, today, month.end);
      return end ? { ...held, ...end } : [];
    }),
    ...renewalsBetween(input, month.start, today, today).flatMap(({ contract, endedOn }) =>
      isRenewed(contract)
        ? []
        : withClient(contract).map((held) => ({ ...held, date: endedOn, how: 'ended' as const })),
    ),
  ]
    .filter(({ client }) => !client.hasLeft)
    .sort((a, b) => compareText(a.date, b.date));

  // Received money stops at today, while the endings reach to the end of the month.
  return {
    month,
    received: sumPaymentsBetween(input.payments, month.start, today),
    pending: roundMoney(sumOf([...pendingPayments, ...claims], ({ amount }) => amount)),
    claims,
    outstanding: wholeRubles(sumOf(active, unreported)),
    endings,
    renewalsSum: roundMoney(sumOf(endings, ({ expected }) => expected)),
  };
}

function renewalPrice(
  contract: Contract,
  { services, serviceVariants }: Pick<StatsInput, 'services' | 'serviceVariants'>,
): Pick<RenewalEnding, 'expected' | 'stillSold'> {
  const variant = byId(serviceVariants).get(contract.serviceVariantId ?? '');
  // The variant must be active and its service not archived; a service that isn't found doesn't
  // block the sale.
  const stillSold = variant?.status === 'active' && byId(services).get(variant.serviceId)?.status !== 'archived';
  return { stillSold, expected: stillSold ? variant.price : contract.priceSnapshot };
}

export function leftToGoal({ received }: PlanForecast, goal: Money): Money {
  // Once the goal is reached this stays 0, never negative.
  return Math.max(0, roundMoney(goal - received));
}

/** How many of the earliest renewals close the goal; null when all of them together do not. */
export function renewalsNeeded(forecast: PlanForecast, goal: Money): number | null {
  // Pending and outstanding money is used before any renewals. For a goal of 100 000 with 60 000
  // received, 10 000 pending and 5 000 outstanding, 25 000 is left; renewals of 15 000 and 12 000
  // close it, so the answer is 2.
  let rest = leftToGoal(forecast, goal) - forecast.pending - forecast.outstanding;
  let count = 0;
  for (const { expected } of forecast.endings) {
    // Checked before taking a renewal, so a goal that is already covered gives 0.
    if (rest <= 0) break;
    rest -= expected;
    count++;
  }
  return rest <= 0 ? count : null;
}

/** Helps to choose a goal. */
export function averageMonthHint(input: StatsInput, today: LocalDate): string | null {
  // Months without income are left out of both the sum and the divisor, so they don't lower the
  // average.
  const months = recentMonths(input, today).filter(({ stats }) => stats.received > 0);
  const [first, ...later] = months.map(({ period }) => formatMonthName(period.start));
  if (!first) return null;
  const average = formatRubles(sumOf(months, ({ stats }) => stats.received) / months.length);
  // Names only the first and last month: three months read as a span, a single one stands without
  // a dash.
  return `За ${[first, ...later.slice(-1)].join(' — ')} в среднем ${average} в месяц`;
}

export function renewalOfferMessage({
  contract: { variantName, sessionsLeft },
  client,
  how,
  expected,
  stillSold,
}: RenewalEnding): string {
  // A package with nothing left is called finished even if its ending was found in another way, so
  // the text never offers 0 remaining sessions.
  const state =
    how === 'ended' || sessionsLeft <= 0
      ? `Пакет «${variantName}» закончился.`
      : `В пакете «${variantName}» осталось ${formatSessionCount(sessionsLeft)}.`;
  const price = stillSold ? ` Тот же пакет сейчас стоит ${formatRubles(expected)}.` : '';
  return `${greetingFor(client)} ${state} Продлим?${price}`;
}

function expectedEnd(
  contract: Contract,
  input: StatsInput,
  today: LocalDate,
  monthEnd: LocalDate,
): Pick<RenewalEnding, 'date' | 'how'> | null {
  // A single session isn't a package and has no renewal to expect.
  if (contract.sessionsTotal <= 1) return null;
  const own = sessionsOfClient(input.sessions, contract.clientId);
  // Only bookings from tomorrow to the end of the month that are charged to this package. They
  // must be in time order, since the loop below stops at the one that uses up the rest.
  const booked = own
    .filter(({ status, date }) => status === 'planned' && date > today && date <= monthEnd)
    .filter((session) => packageOfSession(session, input)?.id === contract.id)
    .sort(compareByDateTime);
  let left = contract.sessionsLeft;
  for (const session of booked) {
    // A session may take other than one unit. With 3 left and bookings of 1, 1 and 1, the third
    // booking's date is the end.
    left -= sessionUnits(session);
    if (left <= 0) return { date: session.date, how: 'planned' };
  }
  // Hours that name no package may be booked from week to week, with the next ones still to come.
  if (booked.some(({ contractId }) => contractId === contract.id)) return null;

  // The start is excluded and today included, which makes exactly 28 days.
  const since = addDays(today, -PACE_DAYS);
  // Counts all the client's held sessions, whichever package they belong to. With none there is no
  // pace, and the division below would fail.
  const held = own.filter(({ status, date }) => status === 'done' && date > since && date <= today).length;
  if (held === 0) return null;
  // With 6 sessions left and 8 held in 28 days, 6 × 28 / 8 gives 21 days from today. Rounding up
  // avoids a date before the last session is due.
  const date = addDays(today, Math.ceil((contract.sessionsLeft * PACE_DAYS) / held));
  // An end after this month belongs to a later forecast, so it gives null.
  return date <= monthEnd ? { date, how: 'pace' } : null;
}
