/*
 * Completes the device's document store to a full data store, whose repositories load and save
 * through the same two functions.
 */
import { createBrowserStorage, type KeyValueStorage } from '@/core/storage/keyValueStorage';
import { mergeBuiltinExercises } from '@/model/exercises/builtinOverlay';
import { createDocumentRepositories } from '@/persistence/coach/documentRepositories';
import type { DataStore } from '@/state/dataStore';
import { createLocalDocumentStore } from './localDocumentStore';

export function createLocalDataStore(
  storage: KeyValueStorage = createBrowserStorage(),
  userId?: string | null,
): DataStore {
  const { load: loadDocument, save } = createLocalDocumentStore(storage, userId);

  // Saving leaves untouched built-in exercises out, so each load has to merge the catalogue in
  // again.
  async function load() {
    const state = await loadDocument();
    return { ...state, exercises: mergeBuiltinExercises(state.exercises) };
  }

  return { load, save, ...createDocumentRepositories({ load, save }) };
}
