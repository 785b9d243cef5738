/** Laying the edits of this device over a document. */
import { sameValue } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import { groupBy } from '@/model/slices/sliceIndex';
import { COLLECTIONS } from '@/persistence/changes/collections';
import type { Edit } from '@/persistence/changes/documentEdits';
import { withCountOf } from '@/persistence/changes/recount';

/** A record that an edit replaces goes to the end of its list, after the records that were left alone. */
export function mergeUnsavedEdits(state: AppState, edits: readonly Edit[]): AppState {
  return applyEdits(state, edits, false);
}

/** Brings a copy up to date. A record stays where it stood, as it did in the document of which this is the copy. */
export function catchUpCopy(state: AppState, edits: readonly Edit[]): AppState {
  return applyEdits(state, edits, true);
}

function applyEdits(state: AppState, edits: readonly Edit[], inPlace: boolean): AppState {
  let result = state;
  for (const [name, own] of groupBy(edits, (edit) => edit.collection)) {
    const { read, write, keyOf } = COLLECTIONS[name];
    const open = new Map(own.map(({ key, record }) => [key, record]));
    const recounted = new Set(own.filter((edit) => edit.recount).map(({ key }) => key));
    const balanceKept = new Set(own.filter((edit) => edit.keepsBalance && !inPlace).map(({ key }) => key));
    const old = read(result);
    const records: object[] = [];
    for (const record of old) {
      const key = keyOf(record);
      const kept = open.get(key);
      let edited = kept;
      if (kept && recounted.has(key)) edited = withCountOf(record, kept);
      else if (kept && balanceKept.has(key)) edited = withCountOf(kept, record);
      if (edited) open.set(key, edited);
      if (edited === undefined || sameValue(edited, record)) records.push(record);
      else if (edited && (inPlace || recounted.has(key))) records.push(edited);
      else continue;
      if (edited) open.delete(key);
    }
    // Attaching a payment to a package does not bring back one that another device has deleted.
    if (name === 'payments' && !inPlace) for (const key of recounted) open.delete(key);
    for (const record of open.values()) if (record) records.push(record);
    const isSame = records.length === old.length && records.every((record, at) => record === old[at]);
    if (!isSame) result = write(result, records);
  }
  return result;
}
