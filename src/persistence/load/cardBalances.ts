import { patched } from '@/core/fields';
import { heldUnitsOnCard } from '@/model/money/packages/cardBalance';
import type { AppState } from '@/model/records/appState';
import { updateEach } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';
import type { Edit } from '@/persistence/changes/documentEdits';
import type { LoadedDocument } from './readCloudDocument';

/**
 * Each device counts a card's own balance by the sessions that it knows, and stores how many those were. Here, where
 * the sessions of all devices have come together, the count goes on from there.
 */
export function withCountedBalances(
  state: AppState,
  { state: stored, countedOnCards }: LoadedDocument,
  own: AppState | null,
  edits: readonly Edit[],
): AppState {
  // A package that took over a balance, or has given it back, has moved it on this device alone.
  const packages = edits.flatMap(({ key }) => byId(state.activeContracts).get(key) ?? []);
  const moved = new Set(packages.filter((it) => it.carriedSessions).map(({ clientId }) => clientId));

  function balanceWithoutSessions(id: string): number | undefined {
    const card = byId(stored.clients).get(id);
    const counted = countedOnCards.get(id);
    if (card && !moved.has(id)) return counted === undefined ? undefined : card.sessionsLeft + counted;
    const ownCard = own && byId(own.clients).get(id);
    return ownCard ? ownCard.sessionsLeft + heldUnitsOnCard(id, own.sessions) : undefined;
  }

  const clients = updateEach(state.clients, (card) => {
    const balance = card.status === 'deleted' ? undefined : balanceWithoutSessions(card.id);
    if (balance === undefined) return card;
    // Counted sessions may still be on their way to the server: they must not look like sessions that are left.
    const most = Math.max(0, card.sessionsLeft);
    return patched(card, { sessionsLeft: Math.min(most, balance - heldUnitsOnCard(card.id, state.sessions)) });
  });
  return clients === state.clients ? state : { ...state, clients };
}
