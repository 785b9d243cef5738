/*
 * Builds the short Russian explanation shown for a statistics figure. The metric key selects one
 * builder, which takes ready numbers from the period's stats and, where those aren't enough, goes
 * back to the raw input for names, prices, renewals or lapsed clients. Some builders compare with
 * the previous period and must cope with its absence. Most of them return null when the period
 * offers nothing to explain, while those for clients and renewals always have a sentence.
 */
import { sumOf } from '@/core/arithmetic';
import { formatDateRange } from '@/core/dates/dateTexts';
import { listOfNames } from '@/core/text/listOfNames';
import { formatNumberRu } from '@/core/text/numbers';
import { countWithPlural, daysWord, formatSessionCount, formatWorkoutCount, pickPluralRu } from '@/core/text/plural';
import { formatRubles, wholeRubles } from '@/model/money/amounts';
import { firstNameOf } from '@/model/profile/personName';
import type { LocalDate } from '@/model/records/values';
import { priceList } from '@/model/services/priceList';
import { byId } from '@/model/slices/sliceIndex';
import { lapsedClients } from './activity';
import { heldSlotsBetween, type PeriodStats } from './periodStats';
import { type PeriodKind, yearStartOf } from './periods';
import { renewalRate, renewalsBetween } from './renewals';
import { workoutKeyOf } from './sessionSlots';
import {
  busyOfCapacityText,
  formatCancelCount,
  formatNoShowCount,
  formatPackageCount,
  formatPackageCountGenitive,
  type MetricKey,
} from './statMetrics';
import { earningsBetween, type StatsInput, sessionsBetween } from './statsInput';
import type { StatsView } from './statsView';

export const FIRST_PERIOD_NOTES: Readonly<Partial<Record<PeriodKind, string>>> = {
  week: 'Первая неделя в приложении — сравнения появятся со следующей.',
  month: 'Первый месяц в приложении — сравнения появятся со следующего.',
};

/** One sentence on why the figure is what it is; null when there is nothing to say. */
export function metricWhyText(key: MetricKey, view: StatsView, input: StatsInput, today: LocalDate): string | null {
  // The previous period may be null, so builders that compare take it as an optional base.
  const { stats, prev } = view;
  switch (key) {
    case 'received':
      return whyReceived(stats, prev);
    case 'workouts':
      return whyWorkouts(stats, prev, input, today);
    case 'price':
      return whyPrice(stats, input);
    case 'check':
      return whyCheck(stats, prev);
    case 'clients':
      return whyClients(view, input, today);
    case 'renewals':
      return whyRenewals(stats, input, today);
    case 'load':
      return whyLoad(stats, input);
    case 'attendance':
      return whyAttendance(stats);
  }
}

function whyReceived({ sales, received }: PeriodStats, base: PeriodStats | null): string | null {
  // No average check means no sales to describe. Money may still have come in for earlier
  // purchases, and only then is there something to say.
  if (sales.avg === null) return received > 0 ? 'Новых пакетов не продано — пришли оплаты прошлых покупок.' : null;
  const sold = soldText(sales.count);
  const check = `средний чек ${formatRubles(sales.avg)}`;
  // Covers a missing base, a base without sales and an average of 0: with nothing to compare
  // against, the sum is told instead.
  if (!base?.sales.avg) return `${sold} на ${formatRubles(sales.sum)}, ${check}.`;
  if (base.sales.count !== sales.count) return `${sold} против ${base.sales.count}; ${check}.`;
  // The counts are equal here, so the average check carries the comparison.
  return `Пакетов продано столько же — ${sales.count}, ${check} против ${formatRubles(base.sales.avg)}.`;
}

/** «Продан 1 пакет», «Продано 5 пакетов» */
function soldText(count: number): string {
  return `${pickPluralRu(count, 'Продан', 'Продано', 'Продано')} ${formatPackageCount(count)}`;
}

