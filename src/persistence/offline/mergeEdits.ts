/** Laying the edits of this device over a document. */
import { sameValue } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import { groupBy } from '@/model/slices/sliceIndex';
import { isFollowing, newRecordOver, WHOLE, withFieldsOf } from '@/persistence/changes/changedFields';
import { COLLECTIONS } from '@/persistence/changes/collections';
import type { Edit } from '@/persistence/changes/documentEdits';

/** Of a record that the document has, only the fields that were edited are replaced. */
export function mergeUnsavedEdits(state: AppState, edits: readonly Edit[]): AppState {
  let result = state;
  for (const [name, own] of groupBy(edits, (edit) => edit.collection)) {
    const { read, write, keyOf } = COLLECTIONS[name];
    const open = new Map(own.map((edit) => [edit.key, edit]));
    const old = read(result);
    const records: object[] = [];
    for (const record of old) {
      const edit = open.get(keyOf(record));
      const edited = edit ? editedRecord(record, edit) : record;
      if (edit) open.delete(edit.key);
      if (edited) records.push(sameValue(edited, record) ? record : edited);
    }
    for (const edit of open.values()) if (edit.record && !isOnlyFollowing(edit)) records.push(edit.record);
    const isSame = records.length === old.length && records.every((record, at) => record === old[at]);
    if (!isSame) result = write(result, records);
  }
  return result;
}

/** Brings a copy up to date, of which the edits hold the newest records as they were. */
export function catchUpCopy(state: AppState, edits: readonly Edit[]): AppState {
  return mergeUnsavedEdits(
    state,
    edits.map(({ collection, key, record }) => ({ collection, key, record })),
  );
}

function editedRecord(record: object, { collection, record: edited, changed }: Edit): object | null {
  if (!edited || !changed) return edited;
  return WHOLE in changed
    ? newRecordOver(collection, edited, record)
    : withFieldsOf(record, edited, Object.keys(changed));
}

/** Such an edit adds no record. */
export function isOnlyFollowing({ collection, changed }: Edit): boolean {
  return changed !== undefined && Object.keys(changed).every((field) => isFollowing(collection, field));
}
