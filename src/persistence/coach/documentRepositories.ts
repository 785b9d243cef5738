/** The repositories over a store that keeps the document whole: every call is one load and, for a write, one save. */
import type { AppState } from '@/model/records/appState';
import type { DataStore, RepositoryWithRemove } from '@/state/dataStore';

type DocumentStore = Pick<DataStore, 'load' | 'save'>;
/**
 * The slices must be lists of records with an id, since every operation below finds its record by
 * that.
 */
type Slice = 'clients' | 'exercises' | 'notes' | 'programs' | 'sessions';

export function createDocumentRepositories(store: DocumentStore): Pick<DataStore, Slice> {
  // Removal is taken off for clients and, below, for exercises, so callers can't delete those
  // through these repositories.
  const { remove: removeClient, ...clients } = createDocumentRepository(store, 'clients');
  const { remove: removeExercise, ...exercises } = createDocumentRepository(store, 'exercises');
  return {
    clients,
    exercises,
    notes: createDocumentRepository(store, 'notes'),
    programs: createDocumentRepository(store, 'programs'),
    sessions: createDocumentRepository(store, 'sessions'),
  };
}

function createDocumentRepository<S extends Slice>(
  store: DocumentStore,
  slice: S,
): RepositoryWithRemove<AppState[S][number]> {
  type Records = readonly AppState[S][number][];
  const list = async (): Promise<Records> => (await store.load())[slice];

  // The change gets the list as just loaded and returns a new one; the other slices are written
  // back as they were read.
  async function edit(change: (records: Records) => Records): Promise<void> {
    const state = await store.load();
    await store.save({ ...state, [slice]: change(state[slice]) });
  }

  return {
    list,
    getById: async (id) => (await list()).find((record) => record.id === id) ?? null,
    remove: (id) => edit((records) => records.filter((record) => record.id !== id)),
    // The stored list is ignored and replaced, but the document is still loaded first, because its
    // other slices have to be saved along with it.
    replaceAll: (records) => edit(() => records),
    async add(added) {
      await edit((records) => [added, ...records]);
      return added;
    },
    async update(updated) {
      // The record keeps its place in the list. An unknown id changes nothing, yet the document is
      // still saved and the record returned.
      await edit((records) => records.map((record) => (record.id === updated.id ? updated : record)));
      return updated;
    },
  };
}