function whyWorkouts(stats: PeriodStats, base: PeriodStats | null, input: StatsInput, today: LocalDate): string | null {
  const names = stats.newClients.map((id) => firstNameOf(nameOf(input, id)));
  const newcomers =
    names.length > 0 ? `: ${names.length === 1 ? 'новый клиент' : 'новые клиенты'} — ${listOfNames(names)}` : '';
  // A base with no money, visits or sales is treated as no base, even if it has cancellations;
  // otherwise the text would compare with an empty period.
  if (base && (base.received > 0 || base.visits > 0 || base.sales.count > 0)) {
    const against = `${formatNumberRu(base.workouts)} за ${formatDateRange(base.from, base.to, today)}`;
    return `${formatNumberRu(stats.workouts)} против ${against}${newcomers}. Отмен ${stats.cancelled} против ${base.cancelled}.`;
  }
  return stats.workouts > 0 ? `${formatWorkoutCount(stats.workouts)}${newcomers}.` : null;
}

function whyPrice({ pricePerWorkout, earned, workouts, from, to }: PeriodStats, input: StatsInput): string | null {
  // Without a price per workout there is no average to explain.
  if (pricePerWorkout === null) return null;
  const prices = priceListLines(input);
  // One held slot with more than one client is enough for the note about pairs.
  const hadPairs = heldSlotsBetween(input, from, to).some(({ clientIds }) => clientIds.length > 1);
  return [
    `Отработано ${formatRubles(earned)} за ${formatNumberRu(workouts)} ${pickPluralRu(workouts, 'тренировку', 'тренировки', 'тренировок')}.`,
    prices.length > 0 && `По прайсу: ${prices.join(', ')}.`,
    hasUnpriced(input, from, to) && 'Часть тренировок без цены: они считаются по 0 ₽.',
    hadPairs && 'Час сплита на двоих поднимает среднюю.',
  ]
    .filter(Boolean)
    .join(' ');
}

/** Some workouts have earned nothing. One of a pair may have paid for both. */
function hasUnpriced(input: StatsInput, from: LocalDate, to: LocalDate): boolean {
  // Ids of sessions that earned a positive amount; entries of 0 don't count as priced.
  const earned = new Set(earningsBetween(input, from, to).flatMap((it) => (it.amount > 0 ? it.sessionId : [])));
  const held = sessionsBetween(input.sessions, from, to).filter(({ status }) => status === 'done');
  // Moves from sessions to workouts: if one session of a pair earned and the other didn't, their
  // shared key is priced and neither is reported. Comparing by session id would flag the second
  // one wrongly.
  const priced = new Set(held.filter(({ id }) => earned.has(id)).map(workoutKeyOf));
  return held.some((session) => !priced.has(workoutKeyOf(session)));
}

function priceListLines({ services, serviceVariants }: StatsInput): readonly string[] {
  return priceList(services, serviceVariants).flatMap(({ service: { name }, variants }) => {
    // Price of one session in each variant: 10 sessions for 20 000 give 2 000. Variants with no
    // sessions are left out, which also avoids dividing by zero.
    const prices = variants
      .filter(({ sessionsCount }) => sessionsCount > 0)
      .map(({ price, sessionsCount }) => wholeRubles(price / sessionsCount));
    // Must come before the minimum and maximum, which are infinite for an empty list.
    if (prices.length === 0) return [];
    const [min, max] = [Math.min(...prices), Math.max(...prices)];
    // Prices of 2 000 and 2 500 read as a range; when they are equal only one number is shown.
    return `${name} — ${min < max ? `${formatNumberRu(min)}–` : ''}${formatRubles(max)}`;
  });
}

function whyCheck({ sales }: PeriodStats, base: PeriodStats | null): string | null {
  if (sales.count === 0) return null;
  // A contract for more than one session counts as a package, the others as single sessions.
  const packages = sales.contracts.filter(({ sessionsTotal }) => sessionsTotal > 1);
  // Only a mix needs this explanation, because singles pull the average check down or up. With one
  // single and packages at 20 000 and 24 000 the text says 1 of 3 purchases and an average of 22
  // 000 without it. It takes precedence over the comparison below.
  if (packages.length > 0 && packages.length < sales.count) {
    const average = formatRubles(sumOf(packages, ({ priceSnapshot }) => priceSnapshot) / packages.length);
    const singles = sales.count - packages.length;
    const what = singles === 1 ? 'разовое занятие. Без него' : 'разовые занятия. Без них';
    return `${singles} из ${countWithPlural(sales.count, 'покупки', 'покупок', 'покупок')} — ${what} средний чек — ${average}.`;
  }
  if (!base?.sales.count) return null;
  const before = `${formatPackageCountGenitive(base.sales.count)} на ${formatRubles(base.sales.sum)}`;
  return `${soldText(sales.count)} на ${formatRubles(sales.sum)} против ${before}.`;
}

