/*
 * Estimates what could bring the practice more money and lists the suggestions by size of gain.
 * Each rule looks at one side of the business, reads its figures from the statistics modules and
 * returns either a complete suggestion or null when its conditions do not hold. The nulls are
 * dropped and the rest sorted, so the rules do not depend on each other or on their order. A
 * suggestion carries ready texts, the factors behind its sum and the action to open, so whoever
 * shows it has nothing to calculate.
 */
import { sumOf } from '@/core/arithmetic';
import { formatDateRange, monthNamePrepositional } from '@/core/dates/dateTexts';
import { addDays, toLocalDateFromIso } from '@/core/dates/localDate';
import { shiftMonthStart } from '@/core/dates/weeksAndMonths';
import { formatDecimalComma } from '@/core/text/numbers';
import { pickPluralRu } from '@/core/text/plural';
import { withoutDeletedClients } from '@/model/clients/withoutDeletedClients';
import { formatRubles, roundToHundred } from '@/model/money/amounts';
import { findContract, runningContracts } from '@/model/money/contracts/contractIndex';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { ServiceSessionType } from '@/model/records/service';
import type { LocalDate, Money } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import {
  buildLoadGrid,
  eveningClients,
  freestMorningDays,
  isMorningUnderused,
  monthlyGainOf,
  WEEKS_PER_MONTH,
} from './loadGrid';
import { recentMonths } from './periodSeries';
import { computePeriodStats, type PeriodStats, sumEarned } from './periodStats';
import { yearStartOf } from './periods';
import { firstPackageOutcome, renewalRate, salesInOrder } from './renewals';
import { groupSessionsBySlot } from './sessionSlots';
import { earningsBetween, type StatsInput, sessionsBetween } from './statsInput';

/** One factor of an estimate. */
interface LeverTerm {
  readonly icon: 'repeat' | 'wallet' | 'calendar' | 'clock' | 'plus' | 'trend';
  readonly value: string;
  readonly label: string;
}

interface LeverBar {
  readonly label: string;
  readonly value: string;
  /** From 0 to 1. */
  readonly share: number;
  readonly tone: 'good' | 'bad' | 'muted';
}

/**
 * The kind decides which data comes along, so check it before reading clients or days.
 */
export type LeverAction =
  | { readonly kind: 'calendar' | 'services' }
  | { readonly kind: 'clients'; readonly title: string; readonly clients: readonly Client[] }
  | { readonly kind: 'morning'; readonly clients: readonly Client[]; readonly days: readonly string[] };

/** A suggestion of what would bring more money, with the sum behind it. */
export interface GrowthLever {
  readonly key: 'cancels' | 'first' | 'morning' | 'price' | 'split';
  readonly title: string;
  readonly value: Money;
  readonly valueText: string;
  readonly unit: string;
  readonly note: string;
  readonly terms: readonly LeverTerm[];
  readonly bars?: readonly LeverBar[];
  readonly actionLabel: string;
  readonly action: LeverAction;
}

/**
 * Rubles added to the price of one workout. The estimate and the factor shown beside it both use
 * this constant and so cannot disagree.
 */
const PRICE_STEP = 100;
const WEEKS_TERM: LeverTerm = { icon: 'clock', value: formatDecimalComma(WEEKS_PER_MONTH), label: 'нед.' };

/** The largest gain first. `month` is this month up to today. */
export function growthLevers(input: StatsInput, today: LocalDate, month: PeriodStats): readonly GrowthLever[] {
  // A month without a price per workout passes 0 to the morning rule, which then makes no
  // suggestion.
  return [
    cancelsLever(month),
    firstPackageLever(input, today),
    morningLever(input, today, month.pricePerWorkout ?? 0),
    priceLever(input, today),
    splitLever(input, today),
  ]
    .filter((lever) => lever !== null)
    .sort((a, b) => b.value - a.value);
}

/** The day on which a package of the catalogue was last sold dearer than the time before. */
export function lastPriceRiseDate(contracts: readonly Contract[]): LocalDate | null {
  // Holds the latest price of each catalogue package while the sales are walked from the oldest to
  // the newest. In any other order a fall in price could pass for a rise.
  const lastPrices = new Map<string, Money>();
  let rise: string | null = null;
  for (const { serviceVariantId, priceSnapshot, createdAt } of salesInOrder(contracts)) {
    // A sale outside the catalogue has no earlier price to be compared with.
    if (!serviceVariantId) continue;
    // The first sale of a package is compared with its own price and so is never a rise. Later
    // rises overwrite earlier ones, which leaves the last.
    if (priceSnapshot > (lastPrices.get(serviceVariantId) ?? priceSnapshot)) rise = createdAt;
    lastPrices.set(serviceVariantId, priceSnapshot);
  }
  return rise && toLocalDateFromIso(rise);
}

