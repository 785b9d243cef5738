/*
 * Describes the figures on the statistics screen: how each is read from the period's stats,
 * formatted, compared with an earlier period and annotated. A metric is a small record with a
 * function that reads its value, so formatting and comparison work from its unit and key. A null
 * value means there is nothing to show or compare, which differs from zero. The remaining
 * functions build the Russian phrases.
 */
import { formatNumberRu } from '@/core/text/numbers';
import { countWithPlural, pickPluralRu } from '@/core/text/plural';
import { formatRubles } from '@/model/money/amounts';
import { percentChange } from './percentChange';
import type { StatsValue } from './periodSeries';
import type { PeriodStats } from './periodStats';
import type { PeriodKind } from './periods';
import { renewalShare } from './renewals';
import type { StatsView } from './statsView';

export type MetricKey = 'received' | 'workouts' | 'price' | 'check' | 'clients' | 'renewals' | 'load' | 'attendance';

export interface StatMetric {
  readonly key: MetricKey;
  readonly title: string;
  readonly unit: '₽' | '%' | '';
  readonly value: StatsValue;
}

/** More is always better. */
export type ChangeTone = 'good' | 'bad' | 'neutral';

export interface MetricComparison {
  readonly text: string;
  readonly tone: ChangeTone;
}

/**
 * Stands outside the list because it is also the fallback for an unknown key.
 */
const RECEIVED: StatMetric = { key: 'received', title: 'Получено', unit: '₽', value: (stats) => stats.received };

export const STAT_METRICS: readonly StatMetric[] = [
  RECEIVED,
  { key: 'workouts', title: 'Тренировки', unit: '', value: (stats) => stats.workouts },
  { key: 'price', title: 'Цена тренировки', unit: '₽', value: (stats) => stats.pricePerWorkout },
  { key: 'check', title: 'Средний чек', unit: '₽', value: (stats) => stats.sales.avg },
  { key: 'clients', title: 'Клиенты', unit: '', value: (stats) => stats.activeClients.length },
  {
    key: 'renewals',
    title: 'Продления',
    unit: '%',
    // Clients who are still deciding are left out of the total: 3 renewed, 1 not and 2 deciding
    // give 75 %.
    value: ({ renewed, notRenewed }) => renewalShare(renewed, renewed + notRenewed),
  },
  { key: 'load', title: 'Загрузка', unit: '%', value: (stats) => stats.load },
  {
    key: 'attendance',
    title: 'Посещаемость',
    unit: '%',
    // The rate is 0 when there were no sessions, so the total is checked to keep an empty period
    // from showing as 0 % attendance.
    value: ({ attendance }) => (attendance.total > 0 ? attendance.rate : null),
  },
];

/**
 * Takes a plain string, so a key that matches no metric still yields a usable one.
 */
export function statMetricByKey(key: string): StatMetric {
  return STAT_METRICS.find((metric) => metric.key === key) ?? RECEIVED;
}

/** «12 500 ₽», «80 %», «14» */
export function formatMetricValue({ unit }: StatMetric, value: number): string {
  // A metric without a unit would end in a space, which the trim removes.
  return unit === '₽' ? formatRubles(value) : `${formatNumberRu(value)} ${unit}`.trim();
}

/** The load already counts what is booked to the period's end, so it is held against a whole period. */
export function comparisonBaseFor({ key }: Pick<StatMetric, 'key'>, view: StatsView): PeriodStats | null {
  return key === 'load' ? view.prevFull : view.prev;
}

/** `when` names the earlier time: «↑ 12 % к мар 2025», «было 80 % за мар 2025». */
export function metricComparison(
  metric: StatMetric,
  current: PeriodStats,
  previous: PeriodStats | null,
  kind: PeriodKind,
  when?: string,
): MetricComparison | null {
  const now = metric.value(current);
  const before = previous && metric.value(previous);
  // Only null stops the comparison. A zero on either side is a real value and goes on.
  if (now === null || before === null) return null;
  const was = `было ${formatMetricValue(metric, before)}${when ? ` за ${when}` : ''}`;

  // Packages are paid for once in several weeks: a per cent from one week to the next would be noise.
  if (kind === 'week' && (metric.key === 'received' || metric.key === 'check')) {
    // The earlier sum is still shown, without a verdict. A sum of zero or below gives no
    // comparison.
    return before > 0 ? { text: was, tone: 'neutral' } : null;
  }
  // Percentages are compared by their difference in points, not by a per cent of a per cent: 80
  // falling to 75 reads «было 80 %» with a bad tone. Differences that round to 0 are neutral.
  if (metric.unit === '%') return { text: was, tone: toneOf(Math.round(now - before)) };
  const change = percentChange(now, before);
  return change === null
    ? null
    : { text: `${changeText(change, ' ')}${when ? ` к ${when}` : ''}`, tone: toneOf(change) };
}

