/*
 * Follows rewards from the loading of stored rules and grants, through what is due for points,
 * places and friends, to their use in a new contract and the texts about them. Most groups build
 * one base state from the samples, and each case overrides only the fields it is about. A change
 * to a base state therefore shifts the expected values of its whole group.
 */
import { describe, expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import {
  aClient,
  aContract,
  aFriendRequest,
  aGrant,
  aPayment,
  aRewardRule,
  aSession,
  aState,
} from '@/model/testing/samples';
import { applyRewardsToNewContract, bestDiscountGrant, rewardMembers } from './contractRewards';
import { friendRewardsDue } from './friendRewards';
import { normalizeRewardGrants, normalizeRewardRules } from './rewardRecords';
import { periodRewardsDue, placeRewardWinners, pointsRewardsDue } from './rewardsDue';
import { formatHoursShort, rewardPeriodName, rewardPeriodPhrase, rewardPeriodResultsTitle } from './rewardTexts';

const NOW = new Date('2026-04-01T09:00:00.000Z');
/**
 * The sample regulation leaves rewards off, so they are switched on here. The fields are spread
 * last and can replace anything, even the regulation.
 */
const withRewards = (fields: Partial<AppState>) =>
  aState({ regulation: { ...aState().regulation, rewardsEnabled: true }, ...fields });
/**
 * By default the snooze ends 15 hours after NOW, so it is still running.
 */
const snoozed = (key: string, snoozedUntil = '2026-04-02T00:00:00+00:00') => ({
  [key]: { snoozedUntil, updatedAt: '' },
});

describe('loading', () => {
  // The rows sit on both sides of each limit: 10000 is kept and 10001 dropped, place 3 is kept and
  // place 4 dropped. A bad rule is dropped whole, not corrected.
  it.each([
    [{ threshold: 10000 }, true],
    [{ threshold: 10001 }, false],
    [{ kind: 'month_place', threshold: 3 }, true],
    [{ kind: 'year_place', threshold: 4 }, false],
    [{ kind: 'friend', threshold: 2 }, false],
    [{ reward: 'discount', percent: 0 }, false],
    [{ reward: 'discount', percent: 12.5 }, false],
    [{ percent: 10 }, false],
    [{ kind: 'month' }, false],
    [{ kind: 'month', reward: 'discount', percent: 100 }, true],
    [{ kind: 'pair', reward: 'bonus' }, false],
  ])('a rule with %j stays: %s', (fields, stays) => {
    const rule = { ...aRewardRule(), ...fields };
    // The null beside the rule checks that an entry which is no record is skipped without an
    // error.
    expect(normalizeRewardRules([rule, null])).toEqual(stays ? [rule] : []);
  });

  // The second column is null for a grant that is dropped and otherwise holds the fields that
  // loading changes. An empty object is truthy, so {} means that the grant is kept as it is.
  it.each([
    [{ kind: 'month', period: '2025-13' }, null],
    [{ kind: 'month', period: '2025-03' }, {}],
    [{ kind: 'year', period: '2025', reward: 'discount', percent: 5 }, {}],
    [{ kind: 'friend', period: '' }, null],
    [{ period: '2025' }, null],
    [{ kind: 'pair', reward: 'bonus' }, null],
    [{ kind: 'pair', reward: 'bonus', amount: 300 }, {}],
    [{ reward: 'bonus', amount: 300 }, null],
    [
      { pointsSpent: 3.7, amount: 300 },
      { pointsSpent: 3, amount: undefined },
    ],
    [
      { pointsSpent: -2, ruleId: 7 },
      { pointsSpent: 0, ruleId: null },
    ],
  ])('a grant with %j is corrected by %j', (fields, corrections) => {
    const grant = { ...aGrant(), ...fields };
    // toEqual treats a key holding undefined like a missing one, so `amount: undefined` expects
    // the amount to be gone. In the same way 3.7 spent points become 3, and -2 become 0.
    expect(normalizeRewardGrants([grant])).toEqual(corrections ? [{ ...grant, ...corrections }] : []);
  });
});

describe('points', () => {
  // Held hours are 1.5 + 2 = 3.5, and 1 spent point leaves 2.5. The hours with a past coach and
  // the missed session add nothing. The rules stand in falling order, so a search that forgot to
  // sort them would give the wrong one.
  const state = withRewards({
    clients: [aClient()],
    sessions: [
      aSession({ status: 'done', durationHours: 1.5 }),
      aSession({ status: 'solo', durationHours: 2 }),
      aSession({ status: 'done', fromPastCoach: true }),
      aSession({ status: 'no_show' }),
    ],
    rewardRules: [3, 2, 1].map((threshold) => aRewardRule({ threshold })),
    rewardGrants: [aGrant({ pointsSpent: 1 })],
  });

  it('offer the highest rule that the unspent hours reach', () => {
    expect(pointsRewardsDue(state, {}, NOW)).toMatchObject([{ balance: 2.5, rule: { threshold: 2 } }]);
  });

  it('wait while the item is snoozed or rewards are off', () => {
    expect(pointsRewardsDue(state, snoozed('rewards-points:c1'), NOW)).toEqual([]);
    // A snooze that ends exactly at NOW is over.
    expect(pointsRewardsDue(state, snoozed('rewards-points:c1', NOW.toISOString()), NOW)).toHaveLength(1);
    expect(pointsRewardsDue({ ...state, regulation: aState().regulation }, {}, NOW)).toEqual([]);
  });
});

describe('places', () => {
  // The archived client has the most hours, yet he must not take a place from the others.
  const hours = { Яна: 10, Ёлка: 8, Анна: 10, Архив: 12 };
  const state = withRewards({
    clients: Object.keys(hours).map((name) =>
      aClient({ id: name, name, status: name === 'Архив' ? 'archived' : 'active' }),
    ),
    sessions: Object.entries(hours).flatMap(([clientId, length]) =>
      Array.from({ length }, () => aSession({ clientId, status: 'done' })),
    ),
    rewardRules: [
      ...[1, 2, 3].map((threshold) => aRewardRule({ kind: 'month_place', threshold })),
      aRewardRule({ kind: 'year_place' }),
    ],
  });
  // Each winner is shortened to his place and name, which makes the order visible too.
  const winners = (fields: Partial<AppState>) =>
    placeRewardWinners({ ...state, ...fields }, 'month', '2026-03').map(
      ({ client, place }) => `${place} ${client.name}`,
    );

  it('are shared by equal hours, and nobody moves up when a winner has his reward', () => {
    // Equal hours share place 1, and the next client is third, so the rule for place 2 finds
    // nobody. Within a place the names decide: Анна precedes Яна although the state lists her
    // later.
    expect(winners({})).toEqual(['1 Анна', '1 Яна', '3 Ёлка']);
    // Ёлка stays third after Анна has her reward.
    expect(winners({ rewardGrants: [aGrant({ clientId: 'Анна', kind: 'month', period: '2026-03' })] })).toEqual([
      '1 Яна',
      '3 Ёлка',
    ]);
  });

  // Only `today` chooses the periods; NOW serves the snoozes alone. On 31 March the finished month
  // is February, which has no hours. On 1 January 2027 December is empty too, but the year 2026 is
  // complete.
  it.each([
    ['2026-03-31', {}, []],
    ['2026-04-01', {}, ['2026-03']],
    ['2026-04-01', snoozed('rewards-month-2026-03'), []],
    ['2027-01-01', {}, ['2026']],
  ])('on %s with %j are due for %j', (today, snoozes, periods) => {
    expect(periodRewardsDue(state, today, snoozes, NOW).map(({ period }) => period)).toEqual(periods);
  });
});

describe('a friend', () => {
  const friend = aClient({ id: 'c2' });
  const paid = (amount: number, contractId = 'ac1') => aPayment({ clientId: 'c2', contractId, amount });
  // Made three hours after the friend request, so it counts as a package bought after it.
  const older = aContract({ id: 'older', clientId: 'c2', createdAt: '2026-01-01T00:00:00.000Z' });
  // The older package is unpaid here and does not stand in the way of the reward. Once it holds a
  // payment of 100, that small sum decides, even beside 9000 for the later package, unless the
  // older one was a single trial hour.
  const state = withRewards({
    clients: [aClient(), friend],
    friendRequests: [aFriendRequest({ createdAt: '2025-12-31T21:00:00+00:00' })],
    rewardRules: [aRewardRule({ kind: 'friend' })],
    activeContracts: [aContract({ clientId: 'c2' }), older],
    payments: [paid(5000.01)],
  });

  it.each<[string, Partial<AppState>, number]>([
    ['paid more than the least sum', {}, 1],
    ['paid exactly that sum', { payments: [paid(5000)] }, 0],
    ['paid little for an earlier package', { payments: [paid(9000), paid(100, 'older')] }, 0],
    [
      'tried one hour first',
      {
        activeContracts: [aContract({ clientId: 'c2' }), { ...older, sessionsTotal: 1 }],
        payments: [paid(9000), paid(5000, 'older')],
      },
      1,
    ],
    ['paid for packages from before alone', { friendRequests: [aFriendRequest({ createdAt: '2026-03-02' })] }, 0],
    ['trains as a pair', { activeContracts: [aContract({ pairClientId: 'c2' })] }, 1],
    ['is paid for', { activeContracts: [aContract()], clients: [aClient(), { ...friend, payerClientId: 'c1' }] }, 1],
    ['was a client before', { friendRequests: [aFriendRequest({ wasClient: true })] }, 0],
    ['was rewarded already', { rewardGrants: [aGrant({ kind: 'friend', period: 'c2' })] }, 0],
    ['came through an archived client', { clients: [aClient({ status: 'archived' }), friend] }, 0],
  ])('who %s', (_, fields, due) => {
    expect(friendRewardsDue({ ...state, ...fields }, {}, NOW)).toHaveLength(due);
  });
});

describe('a new contract', () => {
  const discount = (id: string, percent: number) => aGrant({ id, reward: 'discount', percent });
  // The grants of 'c1' and of the child he pays for may be used. The stranger's must stay out, and
  // so must the 50% one, which would win if its appliedAt were ignored.
  const grants = [
    discount('ten', 10),
    discount('fifteen', 15),
    aGrant({ id: 'own' }),
    aGrant({ id: 'childs', clientId: 'child' }),
    aGrant({ id: 'strangers', clientId: 'stranger' }),
    { ...discount('used', 50), appliedAt: 'earlier' },
  ];
  const members = rewardMembers([aClient({ id: 'child', payerClientId: 'c1' })], 'c1');

  // 15% off 8000 gives 6800. A contract that costs nothing uses up no discount, while both gift
  // sessions are absorbed in every row.
  it.each([
    [8000, true, 6800, ['own', 'childs', 'fifteen']],
    [8000, false, 8000, ['own', 'childs']],
    [0, true, 0, ['own', 'childs']],
  ])('at %s, discount wanted: %s, costs %s and absorbs %j', (price, useDiscount, priceSnapshot, ids) => {
    const issued = aContract({ sessionsTotal: 8, sessionsLeft: 8, priceSnapshot: price });
    // toMatchObject ignores extra keys but compares arrays by length and order, so an additional
    // grant or event would fail. Two gifts turn 8 sessions into 10, with one event for each.
    expect(
      applyRewardsToNewContract(issued, grants, { members, eventIds: ['a', 'b'], now: 'now', useDiscount }),
    ).toMatchObject({
      contract: { sessionsTotal: 10, sessionsLeft: 10, carriedSessions: 2, priceSnapshot },
      grants: ids.map((id) => ({ id, contractId: 'ac1', appliedAt: 'now' })),
      events: ['a', 'b'].map((id) => ({ id, type: 'manual_adjustment', delta: 1, reason: 'Подарочная тренировка' })),
    });
  });

  it('takes the older of equal discounts', () => {
    // The newer grant comes first in the list, so position alone would pick the wrong one.
    expect(bestDiscountGrant([discount('new', 10), { ...discount('old', 10), grantedAt: '2025' }], ['c1'])?.id).toBe(
      'old',
    );
  });
});

it('names periods and hours', () => {
  // The three results come in the order phrase, title, name, each with its own case of the month.
  const texts = (period: string) =>
    [rewardPeriodPhrase, rewardPeriodResultsTitle, rewardPeriodName].map((text) => text(period));
  expect(texts('2026-03')).toEqual(['в марте', 'Итоги марта', 'Март']);
  expect(texts('2026')).toEqual(['в 2026 году', 'Итоги 2026 года', '2026 год']);
  expect([1.5, 2].map(formatHoursShort)).toEqual(['1,5 ч', '2 ч']);
});
