/**
 * What the device keeps of one coach's document: a copy to start from without the server, and the edits that the
 * server does not have yet. The copy and the kept edits together always make the newest document.
 */
import { nowInstant } from '@/core/dates/instant';
import { randomUuid } from '@/core/ids/createId';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import type { TextDatabase } from '@/core/storage/textDatabase';
import { createEmptyAppState } from '@/model/document/emptyState';
import type { AppState } from '@/model/records/appState';
import type { Instant } from '@/model/records/values';
import { type CollectionName, recordAddress } from '@/persistence/changes/collections';
import type { OutsideWrite } from '@/persistence/changes/documentEdits';
import type { OfflineCopy } from '@/state/dataStore';
import { createDocumentCopy } from './documentCopy';
import { createEditJournal } from './editJournal';
import { createEditKeeper } from './editKeeper';
import { type EditParcel, type KeptEdit, latestEdits } from './editParcel';
import { catchUpCopy } from './mergeEdits';
import { createParcelShelf } from './parcelShelf';
import { createSpentEdits, isSpent } from './spentEdits';
import { readUnsavedSnapshot, snapshotAsParcel } from './unsavedSnapshot';

export interface DeviceStores {
  readonly storage: KeyValueStorage;
  readonly copyDatabase: TextDatabase;
  readonly editsDatabase: TextDatabase;
}

/** The edits of this tab and of all others, whether these are still open or not. */
export interface KeptWork {
  readonly parcels: readonly EditParcel[];
  /** Those of them that lie in the database. */
  readonly largeParcels: readonly EditParcel[];
  readonly edits: readonly KeptEdit[];
  /** When the last of them was made. */
  readonly savedAt: Instant | null;
}

/** Sets are marked by the dozen, so the large copy is rewritten only once for so many; the stored edits bridge the gap. */
export const MARKS_PER_COPY = 10;

export type DeviceMemory = ReturnType<typeof createDeviceMemory>;

