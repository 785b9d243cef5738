import type { ClientBooks } from '@/model/clients/clientList';
import { useAppSlices } from '@/state/store/storeHooks';

export const CLIENT_SLICES = [
  'clients',
  'sessions',
  'activeContracts',
  'contractEvents',
  'payments',
  'programPurchases',
  'regulation',
  'clientPolicyOverrides',
] as const;

/** The slices that a client's figures are read from. A logged set or a chat message leaves the answer as it is. */
export function useClientBooks(): ClientBooks {
  return useAppSlices(CLIENT_SLICES);
}