/** An hour that two clients share earns twice and counts once. */
function earnedPerHourByType(input: StatsInput, from: LocalDate, to: LocalDate, type: ServiceSessionType): number {
  // Serves sessions and earnings alike, since both may name a contract. Those that name none, or
  // one that is not found, belong to no type and are left out of both sides of the division.
  const isOfType = ({ contractId }: { readonly contractId?: string | null }) =>
    findContract(input.activeContracts, contractId)?.sessionTypeSnapshot === type;
  // Two clients who train together fall into one slot. If each brings 1,500, the hour has earned
  // 3,000, not 1,500.
  const slots = groupSessionsBySlot(sessionsBetween(input.sessions, from, to).filter(isOfType), from, to, 'done');
  return slots.length > 0 ? sumEarned(earningsBetween(input, from, to).filter(isOfType)) / slots.length : 0;
}

function cancelsLever({ cancelled, cancelledCharged, pricePerWorkout, from, to }: PeriodStats): GrowthLever | null {
  // Cancellations that were charged have already been paid for, so just the rest counts as lost.
  const uncharged = cancelled - cancelledCharged;
  // Without a price, or with a price of 0, there is no sum to show.
  if (uncharged <= 0 || !pricePerWorkout) return null;
  const value = roundToHundred(uncharged * pricePerWorkout);
  return {
    key: 'cancels',
    title: 'Отмены без списания',
    value,
    valueText: `до ${formatRubles(value)}`,
    unit: `в ${monthNamePrepositional(from)}`,
    note: `Не списаны · ${formatDateRange(from, to, to)}`,
    terms: [
      { icon: 'repeat', value: String(uncharged), label: pickPluralRu(uncharged, 'отмена', 'отмены', 'отмен') },
      moneyTerm(pricePerWorkout),
    ],
    actionLabel: 'Перенести отмены',
    action: { kind: 'calendar' },
  };
}

function firstPackageLever(input: StatsInput, today: LocalDate): GrowthLever | null {
  const { ended, lostClientIds } = firstPackageOutcome(input, today);
  // A lost client who has been deleted is not found and drops out, so the list holds people who
  // can still be contacted.
  const clients = lostClientIds.flatMap((id) => byId(withoutDeletedClients(input.clients)).get(id) ?? []);
  // Each month's income is divided among that month's active clients first, and the monthly
  // results are averaged afterwards. A month without clients gives 0 instead of a division by
  // zero.
  const perClient = recentAverage(input, today, ({ received, activeClients: { length } }) =>
    length > 0 ? received / length : 0,
  );
  if (clients.length === 0 || perClient <= 0) return null;
  // This is the gain from keeping one client. It is not multiplied by the number of those who
  // left.
  const value = roundToHundred(perClient);
  return {
    key: 'first',
    title: 'Первый пакет',
    ...monthlyGain(value),
    note: `${clients.length} из ${ended} не ${pickPluralRu(clients.length, 'продлил', 'продлили', 'продлили')} первый пакет`,
    terms: [moneyTerm(value, 'в месяц с каждого, кто остался')],
    actionLabel: 'Кому предложить',
    action: { kind: 'clients', title: 'Не продлили первый пакет', clients },
  };
}

function morningLever(input: StatsInput, today: LocalDate, price: Money): GrowthLever | null {
  const grid = buildLoadGrid(input, today);
  const clients = eveningClients(input, today);
  // All of these are needed: a known grid, mornings with room, a price to multiply and someone who
  // trains in the evening and could be asked to move.
  if (!grid || !isMorningUnderused(grid) || price <= 0 || clients.length === 0) return null;
  const { morning, evening } = grid.totals;
  // May be empty even when the mornings as a whole are underused, in which case the note leaves
  // the days out.
  const days = freestMorningDays(grid);
  const free = `Утром свободно ≈ ${Math.round(morning.freePerWeek)}\u00a0ч в неделю`;
  return {
    key: 'morning',
    title: 'Утро свободно',
    ...monthlyGain(monthlyGainOf(price)),
    note: days.length > 0 ? `${free} · ${days.join(', ')}` : free,
    terms: [{ icon: 'calendar', value: '1', label: 'в нед.' }, WEEKS_TERM, moneyTerm(price)],
    bars: [
      { label: 'Вечер', value: `${evening.load}\u00a0%`, share: evening.load / 100, tone: 'bad' },
      { label: 'Утро', value: `${morning.load}\u00a0%`, share: morning.load / 100, tone: 'good' },
    ],
    actionLabel: 'Предложить утро',
    action: { kind: 'morning', clients, days },
  };
}

