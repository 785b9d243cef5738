/**
 * A tab that is opened takes over the unsaved edits of the others, since it can't tell which of them are closed. So two
 * tabs may hold one edit, and whichever saves it says so here, for the other not to send it later.
 */
import { isFiniteNumber, isText } from '@/core/narrow';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readJson, readText, removeStorageKey, storeJson } from '@/core/storage/storedValues';
import { WHOLE } from '@/persistence/changes/changedFields';
import { recordAddress } from '@/persistence/changes/collections';
import { type KeptEdit, MAX_LISTED_EDITS } from './outbox';

const SUPERSEDED_EDITS_KEY = 'kestrova:spent-edits:v1';

interface SupersededEdits {
  /** As the storage says now. */
  read(): SupersededMarks;
  add(edits: readonly KeptEdit[]): void;
  clear(): void;
}

/** For a field of a record: up to which time its changes are saved. */
export type SupersededMarks = ReadonlyMap<string, number>;

export function createSupersededEdits(storage: KeyValueStorage): SupersededEdits {
  let known: { readonly text: string | null; readonly marks: SupersededMarks } = { text: null, marks: new Map() };

  function read(): SupersededMarks {
    const text = readText(storage, SUPERSEDED_EDITS_KEY);
    if (text !== known.text) {
      known = { text, marks: new Map(readJson(storage, SUPERSEDED_EDITS_KEY, Array.isArray)?.filter(isMark)) };
    }
    return known.marks;
  }

  return {
    read,
    add(edits) {
      if (edits.length === 0) return;
      const marks = new Map(read());
      for (const edit of edits.slice(-MAX_LISTED_EDITS)) {
        for (const [field, time] of Object.entries(edit.changed)) {
          const mark = markOf(edit, field);
          marks.set(mark, Math.max(time, marks.get(mark) ?? 0));
        }
      }
      storeJson(storage, SUPERSEDED_EDITS_KEY, [...marks].sort(([, a], [, b]) => a - b).slice(-MAX_LISTED_EDITS));
    },
    clear: () => removeStorageKey(storage, SUPERSEDED_EDITS_KEY),
  };
}

/** What is left of an edit to be sent. A new record goes whole or not at all. */
export function withoutSuperseded<T extends KeptEdit>(edit: T, marks: SupersededMarks): T {
  const changes = Object.entries(edit.changed);
  const left = changes.filter(([field, time]) => time > (marks.get(markOf(edit, field)) ?? 0));
  if (left.length === 0) return { ...edit, saved: true };
  return left.length === changes.length || WHOLE in edit.changed
    ? edit
    : { ...edit, changed: Object.fromEntries(left) };
}

function markOf({ collection, key }: KeptEdit, field: string): string {
  return field === WHOLE ? recordAddress(collection, key) : `${recordAddress(collection, key)} ${field}`;
}

function isMark(value: unknown): value is [string, number] {
  return Array.isArray(value) && isText(value[0]) && isFiniteNumber(value[1]);
}
