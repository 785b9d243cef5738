/*
 * Keeps, for each table, the rows that the server has yet to be told of. advance compares each new
 * state of the document with the one before, learn brings in writes from outside, and a save takes
 * rows off the same maps through ofTable. A row carries the versions that the server may hold,
 * with null for no row, and drops out when an edit makes it equal to all of them. The document,
 * the rows and the dropped parts are shared by all functions of one trackPendingRows call.
 */
import { sameValue } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import { changedColumns, WHOLE, withFieldsOf } from '@/persistence/changes/changedFields';
import { COLLECTIONS, recordAddress } from '@/persistence/changes/collections';
import { diffRecords, type RecordChange } from '@/persistence/changes/diffRecords';
import {
  type DocumentChange,
  documentChanges,
  type Edit,
  isDirectChange,
  isRestored,
  type OutsideWrite,
  textField,
} from '@/persistence/changes/documentEdits';
import { catchUpCopy } from '@/persistence/offline/mergeEdits';
import { type CloudDocument, toCloudDocument, toCloudState, touchedSessionIds } from './cloudState';
import type { CloudTable } from './cloudTable';
import { TABLES } from './cloudTables';
import type { PendingRow, PendingRows, RowsByKey } from './pendingRows';

const ALL_TABLES: readonly CloudTable[] = Object.values(TABLES);
const WORKOUT_PARTS = ['sessions', 'exerciseExecutions', 'workoutSets'] as const;
const RESTORED_PARTS = ALL_TABLES.filter((table) => table.takesRestored).map((table) => table.collection);
const WATCHED_PARTS = [...new Set([...WORKOUT_PARTS, ...RESTORED_PARTS])];

/**
 * The loaded document counts as what the server has, so nothing is pending at first.
 */
