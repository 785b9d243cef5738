import { useCallback, useState } from 'react';
import type { AuthSessionRef } from '@/core/auth/authSession';
import { type Loaded, useLoaded } from '@/core/loading/useLoaded';
import { mergeKeepingIdentity } from '@/core/polling/mergeKeepingIdentity';
import { useLiveRefresh } from '@/core/polling/useLiveRefresh';
import type { ClientRole } from '@/model/profile/role';
import type { Client } from '@/model/records/client';
import { loadMyClientCard } from '@/persistence/client/myCard';
import { loadMyCoach, type MyCoach } from '@/persistence/client/myCoach';

export interface ClientData extends MyCoach {
  /** Null when the coach has removed the card. */
  readonly client: Client | null;
}

/** Loads what the client's screens show and keeps it fresh. With his access closed there is nothing to ask for. */
export function useClientData({ role }: ClientRole, sessionRef: AuthSessionRef): Loaded<ClientData> {
  const load = useCallback(async (): Promise<ClientData> => {
    const [coach, [client = null]] = await Promise.all([
      loadMyCoach(sessionRef.current),
      loadMyClientCard(sessionRef.current),
    ]);
    return { ...coach, client };
  }, [sessionRef]);
  const first = useLoaded(role === 'client' ? load : null);
  const [refreshed, setRefreshed] = useState<ClientData>();
  const value = refreshed ?? first.value;

  useLiveRefresh(async () => {
    const fresh = await load();
    setRefreshed(value ? mergeKeepingIdentity(value, fresh) : fresh);
    return true;
  }, value !== undefined);

  return { ...first, value };
}
