/**
 * A tab that is opened takes over the unsaved edits of the others, since it can't tell which of them are closed. So two
 * tabs may hold one edit, and whichever saves or replaces it says so here, for the other not to send it later.
 */
import { isFiniteNumber, isText } from '@/core/narrow';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readJson, readText, removeStorageKey, storeJson } from '@/core/storage/storedValues';
import { recordAddress } from '@/persistence/changes/collections';
import { type KeptEdit, MAX_LISTED_EDITS } from './editParcel';

const SPENT_EDITS_KEY = 'kestrova:spent-edits:v1';

export interface SpentEdits {
  /** As the storage says now. */
  read(): SpentMarks;
  add(edits: readonly KeptEdit[]): void;
  clear(): void;
}

/** For the address of a record: up to which `madeAt` its edits are spent. */
export type SpentMarks = ReadonlyMap<string, number>;

export function createSpentEdits(storage: KeyValueStorage): SpentEdits {
  let known: { readonly text: string | null; readonly marks: SpentMarks } = { text: null, marks: new Map() };

  function read(): SpentMarks {
    const text = readText(storage, SPENT_EDITS_KEY);
    if (text !== known.text) {
      known = { text, marks: new Map(readJson(storage, SPENT_EDITS_KEY, Array.isArray)?.filter(isMark)) };
    }
    return known.marks;
  }

  return {
    read,
    add(edits) {
      // A saved balance must not make the other tab drop what it has typed into the same card.
      const typed = edits.filter((edit) => !edit.recount).slice(-MAX_LISTED_EDITS);
      if (typed.length === 0) return;
      const marks = new Map(read());
      for (const { collection, key, madeAt = 0 } of typed) {
        const address = recordAddress(collection, key);
        marks.set(address, Math.max(madeAt, marks.get(address) ?? 0));
      }
      storeJson(storage, SPENT_EDITS_KEY, [...marks].sort(([, a], [, b]) => a - b).slice(-MAX_LISTED_EDITS));
    },
    clear: () => removeStorageKey(storage, SPENT_EDITS_KEY),
  };
}

export function isSpent({ collection, key, madeAt, recount }: KeptEdit, marks: SpentMarks): boolean {
  return !recount && madeAt !== undefined && madeAt <= (marks.get(recordAddress(collection, key)) ?? 0);
}

function isMark(value: unknown): value is [string, number] {
  return Array.isArray(value) && isText(value[0]) && isFiniteNumber(value[1]);
}
