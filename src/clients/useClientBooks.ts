import { useMemo } from 'react';
import type { ClientBooks } from '@/model/clients/clientList';
import { useAppSelector } from '@/state/store/storeHooks';

/** The slices that a client's figures are read from. A logged set or a chat message leaves the answer as it is. */
export function useClientBooks(): ClientBooks {
  const clients = useAppSelector((state) => state.clients);
  const sessions = useAppSelector((state) => state.sessions);
  const activeContracts = useAppSelector((state) => state.activeContracts);
  const contractEvents = useAppSelector((state) => state.contractEvents);
  const payments = useAppSelector((state) => state.payments);
  const programPurchases = useAppSelector((state) => state.programPurchases);
  return useMemo(
    () => ({ clients, sessions, activeContracts, contractEvents, payments, programPurchases }),
    [clients, sessions, activeContracts, contractEvents, payments, programPurchases],
  );
}
