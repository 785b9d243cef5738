import { sameValue } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import { recordAddress } from '@/persistence/changes/collections';
import {
  type DocumentChange,
  documentChanges,
  isDirectChange,
  isRestoredWithItsOwner,
} from '@/persistence/changes/documentEdits';
import { isRecount } from '@/persistence/changes/recount';
import type { KeptEdit } from './editParcel';

export interface JournalEntry extends KeptEdit {
  /** Of the stash that brought it. */
  readonly seq: number;
  /** What the server holds; undefined once that can't be told. */
  original: object | null | undefined;
  saved: boolean;
  /** It is kept in the large parcel. */
  parked: boolean;
}

/** The records that have changed on this device, each until both the server and the device's copy hold it. */
export interface EditJournal {
  entries(): JournalEntry[];
  /** Edits of an earlier run. */
  adopt(edits: readonly KeptEdit[], seq: number): void;
  /** Gives the entries that it has made. */
  note(before: AppState, after: AppState, seq: number): JournalEntry[];
  /** A save begins: from now on an edit that is taken back must be sent too. */
  offer(): void;
  /** The save of that stash has ended. True when it has saved anything. */
  settle(seq: number, unsaved: ReadonlySet<string>): boolean;
  /** The copy holds the document of that stash. */
  copied(seq: number): void;
}

export function createEditJournal(): EditJournal {
  const journal = new Map<string, JournalEntry>();

  function noteChange(change: DocumentChange, before: AppState, after: AppState, seq: number): JournalEntry[] {
    const { collection, key, record } = change;
    const address = recordAddress(collection, key);
    const earlier = journal.get(address);
    const isOpen = earlier !== undefined && !earlier.saved;
    if (isDirectChange(change) && !isOpen && !isRestoredWithItsOwner(change, before, after)) return [];
    const original = isOpen ? earlier.original : change.before;
    const recount = isRecount(change.before, record) && (!isOpen || earlier.recount === true);
    const saved = sameValue(original, record);
    const entry = { collection, key, record, recount, seq, original, saved, parked: false };
    journal.set(address, entry);
    return [entry];
  }

  return {
    entries: () => [...journal.values()],
    adopt(edits, seq) {
      for (const { collection, key, record, recount = false, saved = false } of edits) {
        const entry = { collection, key, record, recount, seq, original: undefined, saved, parked: false };
        journal.set(recordAddress(collection, key), entry);
      }
    },
    note: (before, after, seq) =>
      documentChanges(before, after).flatMap((change) => noteChange(change, before, after, seq)),
    offer() {
      for (const entry of journal.values()) entry.original = undefined;
    },
    settle(seq, unsaved) {
      let any = false;
      for (const [address, entry] of journal) {
        if (entry.saved || entry.seq > seq || unsaved.has(address) || unsaved.has(entry.collection)) continue;
        entry.saved = true;
        any = true;
      }
      return any;
    },
    copied(seq) {
      for (const [address, entry] of journal) if (entry.saved && entry.seq <= seq) journal.delete(address);
    },
  };
}
