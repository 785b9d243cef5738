/** Where edits wait for the server. Every tab has a parcel of its own, so that none writes over the work of another. */
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readJson, readText, removeStorageKey, storeJson } from '@/core/storage/storedValues';
import type { TextDatabase } from '@/core/storage/textDatabase';
import { type EditParcel, readParcel } from './editParcel';

export const UNSAVED_EDITS_KEY = 'kestrova:unsaved-edits:v1';

export interface ParcelShelf {
  read(): EditParcel[];
  /** Without parsing the parcels. */
  has(writer: string): boolean;
  /** Written when it returns. An empty parcel is removed. False when the storage refused. */
  put(parcel: EditParcel): boolean;
  /** Parcels that are too large for that, such as a backup being restored. None when the database fails. */
  readLarge(): Promise<EditParcel[]>;
  /** False when the database refused. */
  putLarge(parcel: EditParcel): Promise<boolean>;
  /** Leaves alone a parcel that its tab has written anew since. */
  remove(parcels: readonly EditParcel[]): void;
  clear(): void;
}

export function createParcelShelf(storage: KeyValueStorage, database: TextDatabase): ParcelShelf {
  const read = () => (readJson(storage, UNSAVED_EDITS_KEY, Array.isArray) ?? []).flatMap(readParcel);
  const largeKeys = new Set<string>();

  function write(parcels: readonly EditParcel[]): boolean {
    if (parcels.length > 0) return storeJson(storage, UNSAVED_EDITS_KEY, parcels);
    removeStorageKey(storage, UNSAVED_EDITS_KEY);
    return true;
  }

  return {
    read,
    has: (writer) => readText(storage, UNSAVED_EDITS_KEY)?.includes(writer) === true,
    put: (parcel) =>
      write([...read().filter(({ writer }) => writer !== parcel.writer), ...(parcel.edits.length > 0 ? [parcel] : [])]),
    async readLarge() {
      const stored = await database.readAll(parseOrNull).catch(() => []);
      return [...stored].flatMap(([key, value]) => {
        largeKeys.add(key);
        return readParcel(value);
      });
    },
    putLarge: (parcel) =>
      database
        .change((keys) => ({
          remove: [...keys].filter((key) => key.startsWith(`${parcel.writer} `)),
          put: new Map(parcel.edits.length > 0 ? [[largeKey(parcel), JSON.stringify(parcel)]] : []),
        }))
        .then(() => true)
        .catch(() => false),
    remove(parcels) {
      const isTaken = ({ writer, seq }: EditParcel) => parcels.some((one) => one.writer === writer && one.seq === seq);
      write(read().filter((parcel) => !isTaken(parcel)));
      const remove = parcels.map(largeKey).filter((key) => largeKeys.delete(key));
      if (remove.length > 0) database.change(() => ({ remove })).catch(() => {});
    },
    clear() {
      write([]);
      database.change((keys) => ({ remove: keys })).catch(() => {});
    },
  };
}

function largeKey({ writer, seq }: EditParcel): string {
  return `${writer} ${seq}`;
}

export function parseOrNull(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}
