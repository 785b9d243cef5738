/*
 * Turns raw stored values into reward rules and grants, and drops the records that break a rule of
 * their kind. The reward itself is checked first, in one place for both, and then the fields that
 * only a rule or only a grant has. Lesser fields don't cost the record: they fall back to null,
 * zero or an empty string.
 */
import { isFiniteNumber, isOneOf, isRecord, isText, listOf } from '@/core/narrow';
import { MONTH_KEY_PATTERN } from '@/model/goals/monthGoals';
import { REWARD_KINDS, REWARD_TYPES, type RewardGrant, type RewardKind, type RewardRule } from '@/model/records/reward';

/**
 * The length serves as the highest place allowed, so the places have to run from 1 without a gap.
 */
export const REWARD_PLACES = [1, 2, 3] as const;

const YEAR_KEY_PATTERN = /^\d{4}$/;

export const MAX_REWARD_THRESHOLD = 10_000;

export function normalizeRewardRules(raw: unknown): RewardRule[] {
  return listOf(raw)
    .filter(isRecord)
    .flatMap((rule) => readRule(rule) ?? []);
}

export function normalizeRewardGrants(raw: unknown): RewardGrant[] {
  return listOf(raw)
    .filter(isRecord)
    .flatMap((grant) => readGrant(grant) ?? []);
}

function readReward({
  kind,
  reward,
  percent,
}: Record<string, unknown>): Pick<RewardGrant, 'kind' | 'reward' | 'percent'> | null {
  if (!isOneOf(REWARD_KINDS, kind) || !isOneOf(REWARD_TYPES, reward)) return null;
  // A bonus belongs to a pair and a pair gets nothing but a bonus; either one without the other is
  // refused.
  if ((reward === 'bonus') !== (kind === 'pair')) return null;
  // A discount needs a whole percent from 1 to 100. Any other reward must carry none, and a
  // missing percent becomes null.
  if (reward === 'discount') return isWholeNumber(percent, 100) ? { kind, reward, percent } : null;
  return percent == null ? { kind, reward, percent: null } : null;
}

function readRule(raw: Record<string, unknown>): RewardRule | null {
  const { id, threshold, createdAt } = raw;
  const read = readReward(raw);
  if (!read || !isText(id)) return null;
  const { kind, reward, percent } = read;
  // A pair reward exists only as a grant, never as a rule.
  if (kind === 'pair' || !isWholeNumber(threshold, maxThreshold(kind))) return null;
  if ((kind === 'month' || kind === 'year') && reward !== 'discount') return null;
  return { id, kind, threshold, reward, percent, createdAt: isText(createdAt) ? createdAt : '' };
}

function maxThreshold(kind: RewardKind): number {
  // A friend rule has no real threshold; 1 is the value that `checkRewardRule` fills in.
  if (kind === 'friend') return 1;
  return kind === 'month_place' || kind === 'year_place' ? REWARD_PLACES.length : MAX_REWARD_THRESHOLD;
}

function readGrant(raw: Record<string, unknown>): RewardGrant | null {
  // The default covers a grant with no `period` at all, which then passes for the kinds that
  // expect null.
  const { id, clientId, grantedAt, ruleId, period = null, amount, pointsSpent, contractId, appliedAt } = raw;
  const reward = readReward(raw);
  if (!reward || !isText(id) || !isText(clientId) || !isText(grantedAt) || !fitsKind(period, reward.kind)) return null;
  // Spent points are floored and never negative: 2.7 becomes 2 and -3 becomes 0, so a grant can't
  // add to the balance. An `appliedAt` that is not text becomes null, and a gift or discount then
  // counts as still waiting for a contract.
  const grant = {
    id,
    clientId,
    ruleId: isText(ruleId) ? ruleId : null,
    ...reward,
    period,
    pointsSpent: isFiniteNumber(pointsSpent) ? Math.max(0, Math.floor(pointsSpent)) : 0,
    grantedAt,
    contractId: isText(contractId) ? contractId : null,
    appliedAt: isText(appliedAt) ? appliedAt : null,
  };
  // Only a pair grant carries an amount, and without a whole one of at least 1 it is dropped. The
  // infinite limit means that there is no upper bound.
  if (reward.kind !== 'pair') return grant;
  return isWholeNumber(amount, Number.POSITIVE_INFINITY) ? { ...grant, amount } : null;
}

function fitsKind(period: unknown, kind: RewardKind): period is string | null {
  switch (kind) {
    case 'points':
    case 'pair':
      return period === null;
    case 'friend':
      // The friend's client id, not a date, so its form isn't checked.
      return isText(period) && period !== '';
    case 'month':
      return isText(period) && MONTH_KEY_PATTERN.test(period);
    case 'year':
    case 'month_place':
    case 'year_place':
      return isText(period) && YEAR_KEY_PATTERN.test(period);
  }
}

/** From 1 to `max`. */
function isWholeNumber(value: unknown, max: number): value is number {
  return isFiniteNumber(value) && Number.isInteger(value) && value >= 1 && value <= max;
}