function whyClients({ stats, current }: StatsView, input: StatsInput, today: LocalDate): string {
  const names = stats.newClients.map((id) => nameOf(input, id));
  const newcomers = names.length > 0 ? `Новые — ${listOfNames(names)}.` : 'Новых нет.';
  // Lapsed clients are counted as of today, so they are mentioned only for the current period, and
  // only the first of the list is named.
  const [lapsed] = current ? lapsedClients(input, today) : [];
  if (!lapsed) return newcomers;
  const left = lapsed.sessionsLeft > 0 ? `, в пакете ${formatSessionCount(lapsed.sessionsLeft)}` : '';
  return `${newcomers} ${lapsed.client.gender === 'female' ? 'Пропала' : 'Пропал'} ${lapsed.client.name}: ${lapsed.days} ${daysWord(lapsed.days)} без тренировок${left}.`;
}

function whyRenewals({ from, to, renewed, notRenewed }: PeriodStats, input: StatsInput, today: LocalDate): string {
  const ended = renewalsBetween(input, from, to, today);
  if (ended.length === 0) return 'Пакеты в этом периоде не заканчивались.';
  // Clients whose packages ended but who are still deciding; they are named apart from the renewed
  // and not renewed counts.
  const deciding = ended.flatMap(({ waiting, contract }) =>
    waiting ? firstNameOf(nameOf(input, contract.clientId)) : [],
  );
  // Runs from the start of this year to today, whichever period is on screen, so it gives a wider
  // background to the period's own numbers. A null rate drops the sentence.
  const yearRate = renewalRate(input, yearStartOf(today), today, today);
  return [
    `Из ${countWithPlural(ended.length, 'закончившегося пакета', 'закончившихся пакетов', 'закончившихся пакетов')} продлили ${renewed}`,
    notRenewed > 0 ? `, не продлили ${notRenewed}` : '',
    deciding.length > 0 ? `, ${deciding.length === 1 ? 'решает' : 'решают'} ${listOfNames(deciding)}.` : '.',
    yearRate === null ? '' : ` За ${today.slice(0, 4)} — ${yearRate} %.`,
  ].join('');
}

function whyLoad(stats: PeriodStats, { availabilityRules }: StatsInput): string | null {
  // Having no rules at all is something the coach can fix, so it gets a hint; rules with zero
  // capacity in this period give null.
  if (availabilityRules.length === 0)
    return 'Задайте рабочие часы в «Профиль → Рабочие часы» — тогда покажем загрузку.';
  if (stats.capacity === 0) return null;
  // Planned hours are part of the busy ones, so they are worded as a share of them and not as an
  // addition.
  const ahead = stats.plannedHours > 0 ? `; ${formatNumberRu(stats.plannedHours, 1)} ч из них — записано вперёд` : '';
  return `Занято ${busyOfCapacityText(stats)} рабочих часов${ahead}.`;
}

function whyAttendance({ attendance, cancelled, cancelledCharged, noShow, chargedSum }: PeriodStats): string | null {
  // Without any attendance to count, the line would be a row of zeros.
  if (attendance.total === 0) return null;
  const charged = chargedSum > 0 ? ` Списано за отмены и неявки ${formatRubles(chargedSum)}.` : '';
  return `${formatCancelCount(cancelled)}, из них ${cancelledCharged} со списанием по регламенту; ${formatNoShowCount(noShow)}.${charged}`;
}

function nameOf({ clients }: StatsInput, clientId: string): string {
  // A client missing from the list still gets a neutral word, so the sentence stays readable.
  return byId(clients).get(clientId)?.name ?? 'Клиент';
}
