/*
 * Computes the figures of an export, for the whole period and month by month, from the rows
 * already collected in ExportData. The same helpers count visits, money and tonnage for both, so
 * the two levels cannot follow different definitions. Monthly rows are built from a complete run
 * of month keys, into which the grouped data is then looked up.
 */
import { sumOf } from '@/core/arithmetic';
import { MONTH_NAMES } from '@/core/dates/calendarNames';
import { shiftMonth } from '@/core/dates/weeksAndMonths';
import { roundMoney } from '@/model/money/amounts';
import type { Money } from '@/model/records/values';
import { groupBy, NONE } from '@/model/slices/sliceIndex';
import type { ExportPayment, ExportVisit } from './exportBooks';
import type { ExportData } from './exportData';
import type { ExportSetRow } from './exportSets';

/**
 * The visit counters come from countVisits by type, so a counter added there appears in each month
 * too.
 */
export interface ExportMonth extends ReturnType<typeof countVisits> {
  readonly label: string;
  readonly paid: Money;
  /** In tonnes. */
  readonly tonnage: number;
  /**
   * Runs parallel to data.keyLifts.names; a month without an entry gets a null for each name.
   */
  readonly lifts: readonly (number | null)[];
}

export interface ExportTotals {
  readonly byMonth: readonly ExportMonth[];
  readonly coachPlanned: number;
  readonly coachDone: number;
  /** A fraction. */
  readonly attendance: number;
  readonly paid: Money;
  readonly perSession: Money | null;
  readonly workoutsTotal: number;
  /** In kg. */
  readonly tonnageTotal: number;
}

export function computeExportTotals(data: ExportData): ExportTotals {
  const { done, own } = countVisits(data.visits);
  // Everything but own workouts counts as planned, cancelled and missed visits included. Of 10
  // visits with 2 own and 6 done, attendance is 6 / 8 = 0.75.
  const coachPlanned = data.visits.length - own;
  // The price per session divides the sum of prices by the sum of sessions, so large packs weigh
  // more: 10 for 20 000 and 5 for 12 500 give 32 500 / 15, rounded to 2167. Packs with no price or
  // no sessions stay out of both sums, and when none is left the result is null, not a division by
  // zero.
  const priced = data.packs.filter(({ total, price }) => total > 0 && price > 0);
  return {
    byMonth: monthRows(data),
    coachPlanned,
    coachDone: done,
    attendance: coachPlanned > 0 ? done / coachPlanned : 0,
    paid: paidOf(data.payments),
    perSession:
      priced.length > 0 ? Math.round(sumOf(priced, ({ price }) => price) / sumOf(priced, ({ total }) => total)) : null,
    workoutsTotal: data.workouts.coach + data.workouts.own,
    tonnageTotal: tonnageOf(data.sets),
  };
}

/**
 * Lists the months as yyyy-mm with both ends included: from 2024-11-20 to 2025-01-05 there are
 * three keys. Months in which nothing happened get a key too, so they still have a row.
 */
function monthKeysOfPeriod({ start, to }: Pick<ExportData, 'start' | 'to'>): string[] {
  const keys = [start.slice(0, 7)];
  for (let key = shiftMonth(start.slice(0, 7), 1); key <= to.slice(0, 7); key = shiftMonth(key, 1)) keys.push(key);
  return keys;
}

export function countVisits(visits: readonly ExportVisit[]) {
  const count = (wanted: ExportVisit['status']) => visits.filter(({ status }) => status === wanted).length;
  return {
    done: count('done'),
    own: count('own'),
    cancelled: count('cancelled') + count('called_off'),
    missed: count('late') + count('no_show'),
  };
}

/**
 * Dividing by 100 before rounding keeps one decimal: 12 340 kg becomes 123 and then 12.3 t.
 */
export const toTonnes = (kg: number) => Math.round(kg / 100) / 10;

function monthRows(data: ExportData): ExportMonth[] {
  const keys = monthKeysOfPeriod(data);
  const byMonth = <T extends { readonly date: string }>(rows: readonly T[]) =>
    groupBy(rows, ({ date }) => date.slice(0, 7));
  const [visits, payments, sets] = [byMonth(data.visits), byMonth(data.payments), byMonth(data.sets)];
  return keys.map((key) => {
    // Month names are indexed from 0, so the key 2025-03 takes index 2. The label below adds the
    // year to every month once there are more than 12, otherwise just to those outside the final
    // year.
    const month = MONTH_NAMES[Number(key.slice(5)) - 1]?.slice(0, 3) ?? '';
    return {
      label: keys.length > 12 || key.slice(0, 4) !== data.to.slice(0, 4) ? `${month} ${key.slice(2, 4)}` : month,
      ...countVisits(visits.get(key) ?? NONE),
      paid: paidOf(payments.get(key) ?? NONE),
      tonnage: toTonnes(tonnageOf(sets.get(key) ?? NONE)),
      lifts: data.keyLifts.byMonth.get(key) ?? data.keyLifts.names.map(() => null),
    };
  });
}

/**
 * A forgiven payment stays among the rows but adds no money. Rounding is done once, on the sum.
 */
function paidOf(payments: readonly ExportPayment[]): Money {
  return roundMoney(sumOf(payments, ({ kind, amount }) => (kind === 'forgiven' ? 0 : amount)));
}

const tonnageOf = (sets: readonly ExportSetRow[]) => sumOf(sets, ({ tonnage }) => tonnage ?? 0);
