/**
 * What the device keeps of one coach's document: a copy to start from without the server, and the edits that the
 * server does not have yet. The copy and the kept edits together always make the newest document.
 *
 * One edit in two tabs, offline:
 * 1. Tab A marks a set. The edit enters A's journal, and with it A's outbox in the storage.
 * 2. Tab B is opened and takes the edit over: into its own journal, then its own outbox. Only then is A's removed.
 * 3. A misses its outbox at its next write. It keeps the edit, which both tabs may send from now on.
 * 4. B saves. It first stores its outbox, in which the edit is now saved, and then names it among the superseded edits.
 * 5. A reads these before it saves. It drops the edit, and sends only what has changed since.
 */
import { nowInstant } from '@/core/dates/instant';
import { randomUuid } from '@/core/ids/createId';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readText, storeText } from '@/core/storage/storedValues';
import type { TextDatabase } from '@/core/storage/textDatabase';
import { createEmptyAppState } from '@/model/document/emptyState';
import type { AppState } from '@/model/records/appState';
import type { Instant } from '@/model/records/values';
import { changeTimes, WHOLE } from '@/persistence/changes/changedFields';
import { type CollectionName, recordAddress } from '@/persistence/changes/collections';
import { sinceCopied } from '@/persistence/changes/copiedConditions';
import type { DocumentChange, Edit, OutsideWrite } from '@/persistence/changes/documentEdits';
import type { OfflineCopy } from '@/state/dataStore';
import { createDocumentCopy } from './documentCopy';
import { createEditJournal } from './editJournal';
import { createEditKeeper } from './editKeeper';
import { catchUpCopy } from './mergeEdits';
import { type KeptEdit, latestEdits, type Outbox, outboxesSinceReset } from './outbox';
import { createOutboxStorage } from './outboxStorage';
import { createSupersededEdits, withoutSuperseded } from './supersededEdits';
import { readUnsavedSnapshot, snapshotAsOutbox } from './unsavedSnapshot';

interface DeviceStores {
  readonly storage: KeyValueStorage;
  readonly copyDatabase: TextDatabase;
  readonly editsDatabase: TextDatabase;
}

/** The edits of this tab and of all others, whether these are still open or not. */
interface KeptWork {
  readonly outboxes: readonly Outbox[];
  /** Those of them that lie in the database. */
  readonly largeOutboxes: readonly Outbox[];
  readonly edits: readonly KeptEdit[];
  /** When the last of them was made. */
  readonly savedAt: Instant | null;
}

/** Sets are marked by the dozen, so the large copy is rewritten only once for so many; the stored edits bridge the gap. */
export const MARKS_PER_COPY = 10;

/** How often the account had been reset when the document of the copy was loaded. */
const COPY_RESETS_KEY = 'kestrova:copy-resets:v1';

export type DeviceMemory = ReturnType<typeof createDeviceMemory>;

