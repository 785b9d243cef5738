import { nextDerivedId } from '@/core/ids/derivedIds';
import type { RewardGrant } from '@/model/records/reward';
import { byId } from '@/model/slices/sliceIndex';

type Reward = Pick<RewardGrant, 'clientId' | 'kind' | 'period'>;

/** What is granted on two devices, neither of which has seen the other do it, is one row: a reward is given once. */
export function rewardGrantId({ clientId, kind, period }: Reward, grants: readonly RewardGrant[]): string {
  // A friend is rewarded once, whoever has brought him.
  const owner = kind === 'friend' && period ? period : clientId;
  return nextDerivedId('rg', owner, idMask(kind, period), byId(grants));
}

/** Of one client there may be several for points, and their ids are counted on from here. */
function idMask(kind: RewardGrant['kind'], period: string | null): number {
  if (kind === 'friend') return 0x20000000;
  // The digits of the month or year, with room to count on before the next.
  return period ? Number.parseInt(`${period.replace('-', '')}0`, 16) : 0x10000000;
}