export function toneOf(change: number): ChangeTone {
  if (change === 0) return 'neutral';
  return change > 0 ? 'good' : 'bad';
}

/** «↑ 12 %», «без изменений» */
export function changeText(percent: number, spaceBeforeSign = '\u00a0'): string {
  // The arrow carries the sign, so the number is shown without it: -12 becomes «↓ 12 %».
  if (percent === 0) return 'без изменений';
  return `${percent > 0 ? '↑' : '↓'} ${Math.abs(percent)}${spaceBeforeSign}%`;
}

/**
 * There is no default branch, so under strict type checks a new metric key will not compile until
 * it gets a note here.
 */
export function metricTileNote({ key }: StatMetric, stats: PeriodStats, kind: PeriodKind): string {
  const purchases = countWithPlural(stats.sales.count, 'покупка', 'покупки', 'покупок');
  switch (key) {
    case 'received':
      // Money still awaited takes precedence over the number of purchases.
      return stats.pending > 0 ? `ждём ${formatRubles(stats.pending)}` : purchases;
    case 'workouts':
      // Only a week tells what is still booked; longer periods, and a week with nothing ahead,
      // show the weekly average.
      if (kind === 'week' && stats.plannedWorkouts > 0) return `ещё ${stats.plannedWorkouts} записано`;
      return workoutsPerWeekText(stats);
    case 'price':
      return `отработано ${formatRubles(stats.earned)}`;
    case 'check':
      return `${purchases} на ${formatRubles(stats.sales.sum)}`;
    case 'clients': {
      const count = stats.newClients.length;
      return count > 0 ? countWithPlural(count, 'новый', 'новых', 'новых') : 'новых нет';
    }
    case 'renewals':
      return renewalSummaryText(stats);
    case 'load':
      return stats.capacity > 0 ? `${busyOfCapacityText(stats)} ч` : 'нет рабочих часов';
    case 'attendance':
      return `${formatCancelCount(stats.cancelled)} · ${formatNoShowCount(stats.noShow)}`;
  }
}

export function renewalSummaryText({ renewed, notRenewed, deciding }: PeriodStats): string {
  // Zero counts become false and are filtered out: 2 renewed, 1 not and 0 deciding read «2
  // продлили · 1 нет». If nothing remains, the fallback phrase is used.
  const parts = [
    renewed > 0 && `${renewed} ${pickPluralRu(renewed, 'продлил', 'продлили', 'продлили')}`,
    notRenewed > 0 && `${notRenewed} нет`,
    deciding > 0 && `${deciding} ${pickPluralRu(deciding, 'решает', 'решают', 'решают')}`,
  ];
  return parts.filter(Boolean).join(' · ') || 'пакеты не кончались';
}

export function workoutsPerWeekText(stats: PeriodStats): string {
  // Twelve workouts over four weeks give «≈ 3 в неделю».
  return `≈ ${formatNumberRu(stats.workouts / stats.weeks)} в неделю`;
}

export function busyOfCapacityText({ hours, plannedHours, capacity }: PeriodStats): string {
  // Booked hours count as busy along with the held ones: 20 held and 5 planned are 25 of the
  // capacity.
  return `${formatNumberRu(hours + plannedHours, 1)} из ${formatNumberRu(capacity, 1)}`;
}

export function formatCancelCount(n: number): string {
  return countWithPlural(n, 'отмена', 'отмены', 'отмен');
}

export function formatNoShowCount(n: number): string {
  return countWithPlural(n, 'неявка', 'неявки', 'неявок');
}

export function formatPackageCount(n: number): string {
  return countWithPlural(n, 'пакет', 'пакета', 'пакетов');
}

/** «против 4 пакетов» */
export function formatPackageCountGenitive(n: number): string {
  // In the genitive only the form for one stands apart: 21 takes «пакета», while 2 and 5 both take
  // «пакетов».
  return countWithPlural(n, 'пакета', 'пакетов', 'пакетов');
}
