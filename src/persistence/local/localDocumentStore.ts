/** The whole document as one text in the device's storage, for a coach who works without the cloud. */
import { createBrowserStorage, type KeyValueStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { readJson, readText, storeText } from '@/core/storage/storedValues';
import { createEmptyAppState } from '@/model/document/emptyState';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import { ensureSessionIds, isAppStateShape } from '@/model/document/storedDocument';
import { withWholeRecords } from '@/model/document/wholeRecords';
import { isOwnOrEditedExercise } from '@/model/exercises/builtinOverlay';
import type { AppState } from '@/model/records/appState';
import type { DataStore } from '@/state/dataStore';
import { dropMalformedEntries } from './malformedEntries';

/** Without a user's scope it holds the document of the time before there were accounts. */
export const LOCAL_DATA_KEY = 'kestrova:data:v1';
/** Whose that older document is. */
const LOCAL_DATA_OWNER_KEY = 'kestrova:data-owner:v1';
export const LOCAL_DATA_BROKEN_KEY = 'kestrova:data-broken:v1';

export function createLocalDocumentStore(
  storage: KeyValueStorage = createBrowserStorage(),
  userId?: string | null,
): Pick<DataStore, 'load' | 'save'> {
  const key = userScopedKey(LOCAL_DATA_KEY, userId);
  // The older document is open to a user while it has no owner or when he is the owner. It is a
  // function because a save can change the answer.
  const mayOwnLegacy = () => [null, '', userId].includes(readLocalDataOwner(storage));

  function open(text: string): AppState {
    let parsed: unknown;
    try {
      parsed = JSON.parse(text);
    } catch {
      return keepBroken(text, 'AppState JSON parse failed — loading empty state, copy kept');
    }
    // Bad list entries go before the shape is checked and are counted: `[null, client]` leaves one
    // client and a `dropped` of 1.
    const { value, dropped } = dropMalformedEntries(parsed);
    if (!isAppStateShape(value)) return keepBroken(text, 'AppState structure invalid — loading empty state, copy kept');
    const { document, leftOut } = withWholeRecords(ensureSessionIds(value));
    const damaged = dropped + leftOut;
    // Only the copy and the log entry are wanted here. The empty state that `keepBroken` returns
    // is ignored, and the remaining records still open.
    if (damaged > 0) keepBroken(text, `пропущено повреждённых записей: ${damaged}, копия документа сохранена`);
    return normalizeAppState(document);
  }

  /** The first broken text is the one worth having: the later ones are made of it. */
  function keepBroken(text: string, reason: string): AppState {
    const brokenKey = userScopedKey(LOCAL_DATA_BROKEN_KEY, userId);
    // Storing is tried only while no copy exists. If it fails, that is logged and loading goes on.
    if (!readText(storage, brokenKey) && !storeText(storage, brokenKey, text)) {
      console.error('kestrova: повреждённый документ не скопирован — места в хранилище нет');
    }
    console.error(`kestrova: ${reason}`);
    return createEmptyAppState();
  }

  return {
    async load() {
      // The user's own document comes first; the older one is read only while his is missing or
      // empty.
      const text = readText(storage, key) || (mayOwnLegacy() && readText(storage, LOCAL_DATA_KEY));
      return text ? open(text) : createEmptyAppState();
    },
    async save(state) {
      // The first save with a user id claims the older document, which stays where it is but is no
      // longer offered to other users.
      if (userId && mayOwnLegacy()) storage.setItem(LOCAL_DATA_OWNER_KEY, userId);
      // Untouched built-in exercises are not stored, so whoever loads this has to add them again.
      // What `setItem` throws rejects the save.
      storage.setItem(key, JSON.stringify({ ...state, exercises: state.exercises.filter(isOwnOrEditedExercise) }));
    },
  };
}

/** Whether the older document holds anything worth moving to the cloud. */
export function hasLocalData(storage: KeyValueStorage = createBrowserStorage()): boolean {
  // This reads the key without a user's scope, whoever the owner is.
  const document = readJson(storage, LOCAL_DATA_KEY, isAppStateShape);
  if (!document) return false;
  const { clients, exercises, programs, sessions, notes } = document;
  // Built-in exercises do not count by themselves, since a save stores only own or edited ones.
  return [clients, exercises, programs, sessions, notes].some((slice) => slice.length > 0);
}

export function readLocalDataOwner(storage: KeyValueStorage = createBrowserStorage()): string | null {
  return readText(storage, LOCAL_DATA_OWNER_KEY);
}
