/*
 * Converts the coach's reward rules, and the rewards granted to clients under them, between
 * records and rows. A grant may point to its rule and to a contract, and either link can be null.
 * Both readers replace an unknown kind with 'points' and an unknown reward with 'gift', but they
 * differ on the kind 'pair'.
 */
import { defined } from '@/core/fields';
import { toDbId, toDbIdOrNull } from '@/core/ids/dbIds';
import { textOrNull } from '@/core/narrow';
import type { Row } from '@/core/rest/selectAll';
import { REWARD_KINDS, REWARD_TYPES, type RewardGrant, type RewardRule } from '@/model/records/reward';
import { asId, asNumber, asText, choiceIfAny, idOrNull, numberIfAny, numberOrNull } from './columns';

export function toRewardRuleRow(rule: RewardRule, coachId: string) {
  return {
    id: toDbId(rule.id),
    coach_id: coachId,
    kind: rule.kind,
    threshold: rule.threshold,
    reward: rule.reward,
    percent: rule.percent,
    created_at: rule.createdAt || null,
  };
}

export function fromRewardRuleRow(row: Row): RewardRule {
  // A rule can't be of the kind 'pair', though REWARD_KINDS has it for grants: such a row reads as
  // 'points', just like one with an unknown kind.
  const kind = choiceIfAny(REWARD_KINDS, row['kind']);
  return {
    id: asId('rr', row['id']),
    kind: kind === undefined || kind === 'pair' ? 'points' : kind,
    threshold: asNumber(row['threshold']),
    reward: choiceIfAny(REWARD_TYPES, row['reward']) ?? 'gift',
    percent: numberOrNull(row['percent']),
    createdAt: asText(row['created_at']),
  };
}

/** The period of a friend grant is the friend's card, and is converted like any id. */
export function toRewardGrantRow(grant: RewardGrant, coachId: string) {
  // The test on the kind matters: the period of other kinds is no id and goes into the row
  // unconverted.
  return {
    id: toDbId(grant.id),
    coach_id: coachId,
    client_id: toDbId(grant.clientId),
    rule_id: toDbIdOrNull(grant.ruleId),
    kind: grant.kind,
    period: grant.kind === 'friend' ? toDbIdOrNull(grant.period) : grant.period,
    reward: grant.reward,
    percent: grant.percent,
    amount: grant.amount ?? null,
    points_spent: grant.pointsSpent,
    granted_at: grant.grantedAt || null,
    contract_id: toDbIdOrNull(grant.contractId),
    applied_at: grant.appliedAt,
  };
}

export function fromRewardGrantRow(row: Row): RewardGrant {
  // Read ahead of the record because it decides how the period is read: for 'friend' as a client's
  // id with the prefix c, otherwise as plain text. This mirrors toRewardGrantRow, so change both
  // together. An unknown kind becomes 'points' and its period stays text.
  const kind = choiceIfAny(REWARD_KINDS, row['kind']) ?? 'points';
  return defined({
    id: asId('rg', row['id']),
    clientId: asId('c', row['client_id']),
    ruleId: idOrNull('rr', row['rule_id']),
    kind,
    period: kind === 'friend' ? idOrNull('c', row['period']) : textOrNull(row['period']),
    reward: choiceIfAny(REWARD_TYPES, row['reward']) ?? 'gift',
    percent: numberOrNull(row['percent']),
    amount: numberIfAny(row['amount']),
    pointsSpent: asNumber(row['points_spent']),
    grantedAt: asText(row['granted_at']),
    contractId: idOrNull('ac', row['contract_id']),
    appliedAt: textOrNull(row['applied_at']),
  });
}
