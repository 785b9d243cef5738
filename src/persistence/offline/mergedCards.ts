import { mergeClientCards } from '@/model/clients/clientMerge';
import type { AppState } from '@/model/records/appState';
import { byId } from '@/model/slices/sliceIndex';
import { COLLECTIONS } from '@/persistence/changes/collections';
import { type Edit, textField } from '@/persistence/changes/documentEdits';
import { mergeUnsavedEdits } from './mergeEdits';

/** The period of a reward for a friend is the friend's card. */
const CARD_FIELDS = ['clientId', 'pairClientId', 'payerClientId', 'period'] as const;

/**
 * Another device has merged two cards while this one, unaware, worked on the one that is gone: its edits move to the
 * kept card. Sent as they are, they would bring the other back.
 */
export function withMergedCards(loaded: AppState, edits: readonly Edit[]): readonly Edit[] {
  const cards = byId(loaded.clients);
  const keptIds = new Map(
    loaded.clients.flatMap(({ id, mergedIds = [] }) => mergedIds.map((mergedId) => [mergedId, id] as const)),
  );
  // A backup may have brought one back.
  for (const id of cards.keys()) keptIds.delete(id);
  if (keptIds.size === 0) return edits;

  const isOfMergedCard = ({ collection, key }: Edit) => collection === 'clients' && keptIds.has(key);
  const moved = edits
    .filter((edit) => !isOfMergedCard(edit))
    .map((edit) => {
      const { collection, record } = edit;
      const changes = CARD_FIELDS.flatMap((field) => {
        const keptId = record && keptIds.get(textField(record, field) ?? '');
        return keptId ? [[field, keptId]] : [];
      });
      if (!record || changes.length === 0) return edit;
      const next = { ...record, ...Object.fromEntries(changes) };
      return { ...edit, key: COLLECTIONS[collection].keyOf(next), record: next };
    });

  // What was typed into the merged card fills the gaps of the kept one, as the merge itself does.
  const typed = byId(
    mergeUnsavedEdits(
      loaded,
      edits.filter(({ collection }) => collection === 'clients'),
    ).clients,
  );
  const filled = edits.filter(isOfMergedCard).flatMap(({ key }): Edit[] => {
    const [kept, merged] = [typed.get(keptIds.get(key) ?? ''), typed.get(key)];
    if (!kept || !merged) return [];
    const { status } = kept;
    const record = mergeClientCards(kept, { ...merged, status, sessionsLeft: 0 });
    return [{ collection: 'clients', key: kept.id, record }];
  });
  return [...moved, ...filled];
}
