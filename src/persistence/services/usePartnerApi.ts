import { memoized } from '@/model/slices/memoized';
import type { ServerGroups } from '@/state/dataStore';
import { useAppActions } from '@/state/store/storeHooks';
import { createPartnerApi, type PartnerApi } from './partnerApi';

/** The same object as long as the coach is signed in; undefined while his data are on this device alone. */
export function usePartnerApi(): PartnerApi | undefined {
  const { partner } = useAppActions();
  return partner && apiOf(partner);
}

const apiOf = memoized(({ auth, storage }: ServerGroups['partner']) =>
  createPartnerApi(auth, auth.current.userId, storage),
);
