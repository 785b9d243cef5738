/** Texts by key in the browser's database: for what is too large for the key-value storage. Every call may fail. */
export interface TextDatabase {
  keys(): Promise<ReadonlySet<string>>;
  /** As they were at one moment. Each is converted while the next are on their way, so they are never all in memory. */
  readAll<T>(convert: (text: string, key: string) => T): Promise<ReadonlyMap<string, T>>;
  put(texts: ReadonlyMap<string, string>): Promise<void>;
  /** All of it or nothing, and no other tab writes between the look at the keys and the change. */
  change(plan: (keys: ReadonlySet<string>) => TextChanges): Promise<void>;
  /** The same, but only while the key still holds that text. False when it does not. */
  changeIf(key: string, text: string, changes: TextChanges): Promise<boolean>;
}

interface TextChanges {
  readonly put?: ReadonlyMap<string, string>;
  readonly remove?: Iterable<string>;
}

export type OpenTextDatabase = (name: string) => TextDatabase;

const STORE = 'texts';
/** Some browsers neither open a database nor say that they can't. */
const OPEN_TIMEOUT_MS = 4000;
const READ_BATCH = 32;

export function openBrowserDatabase(name: string): TextDatabase {
  let connection: Promise<IDBDatabase> | null = null;

  async function transact<R>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => () => R): Promise<R> {
    try {
      connection ??= connect(name);
      const transaction = (await connection).transaction(STORE, mode);
      const result = work(transaction.objectStore(STORE));
      await new Promise((resolve, reject) => {
        transaction.oncomplete = resolve;
        transaction.onabort = () => reject(transaction.error ?? new Error('The transaction was aborted'));
      });
      return result();
    } catch (error) {
      // A phone drops the connection of a page in the background: the next call gets a new one.
      void connection?.then((database) => database.close()).catch(() => {});
      connection = null;
      throw error;
    }
  }

  return {
    keys: () =>
      transact('readonly', (store) => {
        const keys = store.getAllKeys();
        return () => new Set(keys.result.map(String));
      }),
    readAll: (convert) => transact('readonly', (store) => readInBatches(store, convert)),
    put: (texts) =>
      transact('readwrite', (store) => {
        apply(store, { put: texts });
        return () => {};
      }),
    change: (plan) =>
      transact('readwrite', (store) => {
        const keys = store.getAllKeys();
        keys.onsuccess = () => apply(store, plan(new Set(keys.result.map(String))));
        return () => {};
      }),
    changeIf: (key, text, changes) =>
      transact('readwrite', (store) => {
        const stored = store.get(key);
        stored.onsuccess = () => stored.result === text && apply(store, changes);
        return () => stored.result === text;
      }),
  };
}

export function createMemoryDatabase(texts = new Map<string, string>()): TextDatabase {
  const change: TextDatabase['change'] = async (plan) => {
    const { put = [], remove = [] } = plan(new Set(texts.keys()));
    for (const key of remove) texts.delete(key);
    for (const [key, text] of put) texts.set(key, text);
  };
  return {
    keys: async () => new Set(texts.keys()),
    readAll: async (convert) => new Map(Array.from(texts, ([key, text]) => [key, convert(text, key)])),
    put: (put) => change(() => ({ put })),
    change,
    changeIf: async (key, text, changes) => texts.get(key) === text && change(() => changes).then(() => true),
  };
}

function readInBatches<T>(store: IDBObjectStore, convert: (text: string, key: string) => T): () => Map<string, T> {
  const values = new Map<string, T>();
  const allKeys = store.getAllKeys();
  allKeys.onsuccess = () => {
    for (let start = 0; start < allKeys.result.length; start += READ_BATCH) {
      const keys = allKeys.result.slice(start, start + READ_BATCH).map(String);
      const texts = store.getAll(IDBKeyRange.lowerBound(keys[0]), keys.length);
      texts.onsuccess = () => {
        for (const [at, key] of keys.entries()) values.set(key, convert(String(texts.result[at]), key));
      };
    }
  };
  return () => values;
}

function apply(store: IDBObjectStore, { put, remove = [] }: TextChanges): void {
  for (const key of remove) store.delete(key);
  for (const [key, text] of put ?? []) store.put(text, key);
}

function connect(name: string): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open(name, 1);
    const timer = setTimeout(() => reject(new Error('The database did not open')), OPEN_TIMEOUT_MS);
    request.onupgradeneeded = () => request.result.createObjectStore(STORE);
    request.onerror = () => {
      clearTimeout(timer);
      reject(request.error);
    };
    request.onsuccess = () => {
      clearTimeout(timer);
      // Else nobody could delete the database while this page is open.
      request.result.onversionchange = () => request.result.close();
      resolve(request.result);
    };
  });
}
