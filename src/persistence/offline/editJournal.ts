import { sameValue } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import { changeTimes, WHOLE } from '@/persistence/changes/changedFields';
import { recordAddress } from '@/persistence/changes/collections';
import { sinceCopied } from '@/persistence/changes/copiedConditions';
import {
  type ChangeTimes,
  type DocumentChange,
  documentChanges,
  isDeletedWithItsSession,
  isDirectChange,
  isRestored,
  type OutsideWrite,
} from '@/persistence/changes/documentEdits';
import type { KeptEdit } from './outbox';
import { type SupersededMarks, withoutSuperseded } from './supersededEdits';

export interface JournalEntry extends KeptEdit {
  /** The number of the document's version in which it was last changed. */
  readonly seq: number;
  /** What the server holds; undefined once that can't be told. */
  original: object | null | undefined;
  saved: boolean;
  /** It is stored in IndexedDB and not in local storage. */
  inDatabase: boolean;
}

/** The records that have changed on this device, each until both the server and the device's copy hold it. */
interface EditJournal {
  entries(): JournalEntry[];
  /** When the fields of this record were changed that the server may lack. */
  timesOf(address: string): ChangeTimes;
  /** Takes in the edits that an earlier run or another tab has stored. */
  adopt(edits: readonly KeptEdit[], seq: number): void;
  /** Another tab has taken over the unsaved edits, and may send them too. */
  share(): void;
  /** The edit of this record that comes next is on the server already. */
  expect(address: string): void;
  /** Gives up what another tab has saved. */
  dropSuperseded(marks: SupersededMarks): void;
  /** The edits that other tabs may hold and that this one has saved. Tells each once. */
  takeSuperseded(): KeptEdit[];
  /** Versions that another tab or a direct call has sent, which the save can't see in the document. Tells each once. */
  takeOutsideWrites(): OutsideWrite[];
  /** Records the difference between two versions, of which a backup may be the second, and gives the new entries. */
  note(before: AppState, after: AppState, seq: number, byBackup?: boolean): JournalEntry[];
  /** The same for what the page has put right by itself: only what it has added, since edits may stand on that. */
  noteAdded(before: AppState, after: AppState, seq: number): JournalEntry[];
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
  let superseded: KeptEdit[] = [];

  function noteChange(change: DocumentChange, before: AppState, after: AppState, seq: number, byBackup = false) {
    const { collection, key, record } = change;
    const address = recordAddress(collection, key);
    const earlier = journal.get(address);
    const open = earlier?.saved === false ? earlier : undefined;
    const isDirect = isDirectChange(change) && !open && !isRestored(change, before, after, byBackup);
    if (isDirect && !isDeletedWithItsSession(change, after)) return [];
    const isShared = shared.has(address);
    // A call has just made it. Of it only the id is an edit: the rest stays as other devices have left it since.
    const isMadeByCall = isShared && !open && change.before === null;
    // The server may hold the last version, though no save of this tab has sent it: a poll has brought it, or a call.
    if (isDirect || (open && isShared) || isMadeByCall) {
      outsideWrites.set(address, { collection, key, record: isMadeByCall ? record : change.before, superseded: [] });
    }
    const original = isShared ? undefined : open ? open.original : change.before;
    const times: ChangeTimes = {
      ...open?.changed,
      ...(isMadeByCall ? { id: seq } : changeTimes(byBackup ? change : sinceCopied(change, before), () => seq)),
    };
    // What has been taken back is no change.
    const changed =
      original && record ? changeTimes({ ...change, before: original }, (field) => times[field] ?? seq) : times;
    const saved = sameValue(original, record);
    const entry = { collection, key, record, changed, seq, original, saved, inDatabase: false };
    journal.set(address, entry);
    return [entry];
  }

  function settleWhere(isSaved: (entry: JournalEntry, address: string) => boolean): boolean {
    let any = false;
    for (const [address, entry] of journal) {
      if (entry.saved || !isSaved(entry, address)) continue;
      entry.saved = true;
      any = true;
      if (shared.delete(address)) superseded.push(entry);
    }
    return any;
  }

  function share(): void {
    for (const [address, entry] of journal) if (!entry.saved) shared.add(address);
  }

  return {
    entries: () => [...journal.values()],
    timesOf: (address) => journal.get(address)?.changed ?? {},
    adopt(edits, seq) {
      for (const { collection, key, record, changed, saved = false } of edits) {
        const entry = { collection, key, record, changed, seq, original: undefined, saved, inDatabase: false };
        journal.set(recordAddress(collection, key), entry);
      }
      share();
    },
    share,
    expect: (address) => void shared.add(address),
    dropSuperseded(marks) {
      for (const address of shared) {
        const entry = journal.get(address);
        if (!entry || entry.saved) continue;
        const left = withoutSuperseded(entry, marks);
        if (left === entry) continue;
        journal.set(address, { ...left, original: undefined });
        if (left.saved) shared.delete(address);
        const { collection, key, record, changed } = entry;
        const superseded = left.saved ? [WHOLE] : Object.keys(changed).filter((field) => !(field in left.changed));
        outsideWrites.set(address, { ...(outsideWrites.get(address) ?? { collection, key, record }), superseded });
      }
    },
    takeSuperseded() {
      const edits = superseded;
      superseded = [];
      return edits;
    },
    takeOutsideWrites() {
      const writes = [...outsideWrites.values()];
      outsideWrites.clear();
      return writes;
    },
    note: (before, after, seq, byBackup) =>
      documentChanges(before, after).flatMap((change) => noteChange(change, before, after, seq, byBackup)),
    noteAdded: (before, after, seq) =>
      documentChanges(before, after)
        .filter((change) => change.before === null)
        .flatMap((change) => noteChange(change, before, after, seq)),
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
