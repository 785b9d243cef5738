import type { AppState } from '@/model/records/appState';
import { byId } from '@/model/slices/sliceIndex';
import { COLLECTION_NAMES, COLLECTIONS, type CollectionName } from './collections';
import { diffRecords } from './diffRecords';

/** For each field that an edit has changed, when: a version number, in milliseconds that never go back. */
export type ChangeTimes = Readonly<Record<string, number>>;

export interface Edit {
  readonly collection: CollectionName;
  readonly key: string;
  /** Null: deleted. */
  readonly record: object | null;
  /** Without it the edit is about the record as a whole. */
  readonly changed?: ChangeTimes;
}

/** A version of a record that was another's to write: a second tab's, or that of a call outside the save. */
export interface OutsideWrite extends Edit {
  /** What of it must not be sent again. Of the rest the server may hold this version or not. */
  readonly superseded: readonly string[];
}

export interface DocumentChange extends Edit {
  readonly before: object | null;
}

/** Every record that differs between two versions of the document, whoever changed it. */
export function documentChanges(
  before: AppState,
  after: AppState,
  names: readonly CollectionName[] = COLLECTION_NAMES,
): DocumentChange[] {
  return names.flatMap((collection) => {
    const { read, keyOf } = COLLECTIONS[collection];
    const changes = diffRecords(read(before), read(after), keyOf);
    return changes.map((change) => ({ collection, key: change.key, before: change.before, record: change.after }));
  });
}

export function isDirectChange({ collection, record, before }: DocumentChange): boolean {
  const shown = record ?? before;
  return shown !== null && COLLECTIONS[collection].isWrittenDirectly?.(shown) === true;
}

/**
 * What a client has recorded reaches the document from the server. But what a backup brings, or what stands under a card
 * or a session that is itself new, nobody but the save will put back.
 */
export function isRestored(change: DocumentChange, from: AppState, to: AppState, byBackup = false): boolean {
  const { collection, record, before } = change;
  if (record === null || byBackup) return record !== null;
  if (before !== null) return false;
  // A friend request outlives the card of whoever invited, but none arrives without it.
  if (ownerOf(collection, record)[1] === undefined) return collection === 'friendRequests';
  return hasOwner(to, collection, record) && !hasOwner(from, collection, record);
}

export function hasOwner(state: AppState, collection: CollectionName, record: object): boolean {
  const [owners, id = ''] = ownerOf(collection, record);
  const owner = byId<{ readonly id: string; readonly status: string }>(state[owners]).get(id);
  return owner !== undefined && owner.status !== 'deleted';
}

/** The session or the card that a request has led to is new whenever the coach agrees, so that one is no owner. */
function ownerOf(collection: CollectionName, record: object): ['sessions' | 'clients', string | undefined] {
  if (collection === 'friendRequests') return ['clients', textField(record, 'referrerClientId')];
  const sessionId = collection !== 'bookingRequests' && textField(record, 'sessionId');
  return sessionId ? ['sessions', sessionId] : ['clients', textField(record, 'clientId')];
}

/** What a client has recorded leaves the document when he deletes it, or when the coach deletes its session. */
export function isDeletedWithItsSession({ record, before }: DocumentChange, to: AppState): boolean {
  const sessionId = record === null && before !== null ? textField(before, 'sessionId') : undefined;
  return sessionId !== undefined && !byId(to.sessions).has(sessionId);
}

export function textField(record: object, field: string): string | undefined {
  const value: unknown = Reflect.get(record, field);
  return typeof value === 'string' ? value : undefined;
}
