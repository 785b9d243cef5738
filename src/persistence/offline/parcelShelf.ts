/** Where edits wait for the server. Every tab has a parcel of its own, so that none writes over the work of another. */
import { listOf } from '@/core/narrow';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readText, removeStorageKey, storeText } from '@/core/storage/storedValues';
import type { TextDatabase } from '@/core/storage/textDatabase';
import { type EditParcel, readParcel } from './editParcel';

export const UNSAVED_EDITS_KEY = 'kestrova:unsaved-edits:v1';

export interface ParcelShelf {
  read(): readonly EditParcel[];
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
  const largeKeys = new Set<string>();
  /** One mark puts the parcel five times: the text is parsed only when another tab has changed it. */
  let known: { readonly text: string | null; readonly parcels: readonly EditParcel[] } = { text: null, parcels: [] };

  function read(): readonly EditParcel[] {
    const text = readText(storage, UNSAVED_EDITS_KEY);
    if (text !== known.text) known = { text, parcels: listOf(parseOrNull(text ?? '')).flatMap(readParcel) };
    return known.parcels;
  }

  function write(parcels: readonly EditParcel[]): boolean {
    const text = parcels.length > 0 ? JSON.stringify(parcels) : null;
    // The storage holds it: whoever writes has just read.
    if (text === known.text) return true;
    if (text === null) removeStorageKey(storage, UNSAVED_EDITS_KEY);
    else if (!storeText(storage, UNSAVED_EDITS_KEY, text)) return false;
    known = { text, parcels };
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
      removeStorageKey(storage, UNSAVED_EDITS_KEY);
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
