/**
 * A client changes and deletes himself what he has entered, and his coach's backup doesn't undo that. But what was erased
 * together with his card comes back from it.
 */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { eqFilter, joinQuery } from '@/core/rest/filters';
import { selectAll } from '@/core/rest/selectAll';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import type { StoredDocument } from '@/model/document/storedDocument';
import type { AppState } from '@/model/records/appState';
import type { Instant } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import { COLLECTIONS, type CollectionName } from '@/persistence/changes/collections';
import { hasOwner, textField } from '@/persistence/changes/documentEdits';
import { asId } from '@/persistence/rows/columns';

/** Of what else clients write, the server takes back only what it has itself erased. */
const ENTRIES: readonly CollectionName[] = [
  'bodyMeasurements',
  'bodyCompositionAnalyses',
  'workoutSets',
  'exerciseExecutions',
  'bodyCompositionGoals',
  'exerciseGoals',
  'clientOwnWorkouts',
];

/** The cards that were stored after that moment, for the first time or once more. */
export async function loadCardIdsSince(moment: Instant, { current }: AuthSessionRef): Promise<ReadonlySet<string>> {
  const since = `select=id&stored_at=gt.${encodeURIComponent(moment)}`;
  const rows = await selectAll('clients', joinQuery(eqFilter('coach_id', current.userId), since), current);
  return new Set(rows.map((row) => asId('c', row['id'])));
}

/** The backup with the entries as they are now, but for those of `erased` cards and of what is not there any more. */
export function withClientEntries(
  backup: StoredDocument,
  current: AppState,
  erased: ReadonlySet<string>,
): StoredDocument {
  const whole = normalizeAppState(backup);
  const clientOf = (record: object) =>
    textField(record, 'clientId') ?? byId(whole.sessions).get(textField(record, 'sessionId') ?? '')?.clientId ?? '';
  const isArchived = (clientId: string) =>
    [current, whole].every(({ clients }) => byId(clients).get(clientId)?.status === 'archived');
  return ENTRIES.reduce((state, collection) => {
    const { read, write, keyOf, isWrittenDirectly } = COLLECTIONS[collection];
    const now = new Map(read(current).map((record) => [keyOf(record), record]));
    const records = read(state).flatMap((record) => {
      const clientId = clientOf(record);
      // An archived card takes no goals.
      const isBack = erased.has(clientId) && !(collection.endsWith('Goals') && isArchived(clientId));
      const isTaken = isBack || !isWrittenDirectly?.(record) || !hasOwner(current, collection, record);
      return isTaken ? record : (now.get(keyOf(record)) ?? []);
    });
    return write(state, records);
  }, whole);
}