export function createDeviceMemory({ storage, copyDatabase, editsDatabase }: DeviceStores) {
  const writer = randomUuid();
  const outboxStorage = createOutboxStorage(storage, editsDatabase);
  const supersededEdits = createSupersededEdits(storage);
  const copy = createDocumentCopy(storage, copyDatabase, (written) => {
    heedOtherTabs();
    // The version of now may differ in nothing but its number.
    copiedSeq = written.state === state ? seq : written.seq;
    journal.copied(copiedSeq);
    keep();
  });
  const keeper = createEditKeeper(
    outboxStorage,
    () => ({ writer, seq, savedAt, resets, entries: journal.entries() }),
    copy.moveToDatabase,
  );
  let journal = createEditJournal();
  /** The newest document that this tab has shown. */
  let state: AppState | null = null;
  let seq = 0;
  /** The number of the version that the copy in IndexedDB holds. */
  let copiedSeq = 0;
  let savedAt = nowInstant();
  const resetsOfCopy = () => Number(readText(storage, COPY_RESETS_KEY) ?? 0);
  /** Those that the document of this tab has seen. */
  let resets = resetsOfCopy();
  /** The copy that `loadOffline` gave. It becomes this tab's document only with the first edit of it. */
  let offered: { readonly state: AppState; readonly work: KeptWork; readonly corrected?: AppState } | null = null;

  function store(next: AppState): number {
    note(next);
    persist(false);
    return seq;
  }

  function note(next: AppState, byBackup = false): void {
    heedOtherTabs();
    // A save stores its version first, which as a rule `keepEdits` has just done.
    if (next === state) return;
    if (!state && offered) {
      const { state: shown, corrected = shown, work } = offered;
      adoptOffered(work);
      state = shown;
      correct(corrected);
    }
    offered = null;
    stamp();
    keeper.moveToDatabase(journal.note(state ?? createEmptyAppState(), next, seq, byBackup));
    state = next;
  }

  function correct(corrected: AppState): void {
    if (state) {
      stamp();
      keeper.moveToDatabase(journal.noteAdded(state, corrected, seq));
      state = corrected;
    } else if (offered) offered = { ...offered, corrected };
  }

  /** Comes before every write of this tab's outbox, whose absence is the only sign that it has been taken over. */
  function heedOtherTabs(): void {
    if (!outboxStorage.has(writer)) journal.share();
    const marks = supersededEdits.read();
    journal.dropSuperseded(marks);
    seq = Math.max(seq, ...marks.values());
  }

  /** Other tabs are told to drop an edit only after the one that replaces it is stored. */
  function keep(): void {
    keeper.keep();
    supersededEdits.add(journal.takeSuperseded());
  }

  /** An outbox that has changed since the copy was handed out belongs to a tab that is at work, and stays with it. */
  function adoptOffered(shown: KeptWork): void {
    const wasShown = (outbox: Outbox) =>
      shown.outboxes.some((one) => one.writer === outbox.writer && one.seq === outbox.seq);
    const outboxes = keptWork(shown.largeOutboxes).outboxes.filter(wasShown);
    takeOver(outboxes);
    adopt(latestEdits(outboxes));
  }

  /** A clock that has been put back must not make new edits look older than those they replace. */
  function stamp(): void {
    seq = Math.max(seq + 1, Date.now());
    savedAt = nowInstant();
  }

  function takeOver(outboxes: readonly Outbox[]): void {
    seq = Math.max(seq, ...outboxes.map((outbox) => outbox.seq));
    stamp();
    keeper.takeOver(outboxes.filter((outbox) => outbox.writer !== writer));
  }

  function adopt(edits: readonly KeptEdit[]): void {
    journal.adopt(edits, seq);
    keeper.moveToDatabase(journal.entries());
  }

  function persist(confirmed: boolean, isBaseline = false): void {
    if (!state) return;
    if (resets !== resetsOfCopy()) storeText(storage, COPY_RESETS_KEY, String(resets));
    const unsaved = journal.entries().filter(isUnsaved);
    const uncopied = journal.entries().filter((entry) => entry.seq > copiedSeq).length;
    if (uncopied > 0 && uncopied < MARKS_PER_COPY && copy.lacksOnlyMarks(state)) journal.copied(copiedSeq);
    else if (copy.write({ writer, seq, savedAt, state, confirmed, isBaseline, unsaved })) journal.copied(seq);
    keep();
  }

  /** The large outboxes have to be read beforehand, so that this can answer at once. */
  function keptWork(largeOutboxes: readonly Outbox[]): KeptWork {
    const stored = [...largeOutboxes, ...outboxStorage.read()];
    const others = [...stored, ...snapshotAsOutbox(readUnsavedSnapshot(storage), stored, resetsOfCopy())];
    const own = { writer, seq, savedAt, resets, edits: journal.entries() };
    const marks = supersededEdits.read();
    const all = [...others.filter((outbox) => outbox.writer !== writer), own];
    const outboxes = outboxesSinceReset(all, resets).map((outbox) => ({
      ...outbox,
      edits: outbox.edits.map((edit) => withoutSuperseded(edit, marks)),
    }));
    const times = outboxes.filter(({ edits }) => edits.some(isUnsaved)).map((outbox) => outbox.savedAt);
    return { outboxes, largeOutboxes, edits: latestEdits(outboxes), savedAt: times.sort().at(-1) ?? null };
  }

  /** With `everywhere`, also what other tabs have not saved. */
  function forget({ everywhere }: { readonly everywhere: boolean }): void {
    journal = createEditJournal();
    state = null;
    offered = null;
    copy.remove();
    keeper.keep();
    supersededEdits.clear();
    if (everywhere) outboxStorage.clear();
  }

  return {
    store,
    forget,
    /** Whether the device's document is older than the last reset. */
    isErased: (resetsNow: number) => resets < resetsNow,
    /** The account has been reset so often. What the device holds from before the last time goes. */
    followResets(resetsNow: number): void {
      if (resets >= resetsNow) return;
      forget({ everywhere: false });
      resets = resetsNow;
    },
    keepEdits(next: AppState, byBackup = false): void {
      note(next, byBackup);
      keep();
    },
    /** The page has put this right by itself in what `open` or `loadOffline` gave. */
    correct,
    keptWork,
    readLargeOutboxes: outboxStorage.readLarge,
    hasCopy: () => state !== null || copy.exists(),
    /** Whether the kept edits are all that the device has and the server may lack. */
    knowsItsEdits: () => state !== null || copy.isSound(),
    currentState: () => state,
    timesOf: (address: string) => journal.timesOf(address),
    unsavedKeys: (collection: CollectionName) =>
      journal.entries().flatMap((entry) => (entry.collection === collection && !entry.saved ? entry.key : [])),
    /** Without the kept edits. */
    readCopy: async () => state ?? offered?.state ?? (await copy.read())?.state ?? null,

    async loadOffline(): Promise<OfflineCopy | null> {
      const [stored, largeOutboxes] = state ? [] : await Promise.all([copy.read(), outboxStorage.readLarge()]);
      if (state) return { state, savedAt };
      if (!stored) return null;
      const work = keptWork(largeOutboxes ?? []);
      offered = { state: catchUpCopy(stored.state, work.edits), work };
      const times = [stored, ...work.outboxes.filter(({ edits }) => edits.length > 0)].map((it) => it.savedAt);
      return { state: offered.state, savedAt: times.sort().at(-1) ?? stored.savedAt };
    },

    /** A load has answered. Of the kept work, the server lacks what is `unsaved` in `opened`, and has what has `arrived`. */
    open(opened: AppState, work: KeptWork, unsaved: readonly DocumentChange[], arrived: readonly Edit[]): void {
      const confirmed = unsaved.length === 0;
      const kept = new Map(
        work.edits.filter(isUnsaved).map((edit) => [recordAddress(edit.collection, edit.key), edit]),
      );
      journal = createEditJournal();
      heedOtherTabs();
      takeOver(work.outboxes);
      adopt([
        ...arrived.map((edit) => ({ ...edit, changed: edit.changed ?? { [WHOLE]: seq }, saved: true })),
        ...unsaved.map((change) => {
          const address = recordAddress(change.collection, change.key);
          const times = kept.get(address)?.changed ?? {};
          kept.delete(address);
          const changed = changeTimes(sinceCopied(change, opened), (field) => times[field] ?? times[WHOLE] ?? seq);
          // A record that is sent as a whole takes the edits of its fields along.
          return { ...change, changed: WHOLE in changed ? { ...times, ...changed } : changed };
        }),
      ]);
      if (!confirmed) savedAt = work.savedAt ?? savedAt;
      state = opened;
      offered = null;
      persist(confirmed, confirmed);
      // What the server had already, or the merge has turned down.
      supersededEdits.add([...kept.values()]);
    },

    /** A call outside the save has stored this record, which the document is about to get. */
    expectStored: (collection: CollectionName, key: string) => journal.expect(recordAddress(collection, key)),

    /** The document has got these from the server: they are no edits of this device. */
    takeOver(writes: readonly Edit[]): void {
      if (state) state = catchUpCopy(state, writes);
    },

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
    endSave(storedSeq: number, unsaved: ReadonlySet<string>, succeeded: boolean): Promise<void> {
      heedOtherTabs();
      if (journal.settle(storedSeq, unsaved)) keeper.outdate();
      persist(succeeded && storedSeq === seq);
      return keeper.idle();
    },

    /** These very versions have been sent ahead of the save: a later start must not send them again. */
    markSaved(records: readonly object[]): void {
      heedOtherTabs();
      if (journal.markSaved(new Set(records))) keeper.outdate();
      keep();
    },
  };
}

function isUnsaved({ saved }: KeptEdit): boolean {
  return !saved;
}
