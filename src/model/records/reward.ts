import type { Instant, Money } from './values';

/** Every kind that a stored rule or grant may have. New ones are written with the two shorter lists only. */
export const REWARD_KINDS = ['points', 'month', 'year', 'month_place', 'year_place', 'friend', 'pair'] as const;
export type RewardKind = (typeof REWARD_KINDS)[number];

const REWARD_RULE_KINDS = ['points', 'month_place', 'year_place', 'friend'] as const;
export type RewardRuleKind = (typeof REWARD_RULE_KINDS)[number];

export const REWARD_TYPES = ['gift', 'discount', 'bonus'] as const;
export type RewardType = (typeof REWARD_TYPES)[number];

export interface RewardRule {
  readonly id: string;
  readonly kind: Exclude<RewardKind, 'pair'>;
  /** Points, or a place from 1 to 3; 1 in a friend rule. */
  readonly threshold: number;
  readonly reward: RewardType;
  /** Of a discount. */
  readonly percent: number | null;
  readonly createdAt: Instant;
}

const REWARD_GRANT_KINDS = ['points', 'month', 'year', 'friend', 'pair'] as const;
export type RewardGrantKind = (typeof REWARD_GRANT_KINDS)[number];

export interface RewardGrant {
  readonly id: string;
  readonly clientId: string;
  /** Null once the rule was removed. */
  readonly ruleId: string | null;
  readonly kind: RewardKind;
  /** The month or the year; in a friend grant, the friend's client id. */
  readonly period: string | null;
  readonly reward: RewardType;
  readonly percent: number | null;
  /** Of a pair grant. */
  readonly amount?: Money;
  readonly pointsSpent: number;
  readonly grantedAt: Instant;
  /** The package that it was applied to. */
  readonly contractId: string | null;
  readonly appliedAt: Instant | null;
}