export function trackPendingRows(loaded: CloudDocument, coachId: string): PendingRows {
  let document = loaded;
  const pendingByTable = new Map<CloudTable, RowsByKey>();
  const dropped = new Map<string, Map<string, Edit>>();
  const droppedFrom = (ownerId: string) => [...(dropped.get(ownerId)?.values() ?? [])];

  // Hands out the live map, not a copy: what a save deletes from it is no longer pending here.
  function ofTable(table: CloudTable): RowsByKey {
    const rows = pendingByTable.get(table) ?? new Map<string, PendingRow>();
    pendingByTable.set(table, rows);
    return rows;
  }

  function advance(state: AppState, { restoring = false, correcting = false } = {}): void {
    const previous = document.state;
    const next = toCloudDocument(state);
    const changes = documentChanges(previous, state, WATCHED_PARTS);
    const sessionIds = touchedSessionIds(changes);
    // Both sides are built with the same session ids, so that like is compared with like.
    const [before, after] = [toCloudState(document, sessionIds), toCloudState(next, sessionIds)];
    const direct = changes.filter(isDirectChange);

    // Gathered first and noted afterwards: a record that can't be read must not leave the rows half moved.
    const found = ALL_TABLES.map((table) => {
      const keyOf = table.keyOf ?? COLLECTIONS[table.collection].keyOf;
      const edited = diffRecords(table.select?.(before) ?? [], table.select?.(after) ?? [], keyOf);
      return { table, edited, restored: direct.filter(({ collection }) => collection === table.collection) };
    });
    for (const { table, edited, restored } of found) {
      // Edits are noted before restored records, so that for the same key the restored one has the
      // last word.
      for (const change of edited) note(table, change, state, correcting);
      for (const change of restored) noteDirect(table, change, isRestored(change, previous, state, restoring), state);
    }
    // Moved only at the end: if something above throws, the next call compares with the old state
    // again.
    document = next;
  }

  function note(table: CloudTable, change: RecordChange<object>, state: AppState, correcting: boolean): void {
    const rows = ofTable(table);
    const { key, after } = change;
    const earlier = rows.get(key);
    // Only the first edit sets the version to compare with. A changed to B and then to C keeps
    // {A}, as long as nothing has been sent.
    const versions = earlier?.versions ?? new Set([change.before]);
    // A save may have tried to delete it, or its parent.
    if (earlier?.deleted) versions.add(null);
    // A deleted row keeps its last content, from which the key for the deletion and the sources
    // are read.
    const record = change.after === null ? change.before : change.after;
    if (after === null) noteDropped(table, key, record);
    // A deletion in a table that has no `deletion` is not sent, so the row is simply forgotten.
    if (isStored(table, after, versions, state) || (after === null && !table.deletion)) rows.delete(key);
    else {
      // A correction changes the row, but its columns don't count as decided. What was decided
      // before stays so.
      const decided = new Set([
        ...(earlier?.decided ?? []),
        ...(correcting ? [] : decidedColumns(table, change, state)),
      ]);
      // Always a new object: sendRows takes off only the very row it sent, so an edit made during
      // the request stays pending. `refused` starts over, and the edited row goes with the first
      // group again.
      rows.set(key, { key, record, deleted: after === null, versions, decided, refused: false });
    }
  }

  function decidedColumns(table: CloudTable, { before, after }: RecordChange<object>, state: AppState): string[] {
    if (!before || !after) return [];
    return changedColumns(table.collection, table.toRow(before, coachId, state), table.toRow(after, coachId, state));
  }

  /** Not every field has a column, and an edit may be taken back before it is sent. */
  function isStored(table: CloudTable, record: object | null, versions: PendingRow['versions'], state: AppState) {
    const rowOf = (version: object) => table.toRow(version, coachId, state);
    // All versions must match, because any of them may be the stored one. Once B has been sent
    // over A, the set holds both, and going back to A still has to be written. Null matches only
    // null: a new row deleted before any try needs no request.
    return [...versions].every((version) =>
      version && record ? sameValue(rowOf(record), rowOf(version)) : version === record,
    );
  }

  function noteDirect(table: CloudTable, change: DocumentChange, restored: boolean, state: AppState): void {
    const rows = ofTable(table);
    const { key, record, before } = change;
    if (record === null && before) noteDropped(table, key, before);
    // Whoever has changed or deleted it since has told the server himself.
    if (record === null) rows.delete(key);
    else if ((restored || rows.has(key)) && table.takesRestored?.(record, state)) {
      rows.set(key, { key, record, deleted: false, versions: new Set([null]), decided: new Set(), refused: false });
    }
  }

  function noteDropped({ collection }: CloudTable, key: string, record: object): void {
    // A record that names a session goes under that, even if it names a client too. One that names
    // neither is not remembered.
    const ownerId = textField(record, 'sessionId') ?? textField(record, 'clientId');
    if (!ownerId) return;
    const parts = dropped.get(ownerId) ?? new Map<string, Edit>();
    dropped.set(ownerId, parts.set(recordAddress(collection, key), { collection, key, record: null }));
  }

  function learn(writes: readonly OutsideWrite[]): void {
    if (writes.length === 0) return;
    // The outside writes are first noted like edits of this device. The loop below then takes off
    // what the server already has.
    advance(catchUpCopy(document.state, writes));
    const byAddress = new Map(writes.map((write) => [recordAddress(write.collection, write.key), write]));
    for (const [table, rows] of pendingByTable) {
      for (const row of rows.values()) {
        const { key, record, deleted, versions } = row;
        const sources = sourcesOf(table, row).map((address) => byAddress.get(address));
        if (!sources.some(Boolean)) continue;
        const superseded = sources.flatMap((write) => write?.superseded ?? []);
        // Copied before the set is cleared. The set is refilled and not replaced, because a copy
        // of the row that is being sent may share it.
        const held = [...versions, deleted ? null : record];
        versions.clear();
        for (const version of held) versions.add(version && withFieldsOf(version, record, superseded));
        // A row made of two records is done only if both have a write that covers them whole. A
        // source without a write makes this false.
        const isDone = sources.every((write) => write?.superseded.includes(WHOLE));
        if (isDone || isStored(table, deleted ? null : record, versions, document.state)) rows.delete(key);
      }
    }
  }

  function unsaved(): Set<string> {
    const addresses = new Set<string>();
    for (const [table, rows] of pendingByTable) {
      for (const row of rows.values()) for (const source of sourcesOf(table, row)) addresses.add(source);
    }
    // Until a session is deleted, the device has to remember what it has seen in it.
    for (const { key, deleted } of ofTable(TABLES.sessions).values()) {
      // The deletion of a session with two dropped sets thus adds their two addresses to its own.
      if (deleted) for (const part of droppedFrom(key)) addresses.add(recordAddress(part.collection, part.key));
    }
    return addresses;
  }

  // `state` is a function because `document` is replaced by each advance; a plain value would stay
  // at the loaded one.
  return { state: () => document.state, advance, learn, ofTable, droppedFrom, unsaved };
}

/** The addresses of the records of the document that the row is made of. */
export function sourcesOf(table: CloudTable, { record }: PendingRow): readonly string[] {
  // Without sources of its own, a table goes by the key of the collection, even if its rows are
  // kept under another `keyOf`.
  return table.sourcesOf?.(record) ?? [recordAddress(table.collection, COLLECTIONS[table.collection].keyOf(record))];
}
