/*
 * Joins the parts that load, save and erase a coach's document into one store. A load reads the
 * cloud document, opens it together with what the device holds, and hands the result to the saver
 * and the watch. Saves and pushes go to the device first where they can, then wait in one queue
 * for the server. A generation counter is shared by all of them: a load, a reset or a deletion
 * raises it, and queued writes that belong to the earlier document are then skipped. Two separate
 * one-time outlets pass restored and overtaken edits to the caller.
 */
import { type AuthSessionRef, isClockRight } from '@/core/auth/authSession';
import { lazyWithReloadGuard } from '@/core/config/staleBuildGuard';
import { randomUuid } from '@/core/ids/createId';
import { createBrowserStorage, type KeyValueStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { type OpenTextDatabase, openBrowserDatabase } from '@/core/storage/textDatabase';
import { createTaskQueue } from '@/core/taskQueue';
import type { AppState } from '@/model/records/appState';
import type { CloudDataStore, OvertakenEdit, RestoredUnsaved, SessionFacts } from '@/state/dataStore';
import { watchRestored } from './coach/restoredRecords';
import { createServerGroups } from './coach/serverGroups';
import type { ReadSession } from './coach/tableReads';
import {
  createClientsRepository,
  createExercisesRepository,
  createNotesRepository,
  createProgramsRepository,
  createSessionsRepository,
} from './coach/tableRepositories';
import { createDocumentWatch } from './load/documentWatch';
import { copyIfNeeded, openDocument } from './load/openDocument';
import { readCloudDocument } from './load/readCloudDocument';
import { addSyncedReminderIds } from './load/reminderMerge';
import { createDeviceMemory } from './offline/deviceMemory';
import { userStorage } from './offline/userStorage';
import { createRowCache } from './rowCache/rowCache';
import { createCloudSaver } from './save/cloudSaver';

/**
 * These names are combined with the coach's id before a database is opened, so coaches who share a
 * device have separate ones. Under a changed name, what is already stored would no longer be
 * found.
 */
export const COPY_DATABASE = 'kestrova:offline-copy:v1';
const EDITS_DATABASE = 'kestrova:unsaved-edits:v1';
export const ROW_CACHE_DATABASE = 'kestrova:row-cache:v1';

// Needed once in years.
const loadReset = lazyWithReloadGuard(() => import('./account/resetCoachData'));
const loadDeletion = lazyWithReloadGuard(() => import('./account/deleteMyAccount'));

/** One for each signed-in coach, for as long as the page lives. It starts no timer and listens to nothing. */
export function createCloudDataStore(
  signedIn: AuthSessionRef,
  coachId: string,
  storage: KeyValueStorage = createBrowserStorage(),
  openDatabase: OpenTextDatabase = openBrowserDatabase,
): CloudDataStore {
  // The page value is drawn once for each store, so it stays the same through every renewal of the
  // token.
  const auth = withSessionFields(signedIn, { page: randomUuid().slice(0, 8) });
  const ownStorage = userStorage(storage, coachId);
  const device = createDeviceMemory({
    storage: ownStorage,
    copyDatabase: openDatabase(userScopedKey(COPY_DATABASE, coachId)),
    editsDatabase: openDatabase(userScopedKey(EDITS_DATABASE, coachId)),
  });
  const watch = createDocumentWatch(auth, ownStorage);
  // The saver holds this same array, so it must be emptied in place and never replaced.
  const overtaken: OvertakenEdit[] = [];
  const saver = createCloudSaver(auth, coachId, watch, { timesOf: device.timesOf, overtaken }, (ids) =>
    addSyncedReminderIds(ownStorage, ids),
  );
  const rowCache = createRowCache(openDatabase(userScopedKey(ROW_CACHE_DATABASE, coachId)), coachId);
  /** Writes reach the server in the order in which they were asked for: a slow old one never lands on a newer. */
  const inTurn = createTaskQueue();
  /** Rises when a load or a reset replaces the document. What waits its turn with a version of the old one is void. */
  let generation = 0;
  // Its signal also tells whether a load is going on: load aborts it at the end, after a success
  // too. Before the first load it is not aborted, so pushFacts treats that time as loading.
  let runningLoad = new AbortController();
  let restored: RestoredUnsaved | null = null;

  async function load(outerSignal?: AbortSignal, onProgress?: (bytes: number) => void): Promise<AppState> {
    // Only one load runs at a time; a newer one stops the older.
    runningLoad.abort();
    const own = new AbortController();
    runningLoad = own;
    const abort = () => own.abort();
    if (outerSignal?.aborted) abort();
    outerSignal?.addEventListener('abort', abort);
    try {
      // What a running save writes belongs into the answer.
      await inTurn(async () => {});
      const reporting = withSessionFields(auth, { onProgress });
      let markBeforeReading: unknown;
      const read = () => {
        // Each reading starts without a mark, so one heard during an earlier reading is not
        // carried into this one.
        markBeforeReading = undefined;
        const hearMark = (mark: unknown) => {
          // The first mark heard in a reading is kept, and later ones do not replace it.
          markBeforeReading ??= mark;
        };
        const reading = withSessionFields(reporting, { rowSource: rowCache.forLoad(reporting, own.signal, hearMark) });
        return readCloudDocument(createRepositories(reading, coachId), coachId, reading, own.signal);
      };
      const [{ document: cloud, mark }, largeOutboxes] = await Promise.all([
        watch.readWhole(read, own.signal, () => onProgress?.(0)),
        device.readLargeOutboxes(),
      ]);
      const opening = { cloud, resets: mark.resets, device, largeOutboxes, storage, coachId };
      const copy = await copyIfNeeded(opening);
      // A load that was cancelled or replaced while it waited ends here, before it changes the
      // saver, the watch or the generation. Nothing below waits, so the change of document happens
      // in one piece.
      own.signal.throwIfAborted();

      const opened = openDocument(opening, copy);
      saver.start(cloud, opened.state);
      watch.follow(mark, markBeforeReading);
      watch.check();
      restored = opened.restored;
      overtaken.push(...opened.overtaken);
      // Voids the writes still queued for the document before this one, and makes isCurrent false
      // for a write already under way.
      generation++;
      return opened.state;
    } finally {
      // After a failure the reads that are still going on stop too.
      abort();
      outerSignal?.removeEventListener('abort', abort);
    }
  }

  // The state is stored on the device at once, before its turn at the server comes. If the
  // document is replaced while the save waits, the promise resolves without anything having been
  // sent.
  async function save(state: AppState): Promise<void> {
    const seq = device.store(state);
    const safe = device.beginSave();
    await ofThisDocument(async (isCurrent) => {
      await safe;
      let succeeded = false;
      try {
        await saver.save(state);
        succeeded = true;
      } finally {
        // Asked after a failure as well as after a success, so the device learns what is still
        // unsaved. The error of a failed save still reaches the caller. If the document was
        // replaced meanwhile, the device is not told.
        const unsaved = saver.unsaved(state);
        if (unsaved && isCurrent()) await device.endSave(seq, unsaved, succeeded);
      }
    });
  }

  function pushFacts(facts: SessionFacts, document?: SessionFacts): Promise<void> {
    return ofThisDocument(async (isCurrent) => {
      const sent = await saver.pushFacts(facts, document);
      // A load that is running may have read the workout before the push: it still needs the edits.
      const isLoading = !runningLoad.signal.aborted;
      if (isCurrent() && !isLoading) device.markSaved(sent);
    });
  }

  // The generation and the outside writes are taken when the write is asked for, not when its turn
  // comes. A write asked for at generation 3 is skipped if a load has raised it to 4 by then. One
  // that has already started goes on, and isCurrent tells it that its document is gone.
  function ofThisDocument(write: (isCurrent: () => boolean) => Promise<void>): Promise<void> {
    const own = generation;
    const isCurrent = () => own === generation;
    const outsideWrites = device.takeOutsideWrites();
    return inTurn(async () => {
      if (!isCurrent()) return;
      // The saver learns the outside writes before this write runs, since they were made before it
      // was asked for.
      saver.learn(outsideWrites);
      await write(isCurrent);
    });
  }

  function forget(options: { readonly everywhere: boolean }): void {
    // Queued writes are voided, and the running load is aborted, before the stored data is
    // dropped, so neither can bring the old document back.
    generation++;
    runningLoad.abort();
    saver.forget();
    device.forget(options);
    rowCache.clear();
  }

  // Runs after the writes that were asked for earlier. If the erasing fails, forget is not reached
  // and the device keeps its data. Writes asked for while it runs still carry the old generation,
  // so they are skipped afterwards.
  function erase(run: () => Promise<void>): Promise<void> {
    return inTurn(async () => {
      await run();
      // Not waited for: in that time the erased document could be stored again.
      forget({ everywhere: true });
    });
  }

  return {
    load,
    save,
    canStore: saver.canStore,
    isClockRight: () => isClockRight(auth.current),
    hasOfflineCopy: device.hasCopy,
    loadOffline: device.loadOffline,
    // The sequence number that store returns is needed only by save, which passes it to endSave.
    stashUnsaved: (state) => void device.store(state),
    noteUnsaved: device.keepEdits,
    // The parameter named restored hides the store's own variable, which this method leaves alone.
    // Both versions are kept on the device at once; only the saver's part waits its turn.
    noteRestored(before, restored) {
      device.keepEdits(before);
      device.keepEdits(restored, true);
      void ofThisDocument(async () => saver.restore(before, restored)).catch(() => {});
    },
    noteCorrected(state) {
      device.correct(state);
      // A record that can't be read fails the save too, which tells of it.
      void ofThisDocument(async () => saver.correct(state)).catch(() => {});
    },
    takeRestoredUnsaved() {
      // Handed over once: a second call gives null until another load has set it.
      const taken = restored;
      restored = null;
      return taken;
    },
    hasOvertaken: () => overtaken.length > 0,
    // Returns the collected edits and empties the shared array in the same step, so the saver goes
    // on adding to the array that is read here.
    takeOvertaken: () => overtaken.splice(0),
    forgetLocal: () => forget({ everywhere: false }),
    resetAll: () =>
      erase(async () => {
        // The module is loaded before anything is erased; if loading fails, nothing has been
        // reset.
        const { resetCoachData } = await loadReset();
        await resetCoachData(auth, coachId, watch.follow);
        // Runs within the erasing, so the device has the new resets before forget clears it.
        device.followResets(watch.resets());
      }),
    isReplaced: watch.isReplaced,
    isOutdated: watch.isOutdated,
    deleteAccount: () =>
      erase(async () => {
        const { deleteMyAccount } = await loadDeletion();
        await deleteMyAccount(auth, coachId);
      }),
    ...createServerGroups(
      auth,
      coachId,
      storage,
      {
        pushFacts,
        pushSession: (session) => ofThisDocument(() => saver.pushSession(session)),
        stored: device.expectStored,
        knownSession: saver.knownSession,
        takeOver(writes) {
          device.takeOver(writes);
          // In turn: the saves that were asked for before this hold versions of the document without these rows.
          void ofThisDocument(async () => saver.learn(writes)).catch(() => {});
        },
        awaitingRestore: (slice, asked) => watchRestored(device, slice, asked),
      },
      rowCache.forPolls(auth, watch.hear),
    ),
    ...createRepositories(auth, coachId),
  };
}

/**
 * Called for each reading of a load, with a session that carries the row cache and the progress
 * callback, and once for the repositories that the store exposes, with the plain one.
 */
function createRepositories(auth: AuthSessionRef, coachId: string) {
  return {
    clients: createClientsRepository(auth, coachId),
    exercises: createExercisesRepository(auth, coachId),
    programs: createProgramsRepository(auth, coachId),
    sessions: createSessionsRepository(auth, coachId),
    notes: createNotesRepository(auth, coachId),
  };
}

/** Follows the renewals of the token, as the reference that it is made of does. */
function withSessionFields(
  auth: AuthSessionRef,
  fields: Pick<ReadSession, 'onProgress' | 'rowSource' | 'page'>,
): AuthSessionRef {
  return {
    // A getter, so each read builds the session afresh from the reference below; a value copied
    // once would keep its first token. Wrappers can be stacked: in a load, the reading session
    // carries page, onProgress and rowSource.
    get current() {
      return { ...auth.current, ...fields };
    },
  };
}
