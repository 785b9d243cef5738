/*
 * Answers which rule a value has reached and which comes next. Both searches rely on the rising
 * order of rewardRulesOfKind, so changing that sort breaks them.
 */
import type { RewardKind, RewardRule } from '@/model/records/reward';

export type RewardPeriodKind = 'month' | 'year';

/** By rising threshold. */
export function rewardRulesOfKind(rules: readonly RewardRule[], kind: RewardKind): RewardRule[] {
  // filter returns a new array, so sorting in place leaves the caller's rules untouched.
  return rules.filter((rule) => rule.kind === kind).sort((a, b) => a.threshold - b.threshold);
}

export function reachedRewardRule(rules: readonly RewardRule[], kind: RewardKind, value: number): RewardRule | null {
  // A threshold equal to the value is reached: with 1, 2 and 3, a value of 2.5 gives 2.
  return rewardRulesOfKind(rules, kind).findLast((rule) => rule.threshold <= value) ?? null;
}

export function nextRewardRule(rules: readonly RewardRule[], kind: RewardKind, value: number): RewardRule | null {
  return rewardRulesOfKind(rules, kind).find((rule) => rule.threshold > value) ?? null;
}

export function placeRuleKind(kind: RewardPeriodKind): 'month_place' | 'year_place' {
  return kind === 'month' ? 'month_place' : 'year_place';
}

export function findFriendRewardRule(rules: readonly RewardRule[]): RewardRule | null {
  return rules.find((rule) => rule.kind === 'friend') ?? null;
}
