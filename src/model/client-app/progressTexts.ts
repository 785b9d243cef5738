/** The words of the client's progress tab. */
import { roundTo } from '@/core/arithmetic';
import { countWithPlural } from '@/core/text/plural';
import type { Achievement } from '@/model/achievements/achievementRules';
import { formatInMonth, type ProgressSummary, previousMonthTexts } from '@/model/progress/progressSummary';
import { RECORD_METRICS } from '@/model/progress/recordMetrics';
import { formatMetricValue } from '@/model/progress/recordTexts';
import type { LocalDate } from '@/model/records/values';

interface MonthFigure {
  readonly label: string;
  readonly value: string;
  readonly unit: string;
  /** Against the same days of the month before. */
  readonly note: string;
  /**
   * Set only for a rise in tonnage; the figures for workouts and records leave it false.
   */
  readonly good: boolean;
}

export function weekStreakText(weeks: number): string {
  return `${countWithPlural(weeks, 'неделя', 'недели', 'недель')} подряд`;
}

/** «7 из 15» */
export function earnedCountText(achievements: readonly Achievement[]): string {
  // An achievement not earned yet has null in `earnedOn` and still counts in the total.
  return `${achievements.filter(({ earnedOn }) => earnedOn !== null).length} из ${achievements.length}`;
}

export function monthFigures(month: ProgressSummary['month'], today: LocalDate): MonthFigure[] {
  const { workouts, previousWorkouts, records, tonnage, previousTonnage } = month;
  const before = previousMonthTexts(today);
  const more = workouts - previousWorkouts;
  // Null when nothing was lifted in the compared days, which also avoids dividing by zero; the
  // note then names just the month. From 8000 to 10000 gives 25, from 10000 to 8000 gives -20.
  const percent = previousTonnage > 0 ? Math.round(((tonnage - previousTonnage) / previousTonnage) * 100) : null;
  // Tonnage is divided by 1000 for tonnes and kept to one decimal: 12340 shows as 12.3.
  return [
    {
      label: 'Тренировок',
      value: String(workouts),
      unit: '',
      note: more === 0 ? `как ${before.in}` : `${changeText(more)} ${before.to}`,
      good: false,
    },
    { label: 'Рекордов', value: String(records), unit: '', note: formatInMonth(today), good: false },
    {
      label: 'Поднято',
      value: formatMetricValue(RECORD_METRICS.weight, roundTo(tonnage / 1000, 1)),
      unit: 'т',
      note: percent === null ? formatInMonth(today) : `${changeText(percent)} % ${before.to}`,
      good: percent !== null && percent > 0,
    },
  ];
}

/**
 * The arrow carries the sign, so -3 reads «▼ 3». Zero comes only from percentages, where 1000 to
 * 1001 rounds to 0; equal workout counts have a text of their own.
 */
function changeText(change: number): string {
  if (change === 0) return '0';
  return `${change > 0 ? '▲' : '▼'} ${Math.abs(change)}`;
}
