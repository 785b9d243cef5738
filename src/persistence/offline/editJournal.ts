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
import { isRecount } from '@/persistence/changes/recount';
import type { KeptEdit } from './editParcel';
import { isSpent, type SpentMarks } from './spentEdits';

export interface JournalEntry extends KeptEdit {
  /** Of the stash that brought it. */
  readonly seq: number;
  readonly madeAt: number;
  /** The record as it was at `madeAt`: its balance may have moved since. */
  readonly made: object | null;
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
  /** Another tab has taken over the unsaved edits, and may send them too. */
  share(): void;
  /** The edit of this record that comes next is on the server already. */
  expect(address: string): void;
  /** Gives up the edits that another tab has saved or replaced. */
  dropSpent(marks: SpentMarks): void;
  /** The edits that other tabs may hold and that this one has saved or replaced. Tells each once. */
  takeSpent(): KeptEdit[];
  /** What the save can't know from the document. Tells each once. */
  takeOutsideWrites(): OutsideWrite[];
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
    // What was typed and taken back leaves the recount that came before it.
    const isRecountAgain = !saved && isRecount(original ?? null, record);
    const recount = isRecountAgain || (movesBalance && (!isOpen || earlier.recount === true));
    // A session that is held does not make an old phone the newest one.
    const { madeAt, made } = isOpen && movesBalance && !recount ? earlier : { madeAt: seq, made: record };
    if (isOpen && isShared && !movesBalance) {
      spent.push(earlier);
      outsideWrites.set(address, { collection, key, record: change.before, spent: false });
    }
    const entry = { collection, key, record, recount, seq, madeAt, made, original, saved, parked: false };
    journal.set(address, entry);
    return [entry];
  }

  function share(): void {
    for (const [address, entry] of journal) if (!entry.saved) shared.add(address);
  }

  return {
    entries: () => [...journal.values()],
    adopt(edits, seq) {
      for (const { collection, key, record, recount = false, saved = false, madeAt = seq } of edits) {
        const entry = { collection, key, record, recount, seq, madeAt, made: record, saved, parked: false };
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
    settle(seq, unsaved) {
      let any = false;
      for (const [address, entry] of journal) {
        if (entry.saved || entry.seq > seq || unsaved.has(address) || unsaved.has(entry.collection)) continue;
        entry.saved = true;
        any = true;
        if (shared.delete(address)) spent.push(entry);
      }
      return any;
    },
    copied(seq) {
      for (const [address, entry] of journal) if (entry.saved && entry.seq <= seq) journal.delete(address);
    },
  };
}
