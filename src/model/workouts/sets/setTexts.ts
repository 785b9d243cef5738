import { roundTo } from '@/core/arithmetic';
import { formatDecimalComma, formatNumberRu } from '@/core/text/numbers';
import { countWithPlural } from '@/core/text/plural';
import type { CardioMetrics, DropSet, PlannedSet } from '@/model/records/setPlan';
import { CARDIO_METRICS, type CardioMetricKey } from './cardio';

/** A set without repetitions is one of cardio, also when nothing was entered for it. */
export function cardioOf(set: { readonly reps: number; readonly cardio?: CardioMetrics | undefined }) {
  return set.cardio ?? (set.reps === 0 ? {} : undefined);
}

/** «80 × 10 ↘ 60 × 8», or the values of a cardio set. */
export function formatSetText(set: PlannedSet): string {
  const cardio = cardioOf(set);
  if (cardio) return formatCardioSummary(cardio, set.weight) || 'кардио';
  return [set, ...(set.drops ?? [])].map(formatSetPart).join(' ↘ ');
}

export function formatSetPart({ reps, weight }: DropSet): string {
  return weight !== undefined && weight > 0 ? `${formatDecimalComma(weight)} × ${reps}` : `× ${reps}`;
}

export function formatSetWeight(weight: number | null | undefined): string {
  return typeof weight === 'number' ? `${formatDecimalComma(weight)} кг` : 'без веса';
}

/** The weight of a dumbbell exercise is that of one hand. */
export function formatPairWeight(weightText: string, paired: boolean): string {
  return paired ? `2×${weightText}` : weightText;
}

export function formatSetCount(count: number): string {
  return countWithPlural(count, 'подход', 'подхода', 'подходов');
}

export function formatCardioSummary(metrics: CardioMetrics | undefined, weight?: number | null): string {
  if (!metrics) return '';
  const parts = CARDIO_METRICS.flatMap(({ key, unit }) => {
    const value = metrics[key];
    if (value === undefined) return [];
    return key === 'durationSec' ? formatDurationText(value) : `${formatCardioValue(key, value)} ${unit}`;
  });
  return (typeof weight === 'number' ? [formatSetWeight(weight), ...parts] : parts).join(' · ');
}

export function formatDurationText(seconds: number): string {
  // Rounded first: 119.6 s are «2 мин», not «1 мин 60 с».
  const whole = Math.round(seconds);
  const minutes = Math.floor(whole / 60);
  const rest = whole % 60;
  if (minutes === 0) return `${rest} с`;
  return rest === 0 ? `${minutes} мин` : `${minutes} мин ${rest} с`;
}

/** The number alone, in the unit that the metric is shown in. */
export function formatCardioValue(key: CardioMetricKey, value: number): string {
  const digits = CARDIO_METRICS.find((metric) => metric.key === key)?.digits ?? 0;
  return formatCardioNumber(key === 'durationSec' ? value / 60 : value, digits);
}

function formatCardioNumber(value: number, digits: number): string {
  return formatNumberRu(roundTo(value, digits), digits);
}
