/*
 * Works out the rewards due from their store slices and the current minute.
 */
import { useMinute } from '@/core/dates/useClock';
import { allRewardsDue, REWARD_SLICES } from '@/model/rewards/allRewardsDue';
import { useAppSlices } from '@/state/store/storeHooks';

export function useRewardsDue() {
  return allRewardsDue(useAppSlices(REWARD_SLICES), useMinute());
}
