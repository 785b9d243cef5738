/** How the pending rows of a table are written and deleted. */
import { listOf } from '@/core/narrow';
import { createKnownDeleteMode, syncDeleteMissing } from '@/core/rest/deleteMissing';
import { eqFilter, joinQuery, MAX_LIST_LENGTH } from '@/core/rest/filters';
import { callRpc, requestVoid } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { UPSERT_KEYS_BY_TABLE } from '@/core/rest/tableKeys';
import { changedColumns, isFollowing } from '@/persistence/changes/changedFields';
import { textField } from '@/persistence/changes/documentEdits';
import type { CloudTable } from './cloudTable';
import { TABLES } from './cloudTables';
import type { PendingRow } from './pendingRows';
import type { OutgoingRow, SaveRun } from './saveRun';
import { sendRows } from './sendRows';

/** Of a row that the server has, only the columns that have changed are sent. One that is gone there goes whole again. */
export async function upsertPending(
  run: SaveRun,
  table: CloudTable,
  rows = pendingWrites(run, table),
  firstPartOf = (row: Row, _pending: PendingRow) => row,
): Promise<void> {
  const isKnown = ({ versions }: PendingRow) => !table.insertOnly && !versions.has(null);
  const unfinished = new Set<PendingRow>();
  function toRow(pending: PendingRow): Row {
    const row = isKnown(pending) ? changedPart(run, table, pending) : wholeRow(run, table, pending);
    const part = firstPartOf(row, pending);
    if (part === row) unfinished.delete(pending);
    else unfinished.add(pending);
    return part;
  }
  async function update(batch: readonly OutgoingRow[]): Promise<void> {
    for (const { pending, row } of await updateRows(run, table, batch)) {
      const edited = Object.keys(row).filter((column) => !keysOf(table, row).includes(column));
      if (edited.length > 0 && edited.every((column) => isFollowing(table.collection, column))) continue;
      pending.versions.add(null);
      unfinished.add(pending);
    }
  }
  await sendRows(run, { table, rows: rows.filter(isKnown), toRow, unfinished, send: update, mixed: true });
  const send = (batch: readonly OutgoingRow[]) => post(run, table, batch);
  await sendRows(run, { table, rows: rows.filter((row) => !isKnown(row)), toRow, unfinished, send });
}

/** A card names its program and its payer, and a program names its client: the links follow in a second write. */
export function upsertClientsWithoutLinks(run: SaveRun): Promise<void> {
  const goals = [TABLES.bodyGoals, TABLES.exerciseGoals].flatMap((goalTable) => pendingWrites(run, goalTable));
  const awaitingGoals = new Set(goals.map(({ record }) => textField(record, 'clientId')));
  return upsertPending(run, TABLES.clients, undefined, (row, { key }) => {
    const { program_id, payer_client_id, guardian_view, ...unlinked } = row;
    const first = program_id || payer_client_id ? unlinked : row;
    // An archived card takes no goals: one that a backup brings back is archived by the second write.
    return row['status'] === 'archived' && awaitingGoals.has(key) ? { ...first, status: 'finished' } : first;
  });
}

export function deletePending(run: SaveRun, table: CloudTable): Promise<void> {
  const { column = 'id', ofCoach, filter = '' } = table.deletion ?? {};
  const scope = joinQuery(ofCoach ? eqFilter('coach_id', run.coachId) : '', filter);
  return sendRows(run, {
    table,
    rows: pendingDeletions(run, table),
    toRow: ({ record }) => ({ [column]: table.toRow(record, run.coachId, run.state)[column] }),
    maxRows: MAX_LIST_LENGTH,
    send(batch) {
      const gone = createKnownDeleteMode();
      gone.remember(
        table.name,
        batch.map(({ row }) => String(row[column])),
      );
      return syncDeleteMissing(table.name, scope, [], run.auth.current, gone, column);
    },
  });
}

export function pendingWrites(run: Pick<SaveRun, 'ledger'>, table: CloudTable): PendingRow[] {
  return [...run.ledger.pending(table).values()].filter((row) => !row.deleted);
}

export function pendingDeletions(run: SaveRun, table: CloudTable): PendingRow[] {
  return [...run.ledger.pending(table).values()].filter((row) => row.deleted);
}

function wholeRow(run: SaveRun, table: CloudTable, { record }: PendingRow): Row {
  return { ...table.toRow(record, run.coachId, run.state), ...table.firstColumns?.(record) };
}

function changedPart(run: SaveRun, table: CloudTable, { record, versions }: PendingRow): Row {
  const rowOf = (version: object) => table.toRow(version, run.coachId, run.state);
  const row = rowOf(record);
  const changed = [...versions].flatMap((version) =>
    version ? changedColumns(table.collection, rowOf(version), row) : [],
  );
  return Object.fromEntries([...keysOf(table, row), ...changed].map((column) => [column, row[column]]));
}

function keysOf({ name }: CloudTable, row: Row): string[] {
  return ['coach_id', ...(UPSERT_KEYS_BY_TABLE[name] ?? ['id'])].filter((column) => column in row);
}

/** Gives those of them that the server doesn't have. */
async function updateRows(run: SaveRun, { name }: CloudTable, batch: readonly OutgoingRow[]): Promise<OutgoingRow[]> {
  const args = { p_table: name, p_rows: batch.map(({ row }) => row) };
  const gone = listOf(await callRpc('update_rows', args, run.auth.current));
  return batch.filter((_, place) => gone.includes(place));
}

/** Past the REST client's own memory of sent rows: the ledger knows better, and keeps no text of them. */
function post(run: SaveRun, table: CloudTable, batch: readonly OutgoingRow[]): Promise<void> {
  const resolution = table.insertOnly ? 'resolution=ignore-duplicates' : 'resolution=merge-duplicates';
  return requestVoid(table.conflict ? `${table.name}?on_conflict=${table.conflict}` : table.name, run.auth.current, {
    method: 'POST',
    headers: { Prefer: resolution },
    body: `[${batch.map(({ text }) => text).join()}]`,
  });
}
