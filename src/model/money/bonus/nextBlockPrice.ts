import { sumOf } from '@/core/arithmetic';
import { contractsOfClient, newestContract } from '@/model/money/contracts/contractIndex';
import type { Contract } from '@/model/records/contract';
import type { RewardGrant } from '@/model/records/reward';
import type { Money } from '@/model/records/values';

/**
 * The next package is taken to cost what the last one did before the bonus and the discount were taken off. The client's
 * own grants don't name the package that absorbed them, but they were applied in the moment in which it was issued.
 * 0 when there was none, or it is `offSale` and the next one will be another.
 */
export function nextBlockPrice(
  clientId: string,
  contracts: readonly Contract[],
  grants: readonly RewardGrant[],
  offSale: readonly string[],
): Money {
  const last = newestContract(
    contractsOfClient(contracts, clientId).filter(
      ({ pairClientId, status }) => !pairClientId && status !== 'cancelled',
    ),
  );
  if (!last || offSale.includes(last.serviceVariantId ?? '')) return 0;
  const issuedAt = Date.parse(last.createdAt);
  const absorbed = grants.filter(({ appliedAt }) => appliedAt && Date.parse(appliedAt) === issuedAt);
  const discounted = last.priceSnapshot + sumOf(absorbed, ({ kind, amount = 0 }) => (kind === 'pair' ? amount : 0));
  const percent = absorbed.find(({ reward }) => reward === 'discount')?.percent ?? 0;
  return percent < 100 ? Math.round((discounted * 100) / (100 - percent)) : discounted;
}