export function createDeviceMemory({ storage, copyDatabase, editsDatabase }: DeviceStores) {
  const writer = randomUuid();
  const shelf = createParcelShelf(storage, editsDatabase);
  const spentEdits = createSpentEdits(storage);
  const copy = createDocumentCopy(storage, copyDatabase, (written) => {
    heedOtherTabs();
    // A load's copy has the number 0, yet it holds every version before it.
    copiedSeq = written.state === state ? seq : written.seq;
    journal.copied(copiedSeq);
    keep();
  });
  const keeper = createEditKeeper(
    shelf,
    () => ({ writer, seq, savedAt, entries: journal.entries() }),
    copy.moveToDatabase,
  );
  let journal = createEditJournal();
  /** The newest document that this tab has shown. */
  let state: AppState | null = null;
  let seq = 0;
  /** The number of the version that the copy in IndexedDB holds. */
  let copiedSeq = 0;
  let savedAt = nowInstant();
  /** The copy that `loadOffline` gave. It becomes this tab's document only with the first edit of it. */
  let offered: { readonly state: AppState; readonly work: KeptWork } | null = null;

  function stash(next: AppState): number {
    note(next);
    persist(false);
    return seq;
  }

  function note(next: AppState): void {
    heedOtherTabs();
    // A save stores its version first, which as a rule `keepEdits` has just done.
    if (next === state) return;
    if (!state && offered) adoptOffered(offered.work);
    const before = state ?? offered?.state ?? createEmptyAppState();
    offered = null;
    stamp();
    keeper.park(journal.note(before, next, seq));
    state = next;
  }

  /** Comes before every write of this tab's parcel, whose absence is the only sign that it has been taken over. */
  function heedOtherTabs(): void {
    if (!shelf.has(writer)) journal.share();
    const marks = spentEdits.read();
    journal.dropSpent(marks);
    seq = Math.max(seq, ...marks.values());
  }

  /** Other tabs are told to drop an edit only after the one that replaces it is stored. */
  function keep(): void {
    keeper.keep();
    spentEdits.add(journal.takeSpent());
  }

  /** A parcel that has changed since the copy was handed out belongs to a tab that is at work, and stays with it. */
  function adoptOffered(shown: KeptWork): void {
    const wasShown = (parcel: EditParcel) =>
      shown.parcels.some((one) => one.writer === parcel.writer && one.seq === parcel.seq);
    const parcels = keptWork(shown.largeParcels).parcels.filter(wasShown);
    adopt({ ...shown, parcels }, latestEdits(parcels));
  }

  /** A clock that has been put back must not make new edits look older than those they replace. */
  function stamp(): void {
    seq = Math.max(seq + 1, Date.now());
    savedAt = nowInstant();
  }

  function adopt(work: KeptWork, edits: readonly KeptEdit[]): void {
    seq = Math.max(seq, ...work.parcels.map((parcel) => parcel.seq));
    stamp();
    journal.adopt(edits, seq);
    keeper.park(journal.entries());
    keeper.takeOver(work.parcels.filter((parcel) => parcel.writer !== writer));
  }

  function persist(confirmed: boolean, snapshotSeq = seq): void {
    if (!state) return;
    const unsaved = journal.entries().filter((entry) => !entry.saved);
    const uncopied = journal.entries().filter((entry) => entry.seq > copiedSeq).length;
    if (uncopied > 0 && uncopied < MARKS_PER_COPY && copy.lacksOnlyMarks(state)) journal.copied(copiedSeq);
    else if (copy.write({ writer, seq: snapshotSeq, savedAt, state, confirmed, unsaved })) journal.copied(seq);
    keep();
  }

  /** The large parcels have to be read beforehand, so that this can answer at once. */
  function keptWork(largeParcels: readonly EditParcel[]): KeptWork {
    const stored = [...largeParcels, ...shelf.read()];
    const others = [...stored, ...snapshotAsParcel(readUnsavedSnapshot(storage), stored)];
    const own = { writer, seq, savedAt, edits: journal.entries() };
    const marks = spentEdits.read();
    const unlessSpent = (edit: KeptEdit) => (isSpent(edit, marks) ? { ...edit, saved: true } : edit);
    const parcels = [...others.filter((parcel) => parcel.writer !== writer), own].map((parcel) => ({
      ...parcel,
      edits: parcel.edits.map(unlessSpent),
    }));
    const times = parcels.filter(({ edits }) => edits.some((edit) => !edit.saved)).map((parcel) => parcel.savedAt);
    return { parcels, largeParcels, edits: latestEdits(parcels), savedAt: times.sort().at(-1) ?? null };
  }

  return {
    stash,
    keepEdits(next: AppState): void {
      note(next);
      keep();
    },
    keptWork,
    readLargeParcels: shelf.readLarge,
    hasCopy: () => state !== null || copy.exists(),
    /** Whether the kept edits are all that the device has and the server may lack. */
    knowsItsEdits: () => state !== null || copy.isSound(),
    currentState: () => state,
    unsavedKeys: (collection: CollectionName) =>
      journal.entries().flatMap((entry) => (entry.collection === collection && !entry.saved ? entry.key : [])),
    /** Without the kept edits. */
    readCopy: async () => state ?? offered?.state ?? (await copy.read())?.state ?? null,

    async loadOffline(): Promise<OfflineCopy | null> {
      const [stored, largeParcels] = state ? [] : await Promise.all([copy.read(), shelf.readLarge()]);
      if (state) return { state, savedAt };
      if (!stored) return null;
      const work = keptWork(largeParcels ?? []);
      offered = { state: catchUpCopy(stored.state, work.edits), work };
      const times = [stored, ...work.parcels.filter(({ edits }) => edits.length > 0)].map((it) => it.savedAt);
      return { state: offered.state, savedAt: times.sort().at(-1) ?? stored.savedAt };
    },

    /** A load has answered: of the kept work, `edits` are laid over it in `opened`. */
    open(opened: AppState, work: KeptWork, edits: readonly KeptEdit[]): void {
      const confirmed = edits.every((edit) => edit.saved);
      const kept = new Map(work.edits.map((edit) => [recordAddress(edit.collection, edit.key), edit]));
      const dated = edits.map((edit) => {
        const address = recordAddress(edit.collection, edit.key);
        const earlier = kept.get(address);
        if (!edit.saved) kept.delete(address);
        if (earlier?.madeAt === undefined || earlier.saved) return edit;
        return { ...edit, madeAt: earlier.madeAt, keepsBalance: earlier.keepsBalance === true };
      });
      journal = createEditJournal();
      heedOtherTabs();
      adopt(work, dated);
      if (!confirmed) savedAt = work.savedAt ?? savedAt;
      state = opened;
      offered = null;
      persist(confirmed, confirmed ? 0 : seq);
      // What the server had already, or the merge has turned down.
      spentEdits.add([...kept.values()].filter((edit) => !edit.saved));
    },

    /** A call outside the save has stored this record, which the document is about to get. */
    expectStored: (collection: CollectionName, key: string) => journal.expect(recordAddress(collection, key)),

    takeOutsideWrites(): OutsideWrite[] {
      heedOtherTabs();
      return journal.takeOutsideWrites();
    },

    /** Resolves when it is safe to begin: half of a restored backup on the server needs the other half kept. */
    beginSave(): Promise<void> {
      journal.offer();
      return keeper.idle();
    },

    /** The save of the version with this number has ended, with or without success. */
    endSave(stashSeq: number, unsaved: ReadonlySet<string>, succeeded: boolean): Promise<void> {
      heedOtherTabs();
      if (journal.settle(stashSeq, unsaved)) keeper.outdate();
      persist(succeeded && stashSeq === seq);
      return keeper.idle();
    },

    /** These very versions have been sent ahead of the save: a later start must not send them again. */
    markSaved(records: readonly object[]): void {
      heedOtherTabs();
      if (journal.markSaved(new Set(records))) keeper.outdate();
      keep();
    },

    /** With `everywhere`, also what other tabs have not saved. */
    forget({ everywhere }: { readonly everywhere: boolean }): void {
      journal = createEditJournal();
      state = null;
      offered = null;
      copy.remove();
      keeper.keep();
      spentEdits.clear();
      if (everywhere) shelf.clear();
    },
  };
}
