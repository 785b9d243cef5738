/** The whole document on the device, in the form that suits its size. */
import { patched } from '@/core/fields';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readText, removeStorageKey, storeText } from '@/core/storage/storedValues';
import type { TextDatabase } from '@/core/storage/textDatabase';
import { createTaskQueue } from '@/core/taskQueue';
import type { AppState } from '@/model/records/appState';
import type { OfflineCopy } from '@/state/dataStore';
import { removeMirrors, saveMirrors } from './mirrors';
import { createPiecewiseCopy } from './piecewiseCopy';
import { readUnsavedSnapshot, snapshotText, UNSAVED_SNAPSHOT_KEY, type UnsavedSnapshot } from './unsavedSnapshot';

/** Present while the browser's database holds the copy. */
export const PIECEWISE_COPY_KEY = 'kestrova:offline-copy:v1';

/**
 * In characters. A save writes the snapshot twice and the mirrors once, and the page waits: this much takes a slow
 * phone about 30 ms.
 */
const QUICK_SNAPSHOT_LENGTH = 120_000;
/** Where there is no database, a slow copy is better than none, for as long as the storage takes it. */
const LAST_RESORT_SNAPSHOT_LENGTH = 2_000_000;
/** No record is shorter, so a document of many needs no writing out to be known as too long. */
const SHORTEST_RECORD_LENGTH = 100;

interface DocumentCopy {
  exists(): boolean;
  /** As far as can be told without the database. */
  isSound(): boolean;
  read(): Promise<OfflineCopy | null>;
  /**
   * True when the copy is written on return. Otherwise it follows in the background, where a newer version replaces
   * one that still waits, and `onWritten` tells of it.
   */
  write(snapshot: UnsavedSnapshot): boolean;
  /** The copy lies in the database, and nothing but sets and executions has changed since it was written. */
  lacksOnlyMarks(state: AppState): boolean;
  /** Frees the key-value storage for the edits, which matter more. */
  moveToDatabase(): void;
  remove(): void;
}

export function createDocumentCopy(
  storage: KeyValueStorage,
  database: TextDatabase,
  onWritten: (snapshot: UnsavedSnapshot) => void,
): DocumentCopy {
  const pieces = createPiecewiseCopy(database);
  const inTurn = createTaskQueue();
  let latest: UnsavedSnapshot | null = null;
  /** The version that the database is to get; null while the snapshot is the copy. */
  let wanted: UnsavedSnapshot | null = null;
  let mirrored: AppState | null = null;
  let inDatabase: AppState | null = null;
  let databaseFailed = false;
  let storageIsTight = false;

  function write(snapshot: UnsavedSnapshot): boolean {
    latest = snapshot;
    if (!storageIsTight && writeSnapshot(snapshot, QUICK_SNAPSHOT_LENGTH)) return true;
    writePieces(snapshot);
    return false;
  }

  function writeSnapshot(snapshot: UnsavedSnapshot, maxLength: number): boolean {
    if ((recordCount(snapshot.state) + snapshot.unsaved.length) * SHORTEST_RECORD_LENGTH > maxLength) return false;
    const text = snapshotText(snapshot);
    if (text.length > maxLength || !storeText(storage, UNSAVED_SNAPSHOT_KEY, text)) return false;
    if (mirrored !== snapshot.state) saveMirrors(storage, snapshot.state);
    mirrored = snapshot.state;
    dropPieces();
    return true;
  }

  function writePieces(snapshot: UnsavedSnapshot): void {
    wanted = snapshot;
    mirrored = null;
    void inTurn(async () => {
      if (wanted !== snapshot) return;
      try {
        // The end of a save brings the same document as its start.
        if (inDatabase !== snapshot.state) await pieces.write(snapshot);
        inDatabase = snapshot.state;
        databaseFailed = false;
        if (wanted === null) return;
        retireSnapshot();
      } catch (error) {
        if (!databaseFailed) console.warn('kestrova: копия для работы без сети не записана', error);
        databaseFailed = true;
        if (wanted !== snapshot) return;
        // The old copy and the kept edits still make the whole document, unless the edits have been saved meanwhile.
        const written = !storageIsTight && writeSnapshot(snapshot, LAST_RESORT_SNAPSHOT_LENGTH);
        if (!written && !snapshot.confirmed) return;
        if (!written) remove();
      }
      onWritten(snapshot);
    });
  }

  function retireSnapshot(): void {
    if (readText(storage, PIECEWISE_COPY_KEY) !== null && readText(storage, UNSAVED_SNAPSHOT_KEY) === null) return;
    // First the mark, so that a page closed here has a copy; where there is no room for it, room is made first.
    const marked = storeText(storage, PIECEWISE_COPY_KEY, 'true');
    removeMirrors(storage);
    removeStorageKey(storage, UNSAVED_SNAPSHOT_KEY);
    if (!marked) storeText(storage, PIECEWISE_COPY_KEY, 'true');
  }

  function dropPieces(): void {
    if (wanted === null && readText(storage, PIECEWISE_COPY_KEY) === null) return;
    wanted = null;
    removeStorageKey(storage, PIECEWISE_COPY_KEY);
    inTurn(() => {
      inDatabase = null;
      return pieces.clear();
    }).catch(() => {});
  }

  function remove(): void {
    latest = null;
    mirrored = null;
    removeStorageKey(storage, UNSAVED_SNAPSHOT_KEY);
    removeMirrors(storage);
    dropPieces();
  }

  return {
    write,
    remove,
    exists: () => [UNSAVED_SNAPSHOT_KEY, PIECEWISE_COPY_KEY].some((key) => readText(storage, key) !== null),
    isSound: () => readText(storage, PIECEWISE_COPY_KEY) !== null || readUnsavedSnapshot(storage) !== null,
    async read() {
      const snapshot = readUnsavedSnapshot(storage);
      if (snapshot || readText(storage, PIECEWISE_COPY_KEY) === null) return snapshot;
      return inTurn(pieces.read).catch(() => null);
    },
    lacksOnlyMarks(state) {
      if (!inDatabase || wanted?.state !== inDatabase) return false;
      const { workoutSets, exerciseExecutions } = inDatabase;
      return patched(inDatabase, { ...state, workoutSets, exerciseExecutions }) === inDatabase;
    },
    moveToDatabase() {
      if (storageIsTight || !latest) return;
      storageIsTight = true;
      removeMirrors(storage);
      removeStorageKey(storage, UNSAVED_SNAPSHOT_KEY);
      writePieces(latest);
    },
  };
}

function recordCount(state: AppState): number {
  return Object.values(state).reduce((count: number, slice) => count + (Array.isArray(slice) ? slice.length : 0), 0);
}
