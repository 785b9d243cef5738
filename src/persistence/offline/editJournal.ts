import { sameValue } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import { recordAddress } from '@/persistence/changes/collections';
import {
  type DocumentChange,
  documentChanges,
  isDeletedWithItsSession,
  isDirectChange,
  isRestoredWithItsOwner,
  type OutsideWrite,
} from '@/persistence/changes/documentEdits';
import { hasSameBalance, isRecount } from '@/persistence/changes/recount';
import type { KeptEdit } from './editParcel';
import { isSpent, type SpentMarks } from './spentEdits';

export interface JournalEntry extends KeptEdit {
  /** The number of the document's version in which it was last changed. */
  readonly seq: number;
  readonly madeAt: number;
  /** The record as the coach typed it at `madeAt`; `record` may have a newer balance. */
  readonly made: object | null;
  /** What the server holds; undefined once that can't be told. */
  original: object | null | undefined;
  saved: boolean;
  /** It is stored in IndexedDB (the large parcel) and not in local storage. */
  parked: boolean;
}

/** The records that have changed on this device, each until both the server and the device's copy hold it. */
export interface EditJournal {
  entries(): JournalEntry[];
  /** Takes in the edits that an earlier run or another tab has stored. */
  adopt(edits: readonly KeptEdit[], seq: number): void;
  /** Another tab has taken over the unsaved edits, and may send them too. */
  share(): void;
  /** The edit of this record that comes next is on the server already. */
  expect(address: string): void;
  /** Gives up the edits that another tab has saved or replaced. */
  dropSpent(marks: SpentMarks): void;
  /** The edits that other tabs may hold and that this one has saved or replaced. Tells each once. */
  takeSpent(): KeptEdit[];
  /** Versions that another tab or a direct call has sent, which the save can't see in the document. Tells each once. */
  takeOutsideWrites(): OutsideWrite[];
  /** Records the difference between two versions, and gives the new entries. */
  note(before: AppState, after: AppState, seq: number): JournalEntry[];
  /** A save begins: from now on an edit that is taken back must be sent too. */
  offer(): void;
  /** The save of the version with this number has ended. True when it has saved anything. */
  settle(seq: number, unsaved: ReadonlySet<string>): boolean;
  /** The server has these versions. True when one of them was waiting. */
  markSaved(records: ReadonlySet<object>): boolean;
  /** The offline copy now holds the version with this number. */
  copied(seq: number): void;
}

export function createEditJournal(): EditJournal {
  const journal = new Map<string, JournalEntry>();
  /** The addresses of unsaved edits that may reach the server without a save of this tab. */
  const shared = new Set<string>();
  const outsideWrites = new Map<string, OutsideWrite>();
  let spent: KeptEdit[] = [];

  function noteChange(change: DocumentChange, before: AppState, after: AppState, seq: number): JournalEntry[] {
    const { collection, key, record } = change;
    const address = recordAddress(collection, key);
    const earlier = journal.get(address);
    const isOpen = earlier !== undefined && !earlier.saved;
    if (isDirectChange(change) && !isOpen && !isRestoredWithItsOwner(change, before, after)) {
      if (!isDeletedWithItsSession(change, after)) return [];
      // The edit tells that the coach has seen the record. No save need have: a poll may just have brought it.
      outsideWrites.set(address, { collection, key, record: change.before, spent: false });
    }
    const isShared = shared.has(address);
    const original = isShared ? undefined : isOpen ? earlier.original : change.before;
    const movesBalance = isRecount(change.before, record);
    const saved = sameValue(original, record);
    // When typing is undone and only the balance still differs, the edit is a recount again.
    const isRecountAgain = !saved && isRecount(original ?? null, record);
    const recount = isRecountAgain || (movesBalance && (!isOpen || earlier.recount === true));
    // A moved balance keeps the edit's time, or an old phone number here would beat a newer one in another tab.
    const { madeAt, made } = isOpen && movesBalance && !recount ? earlier : { madeAt: seq, made: record };
    if (isOpen && isShared && !movesBalance) {
      spent.push(earlier);
      outsideWrites.set(address, { collection, key, record: change.before, spent: false });
    }
    const keepsBalance =
      collection === 'clients' && hasSameBalance(change.before, record) && (!isOpen || earlier.keepsBalance === true);
    const entry = { collection, key, record, recount, keepsBalance, seq, madeAt, made, original, saved, parked: false };
    journal.set(address, entry);
    return [entry];
  }

  function settleWhere(isSaved: (entry: JournalEntry, address: string) => boolean): boolean {
    let any = false;
    for (const [address, entry] of journal) {
      if (entry.saved || !isSaved(entry, address)) continue;
      entry.saved = true;
      any = true;
      if (shared.delete(address)) spent.push(entry);
    }
    return any;
  }

  function share(): void {
    for (const [address, entry] of journal) if (!entry.saved) shared.add(address);
  }

  return {
    entries: () => [...journal.values()],
    adopt(edits, seq) {
      for (const {
        collection,
        key,
        record,
        recount = false,
        keepsBalance = false,
        saved = false,
        madeAt = seq,
      } of edits) {
        const entry = {
          collection,
          key,
          record,
          recount,
          keepsBalance,
          seq,
          madeAt,
          made: record,
          saved,
          parked: false,
        };
        journal.set(recordAddress(collection, key), { ...entry, original: undefined });
      }
      share();
    },
    share,
    expect: (address) => void shared.add(address),
    dropSpent(marks) {
      for (const address of shared) {
        const entry = journal.get(address);
        if (!entry || entry.saved || !isSpent(entry, marks)) continue;
        const { collection, key, record, made } = entry;
        outsideWrites.set(address, { collection, key, record: made, spent: true });
        shared.delete(address);
        if (record === made) entry.saved = true;
        else journal.set(address, { ...entry, recount: true, original: undefined });
      }
    },
    takeSpent() {
      const edits = spent;
      spent = [];
      return edits;
    },
    takeOutsideWrites() {
      const writes = [...outsideWrites.values()];
      outsideWrites.clear();
      return writes;
    },
    note: (before, after, seq) =>
      documentChanges(before, after).flatMap((change) => noteChange(change, before, after, seq)),
    offer() {
      for (const entry of journal.values()) entry.original = undefined;
    },
    settle: (seq, unsaved) =>
      settleWhere((entry, address) => entry.seq <= seq && !unsaved.has(address) && !unsaved.has(entry.collection)),
    markSaved: (records) => settleWhere(({ record }) => record !== null && records.has(record)),
    copied(seq) {
      for (const [address, entry] of journal) if (entry.saved && entry.seq <= seq) journal.delete(address);
    },
  };
}
