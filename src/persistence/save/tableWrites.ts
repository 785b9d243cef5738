/** How the pending rows of a table are written and deleted. */
import { isRecord, listOf } from '@/core/narrow';
import { deleteUnlessReferenced } from '@/core/rest/deleteRows';
import { eqFilter, joinQuery, MAX_LIST_LENGTH } from '@/core/rest/filters';
import { requestJson, requestVoid } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { UPSERT_KEYS_BY_TABLE } from '@/core/rest/tableKeys';
import {
  changedColumns,
  isFollowing,
  newRow,
  type TypedColumns,
  typedColumns,
  WHOLE,
} from '@/persistence/changes/changedFields';
import { type ChangeTimes, textField } from '@/persistence/changes/documentEdits';
import { columnName } from '@/persistence/rows/columns';
import type { CloudTable } from './cloudTable';
import { TABLES } from './cloudTables';
import type { PendingRow } from './pendingRows';
import type { OutgoingRow, SaveRun } from './saveRun';
import { sendRows } from './sendRows';
import { sourcesOf } from './trackPendingRows';

/** Of a row that the server has, only the columns that have changed are sent. One that is gone there goes whole again. */
export async function upsertPending(
  run: SaveRun,
  table: CloudTable,
  rows: readonly PendingRow[] = pendingWrites(run, table),
): Promise<void> {
  // True if the record is no stub now, but a version that the server may hold was one. `=== false`
  // matters: a table without `isStub` gives undefined and never matches.
  const wasStub = ({ record, versions }: PendingRow) =>
    table.isStub?.(record) === false && [...versions].some((old) => old && table.isStub?.(old));
  // `versions` holds what the server may have, with null for no row at all. Only a row without
  // null there is updated by columns; the others go whole.
  const isKnown = (row: PendingRow) => !table.insertOnly && !row.versions.has(null) && !wasStub(row);
  const timesOf = (pending: PendingRow) => changeTimesOf(run, table, pending);
  /** Another device may have made it as well, or changed it since an earlier try stored it without hearing of that. */
  function mayBeThere(row: PendingRow): boolean {
    // A new row starts with the versions {null}. sendRows adds the record before each try, so
    // after a failed one there are two, and with change times the row then goes through
    // `make_rows`. On its first try it goes there only if the table has a shared key or is a mark.
    if (!row.versions.has(null) || table.insertOnly || table.conflict) return false;
    return (
      table.isMark === true || ((table.sharedKey || row.versions.size > 1) && Object.keys(timesOf(row)).length > 0)
    );
  }
  const keys = keyColumns(table);
  const rowOf = (record: object): Row => table.toRow(record, run.coachId, run.state);
  // The first columns are spread last, so they win over the same columns from `toRow`.
  const wholeRow = ({ record }: PendingRow): Row => ({ ...rowOf(record), ...table.firstColumns?.(record) });
  /** Since the versions that the server may hold. */
  function changedSince({ record, versions, decided }: PendingRow): string[] {
    const row = rowOf(record);
    // Any of the versions may be the stored one, so the columns of all comparisons are sent: if
    // one version differs in `name` and another in `note`, both go. A null version has nothing to
    // compare.
    return [...versions].flatMap((old) => (old ? changedColumns(table.collection, rowOf(old), row, decided) : []));
  }
  // Names the columns of the outgoing row that count as decided, without the keys and without
  // those that merely follow others. A new row takes them from its change times, a known one from
  // what was noted with each edit.
  function decisions({ pending, row }: OutgoingRow): string[] {
    const isNew = pending.versions.has(null);
    const decided = isNew ? chosenColumns(table, rowOf(pending.record), timesOf(pending)) : pending.decided;
    const chosen = Object.keys(row).filter(
      (name) => !keys.includes(name) && decided.has(name) && !isFollowing(table.collection, name),
    );
    // An earlier try may have stored an older version of the new row, so what has changed since
    // then counts too.
    return isNew && !table.sharedKey ? [...new Set([...chosen, ...changedSince(pending)])] : chosen;
  }
  function typedAt(sent: OutgoingRow): TypedColumns[] {
    const times = timesOf(sent.pending);
    const columns = Object.keys(times).length > 0 ? decisions(sent) : [];
    return typedColumns(table.collection, sent.row, columns, times);
  }
  /** Gives the rows that are not there. */
  async function sendTyped(procedure: string, batch: readonly OutgoingRow[]): Promise<OutgoingRow[]> {
    const call = { p_table: table.name, p_rows: batch.map(({ row }) => row), p_typed: batch.map(typedAt) };
    const options = {
      method: 'POST',
      // A getter, so that each reading of the body takes the time afresh. A repeated request need
      // not carry the time of its first try.
      get body() {
        return JSON.stringify({ ...call, p_now: Date.now() });
      },
      repeatable: true,
    } as const;
    const answer = await requestJson(`rpc/${procedure}`, run.auth.current, options);
    const named = (list: string) => {
      // The answer names rows by their place in the batch: 0 and 2 are the first and third row
      // sent. `p_rows` and `p_typed` must therefore keep the order of the batch.
      const places = listOf(isRecord(answer) && answer[list]);
      return batch.filter((_, place) => places.includes(place));
    };
    run.overtaken.push(...named('overtaken').map(({ pending }) => pending));
    return named('gone');
  }
  const gone: PendingRow[] = [];

  await sendRows(run, {
    table,
    rows: rows.filter(isKnown),
    toRow(pending) {
      // The keys go along even if nothing else does, because they tell which row is meant. With
      // the keys `coach_id` and `id` and a changed `note`, three columns are sent.
      const sent = [...keys, ...changedSince(pending)];
      return Object.fromEntries(Object.entries(rowOf(pending.record)).filter(([name]) => sent.includes(name)));
    },
    mixed: true,
    async send(batch) {
      for (const sent of await sendTyped('update_rows', batch)) {
        const { pending } = sent;
        // Another device has deleted it, and that was a decision.
        if (decisions(sent).length === 0) continue;
        // The entry may have been replaced while the request was under way, so the newer one is
        // taken. Its versions start again at null, because the server has no row any more.
        const open = run.pending.ofTable(table);
        const anew = { ...(open.get(pending.key) ?? pending), versions: new Set([null]) };
        // Has to happen before `send` returns: sendRows then takes off only an entry that is still
        // the very row it sent, so this new object stays pending. A row skipped above is taken
        // off.
        open.set(pending.key, anew);
        // A card that is to be archived by a second write stays open for it.
        gone.push(anew.record === pending.record ? anew : { ...anew, record: pending.record });
      }
    },
  });
  // If this rejects, neither of the two shipments below has been sent, and the rows stay pending.
  if (gone.length > 0) await run.ensureNotErased();
  const fresh = [...rows.filter((row) => !isKnown(row)), ...gone];
  // Settled once for both shipments. Edits can arrive while requests are under way, and asking
  // again later could send a row both ways or not at all.
  const doubtful = new Set(fresh.filter(mayBeThere));
  await sendRows(run, {
    table,
    rows: [...doubtful],
    toRow: wholeRow,
    mixed: table.sharedKey === true,
    send: async (batch) => void (await sendTyped('make_rows', batch)),
  });
  await sendRows(run, {
    table,
    rows: fresh.filter((row) => !doubtful.has(row)),
    toRow: (pending) => newRow(table.collection, wholeRow(pending)),
    // Joins the texts that sendRows has already made to measure the batch. An insert-only table
    // leaves a row that exists as it is; the others merge into it.
    send: (batch) =>
      requestVoid(table.conflict ? `${table.name}?on_conflict=${table.conflict}` : table.name, run.auth.current, {
        method: 'POST',
        headers: { Prefer: `resolution=${table.insertOnly ? 'ignore' : 'merge'}-duplicates` },
        body: `[${batch.map(({ text }) => text).join()}]`,
      }),
  });
}

