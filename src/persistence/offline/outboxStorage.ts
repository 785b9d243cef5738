/** Where edits wait for the server. Every tab has an outbox of its own, so that none writes over the work of another. */
import { listOf } from '@/core/narrow';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readText, removeStorageKey, storeText } from '@/core/storage/storedValues';
import type { TextDatabase } from '@/core/storage/textDatabase';
import { type Outbox, readOutbox } from './outbox';

export const UNSAVED_EDITS_KEY = 'kestrova:unsaved-edits:v1';

export interface OutboxStorage {
  read(): readonly Outbox[];
  /** Without parsing the outboxes. */
  has(writer: string): boolean;
  /** Written when it returns. An empty outbox is removed. False when the storage refused. */
  put(outbox: Outbox): boolean;
  /** Outboxes that are too large for that, such as a backup being restored. None when the database fails. */
  readLarge(): Promise<Outbox[]>;
  /** False when the database refused. */
  putLarge(outbox: Outbox): Promise<boolean>;
  /** Leaves alone an outbox that its tab has written anew since. */
  remove(outboxes: readonly Outbox[]): void;
  clear(): void;
}

export function createOutboxStorage(storage: KeyValueStorage, database: TextDatabase): OutboxStorage {
  const largeKeys = new Set<string>();
  /** One mark puts the outbox five times: the text is parsed only when another tab has changed it. */
  let known: { readonly text: string | null; readonly outboxes: readonly Outbox[] } = { text: null, outboxes: [] };

  function read(): readonly Outbox[] {
    const text = readText(storage, UNSAVED_EDITS_KEY);
    if (text !== known.text) known = { text, outboxes: listOf(parseOrNull(text ?? '')).flatMap(readOutbox) };
    return known.outboxes;
  }

  function write(outboxes: readonly Outbox[]): boolean {
    const text = outboxes.length > 0 ? JSON.stringify(outboxes) : null;
    // The storage holds it: whoever writes has just read.
    if (text === known.text) return true;
    if (text === null) removeStorageKey(storage, UNSAVED_EDITS_KEY);
    else if (!storeText(storage, UNSAVED_EDITS_KEY, text)) return false;
    known = { text, outboxes };
    return true;
  }

  return {
    read,
    has: (writer) => readText(storage, UNSAVED_EDITS_KEY)?.includes(writer) === true,
    put: (outbox) =>
      write([...read().filter(({ writer }) => writer !== outbox.writer), ...(outbox.edits.length > 0 ? [outbox] : [])]),
    async readLarge() {
      const stored = await database.readAll(parseOrNull).catch(() => []);
      return [...stored].flatMap(([key, value]) => {
        largeKeys.add(key);
        return readOutbox(value);
      });
    },
    putLarge: (outbox) =>
      database
        .change((keys) => ({
          remove: [...keys].filter((key) => key.startsWith(`${outbox.writer} `)),
          put: new Map(outbox.edits.length > 0 ? [[largeKey(outbox), JSON.stringify(outbox)]] : []),
        }))
        .then(() => true)
        .catch(() => false),
    remove(outboxes) {
      const isTaken = ({ writer, seq }: Outbox) => outboxes.some((one) => one.writer === writer && one.seq === seq);
      write(read().filter((outbox) => !isTaken(outbox)));
      const remove = outboxes.map(largeKey).filter((key) => largeKeys.delete(key));
      if (remove.length > 0) database.change(() => ({ remove })).catch(() => {});
    },
    clear() {
      removeStorageKey(storage, UNSAVED_EDITS_KEY);
      database.change((keys) => ({ remove: keys })).catch(() => {});
    },
  };
}

function largeKey({ writer, seq }: Outbox): string {
  return `${writer} ${seq}`;
}

export function parseOrNull(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}
