import { fromDbId, toDbId } from '@/core/ids/dbIds';
import type { AppState } from '@/model/records/appState';
import { byId } from '@/model/slices/sliceIndex';
import { type Edit, textField } from '@/persistence/changes/documentEdits';

/**
 * The package made of a card's old balance is "legacy-…" on the page that made it, and comes back from the server
 * under the usual prefix. Edits of that page must find it there, or the client would have it twice.
 */
export function withStoredPackageIds(loaded: AppState, edits: readonly Edit[]): Edit[] {
  function stored(id: string | undefined): string | undefined {
    const storedId = id?.startsWith('legacy-') ? fromDbId('ac', toDbId(id)) : '';
    return byId(loaded.activeContracts).has(storedId) ? storedId : undefined;
  }
  return edits.map((edit) => {
    const { collection, key, record } = edit;
    const id = collection === 'activeContracts' ? stored(key) : undefined;
    if (id) return { ...edit, key: id, record: record && { ...record, id } };
    const contractId = record && stored(textField(record, 'contractId'));
    return contractId ? { ...edit, record: { ...record, contractId } } : edit;
  });
}