/** Of a new row that may be there. If no other device can have made it, it counts there only with what was changed later. */
function chosenColumns({ sharedKey }: CloudTable, row: Row, times: ChangeTimes): ReadonlySet<string> {
  return new Set(WHOLE in times && sharedKey ? Object.keys(row) : Object.keys(times).map(columnName));
}

/** An archived card takes no goals: one that a backup brings back with some is archived by a second write. */
export function upsertClientsBeforeGoals(run: SaveRun): Promise<void> {
  const goals = [TABLES.bodyGoals, TABLES.exerciseGoals].flatMap((table) => pendingWrites(run, table));
  const awaitingGoals = new Set(goals.map(({ record }) => textField(record, 'clientId')));
  // Only an archived card with goals waiting is held open. Any other card goes with its real
  // status at once.
  const staysOpen = ({ key, record }: PendingRow) =>
    awaitingGoals.has(key) && textField(record, 'status') === 'archived';
  // The copy is not the entry in the pending rows, so sendRows doesn't take the card off when it
  // arrives, and the later step still finds it. Both share one set of versions, which now includes
  // 'finished', so that step sees that the status differs.
  const rows = pendingWrites(run, TABLES.clients).map((pending) =>
    staysOpen(pending) ? { ...pending, record: { ...pending.record, status: 'finished' } } : pending,
  );
  return upsertPending(run, TABLES.clients, rows);
}

export function deletePending(run: SaveRun, table: CloudTable): Promise<void> {
  const { column = 'id', ofCoach, filter = '' } = table.deletion ?? {};
  const scope = joinQuery(ofCoach ? eqFilter('coach_id', run.coachId) : '', filter);
  return sendRows(run, {
    table,
    rows: pendingDeletions(run, table),
    // Only the key column is sent, so all deletions of a table fit into the same batches.
    toRow: ({ record }) => ({ [column]: table.toRow(record, run.coachId, run.state)[column] }),
    maxRows: MAX_LIST_LENGTH,
    send(batch) {
      const keys = batch.map(({ row }) => String(row[column]));
      return deleteUnlessReferenced(table.name, scope, keys, run.auth.current, column);
    },
  });
}

/**
 * A row can be made of several records. For a field that two of them name, the later source wins.
 * The times go into a fresh object, so the originals are not changed.
 */
export function changeTimesOf(run: SaveRun, table: CloudTable, pending: PendingRow): ChangeTimes {
  return Object.assign({}, ...sourcesOf(table, pending).map(run.timesOf));
}

export function keyColumns({ name }: CloudTable): readonly string[] {
  return ['coach_id', ...(UPSERT_KEYS_BY_TABLE[name] ?? ['id'])];
}

/**
 * Gives a copy of the list, which stays whole while sendRows takes entries off the map.
 */
export function pendingWrites(run: Pick<SaveRun, 'pending'>, table: CloudTable): PendingRow[] {
  return [...run.pending.ofTable(table).values()].filter((row) => !row.deleted);
}

export function pendingDeletions(run: SaveRun, table: CloudTable): PendingRow[] {
  return [...run.pending.ofTable(table).values()].filter((row) => row.deleted);
}
