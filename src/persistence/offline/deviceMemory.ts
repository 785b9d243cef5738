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
import type { OfflineCopy } from '@/state/dataStore';
import { createDocumentCopy } from './documentCopy';
import { createEditJournal } from './editJournal';
import { createEditKeeper } from './editKeeper';
import { type EditParcel, type KeptEdit, latestEdits } from './editParcel';
import { catchUpCopy } from './mergeEdits';
import { createParcelShelf } from './parcelShelf';
import { readUnsavedSnapshot, snapshotAsParcel } from './unsavedSnapshot';

export interface DeviceStores {
  readonly storage: KeyValueStorage;
  readonly copyDatabase: TextDatabase;
  readonly editsDatabase: TextDatabase;
}

/** The edits of this tab and of all others, whether these are still open or not. */
export interface KeptWork {
  readonly parcels: readonly EditParcel[];
  readonly edits: readonly KeptEdit[];
  /** When the last of them was made. */
  readonly savedAt: Instant | null;
}

export type DeviceMemory = ReturnType<typeof createDeviceMemory>;

export function createDeviceMemory({ storage, copyDatabase, editsDatabase }: DeviceStores) {
  const writer = randomUuid();
  const shelf = createParcelShelf(storage, editsDatabase);
  const copy = createDocumentCopy(storage, copyDatabase, (written) => {
    // A load's copy has the number 0, yet it holds all that was stashed before it.
    journal.copied(written.state === state ? seq : written.seq);
    keeper.keep();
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
  let savedAt = nowInstant();
  /** The copy that was handed out. It counts only once an edit of it arrives. */
  let offered: { readonly state: AppState; readonly work: KeptWork } | null = null;

  function stash(next: AppState): number {
    if (!state && offered) adopt(offered.work, offered.work.edits);
    const before = state ?? offered?.state ?? createEmptyAppState();
    offered = null;
    stamp();
    keeper.park(journal.note(before, next, seq));
    state = next;
    persist(false);
    return seq;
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
    if (copy.write({ writer, seq: snapshotSeq, savedAt, state, confirmed, unsaved })) journal.copied(seq);
    keeper.keep();
  }

  /** The large parcels have to be read beforehand, so that this can answer at once. */
  function keptWork(largeParcels: readonly EditParcel[]): KeptWork {
    const stored = [...largeParcels, ...shelf.read()];
    const others = [...stored, ...snapshotAsParcel(readUnsavedSnapshot(storage), stored)];
    const own = { writer, seq, savedAt, edits: journal.entries() };
    const parcels = [...others.filter((parcel) => parcel.writer !== writer), own];
    const times = parcels.filter(({ edits }) => edits.some((edit) => !edit.saved)).map((parcel) => parcel.savedAt);
    return { parcels, edits: latestEdits(parcels), savedAt: times.sort().at(-1) ?? null };
  }

  return {
    stash,
    keptWork,
    readLargeParcels: shelf.readLarge,
    hasCopy: () => state !== null || copy.exists(),
    /** Whether the kept edits are all that the device has and the server may lack. */
    knowsItsEdits: () => state !== null || copy.isSound(),
    currentState: () => state,
    /** Without the kept edits. */
    readCopy: async () => state ?? offered?.state ?? (await copy.read())?.state ?? null,

    async loadOffline(): Promise<OfflineCopy | null> {
      const [stored, largeParcels] = state ? [] : await Promise.all([copy.read(), shelf.readLarge()]);
      if (state) return { state, savedAt };
      if (!stored) return null;
      const work = keptWork(largeParcels ?? []);
      offered = { state: catchUpCopy(stored.state, work.edits), work };
      return { state: offered.state, savedAt: [stored.savedAt, work.savedAt ?? ''].sort()[1] ?? stored.savedAt };
    },

    /** A load has answered: of the kept work, `edits` are laid over it in `opened`. */
    open(opened: AppState, work: KeptWork, edits: readonly KeptEdit[]): void {
      const confirmed = edits.every((edit) => edit.saved);
      journal = createEditJournal();
      adopt(work, edits);
      if (!confirmed) savedAt = work.savedAt ?? savedAt;
      state = opened;
      offered = null;
      persist(confirmed, confirmed ? 0 : seq);
    },

    /** Resolves when it is safe to begin: half of a restored backup on the server needs the other half kept. */
    beginSave(): Promise<void> {
      journal.offer();
      return keeper.idle();
    },

    /** The save of that stash has ended, with or without success. */
    endSave(stashSeq: number, unsaved: ReadonlySet<string>, succeeded: boolean): Promise<void> {
      if (journal.settle(stashSeq, unsaved)) keeper.outdate();
      persist(succeeded && stashSeq === seq);
      return keeper.idle();
    },

    /** With `everywhere`, also what other tabs have not saved. */
    forget({ everywhere }: { readonly everywhere: boolean }): void {
      journal = createEditJournal();
      state = null;
      offered = null;
      copy.remove();
      keeper.keep();
      if (everywhere) shelf.clear();
    },
  };
}
