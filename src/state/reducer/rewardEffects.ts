/*
 * Keeps reward rules and the grants made from them, and records the contract events that come with
 * applied grants.
 */
import type { ById } from '@/model/records/action';
import type { ContractEvent } from '@/model/records/contract';
import type { RewardGrant, RewardRule } from '@/model/records/reward';
import { appended, removeById, replaceById, updateEach, upsertById } from '@/model/slices/listEdits';
import type { Effects } from './effect';

export const rewardEffects = {
  SAVE_REWARD_RULE: ({ rewardRules }, rule: RewardRule) => ({ rewardRules: upsertById(rewardRules, rule) }),

  // Grants outlive their rule. Their ruleId becomes null so that they don't point at a rule that
  // is gone; other grants are passed through as the same objects.
  REMOVE_REWARD_RULE: ({ rewardRules, rewardGrants }, { id }: ById) => ({
    rewardRules: removeById(rewardRules, id),
    rewardGrants: updateEach(rewardGrants, (grant) => (grant.ruleId === id ? { ...grant, ruleId: null } : grant)),
  }),

  GRANT_REWARDS: ({ rewardGrants }, { grants }: { grants: readonly RewardGrant[] }) => ({
    rewardGrants: appended(rewardGrants, grants),
  }),

  // The package was created with its gifts counted in: the events only tell of them.
  APPLY_REWARDS: (state, { grants, events }: { grants: readonly RewardGrant[]; events: readonly ContractEvent[] }) => ({
    rewardGrants: grants.reduce(replaceById, state.rewardGrants),
    contractEvents: appended(state.contractEvents, events),
  }),
} satisfies Effects;
