/*
 * Finds the accepted invitations for which the referrer has earned a reward, because the friend's
 * first package brought enough money. Each request is first checked for its people, a snooze and
 * an earlier grant; then the packages created since the request are searched for the first one
 * that counts, and its paid sum is compared with the minimum. Nothing is granted here: the result
 * only tells what is due. The snooze goes by the request, the grant by the friend.
 */
import { compareText } from '@/core/text/compareText';
import { isSnoozed } from '@/model/clients/snoozes';
import { roundMoney } from '@/model/money/amounts';
import { contractPaidTotal } from '@/model/money/payments/paymentSums';
import type { AppState } from '@/model/records/appState';
import type { Client, FriendRequest } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { RewardGrant, RewardRule } from '@/model/records/reward';
import type { Money } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import { rewardMembers } from './contractRewards';
import { findFriendRewardRule } from './rewardRules';

/** The friend's first package must bring more than this. */
export const FRIEND_REWARD_MIN_PAID = 5000;

export interface FriendRewardDue {
  readonly request: FriendRequest;
  readonly referrer: Client;
  readonly friend: Client;
  readonly rule: RewardRule;
  readonly paid: Money;
}

export function friendRewardsDue(
  state: Pick<
    AppState,
    'regulation' | 'clients' | 'friendRequests' | 'rewardRules' | 'rewardGrants' | 'activeContracts' | 'payments'
  >,
  snoozes: AppState['attentionSnooze'],
  now: Date,
): FriendRewardDue[] {
  const rule = findFriendRewardRule(state.rewardRules);
  // Rewards must be switched on explicitly: an unset flag counts as off.
  if (state.regulation.rewardsEnabled !== true || !rule) return [];
  const clients = byId(state.clients);
  return state.friendRequests.flatMap((request) => {
    if (request.status !== 'accepted' || request.wasClient || !request.clientId || !request.referrerClientId) return [];
    const friend = clients.get(request.clientId);
    const referrer = clients.get(request.referrerClientId);
    // The friend may have any status, but the referrer has to be active still.
    if (!friend || referrer?.status !== 'active') return [];
    if (isSnoozed(snoozes, friendRewardSnoozeKey(request.id), now) || hasFriendGrant(state.rewardGrants, friend.id))
      return [];
    // A package created before the request doesn't count as brought by it. The times are compared
    // as instants, and one that can't be parsed gives NaN, which leaves the package out.
    const packages = state.activeContracts.filter(
      ({ createdAt }) => Date.parse(createdAt) >= Date.parse(request.createdAt),
    );
    const paid = friendFirstBlockPaid(friend.id, state.clients, packages, state.payments);
    // Exactly 5000 earns nothing.
    return paid !== null && paid > FRIEND_REWARD_MIN_PAID ? { request, referrer, friend, rule, paid } : [];
  });
}

/**
 * What was paid for the first package with money on it that the friend trains on: his own, a pair's or his payer's. An
 * hour that he has only tried, for no more than the least sum, is not his first package.
 */
function friendFirstBlockPaid(
  friendId: string,
  clients: readonly Client[],
  contracts: readonly Contract[],
  payments: readonly Payment[],
): Money | null {
  // Given the friend alone, `rewardMembers` can add him only through his own payer, so a contract
  // matches if he is its client, its pair, or paid for by its client.
  const friend = clients.filter(({ id }) => id === friendId);
  const packages = contracts
    .filter((contract) => rewardMembers(friend, contract.clientId, contract.pairClientId).includes(friendId))
    .sort((a, b) => compareText(a.createdAt, b.createdAt))
    .map(({ id, sessionsTotal }) => ({ sessionsTotal, paid: roundMoney(contractPaidTotal(payments, id)) }));
  // The search stops at the first package that counts, even if it is too small for a reward: 3000
  // paid for ten sessions is the answer, whatever a later package brings. A single session paid
  // with 5000 is passed over, but with 6000 it counts.
  const first = packages.find(({ sessionsTotal, paid }) => paid > (sessionsTotal === 1 ? FRIEND_REWARD_MIN_PAID : 0));
  return first?.paid ?? null;
}

/**
 * A friend grant keeps the friend's client id in `period`, so one grant settles him for every
 * referrer.
 */
function hasFriendGrant(grants: readonly RewardGrant[], friendClientId: string): boolean {
  return grants.some((grant) => grant.kind === 'friend' && grant.period === friendClientId);
}

export function friendRewardSnoozeKey(requestId: string): string {
  return `rewards-friend:${requestId}`;
}
