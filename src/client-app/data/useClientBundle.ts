/*
 * Creates a keeper for the client's bundle, loads it and refreshes it in the background. The
 * tracker it returns is the one whose `isWriting` the keeper asks, so writes must run through that
 * tracker to hold refreshes back.
 */
import { useMemo, useState, useSyncExternalStore } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { useLoaded } from '@/core/loading/useLoaded';
import { useLiveRefresh } from '@/core/polling/useLiveRefresh';
import type { ClientRole } from '@/model/profile/role';
import { loadClientBundle } from '@/persistence/client/loadClientBundle';
import { createBundleKeeper } from './bundleKeeper';
import { createSaveTracker } from './saveTracker';

/** Loads the client's data and keeps it fresh. With his access closed there is nothing to ask for. */
export function useClientBundle({ role, account }: ClientRole, onCardGone: () => void) {
  const sessionRef = useAuthSessionRef();
  const [tracker] = useState(createSaveTracker);
  // Another account gets a new keeper and with it an empty bundle. The session is read from the
  // ref at each load, so its renewal alone does not throw the data away.
  const keeper = useMemo(() => {
    return createBundleKeeper(
      (known) => loadClientBundle(sessionRef.current, account, sessionRef.current.email, known),
      tracker.isWriting,
    );
  }, [sessionRef, account, tracker]);

  // For a role other than 'client' no loader is handed over.
  const { failed, reload } = useLoaded(role === 'client' ? keeper.load : null);
  const data = useSyncExternalStore(keeper.bundle.subscribe, keeper.bundle.get);

  async function refresh() {
    if ((await keeper.refresh()) === 'card-gone') onCardGone();
    return true;
  }
  useLiveRefresh(refresh, data !== null);

  return { data, failed, reload, refresh, tracker, updateData: keeper.updateData, liveTick: keeper.liveTick };
}
