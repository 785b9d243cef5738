/*
 * Records rewards given to clients and keeps the rules behind them. The three ways of granting
 * build their records through one helper and send them through one dispatcher, so they differ only
 * in kind, period and points spent. Granting for a period also snoozes its item in the attention
 * queue.
 */
import { nowInstant } from '@/core/dates/instant';
import { createId } from '@/core/ids/createId';
import type { RewardGrant, RewardGrantKind, RewardRule } from '@/model/records/reward';
import { rewardGrantId } from '@/model/rewards/grantId';
import type { RewardPeriodKind } from '@/model/rewards/rewardRules';
import { periodRewardSnoozeKey } from '@/model/rewards/rewardsDue';
import type { ActionContext, Draft } from './actionContext';

const FOR_GOOD = '2999-01-01T00:00:00.000Z';

export function rewardActions({ dispatch, getState }: ActionContext) {
  // Copies reward and percent from the rule, so the grant carries its own values besides the
  // rule's id. The id is worked out from client, kind and period against the grants already in the
  // state.
  function newGrant(clientId: string, rule: RewardRule, kind: RewardGrantKind, period: string | null): RewardGrant {
    return {
      id: rewardGrantId({ clientId, kind, period }, getState().rewardGrants),
      clientId,
      ruleId: rule.id,
      kind,
      period,
      reward: rule.reward,
      percent: rule.percent,
      pointsSpent: 0,
      grantedAt: nowInstant(),
      contractId: null,
      appliedAt: null,
    };
  }
  const grant = (...grants: readonly RewardGrant[]) => dispatch({ type: 'GRANT_REWARDS', payload: { grants } });
  return {
    setRewardsEnabled: (enabled: boolean) => dispatch({ type: 'SET_REWARDS_ENABLED', payload: { enabled } }),

    // A draft without id or createdAt gets new ones; those it brings are kept.
    saveRewardRule: ({ id = createId('rr'), createdAt = nowInstant(), ...rule }: Draft<RewardRule>) =>
      dispatch({ type: 'SAVE_REWARD_RULE', payload: { ...rule, id, createdAt } }),
    removeRewardRule: (id: string) => dispatch({ type: 'REMOVE_REWARD_RULE', payload: { id } }),

    // Overrides the default of 0: a rule with a threshold of 50 spends 50 points.
    grantPointsReward: (clientId: string, rule: RewardRule) =>
      grant({ ...newGrant(clientId, rule, 'points', null), pointsSpent: rule.threshold }),

    // The friend's id takes the place of the period, so it enters the grant's id and tells one
    // friend's reward from another's.
    grantFriendReward: (referrerId: string, friendId: string, rule: RewardRule) =>
      grant(newGrant(referrerId, rule, 'friend', friendId)),

    /** The period leaves the attention queue also when nobody has won. */
    grantPeriodRewards(
      kind: RewardPeriodKind,
      period: string,
      winners: readonly { readonly clientId: string; readonly rule: RewardRule }[],
    ): void {
      grant(...winners.map(({ clientId, rule }) => newGrant(clientId, rule, kind, period)));
      const itemId = periodRewardSnoozeKey(kind, period);
      dispatch({ type: 'SNOOZE_ATTENTION_ITEM', payload: { itemId, snoozedUntil: FOR_GOOD, updatedAt: nowInstant() } });
    },
  };
}
