/*
 * Finds rewards that late edits put into one package while the state has them in another, and
 * words one message for each package concerned. The edits are narrowed to reward grants, each
 * grant is paired with its other use, and the pairs that name two different contracts are grouped
 * by the contract of the edit.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { spendBefore } from '@/model/money/bonus/overspentBonus';
import { findContract } from '@/model/money/contracts/contractIndex';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { RewardGrant } from '@/model/records/reward';
import { normalizeRewardGrants } from '@/model/rewards/rewardRecords';
import { rewardLabel } from '@/model/rewards/rewardTexts';
import { byId, groupBy } from '@/model/slices/sliceIndex';
import type { OvertakenEdit } from '@/state/dataStore';

export interface DoubleReward {
  readonly text: string;
  readonly clientId: string;
}

/** The rewards that went into a package sold here and, on a device that did not know of it, into another one. */
export function doubleRewards(overtaken: readonly OvertakenEdit[], state: AppState): DoubleReward[] {
  const used = normalizeRewardGrants(overtaken.flatMap(({ record, late }) => (late ? record : [])));
  const twice = used.flatMap((grant) => {
    const contract = findContract(state.activeContracts, grant.contractId);
    const other = findContract(state.activeContracts, otherUse(grant, state)?.contractId);
    // A grant drops out if either contract is not found or both are the same one. Comparing by
    // identity works because both are looked up in one list.
    return contract && other && other !== contract ? { grant, contract, other } : [];
  });
  // A free session and a discount that went into the same package therefore share a message
  // instead of making two.
  return Array.from(
    groupBy(twice, ({ contract }) => contract),
    ([contract, uses]) => {
      const rewards = uses.map(({ grant }) =>
        grant.kind === 'pair' ? 'бонус за тренировки вдвоём' : rewardLabel(grant),
      );
      // The other packages are named first, each once, and the edit's own package last: «Вечер» и
      // «Утро».
      const packages = [...new Set(uses.map(({ other }) => other)), contract].map(packageLabel);
      const name = byId(state.clients).get(contract.clientId)?.name;
      return {
        clientId: contract.clientId,
        text: `${name}: ${rewards.join(', ')} — сразу в пакетах ${packages.join(' и ')}. Если так не задумано, отмените один из них и продайте заново.`,
      };
    },
  );
}

/**
 * An ordinary grant is found again by its id, whichever package it is now tied to. Spends of the
 * pair bonus can stand side by side for several packages, so the id would not lead to the
 * competing one.
 */
function otherUse(grant: RewardGrant, state: AppState): RewardGrant | undefined {
  return grant.kind === 'pair' ? spendBefore(grant, state) : byId(state.rewardGrants).get(grant.id);
}

function packageLabel({ variantName, createdAt }: Contract): string {
  return `«${variantName}» от ${formatDayMonth(toLocalDateFromIso(createdAt))}`;
}