/** The last rise cost no clients, so the next one may not either. */
function priceLever(input: StatsInput, today: LocalDate): GrowthLever | null {
  const rise = lastPriceRiseDate(input.activeContracts);
  // Workouts in an average recent month, the number that a higher price would apply to.
  const workouts = recentAverage(input, today, (stats) => stats.workouts);
  // Dates are ISO strings, so comparing them as text compares them as days. A rise dated after
  // today has no results yet.
  if (!rise || rise > today || workouts <= 0) return null;
  // Gives the renewal rate and the price per workout of one stretch, or null when it has no rate
  // to compare.
  const over = (from: LocalDate, to: LocalDate) => {
    const rate = renewalRate(input, from, to, today);
    return rate === null ? null : { rate, price: computePeriodStats(input, from, to, today).pricePerWorkout ?? 0 };
  };
  // The two stretches meet without overlapping: for a rise on 10 December the first ends on the
  // 9th and the second starts on the 10th.
  const before = over(shiftMonthStart(rise, -6), addDays(rise, -1));
  const after = over(rise, today);
  // The price per workout must really have grown, and the renewal rate must be at least as high as
  // before; an equal rate passes. As the later price is then above the earlier one, it can also be
  // the divisor for the bars below.
  if (!before || !after || after.price <= before.price || after.rate < before.rate) return null;
  return {
    key: 'price',
    title: 'Цена',
    ...monthlyGain(roundToHundred(workouts * PRICE_STEP)),
    note: `Продления ${before.rate}\u00a0% → ${after.rate}\u00a0% — клиенты не ушли`,
    terms: [
      { icon: 'plus', value: `${PRICE_STEP}\u00a0₽`, label: 'к цене' },
      { icon: 'calendar', value: String(Math.round(workouts)), label: 'трен.' },
    ],
    bars: [
      { label: 'До', value: formatRubles(before.price), share: before.price / after.price, tone: 'muted' },
      { label: 'После', value: formatRubles(after.price), share: 1, tone: 'good' },
    ],
    actionLabel: 'Услуги и цены',
    action: { kind: 'services' },
  };
}

function splitLever(input: StatsInput, today: LocalDate): GrowthLever | null {
  // Both types are measured from the start of the year, so they compare the same season.
  const pair = earnedPerHourByType(input, yearStartOf(today), today, 'pair');
  const personal = earnedPerHourByType(input, yearStartOf(today), today, 'personal');
  // Clients who hold a personal package now are the ones who could share their hour. One with two
  // packages appears twice among these ids but once in the filtered clients.
  const ownerIds = runningContracts(input.activeContracts)
    .filter(({ status, sessionTypeSnapshot }) => status === 'active' && sessionTypeSnapshot === 'personal')
    .map(({ clientId }) => clientId);
  const clients = input.clients.filter(({ id, status }) => status === 'active' && ownerIds.includes(id));
  // Without paid personal hours there is nothing to compare with, and a pair hour that earns no
  // more is no reason to suggest one.
  if (pair <= personal || personal <= 0 || clients.length === 0) return null;
  return {
    key: 'split',
    title: 'Сплит выгоднее',
    ...monthlyGain(monthlyGainOf(pair - personal)),
    note: 'Тот же час — двое клиентов',
    terms: [{ icon: 'trend', value: formatRubles(pair - personal), label: 'за час' }, WEEKS_TERM],
    bars: [
      { label: 'Сплит', value: formatRubles(pair), share: 1, tone: 'good' },
      { label: 'Персон.', value: formatRubles(personal), share: personal / pair, tone: 'muted' },
    ],
    actionLabel: 'Кому предложить пару',
    action: { kind: 'clients', title: 'На персональных пакетах', clients },
  };
}

/** Months in which nothing happened count too. */
function recentAverage(input: StatsInput, today: LocalDate, value: (stats: PeriodStats) => number): number {
  // Needs at least one month, because the sum is divided by their number. With 21,000 in one month
  // and nothing in two others the average is 7,000.
  const months = recentMonths(input, today);
  return sumOf(months, ({ stats }) => value(stats)) / months.length;
}

/**
 * Spread into a suggestion so that the number used for sorting and the text on show come from the
 * same value.
 */
function monthlyGain(value: Money): Pick<GrowthLever, 'value' | 'valueText' | 'unit'> {
  return { value, valueText: `+${formatRubles(value)}`, unit: 'в месяц' };
}

function moneyTerm(amount: Money, label = ''): LeverTerm {
  return { icon: 'wallet', value: formatRubles(amount), label };
}
