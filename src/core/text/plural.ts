import { formatDecimalComma, formatNumberRu } from './numbers';

/** The word form after a number. A fraction takes the second form: «1,5 занятия». */
export function pickPluralRu(n: number, one: string, few: string, many: string): string {
  if (!Number.isInteger(n)) return few;
  const lastTwo = Math.abs(n) % 100;
  const last = lastTwo % 10;
  if (lastTwo >= 11 && lastTwo <= 14) return many;
  if (last === 1) return one;
  return last >= 2 && last <= 4 ? few : many;
}

/** The number, without digit grouping, and its word: «21 занятие». */
export function countWithPlural(n: number, one: string, few: string, many: string): string {
  return `${formatDecimalComma(n)} ${pickPluralRu(n, one, few, many)}`;
}

export function daysWord(n: number): string {
  return pickPluralRu(n, 'день', 'дня', 'дней');
}

export function formatSessionCount(n: number): string {
  return countWithPlural(n, 'занятие', 'занятия', 'занятий');
}

export function formatTrainingCount(n: number): string {
  return countWithPlural(n, 'тренировка', 'тренировки', 'тренировок');
}

/** With digit grouping, for the totals of a year: «1 204 тренировки». */
export function formatWorkoutCount(n: number): string {
  return `${formatNumberRu(n)} ${pickPluralRu(n, 'тренировка', 'тренировки', 'тренировок')}`;
}

export function formatClientCount(n: number): string {
  return countWithPlural(n, 'клиент', 'клиента', 'клиентов');
}

export function formatExerciseCount(n: number): string {
  return countWithPlural(n, 'упражнение', 'упражнения', 'упражнений');
}
