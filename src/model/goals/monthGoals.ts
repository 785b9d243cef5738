/*
 * Reads a coach's money goals by month and sets them against what was received. Raw rows pass
 * through one normalizer, which `goalList` applies with the month as the key, so a month keeps a
 * single goal. The lookup and the progress rows then work on that list and check nothing again.
 */
import { isFiniteNumber, isRecord, isText } from '@/core/narrow';
import { roundMoney } from '@/model/money/amounts';
import type { CoachMonthGoal } from '@/model/records/goal';
import type { LocalDate, Money, Month } from '@/model/records/values';
import { goalList } from './goalList';

export const MONTH_KEY_PATTERN = /^\d{4}-(0[1-9]|1[0-2])$/;

export const MAX_MONTH_GOAL = 100_000_000;

interface MonthGoalRow {
  readonly month: Month;
  readonly goal: Money;
  readonly received: Money;
  readonly pct: number;
  readonly short: Money;
}

const list = goalList(normalizeMonthGoal, (goal) => goal.month);

/**
 * A bad month or amount drops the whole row, while a missing `updatedAt` only becomes an empty
 * string. The amount must be a whole number from 1 to the maximum inclusive.
 */
function normalizeMonthGoal(raw: unknown): CoachMonthGoal | null {
  if (!isRecord(raw)) return null;
  const { month, amount, updatedAt } = raw;
  if (!isText(month) || !MONTH_KEY_PATTERN.test(month)) return null;
  if (!isFiniteNumber(amount) || !Number.isInteger(amount) || amount <= 0 || amount > MAX_MONTH_GOAL) return null;
  return { month, amount, updatedAt: isText(updatedAt) ? updatedAt : '' };
}

export function normalizeMonthGoals(raw: unknown): CoachMonthGoal[] {
  return list.read(raw, 'last');
}

export function monthGoalFor(goals: readonly CoachMonthGoal[], dateOrMonth: LocalDate | Month): Money | null {
  // '2026-03-31' and '2026-03' both give '2026-03', so a date and a month share one lookup.
  const month = dateOrMonth.slice(0, 7);
  return goals.find((goal) => goal.month === month)?.amount ?? null;
}

/** One row for each month that has begun and has a goal. */
export function monthGoalProgress(
  goals: readonly CoachMonthGoal[],
  months: readonly { readonly month: Month; readonly received: Money; readonly future: boolean }[],
): MonthGoalRow[] {
  // A normalized goal is at least 1, so the division below cannot meet a zero. For a goal of
  // 100000, 80000 received gives 80 percent and 20000 short.
  return months.flatMap(({ month, received, future }) => {
    const goal = monthGoalFor(goals, month);
    if (future || goal === null) return [];
    return {
      month,
      goal,
      received,
      pct: Math.round((received / goal) * 100),
      short: Math.max(0, roundMoney(goal - received)),
    };
  });
}
