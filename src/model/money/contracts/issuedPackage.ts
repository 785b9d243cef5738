/*
 * Builds the records of a newly sold package and hands them back, leaving the books it reads as
 * they are. A plain contract is made first, then the members' rewards are worked into it, and only
 * that result is the basis for the pair bonus. One stamp supplies the time and the ids throughout.
 */
import { roundMoney } from '@/model/money/amounts';
import { coachPairBonus } from '@/model/money/bonus/pairBonusLedger';
import {
  getPairBonusSettings,
  isPairBonusExcluded,
  pairBonusCap,
  pairSpendGrant,
} from '@/model/money/bonus/pairBonusTerms';
import type { Stamp } from '@/model/money/stamp';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { RewardGrant } from '@/model/records/reward';
import type { LocalDate, Money } from '@/model/records/values';
import {
  applyRewardsToNewContract,
  pendingGiftGrants,
  type RewardedContract,
  rewardMembers,
} from '@/model/rewards/contractRewards';
import { type ContractTerms, createIssuedContract, type NewContract } from './newContract';

type Books = Pick<
  AppState,
  'regulation' | 'bookingRequests' | 'sessions' | 'clients' | 'activeContracts' | 'rewardGrants'
>;

export interface IssueChoices {
  readonly useDiscount: boolean;
  readonly usePairBonus: boolean;
}

interface IssuedPackage extends NewContract {
  /** The gifts and the discount that it absorbed. */
  readonly rewards: Omit<RewardedContract, 'contract'>;
  /** The record of the pair bonus that was spent on it. */
  readonly bonusGrant: RewardGrant | null;
}

/** A new package with the gifts counted in; the discount comes off its price first, then the pair bonus. */
export function issuedPackage(
  clientId: string,
  terms: ContractTerms,
  { useDiscount, usePairBonus }: IssueChoices,
  books: Books,
  today: LocalDate,
  stamp: Stamp,
): IssuedPackage {
  const { contract: plain, event } = createIssuedContract(clientId, terms, stamp);
  const members = rewardMembers(books.clients, clientId, terms.pairClientId);
  // One id is drawn for each pending gift before the rewards are applied, so the grants and
  // members used here must be the same ones that are passed on below.
  const eventIds = pendingGiftGrants(books.rewardGrants, members).map(() => stamp.newId('ce'));
  const options = { members, eventIds, now: stamp.now, useDiscount };
  const { contract, ...rewards } = applyRewardsToNewContract(plain, books.rewardGrants, options);

  // Worked out on the contract after the rewards, so the cap is measured against the discounted
  // price. Zero leaves the price as it is and makes no grant.
  const bonus = usePairBonus ? pairBonusFor(contract, books, today) : 0;
  return {
    contract: { ...contract, priceSnapshot: roundMoney(contract.priceSnapshot - bonus) },
    event,
    rewards,
    bonusGrant: bonus > 0 ? pairSpendGrant(stamp.newId('rg'), clientId, contract.id, bonus, stamp.now) : null,
  };
}

function pairBonusFor(contract: Contract, books: Books, today: LocalDate): Money {
  const settings = getPairBonusSettings(books.regulation);
  if (!settings || isPairBonusExcluded(contract, settings)) return 0;
  // Looked up for the buyer as of today; no result counts as zero, so the cap still has a number
  // to work with.
  const available = coachPairBonus(books, contract.clientId, today)?.available ?? 0;
  return pairBonusCap(contract.priceSnapshot, available, settings.capPercent);
}
