/*
 * Adds month rewards, shared slots and a sold program to a document before it is stored. Both of
 * its state functions return a new state and leave the given one unchanged, so they can be
 * chained, each seeing what the earlier ones added. The ids come from the scene's chance, and the
 * grants get their common part from a helper that other kinds of reward use too.
 */
import { shiftMonth } from '@/core/dates/weeksAndMonths';
import { PAIR_BONUS_DEFAULTS } from '@/model/money/bonus/pairBonusTerms';
import type { AppState } from '@/model/records/appState';
import type { RewardGrant, RewardRule } from '@/model/records/reward';
import type { Instant } from '@/model/records/values';
import { placeRewardWinners } from '@/model/rewards/rewardsDue';
import { instantAt, type Scene } from '../document/scene';

/** The winners of the month before last have their rewards; last month's wait for the coach. Slots may be shared. */
export function withPlaceRewards(scene: Scene, state: AppState): AppState {
  // With today 2026-03-29 the last month is 2026-02 and the period 2026-01, so January's winners
  // are rewarded on 2026-02-01 at 10:00.
  const lastMonth = shiftMonth(scene.today.slice(0, 7), -1);
  const period = shiftMonth(lastMonth, -1);
  const grants = placeRewardWinners(state, 'month', period).map(
    ({ client, rule }): RewardGrant => ({
      ...grantOf(scene, rule, client.id, instantAt(`${lastMonth}-01`, '10:00')),
      kind: 'month',
      period,
    }),
  );
  return {
    ...state,
    rewardGrants: [...state.rewardGrants, ...grants],
    regulation: { ...state.regulation, sharedSlots: true, pairBonusPercent: PAIR_BONUS_DEFAULTS.percent },
  };
}

/** It waits for the client's next package. */
export function grantOf({ chance }: Scene, rule: RewardRule, clientId: string, grantedAt: Instant) {
  // The reward and its percent are copied from the rule into the grant. Kind and period are not
  // set here: each caller must add them.
  const { id: ruleId, reward, percent } = rule;
  const unused = { pointsSpent: 0, contractId: null, appliedAt: null };
  return { id: chance.id('rg'), clientId, ruleId, reward, percent, grantedAt, ...unused };
}

/** The first client has put money on her account and bought the program that is on sale. */
export function withSoldProgram({ chance, day }: Scene, state: AppState): AppState {
  const clientId = state.clients[0]?.id;
  const program = state.programs.find(({ sale }) => sale?.onSale);
  // Needs both a client and a program on sale, or the state stays as it was. The sale is tested
  // again because find does not narrow the type.
  if (!clientId || !program?.sale) return state;

  const { id: programId, name: programName, sale } = program;
  const paidAt = day(-3);
  // A quarter of an hour after the payment of 20:00, so the money is there before it is spent.
  const boughtAt = instantAt(paidAt, '20:15');
  // Three records tell of one purchase: the payment, the purchase itself and the assignment that
  // gives her the program. The amount paid equals the price, so the two cancel out, and the
  // payment names no contract because it is for no package.
  return {
    ...state,
    payments: [
      ...state.payments,
      {
        id: chance.id('pay'),
        clientId,
        contractId: null,
        amount: sale.price,
        paidAt,
        method: 'transfer',
        status: 'confirmed',
        kind: 'payment',
        note: 'На программу',
        createdAt: instantAt(paidAt, '20:00'),
      },
    ],
    programPurchases: [
      {
        id: chance.id('prp'),
        clientId,
        programId,
        programName,
        price: sale.price,
        status: 'active',
        createdAt: boughtAt,
        refundedAt: null,
      },
    ],
    programAssignments: [
      ...state.programAssignments,
      { id: chance.id('cpa'), clientId, programId, assignedAt: boughtAt },
    ],
  };
}
