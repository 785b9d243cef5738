/*
 * Builds the Russian wording for rewards, their periods and hours. The period texts first look for
 * a month name and fall back to the wording for a year when there is none.
 */
import { roundTo } from '@/core/arithmetic';
import { MONTH_NAMES, MONTH_NAMES_GENITIVE, MONTH_NAMES_PREPOSITIONAL } from '@/core/dates/calendarNames';
import { splitLocalDate } from '@/core/dates/localDate';
import { formatDecimalComma } from '@/core/text/numbers';
import type { RewardGrant } from '@/model/records/reward';

// A period is a month, YYYY-MM, or a year, YYYY.

export function rewardLabel({ reward, percent }: Pick<RewardGrant, 'reward' | 'percent'>): string {
  // A discount stored without a percent reads as 0%.
  return reward === 'gift' ? 'подарочная тренировка' : `скидка ${percent ?? 0}% на блок`;
}

/** «в марте», «в 2026 году» */
export function rewardPeriodPhrase(period: string): string {
  return `в ${monthOf(period, MONTH_NAMES_PREPOSITIONAL) ?? `${period} году`}`;
}

export function rewardPeriodResultsTitle(period: string): string {
  return `Итоги ${monthOf(period, MONTH_NAMES_GENITIVE) ?? `${period} года`}`;
}

export function rewardPeriodName(period: string): string {
  return monthOf(period, MONTH_NAMES) ?? `${period} год`;
}

export function formatHoursShort(hours: number): string {
  return `${formatDecimalComma(roundTo(hours, 1))} ч`;
}

function monthOf(period: string, names: readonly string[]): string | undefined {
  // «2026-03» reads index 2. A bare year finds no name, and that undefined is what sends the
  // callers to their year wording.
  return names[splitLocalDate(period).month - 1];
}
