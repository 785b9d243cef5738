/** The copy of a small document: all of it as one text, with the keys of what the server does not have yet. */
import { isFiniteNumber, isRecord, isText, listOf } from '@/core/narrow';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readJson } from '@/core/storage/storedValues';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import { ensureSessionIds, isAppStateShape } from '@/model/document/storedDocument';
import { withWholeRecords } from '@/model/document/wholeRecords';
import type { AppState } from '@/model/records/appState';
import type { Instant } from '@/model/records/values';
import { groupBy } from '@/model/slices/sliceIndex';
import { WHOLE } from '@/persistence/changes/changedFields';
import { COLLECTION_NAMES, COLLECTIONS } from '@/persistence/changes/collections';
import type { Edit } from '@/persistence/changes/documentEdits';
import { documentText } from './documentText';
import type { Outbox } from './outbox';

export const UNSAVED_SNAPSHOT_KEY = 'kestrova:unsaved-snapshot:v1';

export interface UnsavedSnapshot {
  readonly writer: string;
  readonly seq: number;
  readonly savedAt: Instant;
  readonly state: AppState;
  /** The server holds this state. */
  readonly confirmed: boolean;
  /** A load has brought it: it is stored with the number 0. */
  readonly isBaseline?: boolean;
  readonly unsaved: readonly Edit[];
}

export function snapshotText(snapshot: UnsavedSnapshot): string {
  const { writer, savedAt, state, confirmed, isBaseline, unsaved } = snapshot;
  const seq = isBaseline ? 0 : snapshot.seq;
  const deleted = unsaved.filter(({ record }) => record === null);
  const marks = confirmed
    ? { confirmed }
    : {
        writer,
        changed: keysByCollection(unsaved.filter(({ record }) => record !== null)),
        ...(deleted.length > 0 && { deleted: keysByCollection(deleted) }),
      };
  return `${JSON.stringify({ seq, savedAt, ...marks }).slice(0, -1)},"state":${documentText(state)}}`;
}

/** Null for one that is missing or broken in any way. */
export function readUnsavedSnapshot(storage: KeyValueStorage): UnsavedSnapshot | null {
  const stored = readJson(storage, UNSAVED_SNAPSHOT_KEY, isRecord);
  if (!stored) return null;
  const { writer, seq, savedAt, state: document } = stored;
  if (!isFiniteNumber(seq) || !isText(savedAt) || !isAppStateShape(document)) return null;
  try {
    const state = normalizeAppState(withWholeRecords(ensureSessionIds(document)).document);
    const confirmed = stored['confirmed'] === true;
    const unsaved = confirmed ? [] : listedEdits(state, stored['changed'], stored['deleted']);
    return { writer: isText(writer) ? writer : '', seq, savedAt, state, confirmed, unsaved };
  } catch {
    return null;
  }
}

/** Its edits, unless the outbox of the tab that wrote it says the same or something newer. */
export function snapshotAsOutbox(
  snapshot: UnsavedSnapshot | null,
  outboxes: readonly Outbox[],
  resets: number,
): Outbox[] {
  if (!snapshot || outboxes.some(({ writer, seq }) => writer === snapshot.writer && seq >= snapshot.seq)) return [];
  const { writer, seq, savedAt, unsaved } = snapshot;
  const edits = unsaved.map((edit) => ({ ...edit, changed: { [WHOLE]: seq } }));
  return edits.length > 0 ? [{ writer, seq, savedAt, resets, edits }] : [];
}

function keysByCollection(edits: readonly Edit[]): Record<string, string[]> {
  const groups = groupBy(edits, (edit) => edit.collection);
  // The regulation has no key: an empty list marks it.
  return Object.fromEntries(Array.from(groups, ([name, list]) => [name, list.map(({ key }) => key).filter(Boolean)]));
}

/** Without a list of changed keys everything counts as changed. */
function listedEdits(state: AppState, changed: unknown, deleted: unknown): Edit[] {
  return COLLECTION_NAMES.flatMap((collection) => {
    const { read, keyOf, isWrittenDirectly } = COLLECTIONS[collection];
    const listed = isRecord(changed) ? changed[collection] : undefined;
    const keys = new Set(collection === 'regulation' && listed ? [''] : listOf(listed));
    const taken = read(state).filter(
      (record) => !isWrittenDirectly?.(record) && (!isRecord(changed) || keys.has(keyOf(record))),
    );
    const gone = listOf(isRecord(deleted) && deleted[collection]).filter(isText);
    return [
      ...taken.map((record) => ({ collection, key: keyOf(record), record })),
      ...gone.map((key) => ({ collection, key, record: null })),
    ];
  });
}
