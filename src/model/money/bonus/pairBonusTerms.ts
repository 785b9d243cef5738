import { isFiniteNumber } from '@/core/narrow';
import { paidSessionPrice } from '@/model/money/balance/contractFinance';
import { contractsOfClient, isContractExhausted, newestContract } from '@/model/money/contracts/contractIndex';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { Regulation } from '@/model/records/regulation';
import type { RewardGrant } from '@/model/records/reward';
import type { Instant, Money } from '@/model/records/values';
import { NONE } from '@/model/slices/sliceIndex';

// Two clients who share a slot, each on a package of his own, both earn a part of their session's price.
// The bonus is not money: it only lowers the price of the next package. It is counted in whole roubles.

type Trainee = Pick<Client, 'id' | 'payerClientId'>;

export interface PairBonusSettings {
  readonly percent: number;
  /** How much of a package's price the bonus may cover. */
  readonly capPercent: number;
  /** 0: it never expires. */
  readonly days: number;
  readonly excludedVariantIds: readonly string[];
}

export const PAIR_BONUS_PERCENT_OPTIONS = [10, 15, 20, 25, 30] as const;
export const PAIR_BONUS_CAP_OPTIONS = [30, 50, 100] as const;
export const PAIR_BONUS_DAYS_OPTIONS = [60, 90, 0] as const;
export const PAIR_BONUS_DEFAULTS = { percent: 25, capPercent: 50, days: 90 } as const;

/** Null: the bonus is off. */
export function getPairBonusSettings(regulation: Regulation): PairBonusSettings | null {
  const percent = regulation.pairBonusPercent;
  if (!isFiniteNumber(percent) || percent < 1) return null;
  return {
    percent,
    capPercent: regulation.pairBonusCapPercent ?? PAIR_BONUS_DEFAULTS.capPercent,
    days: regulation.pairBonusDays ?? PAIR_BONUS_DEFAULTS.days,
    excludedVariantIds: regulation.pairBonusExcludedVariantIds ?? NONE,
  };
}

/** Such a package neither earns the bonus nor gets cheaper by it. */
export function isPairBonusExcluded(
  { serviceVariantId }: Pick<Contract, 'serviceVariantId'>,
  settings: PairBonusSettings,
): boolean {
  return serviceVariantId !== null && settings.excludedVariantIds.includes(serviceVariantId);
}

export function pairBonusOnContract(contract: Contract, units: number, settings: PairBonusSettings): Money {
  if (contract.pairClientId || isPairBonusExcluded(contract, settings)) return 0;
  return Math.round((paidSessionPrice(contract) * units * settings.percent) / 100);
}

/** What one shared session would earn him, told in advance. */
export function pairBonusForSession(
  client: Trainee,
  contracts: readonly Contract[],
  settings: PairBonusSettings | null,
  units = 1,
): Money {
  const contract = personalContractToPay(client, contracts);
  return contract && settings ? pairBonusOnContract(contract, units, settings) : 0;
}

/** What he trains beyond a used-up package is still charged to it, unless somebody else pays for him. */
export function personalContractToPay(
  { id, payerClientId }: Trainee,
  contracts: readonly Contract[],
): Contract | undefined {
  const personal = contractsOfClient(contracts, id).filter((it) => it.status === 'active' && !it.pairClientId);
  return personal.find((it) => !isContractExhausted(it)) ?? (payerClientId ? undefined : newestContract(personal));
}

/** How much of the available bonus goes into a package of this price. */
export function pairBonusCap(price: Money, available: Money, capPercent: number): Money {
  return price > 0 && available > 0 ? Math.min(available, Math.floor((price * capPercent) / 100)) : 0;
}

export function pairBonusCapText(capPercent: number): string {
  return capPercent === 100 ? 'весь блок' : `${capPercent}% блока`;
}

export function pairSpendGrant(
  id: string,
  clientId: string,
  contractId: string,
  amount: Money,
  now: Instant,
): RewardGrant {
  return {
    id,
    clientId,
    ruleId: null,
    kind: 'pair',
    period: null,
    reward: 'bonus',
    percent: null,
    amount,
    pointsSpent: 0,
    grantedAt: now,
    contractId,
    appliedAt: now,
  };
}
