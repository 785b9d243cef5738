import type { AppState } from '@/model/records/appState';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { updateEach } from '@/model/slices/listEdits';
import { contractsOfClient } from './contractIndex';
import { sessionChargesOfContract } from './deductedUnits';
import { freeContract } from './newContract';

/** A balance from before packages existed becomes a package. The same document comes back when nobody has one. */
export function legacyBalanceContracts<S extends Pick<AppState, 'clients' | 'activeContracts'>>(state: S): S {
  const imported = state.clients
    .filter(({ id, sessionsLeft }) => sessionsLeft > 0 && contractsOfClient(state.activeContracts, id).length === 0)
    .map(({ id, sessionsLeft, joinedAt }) =>
      freeContract(`legacy-${id}`, id, 'Импортировано', sessionsLeft, `${joinedAt}T00:00:00.000Z`),
    );
  return imported.length === 0 ? state : { ...state, activeContracts: [...state.activeContracts, ...imported] };
}

/** The log is believed over a session's own link: one charged to exactly one known package is bound to it. */
export function attributeSessionsToDeductedContracts(
  sessions: readonly Session[],
  events: readonly ContractEvent[],
  contracts: readonly Contract[],
): readonly Session[] {
  // Null: charged to several, so the session's own link is as good as any.
  const chargedTo = new Map<string, string | null>();
  for (const { id } of contracts) {
    for (const sessionId of sessionChargesOfContract(events, id).keys()) {
      chargedTo.set(sessionId, chargedTo.has(sessionId) ? null : id);
    }
  }
  return updateEach(sessions, (session) => {
    const contractId = chargedTo.get(session.id);
    return contractId && contractId !== session.contractId ? { ...session, contractId } : session;
  });
}
